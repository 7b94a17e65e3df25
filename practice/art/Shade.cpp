#include "practice/art/Shade.h"

#include "practice/art/Landscape.h"
#include "practice/art/MeshBuilder.h"
#include "practice/art/Random.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{
constexpr int Side = 32;                // of the shaded square, in units
constexpr glm::vec2 UpperLeft(-15, 23); // smallest x, greatest z
constexpr glm::vec3 Colour(0.07f, 0.11f, 0.13f);
constexpr uint32_t PixelsPerUnit = 16;

// Where on the picture, in units.
glm::vec2 GetPlace(const glm::vec2& position)
{
    return {position.x - UpperLeft.x, UpperLeft.y - position.y};
}

float Cross(const glm::vec2& a, const glm::vec2& b)
{
    return a.x * b.y - a.y * b.x;
}

// What the sun does not reach, finer than the picture.
class SunMask
{
public:
    void Add(const ShadeCaster& caster)
    {
        std::vector<glm::vec2> shadow;
        for (const glm::vec3& position : caster.Mesh->Positions)
        {
            shadow.push_back(Project(glm::vec3(caster.Place * glm::vec4(position, 1))));
        }
        bool isLeafy = caster.Mesh->Subsets[0].BlendMode == PracticeMesh::Blend::AlphaTest;
        const std::vector<uint16_t>& indices = caster.Mesh->Indices;
        for (size_t i = 0; i + 2 < indices.size(); i += 3)
        {
            std::array<glm::vec2, 3> corners, coordinates;
            for (size_t corner = 0; corner < 3; ++corner)
            {
                corners[corner] = shadow[indices[i + corner]];
                coordinates[corner] = caster.Mesh->TextureCoordinates[indices[i + corner]];
            }
            Fill(corners, coordinates, *caster.Texture, isLeafy);
        }
    }

    // Soft at its edges.
    float Get(const glm::vec2& place) const
    {
        constexpr int reach = 3;
        glm::ivec2 middle(place * float(PointsPerUnit));
        glm::ivec2 low = glm::max(middle - reach, 0), high = glm::min(middle + reach, Size);
        int covered = 0;
        for (int y = low.y; y < high.y; ++y)
        {
            auto row = Covered.begin() + y * Size;
            covered = std::accumulate(row + low.x, row + high.x, covered);
        }
        return float(covered) / (4 * reach * reach);
    }

private:
    // Follows the light down to the ground.
    static glm::vec2 Project(const glm::vec3& position)
    {
        const glm::vec3 sun = MorningLight::ToSun;
        glm::vec2 ground(position.x, position.z);
        for (int i = 0; i < 3; ++i)
        {
            float surface = std::max(Landscape::GetHeight(ground), Landscape::WaterHeight);
            float above = std::max(position.y - surface, 0.0f);
            ground = glm::vec2(position.x, position.z) - glm::vec2(sun.x, sun.z) / sun.y * above;
        }
        return GetPlace(ground) * float(PointsPerUnit);
    }

    void Fill(const std::array<glm::vec2, 3>& corners, const std::array<glm::vec2, 3>& coordinates,
              const PracticeImage& texture, bool isLeafy)
    {
        glm::vec2 right = corners[1] - corners[0], down = corners[2] - corners[0];
        float area = Cross(right, down);
        glm::ivec2 low = glm::max(glm::ivec2(glm::min(corners[0], glm::min(corners[1], corners[2]))), 0);
        glm::ivec2 high = glm::min(glm::ivec2(glm::max(corners[0], glm::max(corners[1], corners[2]))) + 1, Size);
        for (int y = low.y; y < high.y; ++y)
        {
            for (int x = low.x; x < high.x; ++x)
            {
                glm::vec2 offset = glm::vec2(float(x) + 0.5f, float(y) + 0.5f) - corners[0];
                float a = Cross(offset, down) / area, b = Cross(right, offset) / area;
                if (a >= 0 && b >= 0 && a + b <= 1)
                {
                    glm::vec2 at = glm::fract(coordinates[0] + a * (coordinates[1] - coordinates[0]) +
                                              b * (coordinates[2] - coordinates[0]));
                    uint32_t column = uint32_t(at.x * float(texture.Width)),
                             row = uint32_t(at.y * float(texture.Height));
                    uint8_t& covered = Covered[y * Size + x];
                    covered |= texture.At(column, row).a > 0.5f && !(isLeafy && !covered && IsGap(x, y));
                }
            }
        }
    }

    // Crowns let spots of sunlight through.
    static bool IsGap(int x, int y)
    {
        return Noise(glm::vec2(float(x), float(y)) * (3.2f / PointsPerUnit), Endless, 71) > 0.34f;
    }

    static constexpr int PointsPerUnit = 32, Size = Side * PointsPerUnit;
    std::vector<uint8_t> Covered = std::vector<uint8_t>(Size * Size);
};
}

Canvas PaintShade(std::span<const ShadeCaster> casters)
{
    Canvas canvas({Side, Side}, PixelsPerUnit, glm::vec4(Colour, 0));
    SunMask mask;
    for (const ShadeCaster& caster : casters)
    {
        mask.Add(caster);
    }
    canvas.ForEachPixel([&](const glm::vec2& place, glm::vec4& pixel) { pixel.a = 0.55f * mask.Get(place); });
    for (const ShadeCaster& caster : casters)
    {
        glm::vec2 foot = GetPlace({caster.Place[3].x, caster.Place[3].z});
        if (glm::all(glm::greaterThan(foot, glm::vec2(1))) && glm::all(glm::lessThan(foot, glm::vec2(Side - 1))))
        {
            float radius = caster.FootRadius * 1.6f;
            canvas.Dab(foot, {radius, 0}, radius, {Colour, 0.55f, 0.8f});
        }
    }
    return canvas;
}

PracticeMesh BuildShade()
{
    constexpr float aboveGround = 0.004f; // with more it is a dark line along the crests
    MeshBuilder mesh(ShadeTexture, PracticeMesh::Blend::Transparent, PracticeMesh::Cull::CounterClockwise);
    for (int i = 0; i < (Side + 1) * (Side + 1); ++i)
    {
        glm::vec2 place(float(i % (Side + 1)), float(i / (Side + 1)));
        glm::vec2 position(UpperLeft.x + place.x, UpperLeft.y - place.y);
        mesh.Add({{position.x, Landscape::GetHeight(position) + aboveGround, position.y},
                  place / float(Side),
                  glm::vec3(1)});
    }
    mesh.AddSheet(0, Side, Side);
    return mesh.Get();
}

float GetLightIn(const Canvas& shade, const glm::vec2& position)
{
    return 1 - shade.Sample(GetPlace(position)).a;
}
