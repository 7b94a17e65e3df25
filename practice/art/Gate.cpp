/*
 * Paints one square texture and builds two models from it, a gate and a stone lantern. The
 * rectangles at the top tie the halves together: PaintGateTexture fills them with colour, and the
 * mesh code maps its boxes, tubes and quads to the same rectangles, so moving one moves both paint
 * and mapping. GateBuilder gathers its parts in one MeshBuilder. Its roof, eaves and ridge take
 * their places from GetRoofPoint, so a change of the roof's curve carries them along.
 */
#include "practice/art/Gate.h"

#include "practice/art/Canvas.h"
#include "practice/land/Angles.h"
#include "practice/land/Random.h"

#include <cmath>

namespace
{
// Parts of the texture.
constexpr TextureArea Wood{{0.01f, 0.01f}, {0.24f, 0.99f}};
constexpr TextureArea Tiles{{0.27f, 0.01f}, {0.99f, 0.48f}};
constexpr TextureArea Stone{{0.27f, 0.52f}, {0.49f, 0.73f}};
constexpr TextureArea Gold{{0.27f, 0.77f}, {0.49f, 0.98f}};
constexpr TextureArea Sign{{0.52f, 0.52f}, {0.98f, 0.73f}};
constexpr TextureArea Paper{{0.52f, 0.77f}, {0.73f, 0.98f}};

constexpr glm::vec3 DarkRed(0.55f, 0.19f, 0.13f), Red(0.78f, 0.30f, 0.20f);

// Colours the area and a rim of 0.012 around it, about 6 of the 512 pixels, so that blending at
// the border does not pull in the base colour. The gaps between the areas are at least 0.03 wide,
// so two rims, 0.024 together, do not meet.
void Fill(Canvas& canvas, const TextureArea& area, const glm::vec3& colour)
{
    canvas.ForEachPixel(
        [&](const glm::vec2& position, glm::vec4& pixel)
        {
            glm::vec2 margin(0.012f);
            if (glm::all(glm::greaterThan(position, area.Low - margin)) &&
                glm::all(glm::lessThan(position, area.High + margin)))
            {
                pixel = glm::vec4(colour, 1);
            }
        });
}

// Fine strokes in one direction.
void Streak(Canvas& canvas, const TextureArea& area, const glm::vec2& along, const glm::vec3& low,
            const glm::vec3& high, int count, PracticeRandom& random)
{
    for (int i = 0; i < count; ++i)
    {
        float across = random.Between(0, 1);
        canvas.Dab(area.At(across, random.Between(0, 1)), along * random.Between(0.5f, 1.5f), 0.003f,
                   {glm::mix(low, high, random.Between(0, 1)), 0.45f, 0.6f});
    }
}

void PaintTiles(Canvas& canvas)
{
    constexpr float columns = 22, rows = 6;
    canvas.ForEachPixel(
        [&](const glm::vec2& position, glm::vec4& pixel)
        {
            // The rim is given here in shares of the area: 0.02 of its width 0.72 and 0.03 of its
            // height 0.47 both come to about 0.014 of the texture.
            glm::vec2 inside = (position - Tiles.Low) / (Tiles.High - Tiles.Low);
            if (inside.x >= -0.02f && inside.x <= 1.02f && inside.y >= -0.03f && inside.y <= 1.03f)
            {
                pixel = glm::vec4(GetTileColour(inside.x * columns, inside.y * rows), 1);
            }
        });
}

// A rising sun over waves.
void PaintSign(Canvas& canvas)
{
    constexpr glm::vec3 gold(0.95f, 0.80f, 0.46f), dark(0.20f, 0.27f, 0.29f);
    Fill(canvas, Sign, gold);
    // Half the sign's size less 0.014, which is 0.216 by 0.091; what lies beyond keeps the gold of
    // Fill and forms the frame.
    glm::vec2 inner = (Sign.High - Sign.Low) * 0.5f - 0.014f, middle = Sign.At(0.5f, 0.5f);
    canvas.ForEachPixel(
        [&](const glm::vec2& position, glm::vec4& pixel)
        {
            glm::vec2 offset = position - middle;
            if (std::abs(offset.x) > inner.x || std::abs(offset.y) > inner.y)
            {
                return;
            }
            float sun = glm::distance(offset, glm::vec2(0, 0.02f));
            // The angle is measured from straight up. One radian holds 4.5 rays, and the added
            // 90.5 keeps the value positive for fmod and puts the middle of a ray at angle 0: 90.5
            // leaves 0.5, so ray is 0 there. The angle jumps straight below the sun, where waves
            // are drawn instead of rays.
            float ray = std::abs(std::fmod(std::atan2(offset.x, 0.02f - offset.y) * 4.5f + 90.5f, 1.0f) - 0.5f);
            float wave = 0.042f + 0.010f * std::cos(offset.x * 90);
            bool isGold = offset.y < 0.028f
                              ? sun < 0.040f || (sun > 0.052f && sun < 0.082f && ray < 0.22f)
                              : std::abs(offset.y - wave) < 0.005f || std::abs(offset.y - wave - 0.018f) < 0.004f;
            pixel = glm::vec4(isGold ? gold : dark, 1);
        });
}
}

// Half-round, the lower end of each over the next one.
glm::vec3 GetTileColour(float column, float row)
{
    float across = column - std::floor(column), down = row - std::floor(row);
    float round = std::sin(across * TwoPi / 2);
    float shade = 0.45f + 0.55f * round;
    // The upper quarter of a tile darkens towards 0.72, like the shadow of the one above: at row
    // 2.125 down is 0.125 and the factor 0.86.
    shade *= 0.72f + 0.28f * glm::smoothstep(0.0f, 0.25f, down);
    // Seeded by the tile's own numbers, so one tile has a single tone in all its pixels and gets
    // it again on the next call.
    shade *= PracticeRandom(uint32_t(std::floor(column)) * 31 + uint32_t(std::floor(row)) + 5).Between(0.86f, 1.1f);
    // The sixth power keeps the shine narrow: 0.10 at the crest, but 0.0125 a quarter of the way
    // across.
    return glm::vec3(0.42f, 0.62f, 0.62f) * shade + 0.10f * std::pow(round, 6.0f);
}

PracticeImage PaintGateTexture()
{
    Canvas canvas({1, 1}, 512, {0.5f, 0.45f, 0.4f, 1});
    // One generator runs through all the streaks, so changing a count or the order alters those
    // that follow.
    PracticeRandom random(200);
    Fill(canvas, Wood, glm::mix(DarkRed, Red, 0.6f));
    Streak(canvas, Wood, {0, 0.06f}, DarkRed, Red * 1.12f, 700, random);
    Fill(canvas, Stone, {0.74f, 0.71f, 0.64f});
    Streak(canvas, Stone, {0.012f, 0.004f}, {0.62f, 0.59f, 0.53f}, {0.86f, 0.83f, 0.75f}, 500, random);
    Fill(canvas, Gold, {0.90f, 0.72f, 0.38f});
    Streak(canvas, Gold, {0.02f, 0}, {0.76f, 0.56f, 0.26f}, {1, 0.88f, 0.58f}, 260, random);
    Fill(canvas, Paper, {1, 0.86f, 0.56f});
    Streak(canvas, Paper, {0, 0.05f}, {1, 0.74f, 0.42f}, {1, 0.96f, 0.78f}, 160, random);
    // Neither model below uses this area. The header offers it to others, so it has to stay where
    // the header says.
    Fill(canvas, WeatheredWood, {0.56f, 0.47f, 0.37f});
    Streak(canvas, WeatheredWood, {0.05f, 0}, {0.44f, 0.36f, 0.28f}, {0.72f, 0.63f, 0.51f}, 260, random);
    // These two set their pixels outright and come last, so they cover strokes that ran into their
    // areas from the neighbours.
    PaintTiles(canvas);
    PaintSign(canvas);
    return canvas.GetPicture();
}

namespace
{
constexpr float PillarX = 1.70f, BeamY = 2.90f, RoofY = BeamY + 0.43f; // a man passes

class GateBuilder
{
public:
    PracticeMesh Build()
    {
        for (float side : {-1.0f, 1.0f})
        {
            AddPillar(side * PillarX);
            // The hook ends 0.34 above the lantern's middle, at BeamY - 0.08, which is inside the
            // lower beam, whose underside is at BeamY - 0.11.
            AddLantern({side * (PillarX - 0.53f), BeamY - 0.42f, -0.05f});
        }
        AddBeam({0, BeamY, 0}, {PillarX + 0.55f, 0.11f, 0.12f});
        AddBeam({0, BeamY + 0.42f, 0}, {PillarX + 0.30f, 0.09f, 0.11f});
        // The sign hangs on the -z side alone. Its back at -0.10 lies within both beams, whose
        // faces are at -0.12 and -0.11, so no gap shows behind it.
        Mesh.AddBox({{-0.55f, BeamY + 0.06f, -0.17f}, {0.55f, BeamY + 0.40f, -0.10f}}, Sign, {glm::vec3(1), 1, 1});
        AddRoof(-1);
        AddRoof(1);
        AddRidge();
        return Mesh.Get();
    }

private:
    void AddPillar(float x)
    {
        // The foot goes down to -0.6, so that ground a little lower than the gate's origin leaves
        // no gap under it. The pillar starts at 0.28, inside the foot's top at 0.30.
        Mesh.AddBox({{x - 0.28f, -0.6f, -0.28f}, {x + 0.28f, 0.30f, 0.28f}, 0.86f}, Stone, {glm::vec3(1), 0.85f, 1});
        std::array joints = {MeshBuilder::Joint{{x, 0.28f, 0}, 0.155f, {glm::vec3(1), 0.8f, 1}},
                             MeshBuilder::Joint{{x, 1.6f, 0}, 0.145f, {glm::vec3(1), 0.9f, 1}},
                             MeshBuilder::Joint{{x, BeamY - 0.2f, 0}, 0.14f, {glm::vec3(1), 0.7f, 0.7f}},
                             MeshBuilder::Joint{{x, RoofY + 0.15f, 0}, 0.135f, {glm::vec3(1), 0.4f, 0.15f}}};
        Mesh.AddTube(joints, 12, Wood, 4.0f);
        Mesh.AddBox({{x - 0.18f, 0.30f, -0.18f}, {x + 0.18f, 0.38f, 0.18f}}, Gold, {glm::vec3(1), 0.9f, 1});
    }

    void AddBeam(const glm::vec3& middle, const glm::vec3& half)
    {
        Mesh.AddBox({middle - half, middle + half}, Wood, {glm::vec3(0.95f), 0.75f, 0.55f});
        for (float side : {-1.0f, 1.0f})
        {
            // The caps sit astride the beam's ends and are 0.02 larger in height and depth, so no
            // two faces share a plane and flicker. At the lower beam they run from 2.205 to 2.295.
            glm::vec3 end = middle + glm::vec3(side * half.x, 0, 0), cap(0.045f, half.y + 0.02f, half.z + 0.02f);
            Mesh.AddBox({end - cap, end + cap}, Gold, {glm::vec3(1), 0.9f, 0.8f});
        }
    }

    // It glows by itself.
    void AddLantern(const glm::vec3& middle)
    {
        constexpr glm::vec3 up(0, 1, 0);
        MeshBuilder::Paint glow{glm::vec3(2.2f), 1, 1}, dark{glm::vec3(0.6f), 0.6f, 0.6f};
        std::array joints = {MeshBuilder::Joint{middle - up * 0.17f, 0.075f, glow},
                             MeshBuilder::Joint{middle - up * 0.09f, 0.135f, glow},
                             MeshBuilder::Joint{middle + up * 0.05f, 0.140f, glow},
                             MeshBuilder::Joint{middle + up * 0.15f, 0.080f, glow}};
        Mesh.AddTube(joints, 10, Paper, 0.5f);
        // The two plates are a little wider than the tube where it ends, 0.085 against 0.080 above
        // and 0.08 against 0.075 below, and hide its ends.
        Mesh.AddBox({middle + glm::vec3(-0.085f, 0.14f, -0.085f), middle + glm::vec3(0.085f, 0.18f, 0.085f)}, Gold,
                    dark);
        Mesh.AddBox({middle + glm::vec3(-0.08f, -0.20f, -0.08f), middle + glm::vec3(0.08f, -0.16f, 0.08f)}, Gold, dark);
        Mesh.AddBox({middle + glm::vec3(-0.01f, 0.17f, -0.01f), middle + glm::vec3(0.01f, 0.34f, 0.01f)}, Gold, dark);
    }

    // A point of the roof: across from -1 to 1, down from the ridge from 0 to 1. Its corners turn upwards.
    static glm::vec3 GetRoofPoint(float across, float down, float side)
    {
        // The power keeps the middle nearly level: at the eaves the lift is 0.42 in a corner but
        // 0.037 halfway to it. The absolute value is needed because a negative base with the power
        // 3.5 gives no number.
        float lift = 0.42f * std::pow(std::abs(across), 3.5f) * (0.35f + 0.65f * down);
        // Steep at the ridge and flatter below: the slope goes from 0.78 to 0.18, and the whole
        // fall is 0.48. Callers also ask slightly outside the ranges, for normals and for the
        // ridge's overhang.
        float fall = 0.78f * down - 0.30f * down * down;
        return {across * (PillarX + 0.60f + 0.22f * down), RoofY + 0.55f - fall + lift, side * down * 0.95f};
    }

    void AddRoof(float side)
    {
        constexpr int columns = 12, rows = 4;
        for (int i = 0; i < columns * rows; ++i)
        {
            std::array<MeshBuilder::Vertex, 4> above, below;
            for (size_t corner = 0; corner < 4; ++corner)
            {
                float column = float(i % columns + int(corner % 2)) / columns,
                      row = float(i / columns + int(corner / 2)) / rows;
                // Turning the columns round with the side makes one slope the other after half a
                // turn, not its mirror image. The corners thus keep their direction on both
                // slopes, which the culling depends on.
                float across = (column * 2 - 1) * -side;
                glm::vec3 position = GetRoofPoint(across, row, side);
                glm::vec3 normal = GetRoofNormal(across, row, side);
                // The tile area is spread once over a slope, so the slope shows its 22 columns and
                // 6 rows of tiles.
                above[corner] = {position, Tiles.At(column, row), Illuminate({glm::vec3(1.08f), 1, 1}, normal)};
                // The underside, whose corners go round the other way.
                below[corner ^ 1] = {position - glm::vec3(0, 0.07f, 0), Wood.At(row, column),
                                     Illuminate({glm::vec3(0.8f), 0.55f, 0}, -normal)};
            }
            Mesh.AddQuad(above);
            Mesh.AddQuad(below);
        }
        AddEaves(side);
    }

    static glm::vec3 GetRoofNormal(float across, float down, float side)
    {
        // The normal comes from the differences between points 0.02 to either side. For side 1 the
        // cross product points down, so it is turned up at the end.
        constexpr float step = 0.02f;
        glm::vec3 along = GetRoofPoint(across + step, down, side) - GetRoofPoint(across - step, down, side);
        glm::vec3 downwards = GetRoofPoint(across, down + step, side) - GetRoofPoint(across, down - step, side);
        glm::vec3 normal = glm::normalize(glm::cross(along, downwards));
        return normal.y < 0 ? -normal : normal;
    }

    // Gold along the roof's lower edge.
    void AddEaves(float side)
    {
        // The tube's middle lies 0.03 below the tiles and its radius is 0.045, so it closes the
        // gap of 0.07 between tiles and underside.
        std::array<MeshBuilder::Joint, 13> joints;
        for (size_t i = 0; i < joints.size(); ++i)
        {
            // Thirteen joints from -1 to 1 fall on the edges of the roof's 12 columns, so the tube
            // follows the same straight pieces. Change both numbers together.
            float across = float(i) / 6 - 1;
            joints[i] = {GetRoofPoint(across, 1, side) - glm::vec3(0, 0.03f, 0), 0.045f, {glm::vec3(1), 0.9f, 0.9f}};
        }
        Mesh.AddTube(joints, 6, Gold, 8.0f);
    }

    void AddRidge()
    {
        std::array<MeshBuilder::Joint, 13> joints;
        for (size_t i = 0; i < joints.size(); ++i)
        {
            float across = (float(i) / 6 - 1) * 1.04f;
            // With down at 0 both slopes meet at z 0, so either side would give the same line. It
            // covers the seam and sticks out by 4 percent.
            joints[i] = {GetRoofPoint(across, 0, 1) + glm::vec3(0, 0.04f, 0), 0.085f, {glm::vec3(0.9f), 1, 1}};
        }
        Mesh.AddTube(joints, 8, Tiles, 8.0f);
        for (float side : {-1.0f, 1.0f})
        {
            glm::vec3 end = GetRoofPoint(side * 1.04f, 0, 1) + glm::vec3(0, 0.06f, 0), half(0.10f);
            Mesh.AddBox({end - half, end + half, 0.5f}, Gold, {glm::vec3(1), 1, 1});
        }
    }

    MeshBuilder Mesh{GateTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::CounterClockwise};
};
}

PracticeMesh BuildGate()
{
    return GateBuilder().Build();
}

PracticeMesh BuildStoneLantern()
{
    MeshBuilder mesh(GateTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::CounterClockwise);
    MeshBuilder::Paint stone{glm::vec3(1), 0.9f, 1}, shaded{glm::vec3(0.9f), 0.6f, 0.3f}, glow{glm::vec3(2.2f), 1, 1};
    // A square block around the upright axis, whose top is topScale times as wide as its foot. The
    // blocks are stacked, with low equal to the high of the one before.
    auto add = [&](float low, float high, float half, float topScale, const TextureArea& area, const auto& paint) {
        mesh.AddBox({{-half, low, -half}, {half, high, half}, topScale}, area, paint);
    };
    add(-0.2f, 0.10f, 0.24f, 0.90f, Stone, stone);
    add(0.10f, 0.58f, 0.11f, 0.80f, Stone, stone);
    add(0.58f, 0.68f, 0.20f, 1.10f, Stone, stone);
    add(0.68f, 0.90f, 0.13f, 1.00f, Paper, glow);
    // Posts at the corners of the glowing block: they reach from 0.11 to 0.17, so its corners at
    // 0.13 are inside them.
    for (float x : {-0.14f, 0.14f})
    {
        for (float z : {-0.14f, 0.14f})
        {
            mesh.AddBox({{x - 0.03f, 0.68f, z - 0.03f}, {x + 0.03f, 0.90f, z + 0.03f}}, Stone, shaded);
        }
    }
    // The parts of the roof end where the next ones begin: a narrow ledge would be a dashed line.
    add(0.90f, 0.96f, 0.29f, 0.93f, Stone, stone);
    // The widths meet: 0.29 * 0.93 is about 0.27, where this one begins, and 0.27 * 0.18 is about
    // 0.05, where the next does.
    add(0.96f, 1.12f, 0.27f, 0.18f, Stone, stone);
    add(1.12f, 1.22f, 0.05f, 0.60f, Stone, stone);
    return mesh.Get();
}
