/*
 * Draws small maps from a temporary game folder and looks at the colour of single pixels.
 * WoodFolder writes pictures and models but no map; a test first replaces the files it wants to
 * differ, then writes the map, calls Load and updates the render manager, and only then asks Look
 * for a colour. The order matters because Look reads the last frame that was shown and draws
 * nothing itself. Ground, trunk, bush and sky have plain colours of their own, so one pixel tells
 * what is in front.
 */
#include "engine/scene/render/ScenePipeline.h"
#include "practice/folder/Shaders.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/MapFile.h"
#include "practice/formats/MeshFile.h"
#include "Show/map/SceneMap.h"
#include "tests/CountAllocations.h"
#include "tests/EmptyOpenGl.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/GameFolder.h"

using namespace QZ3D;

namespace
{
constexpr D3DCOLOR Sky = 0xFF0000FF, Grass = 0xFF00FF00, Bark = 0xFFFF0000, Leaves = 0xFFFFFF00;

PracticeImage Paint(uint32_t size, D3DCOLOR colour)
{
    // The colour is 0xAARRGGBB, so Bark, 0xFFFF0000, becomes (1, 0, 0, 1). Its alpha is ignored: a
    // painted picture is opaque until a test changes its pixels.
    return {size, size, glm::vec4(colour >> 16 & 0xFF, colour >> 8 & 0xFF, colour & 0xFF, 255) / 255.0f};
}

// A square of side 2 that stands on the ground and faces the camera.
PracticeMesh MakeBoard(std::vector<std::string> textures)
{
    PracticeMesh board;
    board.Positions = {{-1, 2, 0}, {1, 2, 0}, {-1, 0, 0}, {1, 0, 0}};
    board.TextureCoordinates = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    board.Indices = {0, 1, 2, 1, 3, 2};
    board.Textures = std::move(textures);
    board.Subsets.resize(1);
    return board;
}

// A game folder with the pictures and models of a wood.
class WoodFolder
{
public:
    WoodFolder()
    {
        WriteShaders(".");
        Write("Texture/Grass.dds", MakeDdsFile(Paint(64, Grass), DdsFormat::Dxt1));
        Write("Texture/Clear.dds", MakeDdsFile(PracticeImage(64, 64), DdsFormat::Dxt5));
        Write("Texture/Bark.dds", MakeDdsFile(Paint(16, Bark), DdsFormat::Dxt1));
        Write("Texture/Leaves.dds", MakeDdsFile(Paint(16, Leaves), DdsFormat::Dxt1));
        Write("Mesh/Trunk.msh", MakeMeshFile(MakeBoard({"Bark.dds"})));
        Write("Mesh/Bush.msh", MakeMeshFile(MakeBoard({"Leaves.dds"})));
    }

    void Write(const char* file, const std::string& content)
    {
        // Names are relative to the folder of the map "Wood". Another map is reached by "../", as
        // in "../Empty/Empty.map".
        Folder.Write(std::filesystem::path("Mod/Scene/Wood") / file, content);
    }

    // 16 by 16 units of grass; a trunk on the left, another one twice as high on the right, and a bush in between.
    static PracticeMap MakeMap()
    {
        PracticeMap wood(8, 8, 2.0f);
        wood.SceneColour = Sky;
        // The far edge of the ground is some 20 units from the camera, so fog that starts at 80
        // leaves the colours alone.
        wood.FogStart = 80;
        wood.FogEnd = 90;
        wood.LayerTextures = {"Grass.dds", "Clear.dds", "Clear.dds", "Clear.dds"};
        wood.Models = {"Trunk.msh", "Bush.msh"};
        wood.Doodads = {{.Model = 0, .Position = {-4, 0, 0}},
                        {.Model = 0, .Position = {4, 0, 0}, .Scale = {1, 2, 1}},
                        {.Model = 1, .DrawnIn = PracticeMap::Queue::Transparent}};
        return wood;
    }

private:
    GameFolder Folder;
};

struct WoodCamera : qzCamera
{
    WoodCamera()
    {
        SetFov(1.0f);
        // The same ratio as the 160 by 120 pixels of the window.
        SetAspect(4.0f / 3.0f);
        SetNear(0.1f);
        SetFar(100.0f);
        SetPosition({0, 2, -12});
    }
};

class SceneMapTest : public RendererTest
{
protected:
    static constexpr int Width = 160, Height = 120;
    SceneMapTest() : RendererTest(Width, Height) {}

    void SetUp() override
    {
        // The base class has to go first, as the pipeline is built on its renderer.
        RendererTest::SetUp();
        Pipeline.emplace(*Renderer, Camera);
        Pipeline->SetClearColour(Sky);
        Map.emplace(*Pipeline);
    }

    D3DCOLOR Look(const glm::vec3& point)
    {
        // From -1..1 to pixels, where rows count from the top and y is therefore turned round: (0,
        // 0) becomes pixel (80, 60). The point has to be in view, or the pixel would lie outside
        // the picture.
        glm::vec3 seen = TransformCoord(point, Camera.GetViewProjMatrix());
        return Window.Shown.At(int((seen.x + 1) / 2 * Width), int((1 - seen.y) / 2 * Height));
    }

    bool Load(const char* name)
    {
        const std::optional<MapContent> map = ReadMap(name);
        // A map that cannot be read also takes away the one that was shown before.
        map ? Map->Show(*map) : Map->Clear();
        return map.has_value();
    }

    WoodFolder Wood;
    WoodCamera Camera;
    // The map is built on the pipeline and is declared after it, so it is destroyed first.
    std::optional<ScenePipeline> Pipeline;
    std::optional<SceneMap> Map;
};

TEST_F(SceneMapTest, ShowsTheGroundAndWhatStandsOnIt)
{
    Wood.Write("Wood.map", MakeMapFile(WoodFolder::MakeMap()));
    ASSERT_TRUE(Load("Wood"));
    EXPECT_EQ(Map->GetObjects().GetCount(), 3u);
    Pipeline->GetRenderManager().Update(20);
    EXPECT_TRUE(Near(Look({-4, 1, 0}), Bark));
    // The left trunk ends at a height of 2, but the right one is scaled to 4 and still shows bark
    // at 3.
    EXPECT_TRUE(Near(Look({-4, 3, 0}), Sky));
    EXPECT_TRUE(Near(Look({4, 3, 0}), Bark));
    EXPECT_TRUE(Near(Look({0, 1, 0}), Leaves));
    EXPECT_TRUE(Near(Look({0, 0, -4}), Grass));
}

TEST_F(SceneMapTest, ObjectsMoveAndHaveEffects)
{
    PracticeImage half = Paint(16, Leaves);
    for (uint32_t i = 0; i < 16 * 16; ++i)
    {
        // The left 8 columns are opaque and the right 8 are clear, so bark shows through on the
        // right.
        half.Pixels[i].a = i % 16 < 8 ? 1.0f : 0.0f;
    }
    Wood.Write("Texture/Half.dds", MakeDdsFile(half, DdsFormat::Dxt5));
    PracticeMesh trunk = MakeBoard({"Bark.dds", "Half.dds"});
    // The second subset covers the same board and moves by a whole picture in 1000 milliseconds.
    // After 500 it has moved by half, and the leaves and the bark have changed sides.
    trunk.Subsets.push_back({.BlendMode = PracticeMesh::Blend::Transparent,
                             .Texture = 1,
                             .Moves = PracticeMesh::Animation::Scroll,
                             .AnimationX = 1,
                             .Duration = 1000});
    // The reference points into the list of emitters, so no other one may be added while it is in
    // use.
    PracticeMesh::Particles& cloud = trunk.Emitters.emplace_back();
    cloud.Life = {{0}, {100}};
    cloud.Rate = {{0}, {1000}};
    cloud.Colours.fill(0xFFFFFFFF);
    cloud.Sizes = {1, 1, 1};
    cloud.MiddleTime = 0.5f;
    // Two units above the top of the trunk, where there is nothing but sky until the first
    // particles come.
    cloud.EmitterOffset = {0, 4, 0};
    cloud.Texture = "Leaves.dds";
    cloud.BlendMode = PracticeMesh::Blend::Opaque;
    cloud.Bone = -1;
    Wood.Write("Mesh/Trunk.msh", MakeMeshFile(trunk));
    PracticeMap map = WoodFolder::MakeMap();
    map.Doodads.resize(1);
    Wood.Write("Wood.map", MakeMapFile(map));
    ASSERT_TRUE(Load("Wood"));

    qzRenderManager& frames = Pipeline->GetRenderManager();
    // No time has passed yet, so the picture has not moved and the cloud has no particles.
    frames.Update(0);
    EXPECT_TRUE(Near(Look({-4.5f, 1, 0}), Leaves));
    EXPECT_TRUE(Near(Look({-3.5f, 1, 0}), Bark));
    EXPECT_TRUE(Near(Look({-4, 4, 0}), Sky));
    frames.Update(500);
    EXPECT_TRUE(Near(Look({-4.5f, 1, 0}), Bark));
    EXPECT_TRUE(Near(Look({-3.5f, 1, 0}), Leaves));
    EXPECT_TRUE(Near(Look({-4, 4, 0}), Leaves));
}

// Solid things are drawn before the ground, but after it while something lies flat there.
TEST_F(SceneMapTest, NobodySeesWhetherTheGroundIsDrawnFirst)
{
    PracticeImage net = Paint(16, Leaves);
    for (uint32_t i = 0; i < 16 * 16; ++i)
    {
        // 16 is not a multiple of 3, so the opaque pixels shift from row to row and form slanting
        // lines instead of columns.
        net.Pixels[i].a = i % 3 == 0 ? 1.0f : 0.0f;
    }
    Wood.Write("Texture/Net.dds", MakeDdsFile(net, DdsFormat::Dxt5));
    PracticeMesh fence = MakeBoard({"Net.dds"}), floor = MakeBoard({"Bark.dds"});
    fence.Subsets[0].BlendMode = PracticeMesh::Blend::AlphaTest;
    floor.Positions = {
        {-3, 1e-4f, 3}, {3, 1e-4f, 3}, {-3, -1e-4f, -3}, {3, -1e-4f, -3}}; // in places as deep as the ground
    Wood.Write("Mesh/Trunk.msh", MakeMeshFile(fence));
    Wood.Write("Mesh/Bush.msh", MakeMeshFile(floor));
    Wood.Write("Wood.map", MakeMapFile(WoodFolder::MakeMap()));
    ASSERT_TRUE(Load("Wood"));
    Pipeline->GetRenderManager().Update(0);
    // A copy, because the next frame overwrites what the window shows.
    const Picture groundLast = Window.Shown;

    // It has nothing to draw. Its place in the queue is enough to have the ground drawn first, and
    // the picture has to stay the same to the last pixel.
    qzEntity& flat = Pipeline->GetScene().PlaceEntity(nullptr);
    flat.CullEnable = false;
    flat.SetRenderQueue(Pipeline->GetQueue("ground_effect"));
    Pipeline->GetRenderManager().Update(0);
    EXPECT_EQ(Window.Shown.Pixels, groundLast.Pixels);
}

TEST_F(SceneMapTest, WaterDoesNotCoverWhatStandsBeforeIt)
{
    PracticeMesh bush = MakeBoard({"Leaves.dds"});
    // The mesh blends although its object is drawn among the solid ones; that is the case in
    // question.
    bush.Subsets[0].BlendMode = PracticeMesh::Blend::Transparent;
    Wood.Write("Mesh/Bush.msh", MakeMeshFile(bush));
    PracticeMap map = WoodFolder::MakeMap();
    map.Cells.assign(map.Cells.size(), {.Water = true});
    map.Points.assign(map.Points.size(), {.WaterHeight = 0.1f});
    map.Doodads = {{.Model = 1, .Position = {0, 0, -4}, .DrawnIn = PracticeMap::Queue::Solid}};
    Wood.Write("Wood.map", MakeMapFile(map));
    ASSERT_TRUE(Load("Wood"));
    Pipeline->GetRenderManager().Update(20);
    // The line of sight falls from 2 to 1 on its way to the board and meets the water only at z =
    // 3.2. Water lies behind the leaves in this pixel and must not be drawn over them.
    EXPECT_TRUE(Near(Look({0, 1, -4}), Leaves));
}

TEST(SceneMap, AFrameAllocatesNothingOnceItIsWarm)
{
    WoodFolder folder;
    PracticeMap wood = WoodFolder::MakeMap();
    // One wet cell, so that water is part of the counted frame.
    wood.GetCell(0, 0).Water = true;
    folder.Write("Wood.map", MakeMapFile(wood));
    GlWindow window;
    gfxRenderer* renderer = CreateRenderer(0, window, false, 0);
    {
        WoodCamera camera;
        ScenePipeline pipeline(*renderer, camera);
        SceneMap map(pipeline);
        map.Show(*ReadMap("Wood"));
        qzRenderManager& frames = pipeline.GetRenderManager();
        // The first two frames may allocate what later ones use again; only the third is counted.
        frames.Update(20);
        frames.Update(20);
        EmptyOpenGl empty;
        EXPECT_EQ(CountAllocations([&] { frames.Update(20); }), 0u);
    }
    DestroyRenderer(false, false);
}

TEST_F(SceneMapTest, ShowsTheRestWhenFilesAreMissingOrDamaged)
{
    PracticeMap map = WoodFolder::MakeMap();
    map.WaterFrames = 3;
    map.WaterFrameTime = 20;
    // Rows count from the far edge at z = 8 and columns from x = -8, so the middle of this cell is
    // at x = -1 and z = -3.
    map.GetCell(5, 3).Water = true;
    map.Points.assign(map.Points.size(), {.WaterHeight = 0.1f});
    // The map has two models, so number 9 is left out when the file is read.
    map.Doodads.push_back({.Model = 9});
    Wood.Write("Wood.map", MakeMapFile(map));
    // The second of three pictures; 000_00.dds and 000_02.dds do not exist.
    Wood.Write("Texture/000_01.dds", MakeDdsFile(Paint(32, Leaves), DdsFormat::Dxt1));
    Wood.Write("Mesh/Bush.msh", "damaged");
    Wood.Write("Texture/Clear.dds", "damaged");
    testing::internal::CaptureStderr();
    ASSERT_TRUE(Load("Wood"));
    const std::string log = testing::internal::GetCapturedStderr();
    for (const char* missing : {"Wood.map: objects left out", "Bush.msh", "Clear.dds", "000_00.dds"})
    {
        EXPECT_NE(log.find(missing), log.npos) << missing << log;
    }
    // Two trunks are left of the four objects: one had no valid model, and the file of the bush is
    // damaged.
    EXPECT_EQ(Map->GetObjects().GetCount(), 2u);
    Pipeline->GetRenderManager().Update(20);
    EXPECT_TRUE(Near(Look({4, 3, 0}), Bark));
    EXPECT_FALSE(Near(Look({0, 1, 0}), Leaves));
    // A picture lasts 20 milliseconds, as long as a frame, so the three turns go through all three
    // pictures of the water.
    for (int frame = 0; frame < 3; ++frame)
    {
        EXPECT_TRUE(Near(Look({-1, 0.1f, -3}), Leaves)) << "the only picture of the water, " << frame;
        Pipeline->GetRenderManager().Update(20);
    }
}

// Small files that would fill the memory.
TEST_F(SceneMapTest, ShowsNoMoreObjectsThanAMapMayHave)
{
    PracticeMesh trunk = MakeBoard({});
    // With its mesh a trunk has 1 + 155 + 100 = 256 parts, so the 256 objects that remain come to
    // 65536 parts.
    trunk.Emitters.resize(155);
    trunk.Ribbons.resize(100);
    Wood.Write("Mesh/Trunk.msh", MakeMeshFile(trunk));
    PracticeMap map = WoodFolder::MakeMap();
    map.Doodads.assign(1000, {});
    Wood.Write("Wood.map", MakeMapFile(map));
    ASSERT_TRUE(Load("Wood"));
    EXPECT_EQ(Map->GetObjects().GetCount(), 256u);
}

TEST_F(SceneMapTest, LoadsAMapOnceItHasArrived)
{
    // A failed attempt must not be remembered, since the same name is loaded again once its file
    // is good.
    EXPECT_FALSE(Load("Wood"));
    Wood.Write("Wood.map", "damaged");
    EXPECT_FALSE(Load("Wood"));
    Wood.Write("Wood.map", MakeMapFile(WoodFolder::MakeMap()));
    EXPECT_TRUE(Load("Wood"));
    Wood.Write("../Empty/Empty.map", MakeMapFile(PracticeMap(8, 8, 0.5f)));
    EXPECT_TRUE(Load("Empty"));
    EXPECT_EQ(Map->GetObjects().GetCount(), 0u);
    EXPECT_FALSE(Load("Nowhere"));
    // The empty map was shown before "Nowhere" failed, so its ground must be gone as well.
    Pipeline->GetRenderManager().Update(20);
    EXPECT_TRUE(Near(Look({0, 0, 0}), Sky));
    EXPECT_EQ(GetTerrainHeight(Map->GetTerrain(), 0, 0), 0.0f);
}
}
