/*
 * Checks a tree of nodes: how place, turn and size pass from a parent to what is below it, how
 * bounds gather the attached objects, and which node may hold an object. The tests often change a
 * node high up and then ask one further down, so a world matrix or box that was kept but not
 * renewed gives a wrong number. Nodes and entities point at each other, so either one is also made
 * to end first.
 */
#include "engine/scene/node/qzSceneNode.h"
#include "engine/scene/qzEntity.h"
#include "tests/engine/math/ExpectNear.h"

using namespace QZ3D;

TEST(SceneNode, CarriesAllThatIsBelowItAlong)
{
    qzSceneNode root;
    qzSceneNode* arm = root.CreateChild(1);
    qzSceneNode* hand = arm->CreateChild(7);
    arm->SetPosition({10, 0, 0});
    hand->SetPosition({0, 0, 1});
    ExpectNear(TransformCoord({0, 0, 0}, hand->GetWorldMatrix()), {10, 0, 1});

    // Each step changes a matrix that was read before; the one in between is not asked.
    arm->SetRotation(MakeAxisRotation(AxisY, HalfPi)); // z turns to x
    ExpectNear(TransformCoord({0, 0, 0}, hand->GetWorldMatrix()), {11, 0, 0});
    root.SetScale({2, 2, 2});
    ExpectNear(TransformCoord({0, 0, 0}, hand->GetWorldMatrix()), {22, 0, 0});
    // The arm now stands at (10, 5, 0) and the hand at (11, 5, 0), which the root's scale doubles.
    arm->Translate({0, 5, 0});
    ExpectNear(TransformCoord({0, 0, 0}, hand->GetWorldMatrix()), {22, 10, 0});

    // The derived position is the plain sum (10, 5, 0) + (0, 0, 1), without the turn and scale
    // that bring the world matrix to (22, 10, 0).
    ExpectNear(hand->GetDerivedPosition(), {10, 5, 1});
    ExpectNear(hand->GetDerivedScale(), {2, 2, 2});
    ExpectNear(RotateVector(hand->GetDerivedRotation(), AxisZ), AxisX);
}

TEST(SceneNode, KeepsOneChildForANumber)
{
    qzSceneNode root;
    qzSceneNode* child = root.CreateChild(3);
    // A number in use gives null and leaves the first child in place.
    EXPECT_FALSE(root.CreateChild(3));
    EXPECT_EQ(root.GetChild(3), child);
    EXPECT_TRUE(root.DestroyChild(3));
    EXPECT_FALSE(root.DestroyChild(3));
    EXPECT_FALSE(root.GetChild(3));
}

TEST(SceneNode, EnclosesWhatHangsFromIt)
{
    qzSceneNode root;
    qzSceneNode* node = root.CreateChild(1);
    root.SetPosition({100, 0, 0});
    // With nothing attached, the box is a single point at the node's place.
    EXPECT_EQ(node->GetWorldBounds(), (qzBoundingBox{{100, 0, 0}, {100, 0, 0}}));

    qzEntity small(nullptr, 1), large(nullptr, 2);
    small.SetBoundingBox({{-1, 0, 0}, {1, 1, 1}});
    node->AttachObject(small);
    node->AttachObject(large);
    EXPECT_EQ(node->GetWorldBounds(), (qzBoundingBox{{99, 0, 0}, {101, 1, 1}}));
    // The node has already given its bounds once, so a box changed after attaching must still
    // reach it.
    large.SetBoundingBox({{0, -5, 0}, {0, 3, 0}});
    EXPECT_EQ(node->GetWorldBounds(), (qzBoundingBox{{99, -5, 0}, {101, 3, 1}}));
    root.SetPosition({0, 0, 0});
    EXPECT_EQ(node->GetWorldBounds(), (qzBoundingBox{{-1, -5, 0}, {1, 3, 1}}));
    node->DetachObject(2);
    EXPECT_EQ(node->GetWorldBounds(), (qzBoundingBox{{-1, 0, 0}, {1, 1, 1}}));
}

TEST(SceneNode, HoldsAnObjectOnceAndLetsGoOfIt)
{
    auto first = std::make_unique<qzSceneNode>();
    qzSceneNode second;
    qzEntity entity(nullptr, 5);
    EXPECT_TRUE(first->AttachObject(entity));
    EXPECT_FALSE(second.AttachObject(entity));
    EXPECT_EQ(entity.GetAttachedNode(), first.get());
    first.reset();
    EXPECT_EQ(entity.GetAttachedNode(), nullptr);

    EXPECT_TRUE(second.AttachObject(entity));
    {
        // Names are unique within a node, so a second 5 is refused. 6 is taken, and leaves the
        // node as the block ends.
        qzEntity namesake(nullptr, 5), passing(nullptr, 6);
        EXPECT_FALSE(second.AttachObject(namesake));
        EXPECT_TRUE(second.AttachObject(passing));
    }
    EXPECT_EQ(second.GetAttachedObject(5), &entity);
    EXPECT_EQ(second.GetAttachedObject(6), nullptr);
}

TEST(SceneNode, FollowsItsAnimation)
{
    qzSceneNode root;
    qzSceneNode* child = root.CreateChild(1);
    auto ctrl = std::make_unique<qzAnimationCtrl>();
    root.SetAnimationCtrl(std::move(ctrl));
    root.Update(50); // no track: stays
    root.GetAnimationCtrl()->Tracks = {
        qzAnimationTrack(qzTrackMode::Smooth, {{0, IdentityMatrix}, {100, ComposeMatrix({.Translation = {8, 0, 0}})}})};
    ExpectNear(TransformCoord({0, 0, 0}, child->GetWorldMatrix()), {0, 0, 0});
    // Halfway between the keys, 50 of 100, gives half of 8. The 50 spent before there was a track
    // do not count.
    root.Update(50);
    ExpectNear(TransformCoord({0, 0, 0}, child->GetWorldMatrix()), {4, 0, 0});
}
