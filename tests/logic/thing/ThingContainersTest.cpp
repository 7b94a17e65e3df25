#include "logic/thing/ContainerRecords.h"
#include "tests/logic/thing/ThingsTest.h"

#include <functional>

using enum ThingResult;

namespace
{
class ThingContainersTest : public ThingsTest, protected IContainerEvent
{
protected:
    ThingContainersTest() { Things.AddListener(this); }

    static void FillBag()
    {
        Fill(Bag,
             {MakeItem(Potion, 5), MakeItem(Potion, 19), MakeItem(Potion, 20), MakeItem(Fang), MakePiece(Sword), {}});
    }

    void OnSlotChanged(const ThingPlace&) override { Seen.insert(Show()); }
    void OnLockChanged(const ThingPlace&, bool) override { Seen.insert(Show()); }

    std::set<std::string> Seen; // by listeners
};
}

// Whatever comes between the wish and its answer, the bag becomes that of the server, and nobody sees half of a change.
TEST_F(ThingContainersTest, AWishHoldsItsThingsUntilItsAnswer)
{
    const std::string before = "p5 p19 p20 f1 s -";
    const struct
    {
        std::function<ThingResult()> Ask;
        Fields Wish;
        std::string Held;
        uint16_t Answer;
        Fields Places; // and what else follows the result
        std::string After;
    } cases[] = {
        {[&] {
             return Things.RequestMove({Bag, 0}, {Bag, 5});
         },
         {21502, 0, 1, 0, 5, 0, 0, 0, 0},
         "p5* p19 p20 f1 s -",
         21502,
         {1, 0, 5},
         "- p19 p20 f1 s p5"},
        {[&] {
             return Things.RequestMove({Bag, 0}, {Bag, 3});
         },
         {21503, 0, 1, 0, 3, 0, 0, 0, 0},
         "p5* p19 p20 f1* s -",
         21503,
         {1, 0, 3},
         "f1 p19 p20 p5 s -"},
        {[&] {
             return Things.RequestMove({Bag, 0}, {Bag, 1});
         },
         {21506, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0},
         "p5* p19* p20 f1 s -",
         21506,
         {1, 0, 1, 4, 0, 20, 0},
         "p4 p20 p20 f1 s -"},
        {[&] {
             return Things.RequestMove({Bag, 1}, {Bag, 0});
         },
         {21506, 0, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0},
         "p5* p19* p20 f1 s -",
         21506,
         {1, 1, 0, 0, 0, 24, 0},
         "p24 - p20 f1 s -"},
        {[&] {
             return Things.RequestSplit({Bag, 0}, {Bag, 5}, 2);
         },
         {21504, 1, 0, 5, 2, 0, 0, 0, 0},
         "p5* p19 p20 f1 s -",
         21505,
         {1, 0, 5, 2, 0, 0, 0, 7, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
         "p3 p19 p20 f1 s p2"},
        {[&] {
             return Things.RequestDestroy({Bag, 3});
         },
         {21501, 0, 1, 3, 0, 0, 0, 0, 0},
         "p5 p19 p20 f1* s -",
         21501,
         {1, 3},
         "p5 p19 p20 - s -"},
    };
    enum class Meanwhile
    {
        Nothing,
        Renewal, // of the whole bag
        TimeUp
    };
    for (const auto& [ask, wish, held, answer, places, after] : cases)
    {
        const auto tell = [&](int refused)
        {
            Fields fields{refused};
            fields.insert(fields.end(), places.begin(), places.end());
            Tell(answer, fields);
        };
        for (Meanwhile meanwhile : {Meanwhile::Nothing, Meanwhile::Renewal, Meanwhile::TimeUp})
        {
            SCOPED_TRACE(Format("%d, %d", wish[0], int(meanwhile)));
            FillBag();
            for (int refused : {1, 0})
            {
                ASSERT_EQ(Show(), before);
                EXPECT_EQ(ask(), Sent);
                EXPECT_EQ(TakeWishes(), std::vector<Fields>{wish});
                EXPECT_EQ(Show(), held);
                if (meanwhile == Meanwhile::Renewal)
                {
                    FillBag();
                }
                else if (meanwhile == Meanwhile::TimeUp)
                {
                    Clock::Advance(9'999);
                    Things.SlowTick();
                    EXPECT_EQ(Show(), held);
                    Clock::Advance(1);
                    Things.SlowTick();
                }
                Seen.clear();
                tell(refused);
                EXPECT_EQ(Show(), refused ? before : after);
                EXPECT_TRUE(Seen.empty() || Seen == std::set{Show()}) << *Seen.begin();
            }
            tell(0); // once more
            EXPECT_EQ(Show(), after);
        }
    }
}

TEST_F(ThingContainersTest, NothingIsHeldForEverWithoutAnAnswer)
{
    using enum ThingLockState;
    Fill(Bag, {MakeItem(Potion)});
    for (ThingLockState state : {Use, Equip, Transfer, Sale, Mend, TreasureBox, Guild})
    {
        EXPECT_TRUE(Things.Ask(BeginWish(21510, {Bag, 0}), state, {{Bag, 0}}));
        EXPECT_EQ(Show(), "p1*");
        Clock::Advance(10'000);
        Things.SlowTick();
        EXPECT_EQ(Show(), "p1") << int(state);
    }
}

TEST_F(ThingContainersTest, WhatTheServerWouldRefuseIsNotAskedFor)
{
    Fill(Bag, {MakeItem(Fang, 300), MakeItem(Potion, 20), MakeItem(Potion, 5), MakePiece(Sword), {}});
    Fill(QuestBag, {MakeItem(Token), {}});
    TellThing(21500, {Worn, 0}, MakePiece(Sword));
    const ThingLock lock({Bag, 2}, ThingLockState::Forge);
    const auto move = [&](const ThingPlace& from, const ThingPlace& to) { return Things.RequestMove(from, to); };
    const auto split = [&](int32_t from, int32_t to, uint32_t count) {
        return Things.RequestSplit({Bag, from}, {Bag, to}, count);
    };
    const std::pair<ThingResult, ThingResult> cases[] = {
        {move({Bag, 4}, {Bag, 0}), Impossible},
        {move({Bag, 0}, {Bag, 0}), Impossible},
        {move({Bag, 0}, {Bag, -1}), Impossible},
        {move({Bag, 0}, {Bag, 5}), Impossible},
        {move({Bag, 0}, {QuestBag, 1}), Impossible},
        {move({Worn, 0}, {Worn, 1}), Impossible},
        {move({ContainerType::NormalStorage, 0}, {ContainerType::NormalStorage, 1}), Impossible},
        {move({Bag, 2}, {Bag, 4}), Locked},
        {move({Bag, 2}, {Bag, 1}), Locked},
        {move({Bag, 0}, {Bag, 2}), Locked},
        {split(0, 1, 1), Occupied},
        {split(0, 5, 1), Impossible},
        {split(2, 4, 1), Locked},
        {split(3, 4, 1), NotAnItem},
        {split(1, 4, 0), WrongCount},
        {split(1, 4, 20), WrongCount},
        {split(0, 4, 256), WrongCount},
        {Things.RequestDestroy({Bag, 4}), Impossible},
        {Things.RequestDestroy({Bag, 2}), Locked},
        {Things.RequestDestroy({Worn, 0}), Impossible},
        {Things.RequestDestroy({QuestBag, 0}), CannotDestroy},
        {Things.RequestTidy(Bag), Locked},
        {Things.RequestTidy(Worn), Impossible},
        {Things.RequestTidy(ContainerType::NormalStorage), Impossible},
    };
    for (size_t i = 0; i < std::size(cases); ++i)
    {
        EXPECT_EQ(cases[i].first, cases[i].second) << i;
    }
    EXPECT_EQ(TakeWishes(), std::vector<Fields>());
    EXPECT_EQ(Show(), "f300 p20 p5* s -");
    EXPECT_EQ(TakeTold(), "CannotDestroyThing");
}

TEST_F(ThingContainersTest, TidyingEndsWithANewContent)
{
    Fill(Bag, {{}, MakeItem(Fang), MakeItem(Potion)});
    EXPECT_EQ(Things.RequestTidy(Bag), Sent);
    EXPECT_EQ(TakeWishes(), (std::vector<Fields>{{21516, 0, 1, 0, 0, 0, 0, 0, 0}}));
    EXPECT_EQ(Show(), "- f1* p1*");
    const ThingLock lock({Bag, 1}, ThingLockState::Forge);
    EXPECT_FALSE(lock);
    Tell(21516, {1, 1});
    EXPECT_EQ(Show(), "- f1 p1");

    Things.RequestTidy(Bag);
    Tell(21516, {0, 1});
    EXPECT_EQ(Show(), "- f1* p1*");
    Send(MakeContent(Bag, {MakeItem(Potion), MakeItem(Fang)}));
    EXPECT_EQ(Show(), "p1 f1 -");
}

TEST_F(ThingContainersTest, TheServerBringsChangesAndTakesThings)
{
    Fill(Bag, {MakeItem(Potion, 5), {}, MakePiece(Sword), {}});
    Things.SetThingState({Bag, 0}, ThingLockState::Use);
    const struct
    {
        std::function<void()> Tell;
        std::string After;
    } steps[] = {
        {[] {
             TellThing(21500, {Bag, 0}, MakeItem(Fang));
         },
         "p5* - s -"}, // something is there
        {[] {
             TellThing(21500, {Bag, 1}, MakeItem(Token));
         },
         "p5* - s -"}, // of the other bag
        {[] {
             TellThing(21500, {Bag, 1}, MakeItem(Fang));
         },
         "p5* f1 s -"},
        {[] {
             TellThing(21508, {Bag, 0}, MakeItem(Potion, 4));
         },
         "p4* f1 s -"},
        {[] {
             TellThing(21508, {Bag, 0}, MakePiece(Sword));
         },
         "p4* f1 s -"}, // another kind of thing
        {[] {
             TellThing(21508, {Bag, 3}, MakeItem(Fang));
         },
         "p4* f1 s -"},
        {[] {
             Send(MakeContent(Bag, {{}, MakeItem(999), MakeItem(Fang, 3)}, 1, true));
         },
         "p4* - - f3"},
        {[] {
             Tell(21502, {0, 1, 3, 2});
         },
         "p4* - f3 -"}, // it tidies
        {[] {
             Tell(21503, {0, 1, 0, 2});
         },
         "f3 - p4* -"},
        {[] {
             Tell(21503, {0, 1, 0, 2});
         },
         "p4* - f3 -"},
        {[] {
             Tell(21505, {0, 1, 2, 3, 1});
         },
         "p4* - f3 -"}, // cut short
        {[] {
             Tell(21506, {0, 1, 2, 0, 0, 0, 4, 0});
         },
         "p4* - - -"},
        {[] { Send(MakeContent(Bag, {MakeItem(Fang, 3)}, 3, true)); }, "p4* - - f3"},
        {[] {
             Tell(21507, {1, 61});
         },
         "p4* - - f3"},
        {[] {
             Tell(21507, {1, 3});
         },
         "p4* - -"},
        {[] {
             Tell(21507, {1, 4});
         },
         "p4* - - -"},
        {[] {
             Tell(21501, {0, 1, 0});
         },
         "- - - -"},
        {[] {
             Tell(21501, {0, 7, 0});
         },
         "- - - -"}, // a container of others
    };
    for (const auto& [tell, after] : steps)
    {
        tell();
        EXPECT_EQ(Show(), after);
    }
    std::vector<ThingRecord> pieces(13);
    pieces[0] = MakePiece(Sword);
    Send(MakeContent(Worn, pieces, 7)); // all of them, whatever it says
    pieces[1] = MakeItem(Potion);
    pieces[0] = {};
    Send(MakeContent(Worn, pieces));
    Tell(21507, {6, 0});
    EXPECT_EQ(Show(Worn), "s - - - - - - - - - - - -");
}

TEST_F(ThingContainersTest, ThingsMayComeBeforeTheirSlotsAreOpen)
{
    Send(MakeContent(Bag, {MakeItem(Potion, 5), {}, MakeItem(Fang)}));
    TellThing(21500, {Bag, 3}, MakePiece(Sword));
    TellThing(21508, {Bag, 0}, MakeItem(Potion, 6));
    Tell(21502, {0, 1, 3, 1});
    EXPECT_EQ(Show(), "");
    Tell(21507, {1, 2});
    EXPECT_EQ(Show(), "p6 s");
    Tell(21507, {1, 4});
    EXPECT_EQ(Show(), "p6 s f1 -");
    EXPECT_TRUE(Seen.contains(Show()));
}

TEST_F(ThingContainersTest, ARecordThatIsCutShortChangesNothing)
{
    FillBag();
    const std::string before = Show();
    const std::vector<std::byte> whole = MakeContent(Bag, {MakeItem(Fang), MakePiece(Sword)});
    for (size_t size = NetMessage::HeaderSize; size < whole.size(); ++size)
    {
        Send(std::vector(whole.begin(), whole.begin() + ptrdiff_t(size)));
        ASSERT_EQ(Show(), before) << size;
    }
    Send(whole);
    EXPECT_EQ(Show(), "f1 s - - - -");
}

// As when a window closes over it.
TEST_F(ThingContainersTest, ALockHoldsItsThingAndNoOther)
{
    Fill(Bag, {MakeItem(Potion), {}});
    auto lock = std::make_unique<ThingLock>(ThingPlace{Bag, 0}, ThingLockState::Forge);
    EXPECT_FALSE(ThingLock({Bag, 0}, ThingLockState::Forge));
    EXPECT_FALSE(ThingLock({Bag, 1}, ThingLockState::Forge));
    Clock::Advance(100'000);
    Things.SlowTick();
    TellThing(21508, {Bag, 0}, MakeItem(Potion, 2));
    EXPECT_EQ(Show(), "p2* -");
    EXPECT_EQ(lock->GetPlace(), (ThingPlace{Bag, 0}));
    lock.reset();
    EXPECT_EQ(Show(), "p2 -");

    lock = std::make_unique<ThingLock>(ThingPlace{Bag, 0}, ThingLockState::Forge);
    Fill(Bag, {MakeItem(Potion), {}});
    EXPECT_FALSE(*lock);
    const ThingLock other({Bag, 0}, ThingLockState::Forge);
    lock.reset();
    EXPECT_EQ(Show(), "p1* -");
}

namespace
{
// Puts back what comes into a slot, at once.
class Returner final : public IContainerEvent
{
    void OnSlotChanged(const ThingPlace& place) override
    {
        if (place == ThingPlace{ContainerType::NormalBag, 1})
        {
            ThingContainers::Instance().RequestMove(place, {ContainerType::NormalBag, 0});
        }
    }
};
}

TEST_F(ThingContainersTest, AListenerMayAskForMoreInItsCall)
{
    Fill(Bag, {MakeItem(Potion), {}});
    Returner returner;
    Things.AddListener(&returner);
    Things.RequestMove({Bag, 0}, {Bag, 1});
    Tell(21502, {0, 1, 0, 1});
    EXPECT_EQ(Show(), "- p1*");
    EXPECT_EQ(TakeWishes().size(), 2u);
    Tell(21502, {0, 1, 1, 0});
    EXPECT_EQ(Show(), "p1 -");
}
