/*
 * Puts together the scene at the shore: its models, where each copy of them stands, and the
 * settings for ground, fog, shade, slabs and grass. PlanShore takes the fixed table of placements,
 * lets AddWood append random trees behind the fences and then corrects the depth of models that
 * already carry the heights of the land. Placements name models by the numbers of ShoreModel, and
 * BuildModels appends the models in the same order.
 */
#include "practice/art/Shore.h"

#include "practice/art/ShoreLand.h"
#include "practice/art/Surroundings.h"
#include "practice/art/Trees.h"
#include "practice/art/Village.h"
#include "practice/land/Random.h"
#include "practice/land/ShorePlaces.h"

namespace
{
// PlanShore compares with Hills: what comes from there on is taken for a model with heights of its
// own, so a model that stands on the ground belongs before it.
enum ShoreModel : uint32_t
{
    Pine = CommonModels,
    TallPine,
    Hut,
    Tower,
    Border,
    RoadGate,
    Hills,
    Coasts,
    WestWood,
    SouthWood,
    EastWood,
    Lake,
    Headland
};

// Fences end the land on three sides, with a gate on the road.
constexpr float WestBorder = ShorePlaces::ReachLow.x - 0.6f, EastBorder = ShorePlaces::ReachHigh.x + 0.6f,
                SouthBorder = ShorePlaces::ReachLow.y - 0.6f;
// The two southern fences leave x from -3.9 to 1.9 open. The middle of that is -1, where the road
// runs and RoadGate stands.
constexpr std::array<glm::vec2, 2> Borders[] = {{{{WestBorder, SouthBorder}, {-3.9f, SouthBorder}}},
                                                {{{1.9f, SouthBorder}, {EastBorder, SouthBorder}}},
                                                {{{WestBorder, SouthBorder}, {WestBorder, 24.5f}}},
                                                {{{EastBorder, SouthBorder}, {EastBorder, 23.5f}}}};

constexpr float Tall = 1.5f;
// From Hills to Headland the models are built in the coordinates of the scene, so their place is
// the origin.
constexpr Placement Placements[] = {
    {Hut, {-8.5f, 4.5f}},
    {Tower, ShoreLand::FarTower, 0.6f},
    {Border, {0, 0}},
    {RoadGate, {-1, SouthBorder}},
    {Hills, {0, 0}},
    {Coasts, {0, 0}},
    {WestWood, {0, 0}},
    {SouthWood, {0, 0}},
    {EastWood, {0, 0}},
    {Lake, {0, 0}},
    {Headland, {0, 0}},
    {GateModel, {-1, -39}, Tall}, // on the road to the wood
    {Jetty, {7, 10}, 1.6f, 0, 0.1f, 1.5f},
    {Boat, {10.2f, 15.5f}, Tall, -0.25f, -0.2f},
    {Boat, {-3.2f, 8.6f}, 1.4f, 1.1f, 0.15f}, // drawn up
    {Lantern, {4.4f, 8.6f}, Tall, 0.1f},
    // Around the view, and on the headland.
    {TallPine, {-13, -5.5f}, 1.3f, 0.2f},
    {Pine, {-16.5f, 0}, 1.1f, -0.5f},
    {TallPine, {14, -4}, 1.2f, 0.5f},
    {Pine, {17.5f, -1}, 1.1f, 0.1f},
    {TallPine, {-43, 20}, 1.2f, 0.4f},
    {Bush, {-23.8f, 14}, 1.0f, -0.3f},
    {Pine, {-44, 15}, 1.4f, 0.1f},
    {TallPine, {-34.8f, 20.5f}, 1.1f, -0.4f},
    // Small ones on the other side.
    {Cherry, {-24, 60.5f}, 0.5f, 0.2f},
    {Oak, {-14.5f, 61}, 0.5f, 0.4f},
    {Linden, {-11.5f, 62.5f}, 0.5f, 0.1f},
    {Oak, {-29, 64}, 0.5f, 0.3f},
    {Linden, {2, 66}, 0.6f, -0.3f},
    {Oak, {7, 65}, 0.6f, 0.2f},
    {Pine, {42, 13}, 1.3f, 0.5f},
    {Bush, {-10.5f, -6}, 1.2f, 0.3f},
    {Bush, {11.5f, -6.5f}, 1.2f, -0.4f},
    {Bush, {-6, -13.5f}, 1.0f, 0.1f},
    // Rocks that the waves have left.
    {Boulder, {-15.5f, 12.5f}, 1.9f, 0.4f, 0.5f},
    {Boulder, {-18, 16}, 2.4f, -0.5f, 0.5f},
    {Stone, {-12.6f, 14.2f}, 1.0f, 0.2f, 0.3f},
    {Boulder, {-14.5f, 19.5f}, 1.5f, 0.8f, 0.5f},
    {Boulder, {17.5f, 14.5f}, 1.6f, -0.2f, 0.5f},
    {Stone, {19.8f, 13.2f}, 0.9f, 0.5f, 0.2f},
    {Boulder, {21, 18.5f}, 2.2f, 0.3f, 0.6f},
    {Stone, {13.4f, 6.5f}, 0.7f, 0.1f, 0.2f},
    {Stone, {-5.2f, 1.5f}, 0.5f, 0.6f, 0.1f},
};

// The wind has pressed its clouds of needles flat, with gaps between them.
PracticeMesh BuildPine(float height, uint32_t seed)
{
    constexpr float flat = 0.42f;
    constexpr glm::vec3 needles(0.28f, 0.46f, 0.33f);
    // Asks for a tree that is too tall by the factor that the loop then takes away: 3.7 / 0.42 is
    // about 8.8, and 8.8 * 0.42 is 3.7 again. The widths stay, as only y is scaled.
    PracticeMesh pine = BuildTree({height / flat, 0.21f, {2.9f, 4.2f, 2.7f}, 6, needles, seed});
    for (glm::vec3& position : pine.Positions)
    {
        position.y *= flat;
    }
    return pine;
}

std::vector<SceneModel> BuildModels()
{
    std::vector<SceneModel> models = BuildCommonModels();
    models.push_back({"Pine.msh", BuildPine(3.7f, 11), 2.2f, 0.4f});
    models.push_back({"TallPine.msh", BuildPine(4.9f, 12), 2.2f, 0.4f});
    models.push_back({"Hut.msh", BuildHut(0.35f), 2, 0.1f});
    models.push_back({"Tower.msh", BuildTower(0.35f), 2, 0});
    models.push_back({"Border.msh", BuildBorder(ShoreLand::Shape, Borders), 0.1f, 0.1f});
    models.push_back({"RoadGate.msh", BuildRoadGate(), 0.1f, 0.1f});
    models.push_back({"Hills.msh", BuildHillsAround(ShoreLand::Shape), 0.1f, 0});
    models.push_back({"Coasts.msh", BuildCoastsAround(ShoreLand::Shape), 0.1f, 0});
    // West, south, east: the order of the strips in GrowWoodsAround.
    const std::array woods = GrowWoodsAround(ShoreLand::Shape);
    models.push_back({"WestWood.msh", woods[0], 0.1f, 0});
    models.push_back({"SouthWood.msh", woods[1], 0.1f, 0});
    models.push_back({"EastWood.msh", woods[2], 0.1f, 0});
    models.push_back({"Lake.msh", BuildLakeAround(ShoreLand::Shape, 6), 0.1f, 0});
    models.push_back({"Headland.msh", PileCrags(ShoreLand::Shape, {-46, -30}, 1), 0.1f, 0.1f});
    return models;
}

// Behind the fences: not so near that the trees hide who stands there. In the south, where the camera is, they are
// small.
void AddWood(std::vector<Placement>& placements)
{
    constexpr struct
    {
        glm::vec2 From, To;
        float Size;
    } edges[] = {{{-44, -42}, {46, -42}, 0.55f}, {{50, -38}, {50, 10}, 1}, {{-49, -38}, {-49, 12}, 1}};
    // The seed is fixed, so the wood is the same each time. A change in the number or order of
    // draws moves the trees that follow.
    PracticeRandom random(78);
    for (const auto& [from, to, size] : edges)
    {
        const float length = glm::distance(from, to);
        for (float along = random.Between(0, 5); along < length; along += random.Between(5, 8))
        {
            const glm::vec2 place = glm::mix(from, to, along / length) + random.Direction() * random.Between(0, 2);
            const uint32_t kind = random.Next() % 4 == 0 ? uint32_t(Bush) : random.Next() % 2 ? Pine : TallPine;
            // Keeps the road open where it crosses the southern line.
            if (ShoreLand::GetPath(place) < -3)
            {
                placements.push_back({kind, place, size * random.Between(1.1f, 1.6f), random.Between(-0.6f, 0.6f)});
            }
        }
    }
}
}

Scene PlanShore()
{
    // The ground measures 64 * 1.5 = 96 units a side, and Shaded covers the same square, from -48
    // to 48. The zeros in Slabs make a ring of no slabs, so LaySlabs lays just the steps of the
    // path.
    Scene scene{.Name = "Shore",
                .Ground = ShoreLand::Shape,
                .Columns = 64,
                .Rows = 64,
                .CellSize = 1.5f,
                .FogStart = 42,
                .FogEnd = 110,
                .Shaded = {{-48, 48}, 64, 1.5f},
                .Grass = {},
                .Slabs = {0, 0, 0, ShoreLand::GetPointOfPath, ShoreLand::PathLength, 1.4f},
                .Models = BuildModels(),
                .Placements = {std::begin(Placements), std::end(Placements)}};
    AddWood(scene.Placements);
    for (Placement& placement : scene.Placements)
    {
        if (placement.Kind >= Hills || placement.Kind == Border) // these have the heights of the land themselves
        {
            // These stand at {0, 0}, so the height of the land there is taken out again; otherwise
            // it would come on top of the heights they carry.
            placement.Depth = ShoreLand::GetHeight({0, 0});
        }
    }
    for (int i = 0; i < 6; ++i)
    {
        // Three columns by two rows of patches, over x from -46 to 47 and z from -44 to 0. For i =
        // 4 low is (-15, -22) and the patch ends at (16, 0).
        const glm::vec2 low(float(i % 3) * 31 - 46, float(i / 3) * 22 - 44);
        scene.Grass.push_back({low, low + glm::vec2(31, 22), 0, 1300, 1.4f, uint32_t(i)});
    }
    return scene;
}
