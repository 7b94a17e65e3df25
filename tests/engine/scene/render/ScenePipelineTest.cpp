/*
 * Checks the order of a frame at two levels. The first tests give a render manager stages that
 * write down their calls, and add, remove or nest them while it draws. The fixture further down
 * builds a whole pipeline over a recording renderer: Add gives an entity as many primitives as its
 * name says, and DrawFrame reads these numbers back from the device's calls, so a frame becomes a
 * list of names. Take hands over the calls made so far and is used before a measured step, so that
 * older calls do not count.
 */
#include "engine/scene/animation/qzTextureFrameAnimCtrl.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/render/ScenePipeline.h"
#include "practice/folder/Shaders.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/engine/math/ExpectNear.h"
#include "tests/GameFolder.h"

#include <functional>

using namespace QZ3D;

namespace
{
// Notes its name and the time in a list that several stages share, then runs Then if there is one.
// The note comes first, so a stage that removes itself in Then still appears in the list. The list
// must outlive the stages.
class RecordingStage : public qzRenderStage
{
public:
    RecordingStage(std::string name, Calls& made) : qzRenderStage(std::move(name)), Made(made) {}
    void Draw(uint32_t elapsed) override
    {
        Made.push_back(Call(GetName().c_str(), elapsed));
        if (Then)
        {
            Then();
        }
    }

    std::function<void()> Then;

private:
    Calls& Made;
};

TEST(RenderManager, DrawsItsStagesByPriority)
{
    Calls made;
    RecordingStage a("a", made), b("b", made), c("c", made), secondA("a", made);
    qzRenderManager manager;
    EXPECT_TRUE(manager.AddRenderStage(a, 100));
    EXPECT_TRUE(manager.AddRenderStage(b, 7));
    // A priority can be taken once, and so can a name. The refused c stays free to be added at -1
    // below.
    EXPECT_FALSE(manager.AddRenderStage(c, 7));
    EXPECT_FALSE(manager.AddRenderStage(secondA, 8));
    EXPECT_TRUE(manager.AddRenderStage(c, -1));
    // The inner call draws nothing, as no 99 appears in the list.
    b.Then = [&] { manager.Update(99); }; // a frame within a frame
    manager.Update(20);
    EXPECT_EQ(std::exchange(made, {}), (Calls{"c 20", "b 20", "a 20"}));
    b.Enabled = false;
    manager.Update(21);
    EXPECT_EQ(made, (Calls{"c 21", "a 21"}));
}

TEST(RenderManager, LetsAPictureEndInItsOwnCall)
{
    Calls made;
    qzRenderManager manager;
    RecordingStage world("world", made);
    manager.AddRenderStage(world, 100);
    // Looks for two free priorities in a row, from 7 upwards: the first picture gets 7 and 8, the
    // second 9 and 10.
    EXPECT_EQ(manager.FindFreePriorities(7, 2), 7);

    struct Picture
    {
        RecordingStage Begin, End;
    };
    auto add = [&](const char* begin, const char* end)
    {
        std::shared_ptr<Picture> picture(new Picture{{begin, made}, {end, made}});
        const int32_t priority = manager.FindFreePriorities(7, 2);
        // The pointer leads to one stage but shares ownership of the whole picture, so the manager
        // keeps both stages alive while it holds either.
        EXPECT_TRUE(manager.AddRenderStage({picture, &picture->Begin}, priority));
        EXPECT_TRUE(manager.AddRenderStage({picture, &picture->End}, priority + 1));
        return picture;
    };
    std::shared_ptr<Picture> first = add("a", "b"), second = add("c", "d");
    const std::weak_ptr<Picture> rest = first;
    // Refers to first instead of copying it: a copy inside the picture's own stage would keep the
    // picture alive for good.
    first->Begin.Then = [&]
    {
        manager.RemoveRenderStage(first->Begin);
        manager.RemoveRenderStage(first->End);
        // Last of the three, since the removals still reach the stages through first. From here on
        // only the manager's hold keeps the running stage alive.
        first = nullptr;
        EXPECT_FALSE(rest.expired());
        add("e", "f"); // in its place, from the next frame on
    };
    manager.Update(1);
    EXPECT_TRUE(rest.expired());
    // b is removed before its turn and is not drawn. e and f get the freed 7 and 8 but wait for
    // the next frame, where they come before c.
    EXPECT_EQ(std::exchange(made, {}), (Calls{"a 1", "c 1", "d 1", "world 1"}));
    manager.Update(2);
    EXPECT_EQ(made, (Calls{"e 2", "f 2", "c 2", "d 2", "world 2"}));
}

TEST(RenderManager, StagesEndTheirNeighbours)
{
    Calls made;
    qzRenderManager manager;
    auto add = [&](const char* name, int32_t priority)
    {
        // Here the test owns the stages, as the manager is only given a reference. So each must be
        // removed before it is destroyed.
        auto stage = std::make_unique<RecordingStage>(name, made);
        manager.AddRenderStage(*stage, priority);
        return stage;
    };
    auto before = add("before", 1), middle = add("middle", 2), after = add("after", 3);
    middle->Then = [&]
    {
        for (std::unique_ptr<RecordingStage>* stage : {&before, &after})
        {
            manager.RemoveRenderStage(**stage);
            stage->reset();
        }
    };
    manager.Update(1);
    // One neighbour has had its turn and the other has not; the second must not be drawn after its
    // end.
    EXPECT_EQ(made, (Calls{"before 1", "middle 1"}));
}

class ScenePipelineTest : public RendererTest
{
protected:
    void SetUp() override
    {
        RendererTest::SetUp();
        // The shader files are in place before the pipeline is built.
        WriteShaders(".");
        Camera.SetFov(HalfPi);
        Camera.SetAspect(1.0f);
        Camera.SetNear(1.0f);
        Camera.SetFar(100.0f);
        Pipeline.emplace(*Renderer, Camera);
        // 300 vertices are enough for 100 triangles, so names must not go beyond that.
        Mesh = MakeMesh({{gfxElementType::Float3, gfxElementUsage::Position}}, std::vector<glm::vec3>(300));
    }

    // Its number of primitives is its name.
    qzEntity& Add(uint32_t name, const char* queue, const glm::vec3& position)
    {
        qzSceneManager& scene = Pipeline->GetScene();
        qzEntity* entity = scene.CreateEntity(name, Mesh.get());
        entity->SetBoundingBox({{-1, -1, -1}, {1, 1, 1}});
        entity->DrawRange.PrimitiveCount = name;
        entity->Material = &Material;
        entity->SetRenderQueue(Pipeline->GetQueue(queue));
        qzSceneNode* node = scene.GetRootNode().CreateChild(name);
        node->SetPosition(position);
        node->AttachObject(*entity);
        return *entity;
    }

    // The targets that the frame has drawn to, and the names of the entities.
    std::vector<std::string> DrawFrame()
    {
        // Drops what was recorded since the last call, so that only this frame is read.
        Take();
        Pipeline->GetRenderManager().Update(20);
        std::vector<std::string> frame;
        for (const std::string& call : Take())
        {
            if (call.starts_with("DrawPrimitive"))
            {
                // The last word of the call is the number of primitives, which is the entity's
                // name.
                frame.push_back(call.substr(call.rfind(' ') + 1));
            }
            else if (call == "BeginScene" || call == "EndScene")
            {
                frame.push_back(call);
            }
        }
        return frame;
    }

    GameFolder Folder;
    gfxMaterial Material{gfxPass()};
    std::unique_ptr<gfxMesh> Mesh;
    qzCamera Camera;
    std::optional<ScenePipeline> Pipeline;
};

TEST_F(ScenePipelineTest, DrawsTheQueuesInTheirOrder)
{
    // Numbered from 1 in this order, roughly the reverse of the one they are drawn in, so creation
    // order cannot pass for the right one.
    const char* const queues[] = {"sceen_effect",    "ui_system_third", "ui_system_effect", "ui_system_second",
                                  "ui_system_first", "shade for scene", "effect",           "doodad_transparent",
                                  "terrain_water",   "doodad_solid",    "object",           "pick",
                                  "mount",           "ground_effect",   "terrain_chunk"};
    uint32_t name = 0;
    for (const char* queue : queues)
    {
        qzEntity& entity = Add(++name, queue, {0, 0, 10});
        // Flush queues take only what is added to them, and for one frame; the others are filled
        // from the scene.
        if (qzOverlayFlushQueue* flushed = Pipeline->GetFlushQueue(queue))
        {
            flushed->AddItem(entity);
        }
    }
    qzEntity& flat = *Pipeline->GetScene().GetEntity(14);
    Add(20, "terrain_water", {0, 0, 20}); // the farthest first
    Add(21, "terrain_chunk", {0, 0, 20}); // the nearest first
    Add(22, "object", {0, 0, -10});       // out of view

    using Frame = std::vector<std::string>;
    // Only mount, pick and object cast shadows, into a target of their own before the picture.
    const Frame shadows = {"BeginScene", "13", "12", "11", "EndScene"};
    // The ground effect, 14, is drawn without a depth test and would cover solid doodads drawn
    // before it. While it is visible they come after it; otherwise they go first, ahead of the
    // terrain.
    const Frame ground = {"BeginScene", "15", "21", "14", "10"}, groundBehindSolid = {"BeginScene", "10", "15", "21"};
    const Frame world = {"13", "12", "11", "20", "9", "8", "7"};
    const Frame interface = {"6", "5", "4", "3", "2"};
    const Frame end = {"1", "EndScene"};
    auto join = [](std::initializer_list<Frame> parts)
    {
        Frame all;
        for (const Frame& part : parts)
        {
            all.insert(all.end(), part.begin(), part.end());
        }
        return all;
    };
    EXPECT_EQ(DrawFrame(), join({shadows, ground, world, interface, end}));
    // Nothing was added again, so the interface is gone while the rest stays.
    EXPECT_EQ(DrawFrame(), join({shadows, ground, world, end}));
    Pipeline->SetShadowLevel(0);
    EXPECT_EQ(DrawFrame(), join({ground, world, end}));
    flat.Visible = false; // nothing on the ground goes without a depth test
    EXPECT_EQ(DrawFrame(), join({groundBehindSolid, world, end}));
}

TEST_F(ScenePipelineTest, ASkippedFrameTakesItsTimeAndIsNotMadeUpFor)
{
    qzTextureFrameAnimCtrl controller;
    qzEntity& model = Add(1, "object", {0, 0, 10});
    model.AddController(controller);
    // Added for the frame that is skipped, so it must not turn up in the next one.
    Pipeline->GetFlushQueue("ui_system_first")->AddItem(Add(2, "ui_system_first", {0, 0, 10}));
    Take();
    Pipeline->SkipFrame(20);
    EXPECT_EQ(Take(), Calls());
    EXPECT_EQ(model.GetControllers().front().Time, 20u);
    // Leaves a single target, which keeps the expected list short.
    Pipeline->SetShadowLevel(0);
    EXPECT_EQ(DrawFrame(), (std::vector<std::string>{"BeginScene", "1", "EndScene"}));
    // The controller is a local and ends before the fixture's scene, so the model has to let go of
    // it.
    model.ClearControllers();
}

TEST_F(ScenePipelineTest, LightFollowsTheCasters)
{
    // The middle lies 22 before the eye, and the map reaches from 1 to 100.
    auto expectMiddle = [&](const glm::vec3& middle)
    {
        // The light's matrix follows the casters as a frame is drawn, so one is drawn before
        // asking.
        DrawFrame();
        // Depth grows evenly from 0 at 1 to 1 at 100, so 22 gives (22 - 1) / (100 - 1).
        ExpectNear(TransformCoord(middle, Pipeline->GetLightViewProjection()), {0, 0, 21.0f / 99.0f});
    };
    Add(1, "object", {0, 0, 10});
    expectMiddle({0, 0, 10});
    Add(2, "mount", {4, 0, 20});
    // Halfway between the casters at (0, 0, 10) and (4, 0, 20).
    expectMiddle({2, 0, 15});

    // A point 35 above the middle in the map's own directions is on its edge.
    glm::vec3 right(1, 0, 0);
    float across = TransformCoord(glm::vec3(2, 0, 15) + 35.0f * right, Pipeline->GetLightViewProjection()).x;
    EXPECT_NEAR(across, 1.0f, 0.01f);

    Pipeline->SetShadowLevel(3);
    EXPECT_EQ(Pipeline->GetShadowTextureSize(), 4096u);
    // A finer map changes the number of texels, not where the light stands.
    expectMiddle({2, 0, 15});
}
}
