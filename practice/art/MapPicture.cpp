/*
 * Draws a map seen from above, with the colours of the land below, the models on it and blank
 * paper far from the middle. DrawMap first builds Things, which rasterises the triangles into a
 * finer grid that keeps the highest point. Then it goes through the pixels, takes the land's
 * colour, lets Things cover it and fades the result into paper. Both sides must use the same scale
 * and the same direction, x to the right and z upwards, or models drift off their ground.
 */
#include "practice/art/MapPicture.h"

#include "practice/art/Light.h"
#include "practice/art/Noise.h"
#include "practice/art/Triangle.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int Size = 512;
constexpr float Known = 96; // from the middle; farther away the paper is empty
constexpr glm::vec3 Paper(0.90f, 0.84f, 0.70f);

glm::vec3 GetLandColour(const Land& land, const glm::vec2& position, float pixelsPerUnit)
{
    constexpr glm::vec3 grass(0.55f, 0.66f, 0.34f), sand(0.93f, 0.83f, 0.60f), earth(0.80f, 0.64f, 0.44f),
        stone(0.86f, 0.82f, 0.72f), rock(0.55f, 0.52f, 0.46f), shallow(0.56f, 0.78f, 0.76f), deep(0.32f, 0.55f, 0.66f);
    // At the border itself the share is 0.5, and it is full half a pixel further in. With one
    // pixel per unit, 0.25 inside gives 0.75.
    auto cover = [=](glm::vec3& colour, const glm::vec3& with, float inside) // across one pixel
    { colour = glm::mix(colour, with, glm::clamp(inside * pixelsPerUnit + 0.5f, 0.0f, 1.0f)); };
    const glm::vec3 normal = land.GetNormal(position);
    // The colour fades to black beyond the cave's edge. This returns early, so paving, sun and
    // water play no part in caves.
    if (land.GetLampLight) // a cave: what is not lit is rock
    {
        glm::vec3 floor = rock;
        cover(floor, earth, land.GetPath(position));
        const glm::vec3 light = land.GetLampLight({position.x, land.GetHeight(position), position.y}, normal);
        return floor * (0.25f + 1.2f * light) * glm::clamp(land.GetShore(position) * pixelsPerUnit + 0.5f, 0.0f, 1.0f);
    }
    glm::vec3 colour = glm::mix(sand, grass, glm::smoothstep(1.0f, 3.5f, land.GetShore(position)));
    colour = glm::mix(rock, colour, glm::smoothstep(0.62f, 0.82f, normal.y));
    // Later layers hide earlier ones: the path covers rock and grass, and paving covers the path.
    cover(colour, earth, land.GetPath(position));
    cover(colour, stone, land.GetPaving(position));
    colour *= 0.72f + 0.55f * std::max(glm::dot(normal, MorningLight::ToSun), 0.0f);
    const float depth = land.GetWaterHeight(position) - land.GetHeight(position);
    // Water comes after the sunlight, so the slope of the ground below does not shade it. From a
    // depth of 0.3 it hides the ground, and at 1.25 it is half shallow, half deep.
    return glm::mix(colour, glm::mix(shallow, deep, glm::smoothstep(0.3f, 2.2f, depth)),
                    glm::smoothstep(0.0f, 0.3f, depth));
}

// What stands on the land, finer than the picture. The highest is seen.
class Things
{
public:
    Things(std::span<const SceneThing> things, float pixelsPerUnit)
        : PixelsPerUnit(pixelsPerUnit), Margin(std::max(0, Size / 2 - int(Known * pixelsPerUnit)))
    {
        for (const SceneThing& thing : things)
        {
            for (size_t i = 0; i + 2 < thing.Mesh->Indices.size(); i += 3)
            {
                Add(thing, i);
            }
        }
    }

    // Over that colour of the land.
    glm::vec3 Cover(const glm::ivec2& pixel, const glm::vec3& land) const
    {
        const glm::ivec2 corner = (pixel - Margin) * Fine;
        // The grid leaves out the margin, and pixels there show bare land.
        if (glm::min(corner.x, corner.y) < 0 || glm::max(corner.x, corner.y) >= Side)
        {
            return land;
        }
        glm::vec3 sum(0);
        for (int i = 0; i < Fine * Fine; ++i)
        {
            const Point& point = Points[size_t((corner.y + i / Fine) * Side + corner.x + i % Fine)];
            // Empty points count as land, which softens the outlines: a pixel with 4 of its 16
            // points covered shows a quarter of the model.
            sum += point.Height > Nothing ? point.Colour : land;
        }
        return sum / float(Fine * Fine);
    }

private:
    static constexpr float Nothing = -1e9f;
    static constexpr int Fine = 4;

    struct Point
    {
        float Height = Nothing;
        glm::vec3 Colour{};
    };

    void Add(const SceneThing& thing, size_t first)
    {
        const PracticeMesh& mesh = *thing.Mesh;
        std::array<glm::vec2, 3> corners, coordinates;
        std::array<float, 3> heights;
        glm::vec3 light(0);
        for (size_t i = 0; i < 3; ++i)
        {
            const size_t vertex = mesh.Indices[first + i];
            const glm::vec3 place = thing.Place * glm::vec4(mesh.Positions[vertex], 1);
            // Rows grow downwards, hence -z. The middle of the picture, less the margin, is the
            // origin, and Fine scales pixels to grid points.
            corners[i] = (glm::vec2(place.x, -place.z) * PixelsPerUnit + float(Size / 2 - Margin)) * float(Fine);
            coordinates[i] = mesh.TextureCoordinates[vertex];
            heights[i] = place.y;
            // The light is averaged over the triangle, so each one is lit evenly.
            light += UnpackColour(mesh.Colours[vertex]) / 3.0f;
        }
        ForEachPixelIn(corners, Side,
                       [&](const glm::ivec2& pixel, float a, float b)
                       {
                           const glm::vec4& texel = thing.Texture->Get(Blend(coordinates, a, b));
                           const float height = Blend(heights, a, b);
                           Point& point = Points[size_t(pixel.y * Side + pixel.x)];
                           // Transparent texels leave holes through which lower things show. At
                           // equal height the earlier triangle stays.
                           if (texel.a > 0.5f && height > point.Height)
                           {
                               point = {height, glm::vec3(texel) * light * 1.25f};
                           }
                       });
    }

    float PixelsPerUnit;
    // Members are initialised in this order, and each needs the one before: Side needs Margin,
    // Points needs Side. At one pixel per unit the margin is 256 - 96 = 160 and Side (512 - 320) *
    // 4 = 768; at a reach of 48 there is no margin and Side is 2048.
    int Margin, Side = (Size - 2 * Margin) * Fine;
    std::vector<Point> Points = std::vector<Point>(size_t(Side) * size_t(Side));
};
}

PracticeImage DrawMap(const Land& land, std::span<const SceneThing> things, float reach)
{
    constexpr float unknown = 150;
    // The reach is half the picture's width in units and must not be 0.
    const float pixelsPerUnit = Size / (2 * reach);
    const Things standing(things, pixelsPerUnit);
    PracticeImage map(Size, Size);
    for (int i = 0; i < Size * Size; ++i)
    {
        const glm::ivec2 pixel(i % Size, i / Size);
        const glm::vec2 position =
            glm::vec2(float(pixel.x - Size / 2) + 0.5f, float(Size / 2 - pixel.y) - 0.5f) / pixelsPerUnit;
        // Noise shifts the distance by up to 14 times its value, so the edge is ragged. Without
        // it, 123 units from the middle gives 0.5.
        const float paper =
            glm::smoothstep(Known, unknown, glm::length(position) + 14 * Noise(position * 0.04f, Endless, 81));
        glm::vec3 colour = Paper * (1 + 0.05f * LayeredNoise(position * 0.1f, Endless, 3, 82));
        // Where the paper is complete, the costlier land colour is not worked out.
        if (paper < 1)
        {
            colour = glm::mix(standing.Cover(pixel, GetLandColour(land, position, pixelsPerUnit)), colour, paper);
        }
        map.Pixels[size_t(i)] = glm::vec4(colour, 1);
    }
    return map;
}
