/*
 * Checks in which order render queues hand out their entities, and what is left in them
 * afterwards. Walk goes through a queue as a drawing stage would and returns the names it met, so
 * each test compares plain lists. Queues that are filled by Push keep their entities until Clear,
 * while flush queues are filled by AddItem and are empty after one walk. In both, an entity that
 * ends leaves the queue by itself.
 */
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzComplexRenderQueue.h"
#include "engine/scene/render/qzFlushQueue.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <limits>

using namespace QZ3D;

namespace
{
// The order of calls matters: Sort, BeginIterate, Next until it returns null, then EndIterate.
std::vector<uint32_t> Walk(qzRenderQueue& queue)
{
    std::vector<uint32_t> names;
    queue.Sort();
    for (queue.BeginIterate(); qzEntity* entity = queue.Next();)
    {
        names.push_back(entity->GetName());
    }
    queue.EndIterate();
    return names;
}

TEST(RenderQueue, SortsAlongTheView)
{
    struct Case
    {
        qzSortMode Mode;
        std::vector<uint32_t> Order;
    };
    const Case cases[] = {{qzSortMode::None, {5, 30, 1, 12}},
                          {qzSortMode::FrontToBack, {1, 5, 12, 30}},
                          {qzSortMode::BackToFront, {30, 12, 5, 1}}};
    for (const Case& one : cases)
    {
        qzCamera camera;
        camera.SetPosition({100, 0, 0});
        camera.SetAxes(AxisZ, AxisY, -AxisX);
        qzComplexRenderQueue queue("", camera, one.Mode);
        // Declared after the queue, so its entities end before the queue that holds them.
        qzSceneManager scene("");
        // Each as deep in the view as its name says, but for 1, which lies behind the camera.
        for (uint32_t name : {5, 30, 1, 12})
        {
            qzEntity* entity = scene.CreateEntity(name, nullptr);
            entity->SetBoundingBox({{-1, -1, -1}, {3, 1, 1}}); // its middle is at 1
            qzSceneNode* node = scene.GetRootNode().CreateChild(name);
            // The camera looks along -x from 100. For 12 the node is at 87 and the middle of its
            // box at 88, a depth of 12. For 1 the middle is at 110, a depth of -10; without its
            // sign that would sort between 5 and 12.
            node->SetPosition({name == 1 ? 109.0f : 99.0f - float(name), float(name), float(name) * 50});
            node->AttachObject(*entity);
            entity->SetRenderQueue(&queue);
            queue.Push(*entity);
        }
        EXPECT_EQ(Walk(queue), one.Order);
        // A walk takes nothing out, so the second gives the same.
        EXPECT_EQ(Walk(queue), one.Order);

        scene.DestroyEntity(30);
        std::vector<uint32_t> rest = one.Order;
        std::erase(rest, 30);
        EXPECT_EQ(Walk(queue), rest);
        queue.Clear();
        EXPECT_EQ(Walk(queue), std::vector<uint32_t>());
    }
}

// Places come from files and servers.
TEST(RenderQueue, SortsWhatStandsNowhere)
{
    // Comparisons with NaN are false, so sorting by bare depths would break the strict order that
    // std::sort demands and could run out of bounds.
    constexpr float nowhere = std::numeric_limits<float>::quiet_NaN();
    qzCamera camera;
    qzComplexRenderQueue queue("", camera, qzSortMode::BackToFront);
    qzSceneManager scene("");
    for (uint32_t name = 0; name < 200; ++name)
    {
        qzEntity* entity = scene.CreateEntity(name, nullptr);
        qzSceneNode* node = scene.GetRootNode().CreateChild(name);
        // Even names get depths out of order, 14 for 2 and 12 for 16, and every depth twice, as
        // for 2 and 102.
        node->SetPosition({0, 0, name % 2 ? nowhere : float(name * 7 % 100)});
        node->AttachObject(*entity);
        queue.Push(*entity);
    }
    std::vector<uint32_t> order = Walk(queue);
    // Where the odd ones land does not matter, but all 100 others must be there and in order.
    std::erase_if(order, [](uint32_t name) { return name % 2; });
    EXPECT_TRUE(std::ranges::is_sorted(order, std::greater(), [](uint32_t name) { return name * 7 % 100; }));
    EXPECT_EQ(order.size(), 100u);
}

TEST(RenderQueue, FlushQueuesEmptyThemselves)
{
    qzOverlayFlushQueue overlay("");
    qzUIFlushQueue ui("");
    qzSceneManager scene("");
    for (qzOverlayFlushQueue* queue : {&overlay, static_cast<qzOverlayFlushQueue*>(&ui)})
    {
        for (uint32_t name : {4, 2, 3, 1})
        {
            qzEntity* entity = scene.CreateEntity(name, nullptr);
            entity->Visible = name != 2;
            queue->AddItem(*entity);
        }
        queue->AddItem(*scene.GetEntity(4)); // again: it is drawn once, and can still end
        // What the scene does with its queues does not count here.
        queue->Clear();
        queue->Push(*scene.GetEntity(1));
        scene.DestroyEntity(4);
        // Both keep the order of adding. Only the UI queue leaves out 2, which is not visible.
        EXPECT_EQ(Walk(*queue), queue == &ui ? std::vector<uint32_t>({3, 1}) : std::vector<uint32_t>({2, 3, 1}));
        EXPECT_EQ(Walk(*queue), std::vector<uint32_t>());
        // Frees the names for the other queue, which uses the same scene.
        for (uint32_t name : {1, 2, 3})
        {
            scene.DestroyEntity(name);
        }
    }
}
}
