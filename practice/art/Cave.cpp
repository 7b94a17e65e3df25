/*
 * Builds the cave as a scene of four meshes: rocks, works, a sunbeam and the daylight at the
 * gallery's end. The shape comes from CaveLand: its outline is traced for the walls and spikes,
 * its heights carry many of the props, and its light goes into the colours of rocks and works.
 * PlanCave runs the builders and places each mesh once. The random generators start from fixed
 * seeds and are handed on by reference, so the order of the calls decides what the cave looks
 * like.
 */
#include "practice/art/Cave.h"

#include "practice/art/CaveLand.h"
#include "practice/art/Noise.h"
#include "practice/art/Props.h"
#include "practice/art/Rocks.h"
#include "practice/land/Angles.h"

#include <algorithm>

using namespace Props;
using CaveLand::Fires, CaveLand::Jade;

namespace
{
glm::vec3 OnGround(const glm::vec2& place, float height = 0)
{
    return {place.x, CaveLand::GetHeight(place) + height, place.y};
}

// Towards the middle of the hall.
glm::vec2 GetInwards(const glm::vec2& place)
{
    constexpr float step = 0.3f;
    // The difference across 0.6 units on each axis gives the direction in which GetInside grows
    // fastest. Where both are 0, there is no direction to normalize.
    const auto slope = [&](const glm::vec2& offset)
    { return CaveLand::GetInside(place + offset) - CaveLand::GetInside(place - offset); };
    return glm::normalize(glm::vec2(slope({step, 0}), slope({0, step})));
}

// Where the floor ends, clockwise as seen from above.
std::vector<glm::vec2> FindOutline()
{
    constexpr float step = 0.85f;
    std::vector<glm::vec2> outline;
    glm::vec2 place(0, 0);
    // The origin must lie in the hall. From there it goes along z in steps of 0.1 until it has
    // just reached or crossed the edge.
    while (CaveLand::GetInside(place) > 0)
    {
        place.y += 0.1f;
    }
    // The ring is closed when it comes within a step of its start. It needs four points first,
    // because the second may itself lie that close and would end the walk.
    do
    {
        outline.push_back(place);
        const glm::vec2 inwards = GetInwards(place);
        // A quarter turn from inwards runs along the wall: where inwards is (0, -1), the step goes
        // to (1, 0), towards positive x.
        place += step * glm::vec2(-inwards.y, inwards.x);
        // The straight step leaves the curved edge. GetInside is roughly a distance, so moving out
        // by its value comes back: 0.2 inside moves 0.2 outwards, and repeating it takes away what
        // remains.
        for (int i = 0; i < 4; ++i)
        {
            place -= GetInwards(place) * CaveLand::GetInside(place);
        }
    } while (outline.size() < 4 || glm::distance(place, outline.front()) > step);
    return outline;
}

// A part of the hall's: the gallery is low, and so is the corner before it, which would stand in front of its gate.
float GetWallHeight(const glm::vec2& place)
{
    constexpr glm::vec2 corner(-15, -6.5f);
    // Both factors multiply. At the corner itself about 0.72 * 0.15 = 0.11 is left, so a wall of
    // 9.5 rises only about 1 unit; in the hall, far from both, it keeps its full height.
    return glm::mix(0.5f, 1.0f, glm::smoothstep(-17.5f, -12.0f, place.x)) *
           glm::mix(0.15f, 1.0f, glm::smoothstep(2.5f, 5.5f, glm::distance(place, corner)));
}

// What stands between the eye and the hall is not seen: its sides turn away.
void AddWalls(MeshBuilder& rock)
{
    // From the top down to below zero, to sink the foot into the floor. The quads take the upper
    // row first, so turning this order round would turn the faces away.
    constexpr glm::vec2 profile[] = {{1.3f, 9.5f}, {1.0f, 7},    {0.8f, 5.2f}, {0.6f, 3.9f},
                                     {0.4f, 2.8f}, {0.2f, 1.7f}, {0.1f, 0.7f}, {0, -0.6f}}; // outwards and up
    constexpr size_t rows = std::size(profile);
    const std::vector<glm::vec2> outline = FindOutline();
    std::vector<std::array<glm::vec3, rows>> columns;
    for (const glm::vec2& foot : outline)
    {
        const glm::vec2 out = -GetInwards(foot);
        std::array<glm::vec3, rows>& column = columns.emplace_back();
        for (size_t i = 0; i < rows; ++i)
        {
            const float outwards = profile[i].x, height = profile[i].y * GetWallHeight(foot);
            // The noise has two dimensions, so height shifts the place where it is read; otherwise
            // a column would bulge equally from top to bottom.
            const glm::vec2 seen = foot * 0.55f + glm::vec2(height * 0.45f, -height * 0.3f);
            const glm::vec2 place = foot + out * (outwards + 0.16f * Noise(seen, Endless, 93));
            column[i] = {place.x, height + 0.5f * Noise(seen * 1.3f, Endless, 94), place.y};
        }
    }
    for (size_t i = 0; i < columns.size(); ++i)
    {
        const auto &left = columns[i], &right = columns[(i + 1) % columns.size()];
        for (size_t row = 1; row < rows; ++row)
        {
            std::array<MeshBuilder::Vertex, 4> quad;
            for (size_t corner = 0; corner < quad.size(); ++corner)
            {
                // Corners 0 and 1 are the upper row, 2 and 3 the lower; even ones are left. For
                // row 1, corner 3 is the right column's second point.
                const size_t at = row - 1 + corner / 2;
                // The texture runs on with i + 1 even where the column wraps to 0, or the last
                // quad would squeeze the whole length backwards. 0.85 is FindOutline's step.
                quad[corner] = {(corner % 2 == 0 ? left : right)[at],
                                0.36f * glm::vec2(0.85f * float(i + corner % 2), -profile[at].y),
                                {}};
            }
            rock.AddQuad(quad);
        }
    }
}

// Stone that has dripped from above.
void AddSpike(MeshBuilder& rock, const glm::vec2& place, float height, PracticeRandom& random)
{
    constexpr int sides = 6;
    constexpr glm::vec2 profile[] = {{0.02f, 1}, {0.14f, 0.72f}, {0.24f, 0.35f}, {0.40f, 0}}; // radius and height
    const glm::vec3 foot = OnGround(place, -0.15f);
    const glm::vec2 lean = random.Direction() * 0.08f * height;
    const float turn = random.Between(0, 1);
    const auto at = [&](int row, int side)
    {
        const float radius = profile[row].x, up = profile[row].y;
        // The minus sets the winding, and with it which side is drawn. Thickness grows with
        // height: at the foot the radius is 0.28 for a height of 0.5 and 0.62 for 2.6.
        const glm::vec2 out = GetDirection(-(float(side) / sides + turn) * TwoPi) * radius * (0.5f + 0.4f * height);
        return foot + glm::vec3(out.x + lean.x * up, height * up, out.y + lean.y * up);
    };
    for (int i = 0; i < 3 * sides; ++i)
    {
        const int row = i / sides, side = i % sides;
        std::array<MeshBuilder::Vertex, 4> quad;
        for (int corner = 0; corner < 4; ++corner)
        {
            quad[size_t(corner)] = {at(row + corner / 2, side + corner % 2),
                                    0.45f * glm::vec2(float(side + corner % 2) * 0.5f, -at(row + corner / 2, side).y),
                                    {}};
        }
        rock.AddQuad(quad);
    }
}

// Up there it is dark.
void Illuminate(PracticeMesh& rock)
{
    constexpr glm::vec3 tint(1.12f, 1.06f, 1.0f);
    // Takes the positions in fours, one quad each, so nothing but quads with four corners of their
    // own may be in this mesh.
    for (size_t first = 0; first < rock.Positions.size(); first += 4)
    {
        const glm::vec3* corners = &rock.Positions[first];
        // The cross product of the diagonals gives one normal for the whole quad, even when it is
        // not quite flat.
        const glm::vec3 normal = glm::normalize(glm::cross(corners[3] - corners[0], corners[2] - corners[1]));
        for (size_t i = 0; i < 4; ++i)
        {
            const glm::vec3& place = corners[i];
            // Measured against the full wall's height, so low walls darken at their top too: where
            // the wall is half as high, 4.75 counts as 9.5 and gets no light, like all above 8.8.
            const float up = place.y / GetWallHeight({place.x, place.z});
            const float layers = 0.92f + 0.34f * LayeredNoise({0.25f * (place.x + place.z), 1.1f * up}, Endless, 3, 98);
            rock.Colours[first + i] =
                PackColour(tint * layers * glm::smoothstep(8.8f, 3.0f, up) * CaveLand::GetLight(place, normal));
        }
    }
}

PracticeMesh BuildRocks()
{
    MeshBuilder rock(RockTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::CounterClockwise);
    AddWalls(rock);
    // Along the walls, in groups, and nowhere where people walk.
    PracticeRandom random(95);
    for (const glm::vec2& foot : FindOutline())
    {
        const glm::vec2 place = foot + GetInwards(foot) * random.Between(0.2f, 1.3f);
        const float height = random.Between(0.5f, 2.6f);
        // The noise changes slowly from foot to foot, so neighbours tend to pass or fail together;
        // that makes the groups.
        if (Noise(foot * 0.4f, Endless, 96) > 0.05f && CaveLand::GetPath(place) < -1.2f)
        {
            AddSpike(rock, place, height, random);
        }
    }
    PracticeMesh mesh = rock.Get();
    Illuminate(mesh);
    return mesh;
}

void AddFlame(PracticeMesh& mesh, const glm::vec3& place)
{
    PracticeMesh::Particles flame;
    flame.Speed = PracticeMesh::Always(1.3f);
    flame.SpeedSpread = PracticeMesh::Always(0.5f);
    flame.Gravity = PracticeMesh::Always(0);
    flame.Life = PracticeMesh::Always(0.75f);
    flame.Rate = PracticeMesh::Always(16);
    flame.Width = PracticeMesh::Always(0.3f);
    flame.Depth = PracticeMesh::Always(0.3f);
    flame.Colours = {0xFFFFC060, 0xD0FF7020, 0x00A02008};
    flame.Sizes = {0.42f, 0.50f, 0.10f};
    flame.MiddleTime = 0.4f;
    flame.Texture = SmokeTexture;
    flame.BlendMode = PracticeMesh::Blend::AddByAlpha;
    flame.Bone = -1;
    flame.EmitterOffset = place;
    mesh.Emitters.push_back(flame);
}

// Embers in a bowl of iron, on three legs.
void AddFire(Carpenter& works, const glm::vec2& place)
{
    const glm::vec3 foot = OnGround(place), bowl = foot + glm::vec3(0, CaveLand::FireHeight, 0);
    for (int leg = 0; leg < 3; ++leg)
    {
        const glm::vec2 out = GetDirection(float(leg) / 3 * TwoPi) * 0.42f;
        works.AddBeam(foot + glm::vec3(out.x, -0.1f, out.y), bowl + glm::vec3(out.x, 0, out.y) * 0.4f, glm::vec2(0.04f),
                      Iron);
    }
    works.AddPost(bowl - glm::vec3(0, 0.2f, 0), bowl + glm::vec3(0, 0.1f, 0), {0.16f, 0.36f, 0.44f}, Iron);
    works.AddPost(bowl, bowl + glm::vec3(0, 0.16f, 0), {0.36f, 0.34f, 0.22f},
                  {Material::Embers, glm::vec3(1.2f, 1.0f, 0.9f), 1.2f});
}

// A pointed prism that shines by itself.
void AddShard(Carpenter& works, const glm::vec3& foot, const glm::vec3& top, float radius, const glm::vec3& colour)
{
    constexpr int sides = 5;
    const glm::vec3 shoulder = glm::mix(foot, top, 0.74f);
    for (int side = 0; side < sides; ++side)
    {
        const auto corner = [&](const glm::vec3& middle, int at, float size)
        {
            const glm::vec2 out = GetDirection(-float(at) / sides * TwoPi) * radius * size;
            return middle + glm::vec3(out.x, 0, out.y);
        };
        // Doubling the side modulo 5 gives 0, 2, 4, 1, 3, so neighbouring faces differ in
        // brightness and the edges show: 0.62, 0.77, 0.92, 0.70, 0.85.
        const float sparkle = 0.62f + 0.38f * float(side * 2 % sides) / sides;
        works.AddFace({corner(shoulder, side, 1), corner(shoulder, side + 1, 1), corner(foot, side, 0.75f),
                       corner(foot, side + 1, 0.75f)},
                      {Material::Gem, colour * sparkle, 1});
        // The top given twice makes a triangle of the four corners.
        works.AddFace({top, top, corner(shoulder, side, 1), corner(shoulder, side + 1, 1)},
                      {Material::Gem, colour * (sparkle + 0.25f), 1});
    }
}

void AddJade(Carpenter& works, const glm::vec2& place, PracticeRandom& random)
{
    constexpr glm::vec3 green(0.45f, 0.98f, 0.74f), blue(0.42f, 0.86f, 0.95f);
    for (int i = 0; i < 9; ++i)
    {
        // Turning by 2.4 radians, near the golden angle, keeps the shards from standing in rows
        // while they move outwards from 0.25 to 1.29.
        const glm::vec2 out = GetDirection(float(i) * 2.4f) * (0.25f + 0.13f * float(i));
        const float height = random.Between(0.5f, 0.9f) * (2.9f - 0.24f * float(i));
        const glm::vec3 foot = OnGround(place + out, -0.2f);
        AddShard(works, foot, foot + glm::vec3(out.x * 0.55f, height, out.y * 0.55f), 0.11f + 0.07f * height,
                 glm::mix(green, blue, random.Between(0, 0.7f)));
    }
}

// As miners hold up a roof, across their rails.
void AddFrame(Carpenter& works, float x)
{
    constexpr float half = 1.95f, height = 4.3f, z = CaveLand::Daylight.y;
    for (float side : {-half, half})
    {
        works.AddBeam({x, -0.4f, z + side}, {x, height, z + side * 0.93f}, glm::vec2(0.2f), PaleTimber);
    }
    works.AddBeam({x, height + 0.15f, z - half - 0.5f}, {x, height + 0.15f, z + half + 0.5f}, glm::vec2(0.22f),
                  PaleTimber);
}

void AddRails(Carpenter& works, float from, float to)
{
    // The heights below are fixed instead of taken from the ground; they suit the main way, whose
    // points lie at height 0 along this z.
    constexpr float z = CaveLand::Daylight.y;
    for (float side : {-0.55f, 0.55f})
    {
        works.AddBeam({from, 0.1f, z + side}, {to, 0.1f, z + side}, glm::vec2(0.05f), Iron);
    }
    for (float x = from + 0.3f; x < to; x += 0.85f)
    {
        works.AddBeam({x, 0.03f, z - 0.9f}, {x, 0.03f, z + 0.9f}, {0.13f, 0.05f}, PaleTimber);
    }
}

// Where the rails end, somebody has left it full.
void AddCart(Carpenter& works, const glm::vec3& foot)
{
    for (float x : {-0.55f, 0.55f})
    {
        for (float z : {-0.55f, 0.55f})
        {
            // The wheels stand on the rails: 0.55 to each side, as in AddRails, so change both
            // together.
            const glm::vec3 hub = foot + glm::vec3(x, 0.32f, z);
            works.AddPost(hub - glm::vec3(0, 0, 0.06f), hub + glm::vec3(0, 0, 0.06f), {0.27f, 0.27f, 0.27f}, Iron);
        }
    }
    works.AddBox(foot + glm::vec3(-0.95f, 0.45f, -0.65f), foot + glm::vec3(0.95f, 1.25f, 0.65f), PaleTimber, 1.15f);
    for (float height : {0.55f, 1.15f})
    {
        works.AddBox(foot + glm::vec3(-1.08f, height, -0.76f), foot + glm::vec3(1.08f, height + 0.1f, 0.76f), Iron);
    }
    // Seven shards from -0.75 to 0.75 along the cart. Their feet at 1.15 lie below the rim at
    // 1.25, and sines scatter them without a random generator.
    for (int i = 0; i < 7; ++i)
    {
        const glm::vec3 place = foot + glm::vec3(-0.75f + 0.25f * float(i), 1.15f, 0.35f * std::sin(float(i) * 2.1f));
        AddShard(works, place, place + glm::vec3(0.2f * std::cos(float(i)), 0.5f, 0.2f * std::sin(float(i) * 3)), 0.16f,
                 {0.40f, 0.85f, 0.62f});
    }
}

// What the wolves have left.
void AddBones(Carpenter& works, const glm::vec2& place, PracticeRandom& random)
{
    constexpr Surface bone{Material::Cloth, glm::vec3(1.2f, 1.15f, 1.0f)};
    for (int i = 0; i < 7; ++i)
    {
        const glm::vec2 middle = place + random.Direction() * random.Between(0.2f, 1.3f),
                        half = random.Direction() * random.Between(0.2f, 0.42f);
        // Each end is put on the ground by itself, so a bone follows the slope.
        works.AddPost(OnGround(middle - half, 0.06f), OnGround(middle + half, 0.08f), {0.08f, 0.035f, 0.08f}, bone);
    }
    const glm::vec3 skull = OnGround(place, 0.12f);
    works.AddPost(skull, skull + glm::vec3(0.42f, 0.02f, 0.1f), {0.15f, 0.2f, 0.07f}, bone);
}

PracticeMesh BuildWorks()
{
    Carpenter works(0, 23, CaveLand::GetLight);
    PracticeRandom random(97);
    std::ranges::for_each(Fires, [&](const glm::vec2& place) { AddFire(works, place); });
    // The bones below draw from the same generator, so one more cluster of jade would move them
    // all.
    std::ranges::for_each(Jade, [&](const glm::vec2& place) { AddJade(works, place, random); });
    for (float x : {-18.6f, -16.2f})
    {
        AddFrame(works, x);
    }
    AddRails(works, -20, -6.5f);
    AddCart(works, {-6, 0.05f, CaveLand::Daylight.y});
    AddCrate(works, OnGround({-14.6f, 1.6f}), 0.9f);
    AddCrate(works, OnGround({-14.2f, 2.8f}), 0.7f);
    AddBarrel(works, OnGround({-15.3f, 0.4f}));
    AddBones(works, {12.6f, 5.4f}, random);
    AddBones(works, {7.6f, 8}, random);

    PracticeMesh mesh = works.Finish();
    // Emitters go straight into the mesh, so they wait until the carpenter has finished it.
    for (const glm::vec2& place : Fires)
    {
        AddFlame(mesh, OnGround(place, CaveLand::FireHeight + 0.15f));
    }
    return mesh;
}

// It falls in through the gallery: sheets that end in nothing.
PracticeMesh BuildSunbeam()
{
    constexpr int sheets = 7, steps = 6;
    constexpr glm::vec3 light(0.13f, 0.14f, 0.13f);
    MeshBuilder beam(VillageTexture, PracticeMesh::Blend::Add, PracticeMesh::Cull::None);
    const glm::vec2 white = GetArea(Material::Paper).At(0.5f, 0.5f);
    for (int sheet = 0; sheet < sheets; ++sheet)
    {
        const float z = CaveLand::Daylight.y + 0.55f * float(sheet - sheets / 2);
        // The index of this sheet's first point; each sheet adds 49, so the third begins at 98.
        const auto first = uint16_t(beam.Get().Positions.size());
        for (int i = 0; i < (steps + 1) * (steps + 1); ++i)
        {
            const float down = float(i / (steps + 1)) / steps, along = float(i % (steps + 1)) / steps;
            const float top = glm::mix(4.3f, 1.8f, along), bottom = glm::mix(0.6f, 0.02f, along);
            // Added light of 0 is invisible, so these edges vanish: the sine is 0 at the upper and
            // lower one, the square at the far end. Halfway in both directions, a quarter is left.
            const float strength = std::sin(down * TwoPi / 2) * (1 - along) * (1 - along);
            beam.Add(
                {{CaveLand::Daylight.x - 0.8f + 10 * along, glm::mix(top, bottom, down), z}, white, light * strength});
        }
        beam.AddSheet(first, steps, steps);
    }
    return beam.Get();
}

// What one sees of it at the end of the gallery.
PracticeMesh BuildDay()
{
    constexpr float half = 1.8f, height = 4.2f;
    constexpr glm::vec3 sky(1.0f, 1.0f, 0.94f), meadow(0.72f, 0.92f, 0.52f),
        end(CaveLand::Daylight.x - 0.6f, 0, CaveLand::Daylight.y);
    MeshBuilder day(VillageTexture, PracticeMesh::Blend::Add, PracticeMesh::Cull::CounterClockwise);
    const glm::vec2 white = GetArea(Material::Paper).At(0.5f, 0.5f);
    day.AddQuad({MeshBuilder::Vertex{end + glm::vec3(0, height, -half), white, sky},
                 {end + glm::vec3(0, height, half), white, sky},
                 {end + glm::vec3(0, 0, -half), white, meadow},
                 {end + glm::vec3(0, 0, half), white, meadow}});
    return day.Get();
}
}

Scene PlanCave()
{
    // 32 cells of 1.5 make 48 units, which the shaded area repeats with its own numbers.
    Scene scene{.Name = "Cave",
                .Ground = CaveLand::Shape,
                .Columns = 32,
                .Rows = 32,
                .CellSize = 1.5f,
                .Distance = glm::vec3(0.012f, 0.016f, 0.024f),
                .FogStart = 28,
                .FogEnd = 70,
                .Shaded = {{-24, 24}, 32, 1.5f},
                .Grass = {},
                .Slabs = {},
                .Models = {{"Rocks.msh", BuildRocks(), 0.1f, 0.1f},
                           {"Works.msh", BuildWorks(), 0.1f, 0.1f},
                           {"Sunbeam.msh", BuildSunbeam(), 0.1f, 0},
                           {"Day.msh", BuildDay(), 0.1f, 0}},
                .Placements = {}};
    for (uint32_t i = 0; i < scene.Models.size(); ++i) // they have the heights of the land themselves
    {
        // Kind is the model's index, so it follows the order of Models. The depth is the land's
        // height at the same spot as the position; change both together.
        scene.Placements.push_back({.Kind = i, .Position = {0, 0}, .Depth = CaveLand::GetHeight({0, 0})});
    }
    return scene;
}
