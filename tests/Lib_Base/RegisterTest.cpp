/*
 * Checks how a Register calls its listeners while they join, leave or end. Each Listener adds its
 * letter to a string and then runs its Act, so the string that Walk returns is the order of the
 * calls, and an Act that changes the register does so in the middle of a walk.
 */
#include "Lib_Base/Inc/Register.h"

#include <functional>
#include <gtest/gtest.h>
#include <optional>
#include <string>

namespace
{
struct Listener : virtual ListenerBase
{
    explicit Listener(char name) : Name(name) {}
    char Name;
    std::function<void()> Act = [] {};
};

class RegisterTest : public testing::Test
{
protected:
    std::string Walk()
    {
        std::string called;
        All.Notify(
            [&](Listener& listener)
            {
                called += listener.Name;
                listener.Act();
            });
        return called;
    }

    Listener A{'a'}, B{'b'}, C{'c'}, D{'d'};
    Register<Listener> All;
};
}

TEST_F(RegisterTest, CallsEachOnceInTheOrderOfRegistration)
{
    EXPECT_TRUE(All.Add(&C));
    EXPECT_TRUE(All.Add(&A));
    // A second Add is refused and leaves C in its place; only after a removal does C go to the
    // end.
    EXPECT_FALSE(All.Add(&C));
    EXPECT_EQ(Walk(), "ca");
    All.Remove(&C);
    All.Remove(&C);
    EXPECT_TRUE(All.Add(&C));
    EXPECT_EQ(Walk(), "ac");
}

TEST_F(RegisterTest, ListenersComeAndGoDuringACall)
{
    for (Listener* listener : {&A, &B, &C})
    {
        All.Add(listener);
    }
    A.Act = [&]
    {
        All.Remove(&A);
        All.Remove(&B);
        All.Add(&D);
    };
    // B was still to come when A removed it, so it is skipped, while D, added during the walk, is
    // reached by the same walk.
    EXPECT_EQ(Walk(), "acd");
    EXPECT_EQ(Walk(), "cd");
    EXPECT_EQ(All.GetCount(), 2u);
}

TEST_F(RegisterTest, AWalkInsideAWalkLeavesTheOuterOneWhole)
{
    for (Listener* listener : {&A, &B, &C})
    {
        All.Add(listener);
    }
    std::string inner;
    B.Act = [&]
    {
        // The inner walk calls B again; without this condition it would start walk after walk
        // without end.
        if (All.Contains(&A))
        {
            All.Remove(&A);
            inner = Walk();
        }
    };
    EXPECT_EQ(Walk(), "abc");
    EXPECT_EQ(inner, "bc");
}

TEST_F(RegisterTest, WhoLeavesAndReturnsInEachCallIsCalledOnce)
{
    All.Add(&A);
    // A listener can be taken out by the register or leave by itself. Either way A returns during
    // its own call, and the same walk must not call it a second time.
    for (const std::function<void()>& leave : {std::function([&] { All.Remove(&A); }), {[&] { A.StopListening(); }}})
    {
        A.Act = [&]
        {
            leave();
            EXPECT_TRUE(All.Add(&A));
        };
        EXPECT_EQ(Walk(), "a");
        EXPECT_EQ(Walk(), "a");
    }
}

TEST_F(RegisterTest, StopsAtTheFirstThatTakesIt)
{
    All.Add(&A);
    All.Add(&B);
    All.Add(&C);
    std::string asked;
    EXPECT_TRUE(All.NotifyUntil([&](Listener& listener) { return asked += listener.Name, listener.Name == 'b'; }));
    EXPECT_EQ(asked, "ab");
}

TEST_F(RegisterTest, WhoEndsLeavesByItself)
{
    std::optional<Listener> shortLived('x');
    All.Add(&*shortLived);
    All.Add(&A);
    A.Act = [&]
    {
        All.Remove(&*shortLived);
        shortLived.emplace('y'); // a new one at the same address, behind the others
        All.Add(&*shortLived);
    };
    // The new listener is called although the walk has already called one at this address, so the
    // address alone does not tell who had a turn.
    EXPECT_EQ(Walk(), "xay");
    A.Act = [] {};
    EXPECT_EQ(Walk(), "ay");
    {
        // This register ends before its listener, which must stay usable in the other one.
        Register<Listener> ends;
        ends.Add(&A);
    }
    shortLived.reset();
    EXPECT_EQ(Walk(), "a");
}

TEST_F(RegisterTest, WhoListensToSeveralThingsLeavesThemAllAtOnce)
{
    // The virtual base gives Both a single ListenerBase, so one StopListening reaches registers of
    // different types.
    struct Other : virtual ListenerBase
    {
    };
    struct Both : Listener, Other
    {
        Both() : Listener('x') {}
    };
    Register<Other> others;
    Both both;
    All.Add(&both);
    All.Add(&A);
    others.Add(&both);
    both.Act = [&] { both.StopListening(); };
    EXPECT_EQ(Walk(), "xa");
    EXPECT_EQ(Walk(), "a");
    EXPECT_TRUE(others.IsEmpty());
    EXPECT_TRUE(All.Add(&both));
    EXPECT_EQ(Walk(), "ax");
}
