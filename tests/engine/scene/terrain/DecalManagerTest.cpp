/*
 * Lays decals over a small hilly ground and checks which cells they take, how they share one mesh
 * and what is left once a batch is removed. Decals go into a batch, BuildGeometry turns them into
 * triangles of the shared mesh, and the entity of the batch shows its part of it through DrawRange
 * and Visible. The manager is a singleton that must be initialised with ground and mesh before use
 * and destroyed after each test.
 */
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzComplexRenderQueue.h"
#include "engine/scene/terrain/DecalManager.h"
#include "engine/scene/terrain/TerrainGround.h"
#include "tests/engine/scene/effect/EffectTest.h"
#include "tests/engine/scene/terrain/Hills.h"

using namespace QZ3D;

namespace
{
class DecalManagerTest : public EffectTest
{
protected:
    void SetUp() override
    {
        EffectTest::SetUp();
        Ground.Load(MakeHills(1, 1)); // 16 by 16
        Manager.Init(Ground, *Mesh);
    }
    // The body of a destructor runs before the members are destroyed, so the manager goes while
    // the ground and the mesh it was given still exist.
    ~DecalManagerTest() override { DecalManager::Destroy(); }

    // Of the batches in the order in which they were made.
    qzEntity& GetEntity(uint32_t number) { return *Scene.GetEntity(qzSceneManager::FirstFreeName + number); }

    // A cell takes 4 vertices and 6 indices. The 3 and 5 on top are a remainder too small for
    // another cell, so a wrong limit would show.
    static constexpr uint32_t Room = 10; // cells
    std::unique_ptr<gfxMesh> Mesh = MakeEffectMesh(4 * Room + 3, 6 * Room + 5);
    qzCamera Camera;
    qzComplexRenderQueue Queue{"", Camera, qzSortMode::None};
    qzSceneManager Scene{""};
    TerrainGround Ground;
    DecalManager& Manager = DecalManager::Instance();
};
}

TEST_F(DecalManagerTest, TakesTheCellsThatADecalTouches)
{
    DecalBatch* batch = Manager.CreateBatch(1, Scene, Queue, nullptr);
    // Cells are 2 wide and the map reaches from -8 to 8. A decal at x = 1 with half width 1 spans
    // 0 to 2 and also takes the cell that begins at 2, hence two. The last case covers all 64
    // cells of the map and is cut to what the mesh holds.
    const struct
    {
        glm::vec3 Position;
        float HalfWidth, HalfDepth;
        uint32_t Cells;
    } cases[] = {
        {{1, 0, 1}, 0.5f, 0.5f, 1},  {{1, 0, 1}, 1.0f, 0.5f, 2}, // its right side lies on a border
        {{0, 0, 0}, 0.5f, 0.5f, 4},  {{8, 0, 8}, 3.0f, 0.5f, 2}, // half of it is beside the map
        {{9, 0, 0}, 0.5f, 0.5f, 0},  {{0, 0, -9}, 0.5f, 0.5f, 0}, {{1, 0, 1}, 0.0f, 1.0f, 0},
        {{1, 0, 1}, 1.0f, -1.0f, 0}, {{NAN, 0, 1}, 1.0f, NAN, 0}, {{0, 0, 0}, 1e30f, 1e30f, Room},
    };
    for (const auto& [position, halfWidth, halfDepth, cells] : cases)
    {
        batch->AddDecal(position, halfWidth, halfDepth, 0xFFFFFFFF, 0);
        Manager.BuildGeometry();
        EXPECT_EQ(GetEntity(0).Visible, cells != 0) << position.x << ", " << halfWidth;
        if (cells != 0)
        {
            EXPECT_EQ(GetEntity(0).DrawRange.PrimitiveCount, 2 * cells) << position.x << ", " << halfWidth;
        }
    }
    // Decals last for one build: the last case filled the mesh, and without another AddDecal the
    // entity is hidden.
    Manager.BuildGeometry();
    EXPECT_FALSE(GetEntity(0).Visible) << "nothing was added for this frame";
}

// The decals of three batches; the mesh has no room for all of them.
TEST_F(DecalManagerTest, FillsTheMeshAndNoMore)
{
    // Both decals of a batch take 4 + 1 cells, so the ten cells of the mesh suffice for two
    // batches. They are filled by ascending key, not in the order of creation: 1 and 2 get five
    // each, and 3, made first, gets none.
    const uint32_t keys[] = {3, 1, 2}, cells[] = {0, 5, 5};
    for (uint32_t key : keys)
    {
        DecalBatch* batch = Manager.CreateBatch(key, Scene, Queue, nullptr);
        batch->AddDecal({0, 0, 0}, 0.5f, 0.5f, key, 0);
        batch->AddDecal({5, 0, 5}, 0.5f, 0.5f, key, 0);
    }
    Manager.BuildGeometry();
    auto* vertices = static_cast<const EffectVertex*>(Mesh->GetVertexBuffer()->Lock(0, 0, gfxLock::Read));
    auto* indices = static_cast<const uint16_t*>(Mesh->GetIndexBuffer()->Lock(0, 0, gfxLock::Read));
    for (uint32_t batch = 0; batch < 3; ++batch)
    {
        const qzEntity& entity = GetEntity(batch);
        EXPECT_EQ(entity.Visible, cells[batch] != 0);
        for (uint32_t i = 0; i < 6 * cells[batch]; ++i)
        {
            const EffectVertex& vertex = vertices[indices[entity.DrawRange.StartIndex + i]];
            EXPECT_EQ(vertex.Colour, keys[batch]);
            EXPECT_NEAR(vertex.Position.y, Ground.GetHeight(vertex.Position.x, vertex.Position.z), 0.1f);
        }
    }
    Mesh->GetVertexBuffer()->Unlock();
    Mesh->GetIndexBuffer()->Unlock();
}

TEST_F(DecalManagerTest, RemovedBatchesLeaveTheScene)
{
    EXPECT_TRUE(Manager.CreateBatch(7, Scene, Queue, nullptr));
    EXPECT_FALSE(Manager.CreateBatch(7, Scene, Queue, nullptr));
    // The queue holds the entity before the batch goes, so the removal has to take it out of there
    // as well as out of the scene.
    Queue.Push(GetEntity(0));

    Manager.RemoveBatch(7);
    Manager.RemoveBatch(7);
    EXPECT_FALSE(Scene.GetEntity(qzSceneManager::FirstFreeName));
    EXPECT_EQ(Scene.GetRootNode().GetChildCount(), 0u);
    Queue.BeginIterate();
    EXPECT_FALSE(Queue.Next());
    EXPECT_TRUE(Manager.CreateBatch(7, Scene, Queue, nullptr));
}
