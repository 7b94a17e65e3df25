/*
 * Puts boxes before a camera and asks which of them lie under a point of the picture. PickEntities
 * goes through a render queue, adds what it finds to the hits of the query and returns how many
 * there are by now, so a query used again needs Reset.
 */
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzComplexRenderQueue.h"
#include "engine/scene/view/PickQuery.h"

#include <gtest/gtest.h>

using namespace QZ3D;

TEST(PickQuery, FindsTheBoxesUnderAPoint)
{
    qzCamera camera;
    // With a height of 90 degrees and an aspect of 2, the view at distance 10 reaches 20 to each
    // side.
    camera.SetFov(HalfPi);
    camera.SetAspect(2);
    camera.SetNear(1);
    camera.SetFar(100);
    qzComplexRenderQueue queue("", camera, qzSortMode::None);
    qzSceneManager scene("");
    // Two in a row, the farther one first; one to the right; one beyond the view; one around the camera.
    const glm::vec3 places[] = {{0, 0, 50}, {0, 0, 10}, {10, 0, 10}, {0, 0, 110}, {0, 0, 0}};
    std::vector<qzEntity*> entities;
    for (const glm::vec3& place : places)
    {
        uint32_t name = uint32_t(entities.size());
        entities.push_back(scene.CreateEntity(name, nullptr));
        entities.back()->SetBoundingBox({{-1, -1, -1}, {1, 1, 1}});
        qzSceneNode* node = scene.GetRootNode().CreateChild(name);
        node->SetPosition(place);
        node->AttachObject(*entities.back());
        queue.Push(*entities.back());
    }
    // Without a node it has no place in the world and must be passed over.
    queue.Push(*scene.CreateEntity(100, nullptr)); // it hangs from no node

    PickQuery query{camera, 800, 400, {}};
    EXPECT_EQ(PickEntities(query, queue, 400, 200), 3u);
    // In the order of the queue, not by distance: the farther box comes first.
    EXPECT_EQ(query.Hits, (std::vector{entities[0], entities[1], entities[4]}));
    // 600 of 800 is half of the way from the middle to the right side, x = 10 at distance 10. That
    // adds the box there and the one around the camera to the three hits before.
    EXPECT_EQ(PickEntities(query, queue, 600, 200), 5u);
    EXPECT_EQ(query.Hits[3], entities[2]);

    query.Reset();
    // Stops at the first hit of the queue, which is not the nearest one.
    EXPECT_EQ(PickEntities(query, queue, 400, 200, true), 1u);
    EXPECT_EQ(query.Hits, std::vector{entities[0]});
}
