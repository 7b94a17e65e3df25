/*
 * Checks how entities drive their controllers, what they hand to the renderer, and how models
 * share one mesh. An entity tells each bound controller its index, then its time, and then asks it
 * to update; RecordingCtrl writes these calls down so that tests can compare their order and
 * values. Two tests destroy an entity from within such a call, where the loops over controllers
 * and entities must survive. The drawing tests need the renderer of RendererTest, since they
 * create real meshes.
 */
#include "engine/scene/gfxMeshInstance.h"
#include "engine/scene/node/qzAttachment.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzComplexRenderQueue.h"
#include "engine/scene/render/qzStageSceneEntityCull.h"
#include "tests/engine/gfx/RendererTest.h"

#include <functional>

using namespace QZ3D;

namespace
{
// Writes down what it is told; `AtTime` stands for a listener.
class RecordingCtrl : public qzModifierCtrl
{
public:
    qzCtrlType GetType() const override { return qzCtrlType::ParticleSystem; }
    bool SetIndex(uint32_t index) override
    {
        Told.push_back(index);
        return true;
    }
    void SetTime(uint32_t milliseconds) override
    {
        Told.push_back(milliseconds);
        if (AtTime)
        {
            AtTime();
        }
    }
    void Update(qzEntity& entity) override { Told.push_back(entity.GetName()); }
    // A count that none of the meshes below gives, so it shows that the controller had its say.
    void FillRenderOp(qzRenderOp& op, qzEntity&) override { op.PrimitiveCount = 77; }

    // Indexes, times and names share one list, so {0, 40, 5} reads as index 0, time 40, entity 5.
    std::vector<uint32_t> Told;
    std::function<void()> AtTime;
};
}

TEST(Entity, TellsItsControllersWhatIsBound)
{
    qzSceneManager scene("Test");
    qzEntity* entity = scene.CreateEntity(5, nullptr);
    RecordingCtrl running, paused;
    entity->AddController(running);
    entity->AddController(paused);
    // Replaces the whole binding: index 3, time 100, not running. Advancing by 40 therefore leaves
    // its time at 100, while the other one goes from 0 to 40.
    entity->GetControllers()[1] = {&paused, 3, 100, false};

    scene.AdvanceEntities(40);
    entity->UpdateControllers();
    EXPECT_EQ(running.Told, (std::vector<uint32_t>{0, 40, 5}));
    EXPECT_EQ(paused.Told, (std::vector<uint32_t>{3, 100, 5}));

    running.Told.clear();
    entity->Visible = false;
    // A hidden entity's clock stands still: the time told next is 40 again, not 80.
    scene.AdvanceEntities(40);
    entity->RemoveController(paused);
    entity->UpdateControllers();
    EXPECT_EQ(running.Told, (std::vector<uint32_t>{0, 40, 5}));
    EXPECT_EQ(paused.Told.size(), 3u);
}

TEST(Entity, MayEndInACallOfItsOwn)
{
    qzCamera camera;
    qzComplexRenderQueue queue("Test", camera, qzSortMode::None);
    RecordingCtrl ctrl, after;
    qzAttachment attachment;
    // Declared after the queue, the controllers and the attachment, so the scene is destroyed
    // before the things its entity refers to.
    qzSceneManager scene("Test");
    qzEntity* entity = scene.CreateEntity(5, nullptr);
    scene.GetRootNode().AttachObject(*entity);
    entity->SetRenderQueue(&queue);
    queue.Push(*entity);
    entity->AddAttachment(attachment);
    entity->AddController(ctrl);
    entity->AddController(after);
    // Runs within SetTime, in the middle of the entity's loop over its controllers.
    ctrl.AtTime = [&] { scene.DestroyEntity(5); };

    entity->UpdateControllers();
    EXPECT_EQ(entity->GetAttachedNode(), nullptr); // still there to be asked
    // Index and time arrived, but no name: Update is not called once the entity has ended, and the
    // next controller hears nothing.
    EXPECT_EQ(ctrl.Told, (std::vector<uint32_t>{0, 0}));
    EXPECT_TRUE(after.Told.empty());
    // Destroying the entity has also taken it out of the queue and released its attachment;
    // otherwise both would keep a pointer to it.
    queue.BeginIterate();
    EXPECT_EQ(queue.Next(), nullptr);
    EXPECT_EQ(attachment.GetOwner(), nullptr);
    EXPECT_EQ(scene.GetEntity(5), nullptr);
    // The scene must still be able to advance after an entity has ended in a call.
    scene.AdvanceEntities(20);
}

TEST(Entity, LeavesTheOthersTheirUpdateWhenItEnds)
{
    qzCamera camera;
    qzSceneManager scene("Test");
    qzStageSceneEntityCull stage("Test", scene, camera);
    RecordingCtrl ending, after;
    ending.AtTime = [&] { scene.DestroyEntity(1); };
    for (RecordingCtrl* ctrl : {&ending, &after})
    {
        qzEntity* entity = scene.CreateEntity(ctrl == &ending ? 1 : 2, nullptr);
        // Without culling the stage takes both entities, though they have no box and hang on no
        // node.
        entity->CullEnable = false;
        entity->AddController(*ctrl);
    }
    stage.Draw(20);
    // Entity 2 still gets its index, its time and its update in the same frame in which entity 1
    // ends.
    EXPECT_EQ(after.Told, (std::vector<uint32_t>{0, 20, 2}));
}

class EntityDrawTest : public RendererTest
{
};

TEST_F(EntityDrawTest, DrawsWhatTheMeshHas)
{
    struct Case
    {
        gfxPrimitive Type;
        uint32_t Vertices, Indices;
        qzDrawRange Range;
        uint32_t PrimitiveCount, VertexCount;
    };
    // Indices decide the count if there are some, else vertices: 36 indices give 12 triangles, 24
    // bare vertices 8. What does not fill a primitive is dropped, so 7 vertices give 2 triangles
    // and 5 line indices 2 lines. A strip has two triangles fewer than vertices, and a single
    // vertex must give 0 instead of wrapping below zero. Counts set in the range take the place of
    // those of the mesh.
    const Case cases[] = {
        {gfxPrimitive::TriangleList, 24, 36, {}, 12, 24},
        {gfxPrimitive::TriangleList, 24, 0, {}, 8, 24},
        {gfxPrimitive::TriangleList, 24, 0, {.VertexCount = 7}, 2, 7},
        {gfxPrimitive::TriangleList, 24, 36, {.VertexCount = 4, .PrimitiveCount = 2}, 2, 4},
        {gfxPrimitive::TriangleStrip, 10, 0, {}, 8, 10},
        {gfxPrimitive::TriangleStrip, 1, 0, {}, 0, 1},
        {gfxPrimitive::LineList, 10, 5, {}, 2, 10},
        {gfxPrimitive::PointList, 10, 0, {}, 10, 10},
    };
    for (const Case& expected : cases)
    {
        gfxVertexFormat format{{gfxElementType::Float3, gfxElementUsage::Position}};
        auto mesh =
            CreateMesh(expected.Vertices, gfxBufferKind::Static, format, expected.Indices, gfxBufferKind::Static);
        mesh->PrimitiveType = expected.Type;
        qzEntity entity(mesh.get(), 1);
        entity.DrawRange = expected.Range;
        qzRenderOp op;
        entity.FillRenderOp(op);
        SCOPED_TRACE(&expected - cases);
        EXPECT_EQ(op.Mesh, mesh.get());
        EXPECT_EQ(op.PrimitiveType, expected.Type);
        EXPECT_EQ(op.PrimitiveCount, expected.PrimitiveCount);
        EXPECT_EQ(op.VertexCount, expected.VertexCount);

        RecordingCtrl ctrl;
        entity.RenderController = &ctrl;
        // The render controller has the last word: its count replaces the one worked out from the
        // mesh.
        entity.FillRenderOp(op);
        EXPECT_EQ(op.PrimitiveCount, 77u);
    }
}

TEST_F(EntityDrawTest, ModelsShareAMeshUntilItIsFull)
{
    gfxMeshInstance shared({{gfxElementType::Float3, gfxElementUsage::Position}}, 10, 12);
    ASSERT_TRUE(shared.Allocate(4, 6));
    // The second model starts behind the first, at vertex 4 and index 6; its 6 indices make 2
    // triangles.
    std::optional<qzDrawRange> second = shared.Allocate(5, 6);
    ASSERT_TRUE(second);
    EXPECT_EQ(second->BaseVertexIndex, 4);
    EXPECT_EQ(second->StartIndex, 6u);
    EXPECT_EQ(second->PrimitiveCount, 2u);
    // 9 of 10 vertices and all 12 indices are taken, so 2 more vertices do not fit.
    EXPECT_FALSE(shared.Allocate(2, 0));
    // In 32 bits 9 + 0xFFFFFFFF wraps to 8, which would seem to fit.
    EXPECT_FALSE(shared.Allocate(0xFFFFFFFF, 0));
    EXPECT_FALSE(shared.Allocate(1, 3));
    // The refusals have taken nothing: the last vertex is still free.
    EXPECT_TRUE(shared.Allocate(1, 0));
    shared.Clear();
    EXPECT_TRUE(shared.Allocate(10, 12));
}
