/*
 * Checks the band that a moving edge leaves behind, by moving a node and reading the corners of
 * the band after each step. MoveTo reduces them to the x places of the upper side, newest first,
 * so that a band reads as a short list. The time stands still in these moves: the band grows and
 * loses its end by distance alone. The controller remembers earlier places, so the order of the
 * moves is part of each test.
 */
#include "engine/scene/effect/qzRibbonTrailCtrl.h"
#include "engine/scene/node/qzSceneNode.h"
#include "tests/engine/math/ExpectNear.h"
#include "tests/engine/scene/effect/EffectTest.h"

#include <limits>

using namespace QZ3D;

namespace
{
class RibbonTrailTest : public EffectTest
{
protected:
    void SetUp() override
    {
        EffectTest::SetUp();
        // Each point of the band takes an upper and a lower vertex, so 20 vertices allow 10
        // points.
        Mesh = MakeEffectMesh(20, 600);
        Trail.emplace(*Mesh);
        Trail->Origin = AxisY;
        Trail->UpperWidth = 2.0f;
        Trail->SectionLength = 1.0f;
        Trail->SectionCount = 4;
        Trail->Animations.resize(2);
        // The first animation stays empty, and the second fades from red to blue at half opacity.
        Trail->Animations[1] = {{{0, 4800}, {{1, 0, 0}, {0, 0, 1}}}, {{0}, {0.5f}}};
    }

    // Moves the edge along x and gives where the upper side of the band has its corners, the newest first.
    std::vector<float> MoveTo(qzRibbonTrailCtrl& ctrl, float x)
    {
        Node->SetPosition({x, 0, 0});
        Corners = Show(ctrl, 0);
        std::vector<float> places;
        for (const EffectVertex& corner : Corners)
        {
            // The coordinate 0 marks the upper side. Neighbouring triangles share corners, so a
            // place that repeats the last one is left out.
            if (corner.Coordinates.y == 0 && (places.empty() || corner.Position.x != places.back()))
            {
                places.push_back(corner.Position.x);
            }
        }
        return places;
    }

    std::unique_ptr<gfxMesh> Mesh;
    std::optional<qzRibbonTrail> Trail;
    qzSceneNode Root;
    qzSceneNode* Node = Root.CreateChild(1);
    std::vector<EffectVertex> Corners;
};

TEST_F(RibbonTrailTest, FollowsTheEdgeInSections)
{
    qzRibbonTrailCtrl ctrl(*Trail);
    // Without a place there is no edge to follow.
    EXPECT_TRUE(MoveTo(ctrl, 100).empty());
    ctrl.SetPlace({Node});
    const struct
    {
        float Edge;
        // The step from 101.2 to 103 is 1.8 long and is split into two sections of 0.9, with a new
        // point at 102.1. At 106 the band may be four sections of one unit long: 102.1 is 3.9 away
        // and stays, 101.2 is 4.8 away and goes.
        std::vector<float> Band;
    } moves[] = {
        {100.0f, {}},
        {100.3f, {}},
        {100.6f, {}},
        {100.9f, {}}, // up to here the first section has moved along
        {101.2f, {101.2f, 100.9f}},
        {101.2f, {101.2f, 100.9f}},
        {103.0f, {103.0f, 102.1f, 101.2f, 100.9f}},         // two sections
        {106.0f, {106.0f, 105.0f, 104.0f, 103.0f, 102.1f}}, // the older ones are more than four units away
        {156.0f, {}},                                       // a jump
        {156.9f, {156.9f, 156.0f}},
    };
    for (const auto& [edge, band] : moves)
    {
        EXPECT_EQ(MoveTo(ctrl, edge), band) << edge;
    }
    MoveTo(ctrl, 157.9f);
    // The upper side is at the origin's height 1 plus the width 2, the lower side at 0.
    ExpectNear(Corners[0].Position, {157.9f, 3, 0});
    ExpectNear(Corners[2].Position, {157.9f, 0, 0});
    EXPECT_EQ(Corners[0].Coordinates, glm::vec2(0, 0));
    // One of four sections takes a quarter of the texture. The far end of the band gets 1 all the
    // same, although there are just two sections.
    EXPECT_NEAR(Corners[1].Coordinates.x, 0.25f, 1e-4f);
    EXPECT_EQ(Corners.back().Coordinates.y, 1);
    EXPECT_EQ(Corners[7].Coordinates, glm::vec2(1, 0));

    ctrl.Clear();
    EXPECT_TRUE(MoveTo(ctrl, 158.9f).empty());
    EXPECT_EQ(MoveTo(ctrl, 159.9f).size(), 2u);
    // Bind starts a new band, as Clear does, even with the same trail.
    ctrl.Bind(*Trail);
    EXPECT_TRUE(MoveTo(ctrl, 160.9f).empty());
}

// A blade from 1 to 3 away from the shoulder, which slow frames see only at each quarter of its circle.
TEST_F(RibbonTrailTest, FollowsAStrokeAlongItsArc)
{
    auto mesh = MakeEffectMesh(200, 600);
    qzRibbonTrail trail(*mesh, {.Origin = AxisX,
                                .Edge = AxisX,
                                .UpperWidth = 2.0f,
                                .LowerWidth = 0.0f,
                                .SectionLength = 0.2f,
                                .SectionCount = 20,
                                .Animations = {}});
    qzRibbonTrailCtrl ctrl(trail);
    ctrl.SetPlace({Node});
    for (float angle : {0.0f, HalfPi, 2 * HalfPi})
    {
        Node->SetRotation(MakeAxisRotation(AxisY, angle));
        Corners = Show(ctrl, 0);
    }
    // The origin runs along half a circle of radius 1, which is 3.14 long and makes about 15
    // sections of 0.2.
    ASSERT_GT(Corners.size(), 6 * 14u);
    for (size_t i = 0; i < Corners.size(); i += 6)
    {
        // The middle of each outer section must stay close to the radius 3. A single straight
        // section over a quarter circle would pass the shoulder at 3 * cos(45°) = 2.12.
        EXPECT_GT(glm::length(Corners[i].Position + Corners[i + 1].Position) / 2, 2.97f) << "the outer side";
    }
}

TEST_F(RibbonTrailTest, HasTheColourOfItsAnimation)
{
    qzRibbonTrailCtrl ctrl(*Trail);
    ctrl.SetPlace({Node});
    MoveTo(ctrl, 0);
    MoveTo(ctrl, 1);
    EXPECT_EQ(Corners.at(0).Colour, 0u);
    EXPECT_TRUE(ctrl.SetIndex(1));
    // An index past the two animations is refused and leaves the chosen one in force, as the
    // colour below shows.
    EXPECT_FALSE(ctrl.SetIndex(2));
    // 500 ms is half way from red to blue. With half opacity each of red, blue and alpha is 127.5,
    // cut to 0x7F.
    EXPECT_EQ(Show(ctrl, 500).at(0).Colour, 0x7F7F007Fu);
}

TEST_F(RibbonTrailTest, NeverWritesMoreThanTheMeshHolds)
{
    const struct
    {
        float SectionLength;
        // An undefined length still gives a band within the mesh. Zero and negative lengths give
        // none, and 1e30 is never reached.
        size_t PointCount;
    } cases[] = {{1, 10}, {std::numeric_limits<float>::quiet_NaN(), 10}, {0, 0}, {-1, 0}, {1e30f, 0}};
    Trail->SectionCount = UINT32_MAX;
    for (const auto& [length, count] : cases)
    {
        Trail->SectionLength = length;
        qzRibbonTrailCtrl ctrl(*Trail);
        ctrl.SetPlace({Node});
        std::vector<float> places;
        for (int i = 0; i < 40; ++i)
        {
            places = MoveTo(ctrl, 1.5f * float(i));
        }
        ASSERT_EQ(places.size(), count) << length;
        // When the mesh is full the old end is given up, not the edge: the last move went to 1.5 *
        // 39 = 58.5.
        EXPECT_TRUE(places.empty() || places.front() == 58.5f);
    }
}
}
