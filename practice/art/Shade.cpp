/*
 * Works out how much sunlight the ground of a scene loses and lays that over it as a darkening
 * sheet. SunMask throws the triangles of the things along the light into a fine grid of covered
 * points; the constructor averages that grid into the alpha of Picture and then adds dark dabs
 * under the feet. Build reads the finished Picture to choose which cells need triangles, so all
 * painting is over once the constructor returns.
 */
#include "practice/art/Shade.h"

#include "practice/art/MeshBuilder.h"
#include "practice/art/Noise.h"
#include "practice/art/Triangle.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{
constexpr glm::vec3 Colour(0.07f, 0.11f, 0.13f);
constexpr uint32_t PixelsPerCell = 16;

// What the sun does not reach, finer than the picture.
class SunMask
{
public:
    SunMask(const Land& land, const ShadedArea& area) : Ground(land), Area(area), Size(area.Cells * PointsPerCell) {}

    void Add(const SceneThing& thing)
    {
        std::vector<glm::vec2> shadow;
        for (const glm::vec3& position : thing.Mesh->Positions)
        {
            shadow.push_back(Project(glm::vec3(thing.Place * glm::vec4(position, 1))));
        }
        // The first subset decides for the whole mesh, so a mesh needs at least one.
        bool isLeafy = thing.Mesh->Subsets[0].BlendMode == PracticeMesh::Blend::AlphaTest;
        const std::vector<uint16_t>& indices = thing.Mesh->Indices;
        for (size_t i = 0; i + 2 < indices.size(); i += 3)
        {
            std::array<glm::vec2, 3> corners, coordinates;
            for (size_t corner = 0; corner < 3; ++corner)
            {
                corners[corner] = shadow[indices[i + corner]];
                coordinates[corner] = thing.Mesh->TextureCoordinates[indices[i + corner]];
            }
            Fill(corners, coordinates, *thing.Texture, isLeafy);
        }
    }

    // Soft at its edges.
    float Get(const glm::vec2& place) const
    {
        // Averages 6 by 6 points. Those outside the grid count as lit because the divisor stays
        // 36: in the corner at (0, 0) at most 9 remain, which gives 0.25.
        constexpr int reach = 3;
        glm::ivec2 middle(place * float(PointsPerCell));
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
    glm::vec2 Project(const glm::vec3& position) const
    {
        const glm::vec3 sun = MorningLight::ToSun;
        glm::vec2 ground(position.x, position.z);
        // How far a shadow travels depends on the height of the surface where it lands, which is
        // not known yet. So each round takes the surface at the last guess and corrects the
        // landing place. On level ground the first round is already exact.
        for (int i = 0; i < 3; ++i)
        {
            float surface = std::max(Ground.GetHeight(ground), Ground.GetWaterHeight(ground));
            float above = std::max(position.y - surface, 0.0f);
            ground = glm::vec2(position.x, position.z) - glm::vec2(sun.x, sun.z) / sun.y * above;
        }
        return Area.GetPlace(ground) * float(PointsPerCell);
    }

    void Fill(const std::array<glm::vec2, 3>& corners, const std::array<glm::vec2, 3>& coordinates,
              const PracticeImage& texture, bool isLeafy)
    {
        ForEachPixelIn(corners, Size,
                       [&](const glm::ivec2& pixel, float a, float b)
                       {
                           uint8_t& covered = Covered[size_t(pixel.y * Size + pixel.x)];
                           // Points only go from lit to covered. A gap depends on the point alone,
                           // so it stays lit under however many leafy triangles, while a thing
                           // that is not leafy still covers it.
                           covered |= texture.Get(Blend(coordinates, a, b)).a > 0.5f &&
                                      !(isLeafy && !covered && IsGap(pixel.x, pixel.y));
                       });
    }

    // Crowns let spots of sunlight through.
    static bool IsGap(int x, int y)
    {
        return Noise(glm::vec2(float(x), float(y)) * (3.2f / PointsPerCell), Endless, 71) > 0.34f;
    }

    static constexpr int PointsPerCell = 32;
    const Land& Ground;
    const ShadedArea& Area;
    int Size;
    // Size has to be declared above this, as members are initialised in that order.
    std::vector<uint8_t> Covered = std::vector<uint8_t>(size_t(Size * Size));
};
}

GroundShade::GroundShade(const Land& land, const ShadedArea& area, std::span<const SceneThing> things)
    : Ground(land), Area(area), Picture({area.Cells, area.Cells}, PixelsPerCell, glm::vec4(Colour, 0))
{
    SunMask mask(land, area);
    // With lamp light the mask stays empty, and just the dabs under the feet remain.
    if (!land.GetLampLight)
    {
        std::ranges::for_each(things, [&](const SceneThing& thing) { mask.Add(thing); });
    }
    Picture.ForEachPixel([&](const glm::vec2& place, glm::vec4& pixel) { pixel.a = 0.55f * mask.Get(place); });
    for (const SceneThing& thing : things)
    {
        glm::vec2 foot = area.GetPlace({thing.Place[3].x, thing.Place[3].z});
        if (glm::all(glm::greaterThan(foot, glm::vec2(1))) && glm::all(glm::lessThan(foot, glm::vec2(area.Cells - 1))))
        {
            // In cells: a foot of 0.5 with cells of 1.5 gives 0.53.
            float radius = thing.FootRadius * 1.6f / area.CellSize;
            Picture.Dab(foot, {radius, 0}, radius, {Colour, 0.55f, 0.8f});
        }
    }
}

bool GroundShade::IsShaded(const glm::ivec2& cell) const
{
    // Tests 9 by 9 points, the borders of the cell included, so a shadow on a shared edge counts
    // for the cells on both sides.
    constexpr int points = 8;
    for (int i = 0; i < (points + 1) * (points + 1); ++i)
    {
        if (Picture.Sample(glm::vec2(cell) + glm::vec2(i % (points + 1), i / (points + 1)) / float(points)).a > 0.01f)
        {
            return true;
        }
    }
    return false;
}

PracticeMesh GroundShade::Build() const
{
    constexpr float aboveGround = 0.004f; // with more it is a dark line along the crests
    MeshBuilder mesh(ShadeTexture, PracticeMesh::Blend::Transparent, PracticeMesh::Cull::CounterClockwise);
    const int side = Area.Cells;
    for (int i = 0; i < (side + 1) * (side + 1); ++i)
    {
        glm::vec2 place(float(i % (side + 1)), float(i / (side + 1)));
        glm::vec2 position = Area.UpperLeft + Area.CellSize * glm::vec2(place.x, -place.y);
        mesh.Add(
            {{position.x, Ground.GetHeight(position) + aboveGround, position.y}, place / float(side), glm::vec3(1)});
    }
    for (int i = 0; i < side * side; ++i)
    {
        glm::ivec2 cell(i % side, i / side);
        if (IsShaded(cell)) // the others would only cost time
        {
            // The points of cells without shade are in the mesh too, so that this formula holds:
            // with 64 cells a side, cell (2, 1) has upper 67 and lower 132. Sixteen bits suffice
            // up to 255 cells a side.
            auto upper = uint16_t(cell.y * (side + 1) + cell.x), lower = uint16_t(upper + side + 1);
            mesh.AddTriangle(upper, uint16_t(upper + 1), lower);
            mesh.AddTriangle(uint16_t(upper + 1), uint16_t(lower + 1), lower);
        }
    }
    return mesh.Get();
}
