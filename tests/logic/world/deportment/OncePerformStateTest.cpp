/*
 * Puts one player object into the world and checks which action a one-time deportment shows, when
 * it lets go of its object, and how long a fighter keeps the ready pose. Perform hands the
 * deportment over, and the tests then step frames by hand: Objects.Step where a single step
 * matters, Watch where the pose after a few frames does. The destructor clears the shared object
 * manager, so that nobody is left for the next test.
 */
#include "logic/world/deportment/OncePerformState.h"
#include "logic/world/status/PreattackModeManager.h"
#include "tests/logic/world/object/ObjectsTest.h"

namespace
{
class OncePerformStateTest : public ObjectsTest
{
protected:
    OncePerformStateTest() { BringPlayer(Lin); }
    ~OncePerformStateTest() override { Objects.ClearAll(); }

    GameObject& GetLin() { return *Objects.FindObject(Lin); }
    // The returned reference keeps the deportment alive after the object has dropped it, so its
    // owner can still be asked.
    Ref<OncePerformState> Perform(const PerformedActions& actions)
    {
        const Ref performed(new OncePerformState(actions));
        GetLin().SetDeportment(performed);
        return performed;
    }
    // After some frames as the game plays them.
    ObjectAction Watch()
    {
        for (int frame = 0; frame < 3; ++frame)
        {
            Play();
            Stances.Step();
            Stances.SlowTick();
        }
        return GetLin().GetAction();
    }

    PreattackModeManager& Stances = PreattackModeManager::BeginAnew();
};
}

TEST_F(OncePerformStateTest, TheActionFitsHowTheObjectIsMet)
{
    using enum ObjectAction;
    struct
    {
        bool IsWalking, IsArmed;
        ObjectAction Expected;
    } const cases[] = {
        {false, false, Attack},
        {true, false, WalkAttack},
        {false, true, Attack2},
        {true, true, WalkAttack2},
    };
    for (const auto& [isWalking, isArmed, expected] : cases)
    {
        AvatarParts parts;
        // True becomes item id 1 and false 0, and 0 counts as an empty hand.
        parts[AvatarPart::RightHold].Id = isArmed;
        static_cast<PlayerObject&>(GetLin()).SetAppearance(parts);
        // Ends the walk of the case before: the third case expects the standing Attack2 right
        // after a walking one.
        GetLin().SetPosition({});
        if (isWalking)
        {
            GetLin().WalkOnTo({0, 9});
        }
        // The order is walking and standing unarmed, then walking and standing armed, so the case
        // {true, true} takes the third.
        Perform({WalkAttack, Attack, WalkAttack2, Attack2});
        Objects.Step();
        EXPECT_EQ(GetLin().GetAction(), expected);
    }
}

TEST_F(OncePerformStateTest, ItEndsWithTheActionOrTheFirstStep)
{
    using enum ObjectAction;
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"the action is over", [&] { GraphicsManager::Instance().Render(60); }},
        {"he walks off",
         [&]
         {
             GetLin().WalkOnTo({0, 9});
             Objects.Step();
         }},
        {"he leaves", [&] { TakeAway(Lin); }},
    };
    for (const auto& [name, end] : cases)
    {
        const Ref<OncePerformState> performed = Perform({WalkAttack, Attack});
        Objects.Step();
        EXPECT_TRUE(performed->GetOwner()) << name;
        end();
        EXPECT_FALSE(performed->GetOwner()) << name;
        // After TakeAway he must be back before GetLin is called, which dereferences what it
        // finds.
        BringPlayer(Lin);
        EXPECT_FALSE(GetLin().GetCurrentDeportment()) << name;
        GetLin().SetPosition({});
    }
    const Ref<OncePerformState> nothing = Perform({});
    Objects.Step();
    EXPECT_FALSE(nothing->GetOwner());

    // Others are seen a little behind: the last steps of their way do not cut the blow off.
    GetLin().WalkOnTo({0, 0.1f});
    const Ref<OncePerformState> blow = Perform({WalkAttack, Attack});
    EXPECT_EQ(GetLin().GetAction(), WalkAttack);
    // The way of 0.1 is over within these two steps, and the same deportment changes from the
    // walking to the standing action.
    Objects.Step();
    Objects.Step();
    EXPECT_EQ(GetLin().GetAction(), Attack);
    EXPECT_TRUE(blow->GetOwner());
}

TEST_F(OncePerformStateTest, WhoHasFoughtStandsReadyForSixSeconds)
{
    using enum ObjectAction;
    EXPECT_EQ(Watch(), Idle);
    Stances.Begin(Lin);
    EXPECT_EQ(Watch(), PreAttack);
    GetLin().WalkOnTo({0, 0.7f});
    EXPECT_EQ(Watch(), Walk);
    Clock::Advance(5000);
    EXPECT_EQ(Watch(), PreAttack);
    OncePerformState::BeHit(GetLin()); // from now on anew
    EXPECT_EQ(GetLin().GetAction(), Passive);
    EXPECT_EQ(Watch(), PreAttack);
    // This is 10500 ms after Begin but 5500 after the hit: he would be idle by now if the hit had
    // not started the six seconds again.
    Clock::Advance(5500);
    EXPECT_EQ(Watch(), PreAttack);
    Clock::Advance(500);
    EXPECT_EQ(Watch(), Idle);

    Stances.Begin(Lin);
    TakeAway(Lin);
    BringPlayer(Lin);
    EXPECT_EQ(Watch(), Idle); // another one
}
