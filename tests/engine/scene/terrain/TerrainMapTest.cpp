/*
 * Draws whole frames of a terrain and compares the colour at chosen places with what blending
 * should give there. A test changes Hills, loads them into Terrain, draws with DrawFrame and then
 * looks at points in the world with Look. Layers, water, fog, shadows, decals and effects on the
 * ground are covered, as is the change from one map to another. OnGround asks the loaded terrain,
 * so it is of use after Load, while cells must be changed before it.
 */
#include "engine/scene/terrain/DecalManager.h"
#include "tests/engine/scene/terrain/Hills.h"
#include "tests/engine/scene/WorldPictureTest.h"

using namespace QZ3D;

namespace
{
// Alpha, red, green, blue. The expected colours below are mixtures of these.
constexpr D3DCOLOR Grass = 0xFF60A040, Body = 0xFFE0A070;

// Seen from the left and from above: all that lies on the hills is within 20 units of the camera.
class TerrainMapTest : public WorldPictureTest
{
protected:
    void SetUp() override
    {
        WorldPictureTest::SetUp();
        Pipeline->GetCamera().SetPosition({-10, 10, 0});
        LookAlong({1, -0.8f, 0});
        GrassTexture = MakeTexture(1, {Grass});
        Terrain->SetTextures({GrassTexture.get()});
    }

    // Finds a cell by its place in the world, for the map of four by four chunks below; the 16 and
    // the 4 depend on that size. For (1, 3) column and row are 16 and 14, which is chunk 1 * 4 + 2
    // = 6 and cell 6 * 8 + 0 = 48 in it.
    TerrainCell& CellAt(float x, float z)
    {
        uint32_t column = uint32_t(x / 2 + 16), row = uint32_t(16 - z / 2);
        uint32_t chunk = row / ChunkCells * 4 + column / ChunkCells;
        return Hills.Cells[chunk * CellsPerChunk + row % ChunkCells * ChunkCells + column % ChunkCells];
    }

    glm::vec3 OnGround(float x, float z) { return {x, GetTerrainHeight(*Terrain, x, z), z}; }

    TerrainContent Hills = MakeHills(4, 4);
    std::unique_ptr<gfxTexture> GrassTexture;
};
}

TEST_F(TerrainMapTest, LayersCoverEachOther)
{
    // Going towards smaller z, each of three cells adds a layer. Square 1 is the painted one;
    // square 0 of the upper layers is transparent and lets the lower ones through.
    CellAt(1, 3).TextureSquares = {0, 1, 0, 0};
    CellAt(1, 1).TextureSquares = {0, 1, 1, 0};
    CellAt(1, -1).TextureSquares = {0, 1, 1, 1};
    TerrainCell& dark = CellAt(1, -3);
    dark.TextureSquares = {0, 1, 0, 0};
    // Half brightness at all four corners, which turns red 0xFF into 0x80 across the whole cell.
    dark.Corners[0].Colour = dark.Corners[1].Colour = dark.Corners[2].Colour = dark.Corners[3].Colour = 0xFF808080;
    ASSERT_TRUE(Terrain->Load(Hills));

    // Eight by four squares of four by four texels; the second one is painted.
    auto paint = [](D3DCOLOR colour)
    {
        std::vector<D3DCOLOR> texels(32 * 16);
        for (uint32_t row = 0; row < 4; ++row)
        {
            std::fill_n(&texels[row * 32 + 4], 4, colour);
        }
        return MakeTexture(32, texels);
    };
    // Blue has an alpha of 0x80, so over red it leaves 0x7F of the red and adds 0x80 of blue.
    auto red = paint(0xFFFF0000), blue = paint(0x800000FF), white = paint(0xFFFFFFFF);
    Terrain->SetTextures({GrassTexture.get(), red.get(), blue.get(), white.get()});
    // Terrain is drawn with and without shadows and must have the same colours where no shadow
    // falls. Shadows come first, as they are switched off for the second round.
    for (bool shadows : {true, false})
    {
        if (!shadows)
        {
            Terrain->ShowNoShadows();
        }
        DrawFrame(0);
        EXPECT_TRUE(Near(Look(OnGround(1, 5)), Grass)) << shadows;
        EXPECT_TRUE(Near(Look(OnGround(1, 3)), 0xFFFF0000)) << shadows;
        EXPECT_TRUE(Near(Look(OnGround(1, 1)), 0xFF7F0080)) << shadows;
        EXPECT_TRUE(Near(Look(OnGround(1, -1)), 0xFFFFFFFF)) << shadows;
        EXPECT_TRUE(Near(Look(OnGround(1, -3)), 0xFF800000)) << shadows;
    }
}

TEST_F(TerrainMapTest, WaterMovesAndFogHidesWhatIsFar)
{
    const glm::vec3 pond(3, 5, 3);
    CellAt(pond.x, pond.z).HasWater = true;
    // All points get the height of the pond, but water appears in the one cell with HasWater.
    Hills.WaterPoints.assign(Hills.WaterPoints.size(), {0x80FFFFFF, pond.y});
    auto white = MakeTexture(1, {0xFFFFFFFF}), black = MakeTexture(1, {0xFF000000});
    Terrain->SetWaterFrames({white.get(), black.get()}, 100);
    ASSERT_TRUE(Terrain->Load(Hills));
    // Moves on to the black frame, so that the white one after the next Load proves the restart.
    DrawFrame(100);
    ASSERT_TRUE(Terrain->Load(Hills)); // time starts anew
    DrawFrame(0);
    // Water with an alpha of 0x80 is half white and half grass: 0x60 becomes 0x30 + 0x80, about
    // 0xAF. With the black frame just the half of the grass is left, 0x305020.
    EXPECT_TRUE(Near(Look(pond), 0xFFAFCF9F));
    DrawFrame(100);
    EXPECT_TRUE(Near(Look(pond), 0xFF305020));
    DrawFrame(100);
    EXPECT_TRUE(Near(Look(pond), 0xFFAFCF9F));
    EXPECT_TRUE(Near(Look(OnGround(3, 0)), Grass));

    // Half of the way at a corner of the cells.
    const glm::vec3 point = OnGround(4, -4);
    // The distance is about 16.2 and is rounded to 16, so the fog reaches from 1 to 31 and the
    // point lies in the middle. The numbers are unsigned: from nearer than 15 the subtraction
    // would wrap around.
    uint32_t distance = uint32_t(glm::distance(point, Pipeline->GetCamera().GetPosition()) + 0.5f);
    Terrain->SetFog(distance - 15, distance + 15);
    DrawFrame(0);
    EXPECT_TRUE(Near(Look(point), 0xFF598D60));
    // Both points are more than 4 units from the camera and vanish completely.
    Terrain->SetFog(2, 4);
    DrawFrame(0);
    EXPECT_TRUE(Near(Look(point), Sky));
    EXPECT_TRUE(Near(Look(pond), Sky));
}

TEST_F(TerrainMapTest, ACharacterStandsInARingAndCastsAShadow)
{
    ASSERT_TRUE(Terrain->Load(Hills));
    const glm::vec3 place = OnGround(2, 0);
    auto body = MakeModel({{{{-0.4f, 0, -0.4f}, {0.4f, 4, 0.4f}}, Body}});
    qzEntity& character = AddModel(*body);
    character.SetBoundingBox({{-1, 0, -1}, {1, 4, 1}});
    qzSceneNode* node = Pipeline->GetScene().GetRootNode().CreateChild(1);
    node->AttachObject(character);
    node->SetPosition(place);

    constexpr D3DCOLOR yellow = 0xFFFFFF40;
    std::vector<D3DCOLOR> texels(64 * 64);
    for (uint32_t i = 0; i < texels.size(); ++i)
    {
        // Distance from the centre of the texture in texels. The 32 texels to its side cover the
        // half width of 3, so the ring lies between 2.25 and about 2.9 units from the character.
        float radius = std::hypot(float(i % 64) - 31.5f, float(i / 64) - 31.5f);
        texels[i] = radius > 24 && radius < 31 ? yellow : 0;
    }
    auto ring = MakeTexture(64, texels);
    auto mesh = CreateEffectMesh(1000, 3000);
    DecalManager& decals = DecalManager::Instance();
    // Decals follow the ground of the loaded terrain, so the manager is set up after Load.
    decals.Init(Terrain->GetGround(), *mesh);
    DecalBatch* batch =
        decals.CreateBatch(0x4567, Pipeline->GetScene(), *Pipeline->GetQueue("doodad_transparent"), ring.get());
    ASSERT_TRUE(batch);
    batch->AddDecal(place, 3, 3, 0xFFFFFFFF, 0);
    decals.BuildGeometry();
    DrawFrame(0);

    EXPECT_TRUE(Near(Look(place + glm::vec3(-0.4f, 2, 0)), Body));
    // Inside the ring the decal is transparent, so this is grass at half brightness.
    EXPECT_TRUE(Near(Look(OnGround(place.x, place.z + 1)), 0xFF305020)) << "shadow";
    // These angles have a negative cosine and thus lie on the side of the camera. 2.6 is on the
    // ring, 1.8 inside it and 3.2 beyond the decal.
    for (float angle = 2.0f; angle < 4.7f; angle += 0.3f) // the rest lies behind the body or in its shadow
    {
        float x = std::cos(angle), z = std::sin(angle);
        EXPECT_TRUE(Near(Look(OnGround(place.x + 2.6f * x, place.z + 2.6f * z)), yellow)) << angle;
        EXPECT_TRUE(Near(Look(OnGround(place.x + 1.8f * x, place.z + 1.8f * z)), Grass)) << angle;
        EXPECT_TRUE(Near(Look(OnGround(place.x + 3.2f * x, place.z + 3.2f * z)), Grass)) << angle;
    }

    decals.RemoveBatch(0x4567);
    DrawFrame(0);
    EXPECT_TRUE(Near(Look(OnGround(place.x - 2.6f, place.z)), Grass));
    // The mesh is a local variable, so the manager has to go before the test returns.
    DecalManager::Destroy();
}

// A model, which does not bend: half of it is below the ground.
TEST_F(TerrainMapTest, NoSlopeHidesAnEffectOnTheGround)
{
    ASSERT_TRUE(Terrain->Load(Hills));
    constexpr D3DCOLOR yellow = 0xFFFFFF40;
    const glm::vec3 place = OnGround(2, 0);
    auto disc = MakeModel({{{{-2, 0, -2}, {2, 0.05f, 2}}, yellow}}),
         body = MakeModel({{{{-0.4f, 0, -0.4f}, {0.4f, 4, 0.4f}}, Body}});
    // A copy, so that switching off the depth test does not reach the body, which keeps its own
    // material.
    gfxMaterial material = ModelMaterial;
    material.GetFirstPass()->State.ZEnable = false;
    // Without a depth test the order of drawing decides what is on top. The queue for effects on
    // the ground must come before the one for objects, or the disc would cover the foot of the
    // body.
    for (auto [mesh, queue] : {std::pair(disc.get(), "ground_effect"), {body.get(), "object"}})
    {
        qzEntity& entity = AddModel(*mesh);
        entity.SetRenderQueue(Pipeline->GetQueue(queue));
        entity.SetBoundingBox({{-2, 0, -2}, {2, 4, 2}});
        entity.Material = mesh == disc.get() ? &material : entity.Material;
        qzSceneNode* node = Pipeline->GetScene().GetRootNode().CreateChild(entity.GetName());
        node->AttachObject(entity);
        node->SetPosition(place);
    }
    DrawFrame(0);
    for (const glm::vec3& corner : {glm::vec3(-1.8f, 0, -1.8f), {1.8f, 0, -1.8f}, {-1.8f, 0, 1.8f}, {1.8f, 0, 1.8f}})
    {
        EXPECT_TRUE(Near(Look(place + corner), yellow)) << corner.x << ", " << corner.z;
    }
    EXPECT_TRUE(Near(Look(place + glm::vec3(-0.4f, 0.1f, 0)), Body)) << "stands on it";
}

TEST_F(TerrainMapTest, AMapTakesThePlaceOfTheOneBefore)
{
    // A map of one chunk ends at z = 8, so side lies on the large map and beside the small one.
    const glm::vec3 middle(0, 2, 0), side(8, 2, 10);
    ASSERT_TRUE(Terrain->Load(Hills));
    DrawFrame(0);
    EXPECT_TRUE(Near(Look(side), Grass));

    TerrainContent broken = MakeHills(1, 1);
    broken.Cells.pop_back();
    // Content that is not sound is refused, and the map loaded before stays in use.
    EXPECT_FALSE(Terrain->Load(broken));
    DrawFrame(0);
    EXPECT_TRUE(Near(Look(side), Grass));

    ASSERT_TRUE(Terrain->Load(MakeHills(1, 1)));
    DrawFrame(0);
    EXPECT_TRUE(Near(Look(middle), Grass));
    EXPECT_TRUE(Near(Look(side), Sky));

    Terrain->Clear();
    DrawFrame(0);
    EXPECT_TRUE(Near(Look(middle), Sky));
}
