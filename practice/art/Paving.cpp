/*
 * Paints stone ground by working out each pixel from its position. PaintPaving covers one unit
 * that repeats, with irregular slabs from FindSlab; PaintMosaic covers four by four units and lays
 * the round mosaic from GetMosaic over that paving. Both find how far a pixel is from the nearest
 * joint and blend from the colour of the joints to that of the stone.
 */
#include "practice/art/Brushwork.h"
#include "practice/art/GroundMaterials.h"
#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace
{
constexpr std::array PavingColours = {glm::vec3(0.68f, 0.63f, 0.56f), glm::vec3(0.78f, 0.74f, 0.65f),
                                      glm::vec3(0.88f, 0.84f, 0.74f)};
constexpr glm::vec3 JointColour(0.40f, 0.40f, 0.28f);

struct Slab
{
    float Joint; // how far the nearest joint is
    uint32_t Number;
};

// Slabs around loosely strewn points, nine of them in each unit.
Slab FindSlab(const glm::vec2& position)
{
    constexpr int points = 3;
    glm::vec2 scaled = position * float(points);
    glm::ivec2 corner(glm::floor(scaled));
    float nearest = 9, second = 9;
    Slab slab{};
    for (int i = 0; i < 9; ++i)
    {
        glm::ivec2 cell = corner + glm::ivec2(i % 3 - 1, i / 3 - 1);
        // Cells wrap after three, so slabs go on across the edge of the unit: cell (-1, 0) gets
        // number 2, just as cell (2, 0) does.
        uint32_t number = uint32_t((cell.y % points + points) % points * points + (cell.x % points + points) % points);
        PracticeRandom random(number + 77);
        // Drawn in a line of its own, since the order in which arguments are evaluated is not
        // fixed.
        float x = random.Between(0.22f, 0.78f);
        float distance = glm::distance(scaled, glm::vec2(cell) + glm::vec2(x, random.Between(0.22f, 0.78f)));
        if (distance < nearest)
        {
            second = nearest;
            nearest = distance;
            slab.Number = number;
        }
        else
        {
            second = std::min(second, distance);
        }
    }
    // On the border of two slabs both points are equally far, which gives 0. The division leads
    // from cells back to units.
    slab.Joint = (second - nearest) / float(points);
    return slab;
}
}

Canvas PaintPaving()
{
    Canvas canvas({1, 1}, PixelsPerUnit);
    canvas.ForEachPixel(
        [&](const glm::vec2& position, glm::vec4& pixel)
        {
            // Bends the joints a little. The periods match the factors on the position, so the
            // picture still repeats after one unit.
            glm::vec2 bent =
                position + 0.012f * glm::vec2(Noise(position * 7.0f, {7, 7}, 8), Noise(position * 7.0f, {7, 7}, 9));
            Slab slab = FindSlab(bent);
            float grain = LayeredNoise(position * 6.0f, {6, 6}, 4, 10);
            float brightness = 0.5f + 0.35f * grain + PracticeRandom(slab.Number).Between(-0.3f, 0.3f);
            glm::vec3 stone =
                Pick(PavingColours, brightness) * glm::mix(0.86f, 1.0f, glm::smoothstep(0.02f, 0.07f, slab.Joint));
            // At 0.015 from a joint, halfway between the two limits, joint and stone mix in equal
            // parts.
            pixel = glm::vec4(glm::mix(JointColour, stone, glm::smoothstep(0.008f, 0.022f, slab.Joint)), 1);
        });
    return canvas;
}

namespace
{
constexpr float MosaicRadius = 1.9f;

// Rings of stones around a star with eight points. Alpha is 0 outside.
glm::vec4 GetMosaic(const glm::vec2& offset)
{
    struct Ring
    {
        float Radius;
        float Stones;
        glm::vec3 Colour;
        glm::vec3 Other;
    };
    constexpr glm::vec3 ivory(0.89f, 0.84f, 0.72f), red(0.70f, 0.36f, 0.26f), blue(0.33f, 0.49f, 0.52f),
        gold(0.84f, 0.68f, 0.38f), grey(0.60f, 0.57f, 0.52f);
    // Ordered outwards, since the first ring that reaches past the pixel is taken. The numbers of
    // stones are even, so that two colours alternate all the way round.
    constexpr std::array rings = {Ring{0.22f, 8, gold, gold},  Ring{0.98f, 32, ivory, ivory},
                                  Ring{1.14f, 40, red, red},   Ring{1.52f, 32, ivory, blue},
                                  Ring{1.68f, 56, gold, gold}, Ring{MosaicRadius, 44, grey, grey * 0.88f}};

    float radius = glm::length(offset), angle = std::atan2(offset.y, offset.x) / TwoPi + 0.5f;
    auto ring = std::ranges::find_if(rings, [&](const Ring& next) { return radius < next.Radius; });
    if (ring == rings.end())
    {
        return glm::vec4(0);
    }
    float inner = ring == rings.begin() ? 0 : (ring - 1)->Radius;
    float stone = angle * ring->Stones, inStone = stone - std::floor(stone);
    glm::vec3 colour = int(stone) % 2 == 0 ? ring->Colour : ring->Other;

    if (ring == rings.begin() + 1) // the star
    {
        // 1 at the tips and 0 halfway between them, where the star reaches out to 0.40 only.
        float point = std::abs(angle * 8 - std::floor(angle * 8) - 0.5f) * 2;
        float reach = glm::mix(0.40f, 0.94f, point * point);
        colour = radius < reach ? (point > 0.5f ? red : blue) : ivory;
    }
    // The way along the circle to the nearer side of the stone: a share of the stone times its
    // length at that radius.
    float width = std::min({inStone, 1 - inStone}) * TwoPi * radius / ring->Stones;
    float joint = std::min({width, radius - inner, ring->Radius - radius});
    float shade = PracticeRandom(uint32_t(stone) * 31 + uint32_t(ring - rings.begin())).Between(0.88f, 1.06f);
    return glm::vec4(glm::mix(JointColour * 1.15f, colour * shade, glm::smoothstep(0.004f, 0.016f, joint)), 1);
}
}

Canvas PaintMosaic()
{
    constexpr glm::ivec2 size(4, 4);
    Canvas paving = PaintPaving();
    Canvas canvas(size, PixelsPerUnit);
    canvas.ForEachPixel(
        [&](const glm::vec2& position, glm::vec4& pixel)
        {
            // The middle of the mosaic is at (2, 2), and its radius leaves at least 0.1 of plain
            // paving along the edges.
            glm::vec2 offset = position - glm::vec2(size) * 0.5f;
            glm::vec4 mosaic = GetMosaic(offset);
            float worn = 1 + 0.10f * LayeredNoise(position * 3.0f, size * 3, 4, 14);
            float rim = glm::smoothstep(MosaicRadius + 0.05f, MosaicRadius, glm::length(offset));
            pixel = glm::mix(paving.Sample(position), glm::vec4(glm::vec3(mosaic) * worn, 1), std::min(mosaic.a, rim));
        });
    return canvas;
}
