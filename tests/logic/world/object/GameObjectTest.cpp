/*
 * Moves a single player by the clock that the tests set by hand, and checks his position,
 * direction, action and model. WalkOnTo queues lines, each step goes on along them by the current
 * speed, and an update places the model between the last two steps. The slow tick is what makes a
 * standing player look around. The frame's data is shared by the whole program, so the fixture
 * resets it at its end.
 */
#include "core/config/FrameInfo.h"
#include "Show/object/HVObject.h"
#include "tests/engine/math/ExpectNear.h"
#include "tests/logic/world/object/ObjectsTest.h"

namespace
{
// The speed is that of BringPlayer, as a distance per step. The turn is half of pi, in radians.
constexpr float Speed = 0.09f, QuarterTurn = 1.5707964f;

class GameObjectTest : public ObjectsTest
{
protected:
    GameObjectTest()
    {
        BringPlayer(Lin);
        // The ground is x and z, so he stands at (1, 2) on it and at a height of 5.
        GetLin().SetPosition({1, 5, 2});
    }
    ~GameObjectTest() override { CurrentFrame = {}; }

    GameObject& GetLin() { return *Objects.FindObject(Lin); }

    // Lets the time of one step pass before each step, so that the clock and the steps agree.
    void Step(uint32_t count = 1)
    {
        for (; count != 0; --count)
        {
            Clock::Sleep(FrameInfo::StepTime);
            Objects.Step();
        }
    }
};
}

TEST_F(GameObjectTest, WalksLineByLineInEqualSteps)
{
    struct Stretch
    {
        glm::vec2 Line;
        float Facing;
        std::vector<float> Steps; // from its start
    };
    // Directions count from positive z: positive x is a quarter turn, negative z a half and
    // negative x three quarters. The first line of 0.25 takes two steps of 0.09 and a last one of
    // 0.07. In the second, 0.005 would remain after 0.18, and the second step takes it along.
    const Stretch stretches[] = {
        {{0.25f, 0}, QuarterTurn, {0.09f, 0.18f, 0.25f}},
        {{0, -0.185f}, 2 * QuarterTurn, {0.09f, 0.185f}}, // no stop for the last bit
        {{-0.05f, 0}, 3 * QuarterTurn, {0.05f}},
        {{0.005f, 0}, 0, {}}, // no turn for next to nothing
        {{0, 0.1f}, 0, {0.09f, 0.1f}},
    };
    GameObject& lin = GetLin();
    glm::vec2 end = lin.GetGroundPosition();
    for (const Stretch& stretch : stretches)
    {
        lin.WalkOnTo(end + stretch.Line);
        // Takes the end from the queue instead of adding up the lines, so that the next line
        // starts where the walk will really be.
        end = lin.GetMoveSteps().GetEnd();
    }
    for (const Stretch& stretch : stretches)
    {
        const glm::vec2 start = lin.GetGroundPosition();
        for (float length : stretch.Steps)
        {
            Step();
            EXPECT_NEAR(glm::distance(lin.GetGroundPosition(), start), length, 1e-5f);
            EXPECT_FLOAT_EQ(lin.GetDirection(), stretch.Facing);
            EXPECT_TRUE(lin.IsMoving());
        }
    }
    // The last step has arrived but still counted as moving. It takes one more to come to rest.
    Step();
    EXPECT_FALSE(lin.IsMoving());
    EXPECT_EQ(lin.GetGroundPosition(), end);
    // Walking leaves his height as it was.
    EXPECT_EQ(lin.GetPosition().y, 5);
}

TEST_F(GameObjectTest, ItsSpeedHoldsOnTheWay)
{
    GameObject& lin = GetLin();
    lin.WalkOnTo({1, 100});
    // 0 and NaN hold him where he is but do not drop the way, for with the last speed he walks on.
    for (float speed : {Speed, 2 * Speed, 0.0f, NAN, Speed})
    {
        const glm::vec2 start = lin.GetGroundPosition();
        lin.SetSpeed(speed);
        Step();
        EXPECT_NEAR(glm::distance(lin.GetGroundPosition(), start), speed > 0 ? speed : 0, 1e-5f) << speed;
    }
    lin.SetSpeed(0);
    // Without any speed a new way is refused.
    EXPECT_FALSE(lin.WalkOnTo({5, 5}));
}

// A screen that is faster than the steps of the game sees it move in each frame.
TEST_F(GameObjectTest, ItsModelIsOnTheWayBetweenTwoSteps)
{
    GameObject& lin = GetLin();
    const auto see = [&](float part)
    {
        CurrentFrame.StepPart = part;
        Objects.Update();
        return lin.GetModel()->GetPosition().x;
    };
    lin.SetSpeed(1);
    lin.WalkOnTo({3, 2});
    Step();
    // The step led from x = 1 to 2, and a quarter of it is 1.25.
    EXPECT_EQ(see(0.25f), 1.25f);
    EXPECT_EQ(see(1), 2);
    Step(2); // in a slow frame
    // The first of the two steps arrives at 3 and the second stays there, so there is no way left
    // between them and the part no longer matters.
    EXPECT_EQ(see(0.25f), 3);

    lin.WalkOnTo({4, 2});
    Step();
    lin.SetPosition({7, 0, 2}); // at once
    // A position that is set has no way leading to it. Otherwise the model would be seen sliding
    // towards 7.
    EXPECT_EQ(see(0.25f), 7);
}

TEST_F(GameObjectTest, WalksOnWhenTheNextWordIsLate)
{
    GameObject& lin = GetLin();
    // The way is four steps long. Up to four more steps without a new one still show him walking,
    // and only the fifth, after the loop, lets him stand.
    for (uint32_t pause : {0, 1, 4})
    {
        lin.WalkOnTo(lin.GetGroundPosition() + glm::vec2(0, 4 * Speed));
        for (uint32_t i = 0; i < 4 + pause; ++i)
        {
            Step();
            EXPECT_EQ(lin.GetAction(), ObjectAction::Walk) << pause;
        }
    }
    Step();
    EXPECT_EQ(lin.GetAction(), ObjectAction::Idle);
}

TEST_F(GameObjectTest, APlayerWhoStandsLongLooksAround)
{
    BringMonster(Wolf);
    const auto wait = [&](uint32_t milliseconds)
    {
        Clock::Advance(milliseconds);
        Objects.SlowTick();
        return GetLin().GetAction();
    };
    // The second round shows that the waiting time begins again once the look around is over.
    for (int i = 0; i < 2; ++i)
    {
        // 4999 ms are not enough, and the one that follows completes the 5000.
        EXPECT_EQ(wait(4999), ObjectAction::Idle);
        EXPECT_EQ(wait(1), ObjectAction::Idle2);
        // Waiting alone does not end the action. The update of the model does, since it finds no
        // animation to play.
        EXPECT_EQ(wait(10'000), ObjectAction::Idle2);
        GetLin().GetModel()->Update(FrameInfo::StepTime); // there is nothing to be seen, so it is over
        EXPECT_EQ(GetLin().GetAction(), ObjectAction::Idle);
    }
    EXPECT_EQ(Objects.FindObject(Wolf)->GetAction(), ObjectAction::Idle);

    EXPECT_EQ(wait(5000), ObjectAction::Idle2);
    // A new way breaks off the look around without waiting for its end.
    GetLin().WalkOnTo({1, 3});
    Step();
    EXPECT_EQ(GetLin().GetAction(), ObjectAction::Walk);
}
