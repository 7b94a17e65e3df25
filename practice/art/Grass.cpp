/*
 * Paints the grass texture and scatters tufts over a rectangle of the land, gathered in one mesh.
 * GrowGrass tries random places and keeps one with the chance that GetDensity gives. AddTuft then
 * roots three crossed cards on the drawn ground and tints them with the map's own light. One
 * seeded generator decides places, chances and shapes, so the same plan on the same land gives the
 * same grass.
 */
#include "practice/art/Grass.h"

#include "practice/art/MeshBuilder.h"
#include "practice/art/Noise.h"
#include "practice/land/Random.h"

#include <cmath>

namespace
{
// The texture: blades on the left, blades with flowers on the right.
constexpr TextureArea Kinds[] = {{{0.03f, 0.02f}, {0.47f, 0.98f}}, {{0.53f, 0.02f}, {0.97f, 0.98f}}};

void PaintBlades(Canvas& canvas, float left, int count, PracticeRandom& random)
{
    for (int i = 0; i < count; ++i)
    {
        float foot = random.Between(0.30f, 0.70f), height = random.Between(0.45f, 0.85f);
        float tip = foot + (foot - 0.5f) * 0.9f + random.Between(-0.12f, 0.12f);
        float brightness = random.Between(0.72f, 1.0f);
        canvas.Blade({left + foot, 0.99f}, {left + std::clamp(tip, 0.08f, 0.92f), 0.98f - height}, 0.022f,
                     {glm::vec3(0.86f, 0.92f, 0.50f) * brightness, 1, 0.25f});
    }
}

void PaintFlowers(Canvas& canvas, float left, PracticeRandom& random)
{
    for (int i = 0; i < 7; ++i)
    {
        float across = random.Between(0.2f, 0.8f);
        glm::vec2 middle(left + across, random.Between(0.14f, 0.45f));
        // Stems draw together towards the middle of the tuft: a flower at 0.2 has its foot at
        // 0.38. The stem comes first, so the petals cover its end.
        canvas.Blade({left + glm::mix(across, 0.5f, 0.6f), 0.99f}, middle, 0.010f, {{0.60f, 0.70f, 0.36f}, 1, 0.3f});
        for (int petal = 0; petal < 5; ++petal)
        {
            // A fifth of a full turn for each petal.
            float angle = float(petal) * 1.2566f;
            glm::vec2 out = glm::vec2(std::cos(angle), std::sin(angle)) * 0.030f;
            canvas.Dab(middle + out, out, 0.022f, {glm::vec3(1.0f, 0.97f, 0.88f) * random.Between(0.9f, 1), 1, 0.2f});
        }
        canvas.Dab(middle, {0.016f, 0}, 0.016f, {{0.96f, 0.76f, 0.30f}, 1, 0.3f});
    }
}

// How likely grass is, from 0 to 1: at the edges of what people walk on, and here and there in the meadow.
float GetDensity(const Land& land, float bareRadius, const glm::vec2& position)
{
    // Above 0 on a path or within the bare circle, and falling with the distance from them. Even
    // with a radius of 0 nothing grows closer than 0.15 to the origin.
    float trodden = std::max(land.GetPath(position), bareRadius - glm::length(position));
    if (trodden > -0.15f || land.GetShore(position) < 3)
    {
        return 0;
    }
    float meadow = glm::smoothstep(0.1f, 0.6f, Noise(position * 0.45f, Endless, 91));
    // The result is at most 0.5. A place 0.5 outside the bare circle, with no path near and no
    // meadow noise, gets 0.35 * 0.896, about 0.31.
    return std::max(0.35f * glm::smoothstep(-1.3f, -0.3f, trodden), 0.5f * meadow);
}

glm::vec3 GetLight(const PracticeMap& map, const GroundShade& shade, const glm::vec2& position)
{
    // The nearest point of the map; rows count from the highest z downwards. The position must lie
    // on the map, as nothing here checks it.
    uint32_t column = uint32_t((position.x - map.GetX(0)) / map.CellSize + 0.5f);
    uint32_t row = uint32_t((map.GetZ(0) - position.y) / map.CellSize + 0.5f);
    const float left = std::max(shade.GetLight(position), 0.6f); // the tips reach out of the shade
    return UnpackColour(map.GetPoint(row, column).Colour) * 1.1f * left;
}

// The ground as it is drawn: two triangles in each cell.
float GetGround(const PracticeMap& map, const glm::vec2& position)
{
    // The smooth height of the land would let tufts float or sink between the points, so this
    // follows the drawn triangles. The position needs a point beyond it in both directions.
    glm::vec2 place = glm::vec2(position.x - map.GetX(0), map.GetZ(0) - position.y) / map.CellSize;
    glm::vec2 share = glm::fract(place);
    uint32_t row = uint32_t(place.y), column = uint32_t(place.x);
    auto height = [&](uint32_t down, uint32_t right) { return map.GetPoint(row + down, column + right).Height; };
    float upperRight = height(0, 1), lowerLeft = height(1, 0);
    // The diagonal runs from the upper right to the lower left corner. With heights 0 at the
    // corner, 1 at the right and 2 below, the share (0.25, 0.5) gives 1.25.
    if (share.x + share.y < 1)
    {
        float corner = height(0, 0);
        return corner + (upperRight - corner) * share.x + (lowerLeft - corner) * share.y;
    }
    float corner = height(1, 1);
    return corner + (lowerLeft - corner) * (1 - share.x) + (upperRight - corner) * (1 - share.y);
}

// Three cards that cross each other, rooted along the slope.
void AddTuft(MeshBuilder& mesh, const PracticeMap& map, const glm::vec2& middle, const glm::vec3& light, float scale,
             PracticeRandom& random)
{
    auto root = [&](const glm::vec2& position)
    { return glm::vec3(position.x, GetGround(map, position) - 0.03f, position.y); };
    // The comparison serves as the index: about one tuft in six has flowers.
    const TextureArea& area = Kinds[random.Next() % 6 == 0];
    float size = random.Between(0.16f, 0.30f) * scale, turn = random.Between(0, 3);
    // Steps of 1.05 are close to a third of half a turn, so the cards are spread evenly and one of
    // them shows from any side.
    for (int card = 0; card < 3; ++card, turn += 1.05f)
    {
        glm::vec2 side = glm::vec2(std::cos(turn), std::sin(turn)) * size;
        glm::vec3 left = root(middle - side), right = root(middle + side), up(0, size * 1.7f, 0);
        mesh.AddQuad({MeshBuilder::Vertex{left + up, area.At(0, 0), light},
                      MeshBuilder::Vertex{right + up, area.At(1, 0), light},
                      MeshBuilder::Vertex{left, area.At(0, 1), light * 0.62f},
                      MeshBuilder::Vertex{right, area.At(1, 1), light * 0.62f}});
    }
}
}

PracticeImage PaintGrassTexture()
{
    // The transparent ground has the colour of grass, so that the blades' edges do not blend into
    // a dark rim.
    Canvas canvas({2, 1}, 128, {0.62f, 0.68f, 0.38f, 0});
    PracticeRandom random(300);
    PaintBlades(canvas, 0, 46, random);
    PaintBlades(canvas, 1, 26, random);
    // After the blades, so that the flowers lie over them.
    PaintFlowers(canvas, 1, random);
    return canvas.GetPicture();
}

PracticeMesh GrowGrass(const GrassPlan& plan, const Land& land, const PracticeMap& map, const GroundShade& shade)
{
    // No culling, because the cards are single faces seen from both sides.
    MeshBuilder mesh(GrassTexture, PracticeMesh::Blend::AlphaTest, PracticeMesh::Cull::None);
    PracticeRandom random(301 + plan.Seed);
    // Attempts counts tries, not tufts: with a density of 0.5 at most, about half of them can
    // succeed.
    for (int i = 0; i < plan.Attempts; ++i)
    {
        glm::vec2 position = random.Within(plan.Low, plan.High);
        if (random.Between(0, 1) < GetDensity(land, plan.BareRadius, position))
        {
            AddTuft(mesh, map, position, GetLight(map, shade, position), plan.Size, random);
        }
    }
    return mesh.Get();
}
