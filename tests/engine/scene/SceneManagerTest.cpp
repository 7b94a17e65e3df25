/*
 * Checks which entities a scene finds for a camera and how it keeps their names apart. The
 * fixture's camera stands at the origin with a view 90 degrees wide and high, so at depth z it
 * reaches z to each side. Place hangs an entity with a small box on a node of its own, and
 * VisibleNames gives the result of culling as names, in the order in which the scene returns them.
 */
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace QZ3D;

class SceneManagerTest : public testing::Test
{
protected:
    // Looks along z.
    SceneManagerTest()
    {
        Camera.SetFov(HalfPi);
        Camera.SetAspect(1.0f);
        Camera.SetNear(1.0f);
        Camera.SetFar(100.0f);
    }

    qzEntity* Place(uint32_t name, const glm::vec3& position)
    {
        qzEntity* entity = Scene.CreateEntity(name, nullptr);
        entity->SetBoundingBox({{-1, -1, -1}, {1, 1, 1}});
        qzSceneNode* node = Scene.GetRootNode().CreateChild(name);
        // The position is relative to the root node, so moving the root moves all that was placed.
        node->SetPosition(position);
        node->AttachObject(*entity);
        return entity;
    }

    std::vector<uint32_t> VisibleNames()
    {
        std::vector<uint32_t> names;
        for (const qzEntity* entity : Scene.CullEntities(Camera))
        {
            names.push_back(entity->GetName());
        }
        return names;
    }

    qzSceneManager Scene{"Test"};
    qzCamera Camera;
};

TEST_F(SceneManagerTest, FindsWhatTheCameraSees)
{
    Place(9, {0, 0, 10});
    // The view ends at x = 10 here, and the box begins at 9.5.
    Place(2, {10.5f, 0, 10});                  // reaches in
    Place(3, {20, 0, 10});                     // beside
    Place(4, {0, 0, -10});                     // behind
    Place(5, {0, 0, 10})->Visible = false;     // hidden
    Place(6, {0, 0, -10})->CullEnable = false; // always drawn
    Scene.CreateEntity(7, nullptr);            // nowhere
    // Comparisons with NaN are false, so a test that merely looks for a reason to reject would let
    // this one through.
    Place(10, {0, std::nanf(""), 10});         // where a damaged file or record puts it
    Scene.CreateEntity(8, nullptr)->CullEnable = false;
    // The names come in ascending order, though 9 was placed first.
    EXPECT_EQ(VisibleNames(), (std::vector<uint32_t>{2, 6, 8, 9}));

    // What was at depth 10 is now at 30, where x = 20 is in view, and entity 4 has moved from -10
    // to 10. The hidden one, the one without a node and the one at NaN stay out.
    Scene.GetRootNode().SetPosition({0, 0, 20});
    EXPECT_EQ(VisibleNames(), (std::vector<uint32_t>{2, 3, 4, 6, 8, 9}));
    EXPECT_TRUE(Scene.DestroyEntity(4));
    EXPECT_FALSE(Scene.DestroyEntity(4));
    Place(1, {0, 0, 0});
    EXPECT_EQ(VisibleNames(), (std::vector<uint32_t>{1, 2, 3, 6, 8, 9}));
}

TEST_F(SceneManagerTest, KeepsOneEntityForAName)
{
    qzEntity* first = Scene.CreateEntity(1, nullptr);
    // A name in use gives null, and the first entity keeps its place.
    EXPECT_EQ(Scene.CreateEntity(1, nullptr), nullptr);
    EXPECT_EQ(Scene.GetEntity(1), first);
    EXPECT_EQ(Scene.GetEntity(2), nullptr);
}

TEST_F(SceneManagerTest, FindsNamesThatNobodyHas)
{
    constexpr uint32_t first = qzSceneManager::FirstFreeName;
    Scene.CreateEntity(first + 1, nullptr);
    Scene.GetRootNode().CreateChild(first + 2);
    const qzEntity& entity = Scene.PlaceEntity(nullptr);
    EXPECT_EQ(entity.GetName(), first);
    // The search skips names held by an entity or by a child of the root: first is now taken,
    // first + 1 is an entity and first + 2 a node.
    EXPECT_EQ(Scene.PlaceEntity(nullptr).GetName(), first + 3);
    // Takes the entity and its node away, so both lookups fail afterwards.
    Scene.RemoveEntity(entity);
    EXPECT_FALSE(Scene.GetEntity(first));
    EXPECT_FALSE(Scene.GetRootNode().GetChild(first));
}
