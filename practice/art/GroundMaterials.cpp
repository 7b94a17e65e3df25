#include "practice/art/GroundMaterials.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <span>

namespace
{
constexpr uint32_t PixelsPerUnit = 192; // a little more than the textures show
constexpr float TwoPi = 6.2831853f;

glm::vec2 PickPlace(PracticeRandom& random, const glm::ivec2& size)
{
    float x = random.Between(0, float(size.x));
    return {x, random.Between(0, float(size.y))};
}

glm::vec2 GetDirection(float angle)
{
    return {std::cos(angle), std::sin(angle)};
}

// A colour between the darkest and the brightest of a palette.
glm::vec3 Pick(std::span<const glm::vec3> palette, float brightness)
{
    float place = std::clamp(brightness, 0.0f, 0.999f) * float(palette.size() - 1);
    size_t index = size_t(place);
    return glm::mix(palette[index], palette[index + 1], place - float(index));
}

Canvas MakeMottled(const glm::ivec2& size, std::span<const glm::vec3> palette, int grain, uint32_t seed)
{
    Canvas canvas(size, PixelsPerUnit);
    canvas.ForEachPixel(
        [&](const glm::vec2& position, glm::vec4& pixel)
        {
            float value = LayeredNoise(position * float(grain), size * grain, 4, seed);
            pixel = glm::vec4(Pick(palette, 0.5f + 0.5f * value), 1);
        });
    return canvas;
}

// Round touches with a lit and a shaded side.
void DrawStone(Canvas& canvas, const glm::vec2& middle, float radius, const glm::vec3& colour, float angle)
{
    glm::vec2 along = GetDirection(angle) * radius;
    float width = radius * 0.72f;
    canvas.Dab(middle + radius * glm::vec2(0.25f, 0.3f), along * 1.1f, width * 1.1f,
               {{0.16f, 0.15f, 0.13f}, 0.45f, 0.6f});
    canvas.Dab(middle, along, width, {colour * 0.72f, 1, 0.15f});
    canvas.Dab(middle - radius * glm::vec2(0.12f, 0.16f), along * 0.8f, width * 0.76f, {colour, 0.9f, 0.5f});
    canvas.Dab(middle - radius * glm::vec2(0.28f, 0.34f), along * 0.4f, width * 0.4f,
               {glm::min(colour * 1.25f, 1.0f), 0.7f, 0.9f});
}

constexpr std::array MeadowColours = {glm::vec3(0.36f, 0.42f, 0.21f), glm::vec3(0.47f, 0.53f, 0.26f),
                                      glm::vec3(0.58f, 0.62f, 0.32f), glm::vec3(0.73f, 0.71f, 0.40f)};

void DrawGrass(Canvas& canvas, const glm::vec2& foot, float length, float brightness, PracticeRandom& random)
{
    glm::vec2 tip = foot + length * glm::vec2(random.Between(-0.45f, 0.45f), -1);
    canvas.Blade(foot, tip, random.Between(0.008f, 0.016f), {Pick(MeadowColours, brightness), 0.75f, 0.6f});
}
}

Canvas PaintMeadow()
{
    constexpr glm::ivec2 size(8, 4);
    Canvas canvas = MakeMottled(size, std::array{MeadowColours[0], MeadowColours[1], MeadowColours[2]}, 1, 1);
    PracticeRandom random(1);
    for (int i = 0; i < 26000; ++i)
    {
        glm::vec2 foot = PickPlace(random, size);
        float brightness = 0.45f + 0.35f * LayeredNoise(foot, size, 2, 1) + random.Between(-0.32f, 0.32f);
        DrawGrass(canvas, foot, random.Between(0.07f, 0.16f), brightness, random);
    }
    return canvas;
}

Canvas PaintUndergrowth()
{
    constexpr std::array colours = {glm::vec3(0.28f, 0.36f, 0.19f), glm::vec3(0.36f, 0.45f, 0.23f),
                                    glm::vec3(0.46f, 0.54f, 0.28f)};
    Canvas canvas = MakeMottled({1, 1}, colours, 4, 2);
    PracticeRandom random(2);
    for (int i = 0; i < 420; ++i) // round leaves, as of clover
    {
        glm::vec2 middle = PickPlace(random, {1, 1});
        float radius = random.Between(0.012f, 0.026f);
        glm::vec3 colour = Pick(colours, random.Between(0.1f, 1));
        canvas.Dab(middle + radius * 0.5f, {radius, 0}, radius, {colour * 0.55f, 0.5f, 0.6f});
        canvas.Dab(middle, GetDirection(random.Between(0, TwoPi)) * radius, radius * 0.8f, {colour, 0.9f, 0.35f});
    }
    return canvas;
}

Canvas PaintSand()
{
    constexpr std::array colours = {glm::vec3(0.80f, 0.71f, 0.53f), glm::vec3(0.86f, 0.78f, 0.60f),
                                    glm::vec3(0.91f, 0.84f, 0.67f)};
    Canvas canvas = MakeMottled({1, 1}, colours, 5, 3);
    PracticeRandom random(3);
    for (int i = 0; i < 1500; ++i)
    {
        glm::vec2 middle = PickPlace(random, {1, 1});
        float radius = random.Between(0.004f, 0.009f);
        canvas.Dab(middle, {radius, 0}, radius,
                   {Pick(colours, random.Between(0, 1)) * random.Between(0.85f, 1.08f), 0.5f});
    }
    return canvas;
}

Canvas PaintSeaFloor()
{
    constexpr glm::ivec2 size(4, 4);
    Canvas sand = PaintSand();
    Canvas canvas(size, PixelsPerUnit);
    canvas.ForEachPixel([&](const glm::vec2& position, glm::vec4& pixel) { pixel = sand.Sample(position); });
    PracticeRandom random(4);
    for (int i = 0; i < 40; ++i)
    {
        glm::vec2 unit = glm::floor(PickPlace(random, size));
        float radius = random.Between(0.015f, 0.05f);
        glm::vec2 middle = unit + 0.12f + PickPlace(random, {1, 1}) * 0.76f;
        glm::vec3 colour =
            glm::mix(glm::vec3(0.62f, 0.58f, 0.50f), glm::vec3(0.85f, 0.78f, 0.66f), random.Between(0, 1));
        DrawStone(canvas, middle, radius, colour, random.Between(0, TwoPi));
    }
    return canvas;
}

Canvas PaintEarth()
{
    constexpr std::array colours = {glm::vec3(0.56f, 0.44f, 0.29f), glm::vec3(0.67f, 0.54f, 0.36f),
                                    glm::vec3(0.76f, 0.64f, 0.45f)};
    Canvas canvas = MakeMottled({1, 1}, colours, 4, 5);
    PracticeRandom random(5);
    for (int i = 0; i < 500; ++i)
    {
        glm::vec2 middle = PickPlace(random, {1, 1});
        float radius = random.Between(0.006f, 0.02f);
        canvas.Dab(middle, GetDirection(random.Between(-0.4f, 0.4f)) * radius * 2.0f, radius,
                   {Pick(colours, random.Between(0, 1)), 0.5f, 0.8f});
    }
    for (int i = 0; i < 22; ++i)
    {
        glm::vec2 middle = PickPlace(random, {1, 1});
        float radius = random.Between(0.008f, 0.022f);
        DrawStone(canvas, middle, radius, glm::vec3(0.74f, 0.67f, 0.56f) * random.Between(0.8f, 1.1f),
                  random.Between(0, TwoPi));
    }
    return canvas;
}

Canvas PaintRock()
{
    constexpr std::array colours = {glm::vec3(0.42f, 0.41f, 0.38f), glm::vec3(0.56f, 0.54f, 0.49f),
                                    glm::vec3(0.68f, 0.65f, 0.58f)};
    Canvas canvas = MakeMottled({1, 1}, colours, 2, 6);
    PracticeRandom random(6);
    for (int i = 0; i < 260; ++i) // broad strokes, as with a dry brush
    {
        glm::vec2 middle = PickPlace(random, {1, 1});
        float length = random.Between(0.04f, 0.13f);
        canvas.Dab(middle, GetDirection(0.5f + random.Between(-0.35f, 0.35f)) * length, length * 0.28f,
                   {Pick(colours, random.Between(0, 1)), 0.55f, 0.5f});
    }
    return canvas;
}

namespace
{
constexpr std::array PavingColours = {glm::vec3(0.62f, 0.58f, 0.51f), glm::vec3(0.72f, 0.68f, 0.60f),
                                      glm::vec3(0.81f, 0.77f, 0.68f)};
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
        uint32_t number = uint32_t((cell.y % points + points) % points * points + (cell.x % points + points) % points);
        PracticeRandom random(number + 77);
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
            glm::vec2 bent =
                position + 0.012f * glm::vec2(Noise(position * 7.0f, {7, 7}, 8), Noise(position * 7.0f, {7, 7}, 9));
            Slab slab = FindSlab(bent);
            float grain = LayeredNoise(position * 6.0f, {6, 6}, 4, 10);
            float brightness = 0.5f + 0.35f * grain + PracticeRandom(slab.Number).Between(-0.3f, 0.3f);
            glm::vec3 stone =
                Pick(PavingColours, brightness) * glm::mix(0.86f, 1.0f, glm::smoothstep(0.02f, 0.07f, slab.Joint));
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
        float point = std::abs(angle * 8 - std::floor(angle * 8) - 0.5f) * 2;
        float reach = glm::mix(0.40f, 0.94f, point * point);
        colour = radius < reach ? (point > 0.5f ? red : blue) : ivory;
    }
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
            glm::vec2 offset = position - glm::vec2(size) * 0.5f;
            glm::vec4 mosaic = GetMosaic(offset);
            float worn = 1 + 0.10f * LayeredNoise(position * 3.0f, size * 3, 4, 14);
            float rim = glm::smoothstep(MosaicRadius + 0.05f, MosaicRadius, glm::length(offset));
            pixel = glm::mix(paving.Sample(position), glm::vec4(glm::vec3(mosaic) * worn, 1), std::min(mosaic.a, rim));
        });
    return canvas;
}

namespace
{
void DrawTuft(Canvas& canvas, const glm::vec2& middle, float size, PracticeRandom& random)
{
    for (int i = 0; i < 34; ++i)
    {
        glm::vec2 foot = middle + size * glm::vec2(random.Between(-0.5f, 0.5f), random.Between(-0.1f, 0.35f));
        glm::vec2 tip = foot + size * glm::vec2(random.Between(-0.5f, 0.5f), random.Between(-1.0f, -0.5f));
        canvas.Blade(foot, tip, 0.012f, {Pick(MeadowColours, random.Between(0.1f, 1)), 0.95f, 0.5f});
    }
}

void DrawFlowers(Canvas& canvas, const glm::vec2& middle, const glm::vec3& colour, PracticeRandom& random)
{
    for (int i = 0; i < 9; ++i)
    {
        glm::vec2 flower = middle + 0.30f * GetDirection(random.Between(0, TwoPi)) * random.Between(0.1f, 1);
        canvas.Blade(flower + glm::vec2(0.01f, 0.07f), flower, 0.008f, {MeadowColours[0], 0.9f});
        float radius = random.Between(0.014f, 0.022f);
        for (int petal = 0; petal < 5; ++petal)
        {
            glm::vec2 out = GetDirection(float(petal) / 5 * TwoPi) * radius;
            canvas.Dab(flower + out, out, radius * 0.75f, {colour * random.Between(0.88f, 1.08f), 0.95f, 0.3f});
        }
        canvas.Dab(flower, {radius * 0.5f, 0}, radius * 0.5f, {{0.93f, 0.76f, 0.32f}, 1, 0.4f});
    }
}

void DrawPebbles(Canvas& canvas, const glm::vec2& middle, PracticeRandom& random)
{
    for (int i = 0; i < 7; ++i)
    {
        glm::vec2 place = middle + 0.3f * GetDirection(random.Between(0, TwoPi)) * random.Between(0.1f, 1);
        float radius = random.Between(0.02f, 0.055f);
        DrawStone(canvas, place, radius, glm::vec3(0.72f, 0.68f, 0.60f) * random.Between(0.8f, 1.1f),
                  random.Between(0, TwoPi));
    }
}

void DrawFallenPetals(Canvas& canvas, const glm::vec2& middle, PracticeRandom& random)
{
    for (int i = 0; i < 26; ++i)
    {
        glm::vec2 place = middle + 0.38f * GetDirection(random.Between(0, TwoPi)) * std::sqrt(random.Between(0, 1));
        canvas.Dab(place, GetDirection(random.Between(0, TwoPi)) * 0.02f, 0.011f,
                   {glm::vec3(0.96f, 0.74f, 0.74f) * random.Between(0.9f, 1.03f), 0.9f, 0.4f});
    }
}
}

Canvas PaintDetails()
{
    constexpr glm::vec3 white(0.97f, 0.95f, 0.88f), violet(0.66f, 0.56f, 0.80f), yellow(0.96f, 0.84f, 0.42f);
    // Transparent parts have the colour of grass, which shows through at the edges of what is drawn.
    Canvas canvas({4, 4}, PixelsPerUnit, glm::vec4(MeadowColours[1], 0));
    PracticeRandom random(15);
    for (int row = 0; row < 4; ++row)
    {
        glm::vec2 middle(0.5f, float(row) + 0.5f);
        constexpr std::array flowers = {white, yellow, violet, white};
        DrawFlowers(canvas, middle, flowers[size_t(row)], random);
        DrawTuft(canvas, middle + glm::vec2(1, 0.1f), random.Between(0.22f, 0.34f), random);
        DrawPebbles(canvas, middle + glm::vec2(2, 0), random);
        DrawFallenPetals(canvas, middle + glm::vec2(3, 0), random);
    }
    return canvas;
}
