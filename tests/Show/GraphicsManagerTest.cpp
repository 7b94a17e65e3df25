/*
 * Plays the 3D view in a small window and judges it by single pixels or by counts of pixels. A
 * test mostly writes its files first, begins a view with StartView, loads a map and then compares
 * what Draw returns with the known colours of ground and sky. The view is shared through
 * GraphicsManager, so it is the settings given to StartView that separate one run from the next.
 */
#include "core/config/FrameInfo.h"
#include "engine/scene/terrain/DecalManager.h"
#include "Show/asset/ModelInstance.h"
#include "tests/Show/WorldTest.h"

using namespace QZ3D;

namespace
{
class GraphicsManagerTest : public WorldTest
{
protected:
    // Of the ground in the middle of the world.
    static bool IsShadowed(const Picture& picture)
    {
        D3DCOLOR middle = picture.At(32, 24);
        // The grass is pure green and a shadow just darkens it. Red or blue here would mean that
        // something else covers the middle, and the brightness would say nothing.
        EXPECT_EQ(middle & 0xFF00FF, 0u) << std::hex << middle;
        return (middle >> 8 & 0xFF) < 0xC0;
    }
};
}

TEST_F(GraphicsManagerTest, AMapIsShownOnceItHasArrived)
{
    StartView(1, 0);
    EXPECT_FALSE(View().IsMapLoaded());
    View().LoadSceneMap("Wood");
    // A map without a file counts as loaded too: the view shows an empty world with ground height
    // 0 instead of waiting.
    EXPECT_TRUE(View().IsMapLoaded());
    EXPECT_TRUE(Near(Draw().At(32, 24), SkyWithoutMap));
    EXPECT_EQ(View().GetTerrainHeight(0, 0), 0.0f);

    Folder.Write("Mod/Scene/Wood/Wood.map", MakeField());
    // Red ground tells this map from "Field". MakeField names Grass.dds and None.dds as its
    // layers, so the new map needs both in its own folder.
    Folder.Write("Mod/Scene/Wood/Texture/Grass.dds", MakeDdsFile(Paint(64, 64, 0xFFFF0000), DdsFormat::Dxt1));
    Folder.Write("Mod/Scene/Wood/Texture/None.dds", MakeDdsFile(Paint(64, 32, 0), DdsFormat::Dxt5));
    View().LoadSceneMap("Wood");
    EXPECT_TRUE(Near(Draw().At(32, 24), 0xFFFF0000));
    EXPECT_EQ(View().GetTerrainHeight(0, 0), 1.0f);

    std::filesystem::remove("Mod/Scene/Wood/Wood.map");
    View().LoadSceneMap("Wood"); // is there
    EXPECT_EQ(View().GetTerrainHeight(0, 0), 1.0f);
    View().LoadSceneMap("Field");
    EXPECT_TRUE(Near(Draw().At(32, 24), Grass));
    View().LoadSceneMap("Wood");
    // The file is gone and another map was shown in between, so the world is empty again. After a
    // real map it is expected in Sky, the scene colour from MakeField, and no longer in
    // SkyWithoutMap.
    EXPECT_TRUE(Near(Draw().At(32, 24), Sky));
    View().LoadSceneMap("Field"); // the empty world does not count as the map before
    EXPECT_TRUE(Near(Draw().At(32, 24), Grass));
}

TEST_F(GraphicsManagerTest, AWindowOfOtherProportionsHasBars)
{
    StartView(0, 0);
    View().LoadSceneMap("Field");
    // The view keeps its 64 by 48 proportions. In a width of 128 this leaves (128 - 64) / 2 = 32
    // columns on either side, so column 31 is the last of the left bar.
    CurrentFrame.Place.SetWindowSize({2 * 64, 48});
    const Picture& shown = Draw();
    EXPECT_EQ(shown.At(31, 24) & 0xFFFFFF, 0u);
    EXPECT_TRUE(Near(shown.At(33, 24), Grass));
}

TEST_F(GraphicsManagerTest, SettingsChangeThePicture)
{
    // A roof of 8 by 8 over the middle. The light falls along z on its way down.
    PracticeMesh roof;
    roof.Positions = {{-4, 4, 3}, {4, 4, 3}, {-4, 4, -5}, {4, 4, -5}};
    roof.TextureCoordinates.resize(4);
    roof.Indices = {0, 1, 2, 1, 3, 2};
    roof.Subsets = {{.BlendMode = PracticeMesh::Blend::Transparent, .Texture = PracticeMesh::Subset::NoTexture}};
    roof.Colours = {0, 0, 0, 0}; // nothing is seen of it but its shadow
    const std::string bytes = MakeMeshFile(roof);
    std::optional<MeshFile> file = ReadMeshFile(std::as_bytes(std::span(bytes)));
    ASSERT_TRUE(file);

    // Levels 1 to 3 cast shadows; 0 and the out-of-range 5 do not.
    for (auto [level, hasShadows] : {std::pair(0, false), {1, true}, {2, true}, {3, true}, {5, false}})
    {
        StartView(level, 0);
        View().LoadSceneMap("Field");
        EXPECT_FALSE(IsShadowed(Draw())) << level;

        // Room for the 4 corners and 6 indices of the roof. Mesh and model end with this pass of
        // the loop, before StartView destroys the view they were used in.
        gfxMeshInstance mesh(MakeModelFormat(), 4, 6);
        auto model = GameModel::Create(*file, "", mesh, 0, nullptr);
        ScenePipeline& pipeline = *View().GetPipeline();
        constexpr float fog = 90.095f;
        {
            // The instance takes part in the scene as long as it lives. Its scope ends before the
            // last check, which expects the shadow to go with it.
            ModelInstance instance(*model,
                                   {pipeline.GetScene(), pipeline.GetCamera(), fog, *pipeline.GetQueue("effect")},
                                   *pipeline.GetQueue("object"));
            EXPECT_EQ(IsShadowed(Draw()), hasShadows) << level;
        }
        EXPECT_FALSE(IsShadowed(Draw())) << level;
    }
}

TEST_F(GraphicsManagerTest, NoSlopeHidesTheCursorMark)
{
    constexpr D3DCOLOR red = 0xFFFF0000;
    PracticeMesh mark;
    mark.Positions = {{-4, 0.1f, 4}, {4, 0.1f, 4}, {-4, 0.1f, -4}, {4, 0.1f, -4}};
    mark.TextureCoordinates.resize(4);
    mark.Indices = {0, 1, 2, 1, 3, 2};
    mark.Subsets = {{.CullMode = PracticeMesh::Cull::None, .Texture = PracticeMesh::Subset::NoTexture}};
    mark.Colours = {red, red, red, red};
    Folder.Write("Mod/Public/shubiao_aa.msh", MakeMeshFile(mark));

    std::vector<size_t> seen; // pixels of the mark
    for (float slope : {0.0f, 0.4f})
    {
        // At x = 4 the sloping ground reaches 1 + 0.4 * 4 = 2.6, while the mark lies at 1.1. A
        // plain depth test would bury almost half of the mark.
        Write("Field.map", MakeField(40, 80, slope));
        StartView(0, 0);
        View().LoadSceneMap("Field");
        View().PlaceCursorMark({0, 1, 0});
        // Placing the mark does not show it yet.
        EXPECT_EQ(std::ranges::count(Draw().Pixels, red), 0);
        View().ShowCursorMark(true);
        seen.push_back(size_t(std::ranges::count(Draw().Pixels, red)));
    }
    // A quarter is left for the changed view of the ground; losing the buried half would fail.
    EXPECT_GT(seen[1], seen[0] * 3 / 4);
}

TEST_F(GraphicsManagerTest, FogHidesTheGroundUnlessThePlayerWantsNone)
{
    // Fog is complete from distance 2 on, which is nearer than the ground in the middle of the
    // picture.
    Write("Field.map", MakeField(1, 2));
    for (int fog : {1, 0})
    {
        StartView(1, 0, fog);
        View().LoadSceneMap("Field");
        EXPECT_TRUE(Near(Draw().At(32, 24), fog ? Sky : Grass)) << fog;
    }
}

TEST_F(GraphicsManagerTest, DecalsLieOnTheGroundForOneFrame)
{
    StartView(0, 0);
    View().LoadSceneMap("Field");
    constexpr D3DCOLOR white = 0xFFFFFFFF, red = 0xFFFF0000;
    auto picture = CreateTexture(1, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    // A white texture leaves the colour that is given to AddDecal as it is.
    picture->Fill(&white, 0, 0, 1, 1);
    ScenePipeline& pipeline = *View().GetPipeline();
    DecalBatch* batch = DecalManager::Instance().CreateBatch(1, pipeline.GetScene(),
                                                             *pipeline.GetQueue("doodad_transparent"), picture.get());
    ASSERT_TRUE(batch);
    batch->AddDecal(glm::vec3(0), 4, 4, red, 0);
    EXPECT_TRUE(Near(Draw().At(32, 24), red));
    // Nothing was added since the last frame, so the batch must have emptied itself after drawing.
    EXPECT_TRUE(Near(Draw().At(32, 24), Grass));
}

TEST_F(GraphicsManagerTest, TheCursorMarkLeavesNothingBehind)
{
    PracticeMesh mark;
    mark.Positions = {{0, 0, 0}};
    mark.TextureCoordinates = {{0, 0}};
    PracticeMesh::Particles& particles = mark.Emitters.emplace_back();
    particles.Life = {{0}, {10}};
    particles.Rate = {{0}, {100}};
    particles.Colours = {~0u, ~0u, ~0u};
    particles.Sizes = {4, 4, 4};
    Folder.Write("Mod/Public/shubiao_aa.msh", MakeMeshFile(mark));
    StartView(0, 0);
    View().LoadSceneMap("Field");
    View().PlaceCursorMark({0, 2, 0});
    View().ShowCursorMark(true);
    Draw();
    EXPECT_FALSE(Near(Draw().At(32, 16), Grass));
    View().ShowCursorMark(false);
    EXPECT_TRUE(Near(Draw().At(32, 16), Grass));
    View().PlaceCursorMark({12, 2, 0});
    View().ShowCursorMark(true);
    // Particles from before the mark was hidden must not show up again at the old place when it
    // reappears 12 units away.
    EXPECT_TRUE(Near(Draw().At(32, 16), Grass));
}

TEST_F(GraphicsManagerTest, ALostDeviceComesBackIntoTheRunningGame)
{
    StartView(1, 4);
    View().LoadSceneMap("Field");
    // This has to be a copy, because Draw returns a reference to the picture that the next frame
    // replaces.
    const Picture before = Draw();
    PlayedLoss::Set(PlayedLoss::Device::Lost);
    Draw();
    View().LoadSceneMap("Nowhere");
    View().LoadSceneMap("Field"); // maps change meanwhile, too
    PlayedLoss::Set(PlayedLoss::Device::CanBeReset);
    // Without this, a view that presents nothing would pass with the old picture.
    Window.Shown = {};
    EXPECT_EQ(Draw().Pixels, before.Pixels);
}
