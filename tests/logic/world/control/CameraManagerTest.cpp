/*
 * Checks how the camera follows the player: its distance by the wheel, its direction from map to
 * map, and its height above the ground. Enter builds a field of a given slope and brings the
 * player there, Turn sends wheel messages, and Play moves a hand-set clock on and updates the
 * camera once. The results are read from the view's camera and its control.
 */
#include "logic/world/control/CameraManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "tests/engine/math/ExpectNear.h"
#include "tests/Show/WorldTest.h"

using namespace QZ3D;

namespace
{
class CameraManagerTest : public WorldTest
{
protected:
    CameraManagerTest()
    {
        // The clock is shared with other tests, so the destructor lets it run by itself again.
        Clock::SetByHand(1000, 0);
        StartView(0, 0);
        Camera.SetUp();
    }
    ~CameraManagerTest() override { Clock::RunByItself(); }

    // The player enters a map that rises so much with each unit to the right.
    void Enter(float slope, const glm::vec3& place = {})
    {
        Write("Field.map", MakeField(40, 80, slope));
        // Going by another name first keeps Field, whose file has just been rewritten, from being
        // taken for the map that is already loaded.
        View().LoadSceneMap("Nowhere");
        View().LoadSceneMap("Field");
        Hero.ShowModel();
        Camera.ApplyPreset();
        // A new number each time makes it another map, which turns the camera back to where it
        // began.
        MapManager::Instance().LeaveMap(++Map);
        MapManager::Instance().EnterMap(place);
        Play(0);
    }

    void Turn(int32_t steps)
    {
        for (int32_t i = 0; i < std::abs(steps); ++i)
        {
            // One notch is 120 in the upper word, and a positive one leads nearer.
            Camera.OnWindowMessage(WM_MOUSEWHEEL, uintptr_t(PackWords(0, steps < 0 ? -120 : 120)), 0);
        }
    }

    void Play(uint32_t milliseconds)
    {
        Clock::Advance(milliseconds);
        Camera.Update();
    }

    CameraControl& GetControl() { return View().GetCamera().GetControl(); }
    glm::vec3 GetPlace() { return View().GetCamera().GetCamera().GetPosition(); }

    uint32_t Map = 0;
    Player& Hero = GameObjectManager::BeginAnew().GetMainPlayer();
    CameraManager& Camera = CameraManager::BeginAnew();
};
}

TEST_F(CameraManagerTest, TheWheelLeadsFromFarToNear)
{
    Enter(0);
    EXPECT_FLOAT_EQ(GetControl().GetDistance(), 25.0f);
    EXPECT_NEAR(GetPlace().y, 2.5f + 25 * std::sin(0.655f), 0.01f);

    struct Case
    {
        int32_t Steps;
        uint32_t Milliseconds;
        float Distance;
    };
    // Distances run from 25 down to 5.5, a span of 19.5. One notch is 0.08 of it, and the camera
    // covers 0.7 of it in a second. Five notches aim at 0.4, but after 200 milliseconds it has
    // come 0.14, to 22.27.
    const Case cases[] = {
        {5, 200, 25 - 0.14f * 19.5f},
        {0, 2000, 25 - 0.4f * 19.5f},
        {100, 1000 / 7, 25 - 0.5f * 19.5f},
        {-1, 2000, 25 - 0.42f * 19.5f}, // back from where it is, not from where it was on the way to
        {100, 2000, 5.5f},
    };
    for (const Case& c : cases)
    {
        Turn(c.Steps);
        Play(c.Milliseconds);
        EXPECT_NEAR(GetControl().GetDistance(), c.Distance, 0.02f) << c.Steps;
    }
    EXPECT_NEAR(GetPlace().y, 2.5f + 5.5f * std::sin(0.47f), 0.01f);

    Enter(0); // the next map
    EXPECT_FLOAT_EQ(GetControl().GetDistance(), 5.5f);
}

TEST_F(CameraManagerTest, OnlyAnotherMapTurnsIt)
{
    Enter(0);
    // Measured from the target, so that the player's move to 10 does not count as a turn.
    const glm::vec3 north = GetPlace() - GetControl().GetTarget();
    GetControl().RotateAroundTarget(2);
    const glm::vec3 turned = GetPlace() - GetControl().GetTarget();
    MapManager::Instance().EnterMap({10, 0, 0});
    Play(0);
    ExpectNear(GetPlace() - GetControl().GetTarget(), turned, 0.01f);
    EXPECT_FLOAT_EQ(GetControl().GetTarget().x, 10.0f);
    Enter(0);
    ExpectNear(GetPlace() - GetControl().GetTarget(), north, 0.01f);
}

TEST_F(CameraManagerTest, FollowsUphillAlikeAtEachFrameRate)
{
    std::vector<glm::vec3> ends;
    for (uint32_t frame : {5, 50})
    {
        Enter(0.5f);
        float last = GetPlace().y;
        for (uint32_t time = frame; time <= 1000; time += frame)
        {
            // He goes 4.5 units to the right in one second at either rate, over ground that rises
            // by 2.25. Both runs end at 1000 milliseconds, after 200 updates or 20.
            Hero.SetPosition({float(time) * 0.0045f, 0, 0});
            Play(frame);
            EXPECT_GE(GetPlace().y, last);
            last = GetPlace().y;
        }
        ends.push_back(GetControl().GetTarget());
    }
    ExpectNear(ends[0], ends[1], 0.05f);
}

TEST_F(CameraManagerTest, NoGroundIsInTheWay)
{
    constexpr float clearance = 0.8f;
    for (float slope : {0.4f, 1.0f, 3.0f})
    {
        for (int32_t steps : {-100, 100})
        {
            Enter(slope);
            Turn(steps);
            Play(2000);
            // 64 turns of 0.1 make 6.4, a little more than a full circle, so the camera passes
            // both the uphill and the downhill side.
            for (int turn = 0; turn < 64; ++turn)
            {
                GetControl().RotateAroundTarget(0.1f);
                Play(20);
                const glm::vec3 place = GetPlace();
                EXPECT_GT(place.y, View().GetTerrainHeight(place.x, place.z) + clearance) << slope << ' ' << turn;
            }
        }
    }
}
