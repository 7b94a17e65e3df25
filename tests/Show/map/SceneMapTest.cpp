#include "engine/scene/render/ScenePipeline.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/MapFile.h"
#include "practice/formats/MeshFile.h"
#include "practice/Shaders.h"
#include "Show/map/SceneMap.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/GameFolder.h"

using namespace QZ3D;

namespace
{
constexpr D3DCOLOR Sky = 0xFF0000FF, Grass = 0xFF00FF00, Bark = 0xFFFF0000, Leaves = 0xFFFFFF00;

PracticeImage Paint(uint32_t size, D3DCOLOR colour)
{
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

class SceneMapTest : public RendererTest
{
protected:
    static constexpr int Width = 160, Height = 120;
    SceneMapTest() : RendererTest(Width, Height) {}

    void SetUp() override
    {
        RendererTest::SetUp();
        WriteShaders(".");
        Pipeline.emplace(*Renderer, Camera);
        Pipeline->SetClearColour(Sky);
        qzCamera& camera = Pipeline->GetCamera();
        camera.SetFov(1.0f);
        camera.SetAspect(float(Width) / float(Height));
        camera.SetNear(0.1f);
        camera.SetFar(100.0f);
        camera.SetPosition({0, 2, -12});
        Map.emplace(*Pipeline);

        Write("Texture/Grass.dds", MakeDdsFile(Paint(64, Grass), DdsFormat::Dxt1));
        Write("Texture/Clear.dds", MakeDdsFile(PracticeImage(64, 64), DdsFormat::Dxt5));
        Write("Texture/Bark.dds", MakeDdsFile(Paint(16, Bark), DdsFormat::Dxt1));
        Write("Texture/Leaves.dds", MakeDdsFile(Paint(16, Leaves), DdsFormat::Dxt1));
        Write("Mesh/Trunk.msh", MakeMeshFile(MakeBoard({"Bark.dds"})));
        Write("Mesh/Bush.msh", MakeMeshFile(MakeBoard({"Leaves.dds"})));
    }

    void Write(const char* file, const std::string& content)
    {
        Folder.Write(std::filesystem::path("Mod/Scene/Wood") / file, content);
    }

    // 16 by 16 units of grass; a trunk on the left, another one twice as high on the right, and a bush in between.
    static PracticeMap MakeWood()
    {
        PracticeMap wood(8, 8, 2.0f);
        wood.SceneColour = Sky;
        wood.FogStart = 80;
        wood.FogEnd = 90;
        wood.LayerTextures = {"Grass.dds", "Clear.dds", "Clear.dds", "Clear.dds"};
        wood.Models = {"Trunk.msh", "Bush.msh"};
        wood.Doodads = {{.Model = 0, .Position = {-4, 0, 0}},
                        {.Model = 0, .Position = {4, 0, 0}, .Scale = {1, 2, 1}},
                        {.Model = 1, .DrawnIn = PracticeMap::Queue::Transparent}};
        return wood;
    }

    D3DCOLOR Look(const glm::vec3& point)
    {
        glm::vec3 seen = TransformCoord(point, Pipeline->GetCamera().GetViewProjMatrix());
        return Window.Shown.At(int((seen.x + 1) / 2 * Width), int((1 - seen.y) / 2 * Height));
    }

    GameFolder Folder;
    qzCamera Camera;
    std::optional<ScenePipeline> Pipeline;
    std::optional<SceneMap> Map;
};

TEST_F(SceneMapTest, ShowsTheGroundAndWhatStandsOnIt)
{
    Write("Wood.map", MakeMapFile(MakeWood()));
    ASSERT_TRUE(Map->Load("Wood"));
    EXPECT_EQ(Map->GetObjects().GetCount(), 3u);
    Pipeline->GetRenderManager().Update(20);
    EXPECT_TRUE(Near(Look({-4, 1, 0}), Bark));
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
        half.Pixels[i].a = i % 16 < 8 ? 1.0f : 0.0f;
    }
    Write("Texture/Half.dds", MakeDdsFile(half, DdsFormat::Dxt5));
    PracticeMesh trunk = MakeBoard({"Bark.dds", "Half.dds"});
    trunk.Subsets.push_back({.BlendMode = PracticeMesh::Blend::Transparent,
                             .Texture = 1,
                             .Moves = PracticeMesh::Animation::Scroll,
                             .AnimationX = 1,
                             .Duration = 1000});
    PracticeMesh::Particles& cloud = trunk.Emitters.emplace_back();
    cloud.Curves[4] = {{0}, {100}};  // life
    cloud.Curves[5] = {{0}, {1000}}; // births in a second
    cloud.Colours.fill(0xFFFFFFFF);
    cloud.Settings = {1, 1, 1, 0.5f, 0};
    cloud.Vector = {0, 4, 0};
    cloud.Texture = "Leaves.dds";
    cloud.BlendMode = PracticeMesh::Blend::Opaque;
    cloud.Bone = -1;
    Write("Mesh/Trunk.msh", MakeMeshFile(trunk));
    PracticeMap wood = MakeWood();
    wood.Doodads.resize(1);
    Write("Wood.map", MakeMapFile(wood));
    ASSERT_TRUE(Map->Load("Wood"));

    qzRenderManager& frames = Pipeline->GetRenderManager();
    frames.Update(0);
    EXPECT_TRUE(Near(Look({-4.5f, 1, 0}), Leaves));
    EXPECT_TRUE(Near(Look({-3.5f, 1, 0}), Bark));
    EXPECT_TRUE(Near(Look({-4, 4, 0}), Sky));
    frames.Update(500);
    EXPECT_TRUE(Near(Look({-4.5f, 1, 0}), Bark));
    EXPECT_TRUE(Near(Look({-3.5f, 1, 0}), Leaves));
    EXPECT_TRUE(Near(Look({-4, 4, 0}), Leaves));
}

TEST_F(SceneMapTest, ShowsTheRestWhenFilesAreMissingOrDamaged)
{
    PracticeMap wood = MakeWood();
    wood.WaterFrames = 2;
    Write("Wood.map", MakeMapFile(wood));
    Write("Mesh/Bush.msh", "damaged");
    Write("Texture/Clear.dds", "damaged");
    ASSERT_TRUE(Map->Load("Wood"));
    EXPECT_EQ(Map->GetObjects().GetCount(), 2u);
    Pipeline->GetRenderManager().Update(20);
    EXPECT_TRUE(Near(Look({4, 3, 0}), Bark));
    EXPECT_TRUE(Near(Look({0, 1, 0}), Sky) || Near(Look({0, 1, 0}), Grass));
}

TEST_F(SceneMapTest, LoadsAMapOnceItHasArrived)
{
    EXPECT_FALSE(Map->Load("Wood"));
    Write("Wood.map", "damaged");
    EXPECT_FALSE(Map->Load("Wood"));
    Write("Wood.map", MakeMapFile(MakeWood()));
    EXPECT_TRUE(Map->Load("Wood"));
    Folder.Write("Mod/Scene/Empty/Empty.map", MakeMapFile(PracticeMap(8, 8, 0.5f)));
    EXPECT_TRUE(Map->Load("Empty"));
    EXPECT_EQ(Map->GetObjects().GetCount(), 0u);
    EXPECT_FALSE(Map->Load("Nowhere"));
    Pipeline->GetRenderManager().Update(20);
    EXPECT_TRUE(Near(Look({0, 0, 0}), Sky));
    EXPECT_EQ(GetTerrainHeight(Map->GetGround(), 0, 0), 0.0f);
}
}
