/*
 * Fills the player's containers, asks for changes or plays the server's messages, and compares
 * what was sent and what the slots then hold. Show writes a container as one string: a letter and
 * a count for a stack, s for the sword, a dash for an empty slot and a star for a held one. A wish
 * sends its bytes and holds its slots at once, but things move when the answer is told. The steps
 * of a test build on one another, so their order matters.
 */
#include "records/ThingUseRecords.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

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

    // Tells an answer, or a refusal.
    template <typename Answer>
    static std::function<void(bool)> Answers(Answer answer)
    {
        // It owns a copy of the answer and sets the refusal in it at each call, so one case can be
        // refused first and granted afterwards.
        return [answer](bool isRefused) mutable
        {
            answer.IsRefused = isRefused;
            TellGame(answer);
        };
    }

    // Keeps how the whole bag looks at the moment of the call, so a call between two halves of a
    // change leaves a string of its own.
    void OnSlotChanged(const ThingPlace&) override { Seen.insert(Show()); }
    void OnLockChanged(const ThingPlace&, bool) override { Seen.insert(Show()); }

    std::set<std::string> Seen; // by listeners
};
}

// Whatever comes between the wish and its answer, the bag becomes that of the server, and nobody sees half of a change.
TEST_F(ThingContainersTest, AWishHoldsItsThingsUntilItsAnswer)
{
    const std::string before = "p5 p19 p20 f1 s -";
    // RequestMove picks the message by the target: an empty slot gives a move, another thing an
    // exchange and the same item a merge. Held stars the slots that the wish touches, though an
    // empty target shows no star.
    const struct
    {
        std::function<ThingResult()> Ask;
        std::vector<std::vector<std::byte>> Wish;
        std::string Held;
        std::function<void(bool isRefused)> Tell;
        std::string After;
    } cases[] = {
        {[&] {
             return Things.RequestMove({Bag, 0}, {Bag, 5});
         },
         Write(MoveRequest{Way(0, 5)}), "p5* p19 p20 f1 s -", Answers(ThingMoved{.Way = Way(0, 5)}),
         "- p19 p20 f1 s p5"},
        {[&] {
             return Things.RequestMove({Bag, 0}, {Bag, 3});
         },
         Write(ExchangeRequest{Way(0, 3)}), "p5* p19 p20 f1* s -", Answers(ThingsExchanged{.Way = Way(0, 3)}),
         "f1 p19 p20 p5 s -"},
        {[&] {
             // 5 and 19 potions make 24, of which the answer leaves 20 in one slot and 4 in the
             // other. In the next case its counts stand even above 20.
             return Things.RequestMove({Bag, 0}, {Bag, 1});
         },
         Write(MergeRequest{Way(0, 1)}), "p5* p19* p20 f1 s -",
         Answers(ThingsMerged{.Way = Way(0, 1), .FromCount = 4, .ToCount = 20}), "p4 p20 p20 f1 s -"},
        {[&] {
             return Things.RequestMove({Bag, 1}, {Bag, 0});
         },
         Write(MergeRequest{Way(1, 0)}), "p5* p19* p20 f1 s -",
         Answers(ThingsMerged{.Way = Way(1, 0), .FromCount = 0, .ToCount = 24}), "p24 - p20 f1 s -"},
        {[&] {
             return Things.RequestSplit({Bag, 0}, {Bag, 5}, 2);
         },
         Write(SplitRequest{Way(0, 5), 2}), "p5* p19 p20 f1 s -",
         Answers(ThingSplit{.Way = Way(0, 5), .Count = 2, .Guid = {7}}), "p3 p19 p20 f1 s p2"},
        {[&] {
             return Things.RequestDestroy({Bag, 3});
         },
         Write(DestroyRequest{{Bag, 3}}), "p5 p19 p20 f1* s -", Answers(ThingRemoved{.Place = {Bag, 3}}),
         "p5 p19 p20 - s -"},
    };
    enum class Meanwhile
    {
        Nothing,
        Renewal, // of the whole bag
        TimeUp
    };
    for (const auto& [ask, wish, held, tell, after] : cases)
    {
        for (Meanwhile meanwhile : {Meanwhile::Nothing, Meanwhile::Renewal, Meanwhile::TimeUp})
        {
            SCOPED_TRACE(after + Format(", %d", int(meanwhile)));
            FillBag();
            // The refusal comes first because it leaves the bag as it was, so the granted round
            // can start from the same content.
            for (bool isRefused : {true, false})
            {
                ASSERT_EQ(Show(), before);
                EXPECT_EQ(ask(), Sent);
                EXPECT_EQ(Server.TakeSent(), wish);
                EXPECT_EQ(Show(), held);
                if (meanwhile == Meanwhile::Renewal)
                {
                    FillBag();
                }
                else if (meanwhile == Meanwhile::TimeUp)
                {
                    // A wish is held for 10'000 ms, and one less keeps the star. An answer that
                    // comes later still takes effect.
                    Clock::Advance(9'999);
                    Things.SlowTick();
                    EXPECT_EQ(Show(), held);
                    Clock::Advance(1);
                    Things.SlowTick();
                }
                // Filling and holding call the listener too; only what the answer causes may
                // count.
                Seen.clear();
                tell(isRefused);
                EXPECT_EQ(Show(), isRefused ? before : after);
                // Nothing seen is fine, as a refusal need not change a slot. The message reads the
                // first string only on failure, when there is one.
                EXPECT_TRUE(Seen.empty() || Seen == std::set{Show()}) << *Seen.begin();
            }
            // A repeated answer must change nothing: a second exchange would put both things back.
            tell(false); // once more
            EXPECT_EQ(Show(), after);
        }
    }
}

TEST_F(ThingContainersTest, NothingIsHeldForEverWithoutAnAnswer)
{
    using enum ThingLockState;
    Fill(Bag, {MakeItem(Potion)});
    // Forge is not among them: a lock of that state is still held after 100'000 ms in a test
    // below.
    for (ThingLockState state : {Use, Equip, Transfer, Sale, Mend, TreasureBox, Guild})
    {
        EXPECT_TRUE(Things.Ask(UseRequest{{Bag, 0}}, state, {{Bag, 0}}));
        EXPECT_EQ(Show(), "p1*");
        Clock::Advance(10'000);
        Things.SlowTick();
        EXPECT_EQ(Show(), "p1") << int(state);
    }
}

TEST_F(ThingContainersTest, WhatTheServerWouldRefuseIsNotAskedFor)
{
    // With 300 fangs, the split by 256 fails for its size and not for want of fangs.
    Fill(Bag, {MakeItem(Fang, 300), MakeItem(Potion, 20), MakeItem(Potion, 5), MakePiece(Sword), {}});
    Fill(QuestBag, {MakeItem(Token), {}});
    TellGame(ThingAdded{{Worn, 0}, MakePiece(Sword)});
    const ThingLock lock({Bag, 2}, ThingLockState::Forge);
    const auto move = [&](const ThingPlace& from, const ThingPlace& to) { return Things.RequestMove(from, to); };
    const auto split = [&](int32_t from, int32_t to, uint32_t count) {
        return Things.RequestSplit({Bag, from}, {Bag, to}, count);
    };
    // The calls run while this table is built, in the order written, and the loop only compares.
    // Splitting 20 from a stack of 20 is refused, as nothing would stay behind.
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
    EXPECT_EQ(Server.TakeSent(), Write());
    EXPECT_EQ(Show(), "f300 p20 p5* s -");
    EXPECT_EQ(TakeTold(), "CannotDestroyThing");
}

TEST_F(ThingContainersTest, TidyingEndsWithANewContent)
{
    Fill(Bag, {{}, MakeItem(Fang), MakeItem(Potion)});
    EXPECT_EQ(Things.RequestTidy(Bag), Sent);
    EXPECT_EQ(Server.TakeSent(), Write(TidyRequest{Bag}));
    EXPECT_EQ(Show(), "- f1* p1*");
    const ThingLock lock({Bag, 1}, ThingLockState::Forge);
    EXPECT_FALSE(lock);
    TellGame(ContainerTidied{true, Bag});
    EXPECT_EQ(Show(), "- f1 p1");

    Things.RequestTidy(Bag);
    // Consent alone moves and frees nothing. The content that follows does, and its two things
    // leave the third slot empty.
    TellGame(ContainerTidied{false, Bag});
    EXPECT_EQ(Show(), "- f1* p1*");
    Send(MakeContent(Bag, {MakeItem(Potion), MakeItem(Fang)}));
    EXPECT_EQ(Show(), "p1 f1 -");
}

TEST_F(ThingContainersTest, TheServerBringsChangesAndTakesThings)
{
    Fill(Bag, {MakeItem(Potion, 5), {}, MakePiece(Sword), {}});
    // The star stays with this thing through renewal and merging, and goes with it to slot 2 and
    // back.
    Things.SetThingState({Bag, 0}, ThingLockState::Use);
    const struct
    {
        std::function<void()> Tell;
        std::string After;
    } steps[] = {
        {[] {
             TellGame(ThingAdded{{Bag, 0}, MakeItem(Fang)});
         },
         "p5* - s -"}, // something is there
        {[] {
             TellGame(ThingAdded{{Bag, 1}, MakeItem(Token)});
         },
         "p5* - s -"}, // of the other bag
        {[] {
             TellGame(ThingAdded{{Bag, 1}, MakeItem(Fang)});
         },
         "p5* f1 s -"},
        {[] {
             TellGame(ThingRenewed{{Bag, 0}, MakeItem(Potion, 4)});
         },
         "p4* f1 s -"},
        {[] {
             TellGame(ThingRenewed{{Bag, 0}, MakePiece(Sword)});
         },
         "p4* f1 s -"}, // another kind of thing
        {[] {
             TellGame(ThingRenewed{{Bag, 3}, MakeItem(Fang)});
         },
         "p4* f1 s -"},
        {[] {
             // Starts at slot 1: that one is emptied, 999 is no known thing and leaves slot 2
             // empty, and three fangs fill slot 3.
             Send(MakeContent(Bag, {{}, MakeItem(999), MakeItem(Fang, 3)}, 1, true));
         },
         "p4* - - f3"},
        {[] {
             TellGame(ThingMoved{false, Way(3, 2)});
         },
         "p4* - f3 -"}, // it tidies
        {[] {
             TellGame(ThingsExchanged{false, Way(0, 2)});
         },
         "f3 - p4* -"},
        {[] {
             // With no wish before it, the same exchange told twice is done twice.
             TellGame(ThingsExchanged{false, Way(0, 2)});
         },
         "p4* - f3 -"},
        {[] {
             Tell(21505, {0, 1, 2, 3, 1});
         },
         "p4* - f3 -"}, // cut short
        {[] {
             TellGame(ThingsMerged{false, Way(2, 0), 0, 4});
         },
         "p4* - - -"},
        {[] { Send(MakeContent(Bag, {MakeItem(Fang, 3)}, 3, true)); }, "p4* - - f3"},
        {[] {
             TellGame(ContainerCapacity{Bag, 61});
         },
         "p4* - - f3"},
        {[] {
             // Slot 3 goes with its fangs, and opening it again in the next step does not bring
             // them back.
             TellGame(ContainerCapacity{Bag, 3});
         },
         "p4* - -"},
        {[] {
             TellGame(ContainerCapacity{Bag, 4});
         },
         "p4* - - -"},
        {[] {
             TellGame(ThingRemoved{false, {Bag, 0}});
         },
         "- - - -"},
        {[] {
             TellGame(ThingRemoved{false, {ContainerType::BuyBack, 0}});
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
    // A potion cannot be worn, so this content is dropped whole: otherwise the empty slot 0 would
    // take the sword away. The capacity of 0 changes nothing either.
    pieces[1] = MakeItem(Potion);
    pieces[0] = {};
    Send(MakeContent(Worn, pieces));
    TellGame(ContainerCapacity{Worn, 0});
    EXPECT_EQ(Show(Worn), "s - - - - - - - - - - - -");
}

TEST_F(ThingContainersTest, ThingsMayComeBeforeTheirSlotsAreOpen)
{
    // No capacity is known yet, so Show gives nothing, but the things are kept and changed: the
    // sword goes from slot 3 to slot 1. Opening two slots and then four uncovers them.
    Send(MakeContent(Bag, {MakeItem(Potion, 5), {}, MakeItem(Fang)}));
    TellGame(ThingAdded{{Bag, 3}, MakePiece(Sword)});
    TellGame(ThingRenewed{{Bag, 0}, MakeItem(Potion, 6)});
    TellGame(ThingMoved{false, Way(3, 1)});
    EXPECT_EQ(Show(), "");
    TellGame(ContainerCapacity{Bag, 2});
    EXPECT_EQ(Show(), "p6 s");
    TellGame(ContainerCapacity{Bag, 4});
    EXPECT_EQ(Show(), "p6 s f1 -");
    EXPECT_TRUE(Seen.contains(Show()));
}

TEST_F(ThingContainersTest, ARecordThatIsCutShortChangesNothing)
{
    FillBag();
    const std::string before = Show();
    const std::vector<std::byte> whole = MakeContent(Bag, {MakeItem(Fang), MakePiece(Sword)});
    // Starts after the header and stops one byte short of the whole. A failure ends the test,
    // since later sizes would be compared with a changed bag.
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
    // This second lock fails, and its end must not free the first.
    EXPECT_FALSE(ThingLock({Bag, 0}, ThingLockState::Forge));
    EXPECT_FALSE(ThingLock({Bag, 1}, ThingLockState::Forge));
    Clock::Advance(100'000);
    Things.SlowTick();
    TellGame(ThingRenewed{{Bag, 0}, MakeItem(Potion, 2)});
    EXPECT_EQ(Show(), "p2* -");
    EXPECT_EQ(lock->GetPlace(), (ThingPlace{Bag, 0}));
    lock.reset();
    EXPECT_EQ(Show(), "p2 -");

    lock = std::make_unique<ThingLock>(ThingPlace{Bag, 0}, ThingLockState::Forge);
    // New content ends the lock. Another one then takes the slot, and the end of the old lock must
    // leave that one alone.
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
        // Slot 1 changes again when the thing leaves it, but a wish from an empty slot is refused,
        // so this does not go round for ever.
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
    TellGame(ThingMoved{false, Way(0, 1)});
    EXPECT_EQ(Show(), "- p1*");
    EXPECT_EQ(Server.TakeSent().size(), 2u);
    TellGame(ThingMoved{false, Way(1, 0)});
    EXPECT_EQ(Show(), "p1 -");
}
