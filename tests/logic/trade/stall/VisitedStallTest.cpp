/*
 * Follows a visit to another player's stall from the client's side: asking to see it, filling it
 * from the server's records, buying and leaving. Visit in the fixture plays the whole exchange,
 * after which GetStall shows the cells as text and TakeSeen the events since its last call. The
 * tests change the stall between the player's look and his click, cut records short and check
 * under which name a stall is known.
 */
#include "tests/logic/trade/stall/StallTest.h"
#include "tests/records/RawRecord.h"
#include "tests/records/TellGame.h"

namespace
{
// Lin has a stall, and the player stands at it.
class VisitedStallTest : public StallTest
{
protected:
    static constexpr uint32_t Mei = 5;

    VisitedStallTest()
    {
        for (const uint32_t player : {Lin, Mei})
        {
            BringPlayer(player);
            TellName(StallSeen::Identifier, player, u"Pots");
        }
        Fill(Bag, {{}, {}});
        SetBalance(Currency::Money, 1000);
    }

    static void TellName(uint16_t identifier, uint32_t owner, std::u16string_view name)
    {
        constexpr uint8_t renamed = 80;
        // The record is laid out by hand. The owner stands at 4 in both kinds, but a renaming has
        // a byte of 80 at 8 and the name at 10, where the other has the name at 8. The length
        // leaves room for a closing zero.
        RawRecord record(identifier);
        record.At(4).Write(owner);
        const bool isRenamed = identifier == StallRenamed::Identifier;
        isRenamed ? record.At(8).Write(renamed) : void();
        record.At(isRenamed ? 10 : 8).WriteText16(name, name.size() + 1);
        Send(record.Finish());
    }
    static void TellEntry(uint32_t owner, uint8_t cell, const ThingRecord& thing, uint32_t price, uint64_t id)
    {
        TellGame(VisitedStallEntry{owner, cell, price, id, thing});
    }
    void Visit(uint32_t owner)
    {
        // The order matters: a stall is shown only if he has asked for it. The requests made on
        // the way are dropped at the end, so that a test finds just its own.
        Visited.Visit(owner);
        TellGame(StallShown{owner});
        TellEntry(owner, 0, MakeItem(Potion, 5), 25, 7);
        TellEntry(owner, 1, MakePiece(Sword), 100, 8);
        RawRecord pet(23117); // which nobody sees
        pet.At(4).Write(owner);
        pet.At(8).Write(uint8_t(StallData::FirstPet));
        Send(pet.Finish(24 + 404));
        TakeWishes();
    }
    std::string GetStall() const { return Describe(Visited.GetData()); }

    void OnStallVisited(bool isOpen) override { Seen += isOpen ? "open " : "closed "; }
    std::string TakeSeen() { return std::exchange(Seen, {}); }
    std::string Seen;
};
}

TEST_F(VisitedStallTest, HePaysWhatHeHasSeenOrNothing)
{
    // 65'537 would be 1 in the record's 16-bit count, so the full number has to be compared with
    // the five on offer before it is narrowed. With 49 left, two potions for 50 are still asked
    // for, and StallTip_104 is told once.
    const struct
    {
        const char* Since; // he was asked how many
        std::function<void()> Change;
        uint32_t Count;
        bool IsBought;
        const char* Told = "";
    } cases[] = {
        {"nothing", [] {}, 2, true},
        {"all of them", [] {}, 5, true},
        {"none", [] {}, 0, false},
        {"more than there are", [] {}, 6, false},
        {"more than a record holds", [] {}, 65'537, false},
        {"another price", [] { TellEntry(Lin, 0, MakeItem(Potion, 5), 26, 7); }, 2, false, "StallTip_102"},
        {"a lower price", [] { TellEntry(Lin, 0, MakeItem(Potion, 5), 24, 7); }, 2, false, "StallTip_102"},
        {"another thing", [] { TellEntry(Lin, 0, MakeItem(Fang, 5), 25, 7); }, 2, false, "StallTip_102"},
        {"fewer", [] { TellPurchase(Lin, 1, 7); }, 2, false, "StallTip_102"},
        {"another offer", [] { TellEntry(Lin, 0, MakeItem(Potion, 5), 25, 9); }, 2, false, "StallTip_102"},
        {"sold", [] { TellPurchase(Lin, 5, 7); }, 2, false, "StallTip_102"},
        {"less money", [] { SetBalance(Currency::Money, 49); }, 2, true, "StallTip_104"},
        {"he has looked elsewhere",
         [this]
         {
             Visit(Mei);
             TellEntry(Mei, 0, MakeItem(Potion, 5), 50, 7);
         },
         2, false, "StallTip_102"},
        {"the stall has closed", [] { TellClosed(Lin); }, 2, false},
        {"Lin has gone", [] { TakeAway(Lin); }, 2, false},
    };
    for (const auto& [since, change, count, isBought, told] : cases)
    {
        SCOPED_TRACE(since);
        SetBalance(Currency::Money, 1000);
        Visit(Lin);
        // A copy of what he saw, because the change may replace or remove the entry in the stall.
        const StallEntry seen = *Visited.GetData().Get(0);
        change();
        TakeWishes();
        Visited.Buy(seen, count);
        // After a request this does nothing, as the first click still waits for its answer. A
        // refused click leaves nothing to wait for, so the second is refused as well and the same
        // words are told twice.
        Visited.Buy(seen, count); // a second click
        using Wishes = std::vector<std::vector<std::byte>>;
        const Wishes wish{WriteRecord(BuyFromStallRequest{Lin, uint16_t(count), 7})};
        EXPECT_EQ(Server.TakeSent(), isBought ? wish : Wishes());
        EXPECT_EQ(TakeTold(), std::string(told) + (isBought ? "" : told));
    }
}

TEST_F(VisitedStallTest, EachAnswerIsToldAndTheNextPurchaseWaitsForIt)
{
    Visit(Lin);
    const StallEntry sword = *Visited.GetData().Get(1);
    Visited.Buy(*Visited.GetData().Get(0), 2);
    EXPECT_TRUE(Visited.IsWaiting());
    TellPurchase(Lin, 2, 7);
    EXPECT_EQ(GetStall(), "0:p3x25 1:s1x100");
    EXPECT_EQ(TakeTold(), "BuyCueInfo");
    for (const uint8_t refusal : {102, 105})
    {
        Visited.Buy(sword, 1);
        // A refusal takes nothing from the stall but ends the waiting, or the next click on the
        // sword would be ignored.
        TellPurchase(Lin, 1, 8, refusal);
        EXPECT_EQ(TakeTold(), Format("StallTip_%u", refusal));
    }
    Visited.Buy(sword, 1);
    // No answer comes this time. Ten seconds later a timer gives up the waiting, and the sword is
    // still there.
    Clock::Advance(10'000);
    TimerManager::Instance().Update();
    EXPECT_FALSE(Visited.IsWaiting());
    EXPECT_EQ(GetStall(), "0:p3x25 1:s1x100");
}

TEST_F(VisitedStallTest, HeSeesAStallAsLongAsHeStandsAtIt)
{
    TellGame(StallShown{Lin});
    TellEntry(Lin, 0, MakeItem(Potion), 25, 7);
    EXPECT_EQ(TakeSeen() + GetStall(), "") << "he has not asked for it";
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"far away",
         [this]
         {
             // Eight units along z still count as near, as the step at the start of each round
             // shows, but 8.1 do not.
             Hero.SetPosition({0, 0, 8.1f});
             Maps.NotifyMainPlayerStep();
         }},
        {"closed", [] { TellClosed(Lin); }},
        {"any other one closed", [] { TellClosed(Mei); }},
        {"another map", [this] { Maps.LeaveMap(2); }},
        {"he leaves", [this] { Visited.Leave(); }},
        {"Lin leaves", [] { TakeAway(Lin); }},
    };
    // Lin leaves in the last round, because nothing in the loop brings Lin back.
    for (const auto& [name, end] : ends)
    {
        SCOPED_TRACE(name);
        Hero.SetPosition({0, 0, 8});
        Visit(Lin);
        Maps.NotifyMainPlayerStep();
        EXPECT_EQ(TakeSeen(), "open ");
        EXPECT_EQ(GetStall(), "0:p5x25 1:s1x100");
        end();
        EXPECT_EQ(TakeSeen(), "closed ");
        EXPECT_EQ(GetStall(), "");
    }
}

TEST_F(VisitedStallTest, NamesAreThoseOfOpenStallsWithoutMarks)
{
    const auto get = [this](uint32_t owner) { return WideToUtf8(Stalls.GetName(owner).value_or(u"-")); };
    const ProxyPlayer& lin = *Objects.FindProxyPlayer(Lin);
    EXPECT_EQ(get(Lin), "Pots");
    EXPECT_FALSE(lin.IsHeadTextShown());
    // Bars and line breaks are dropped, while the letters of the colour mark stay as plain text.
    TellName(StallRenamed::Identifier, Lin, u"|cFF00FF00Gold\n|r for all");
    EXPECT_EQ(get(Lin), "cFF00FF00Goldr for all");
    TellName(StallRenamed::Identifier, Lin, std::u16string(60, u'x'));
    EXPECT_EQ(get(Lin), std::string(39, 'x'));
    TellClosed(Lin);
    EXPECT_EQ(get(Lin), "-");
    EXPECT_TRUE(lin.IsHeadTextShown());
    // A renaming does not open a closed stall again, and 77 is nobody whom the game knows.
    TellName(StallRenamed::Identifier, Lin, u"Pans");
    TellName(StallSeen::Identifier, 77, u"Nobody's");
    EXPECT_EQ(get(Lin) + get(77), "--");
    TakeAway(Mei);
    EXPECT_EQ(get(Mei), "-");
}

// Whatever is missing at its end: a record counts as a whole or not at all.
TEST_F(VisitedStallTest, CutRecordsDoNoHarm)
{
    Visited.Visit(Lin);
    TellGame(StallShown{Lin});
    const ThingRecord potions = MakeItem(Potion, 5);
    const std::vector<std::byte> entry =
        WriteRecord(VisitedStallEntry{.Owner = Lin, .Price = 25, .Id = 7, .Thing = potions});
    // A thing is written at full size but may end sooner, so the shortest whole record has just
    // the bytes that its own fields take. Every shorter one, down to the bare header, must leave
    // the stall empty.
    const auto whole =
        std::span(entry).first(entry.size() - VisitedStallEntry::ThingSize + WriteFields(potions).size());
    for (size_t size = NetMessage::HeaderSize; size < whole.size(); ++size)
    {
        Send(whole.first(size));
        EXPECT_EQ(GetStall(), "") << size;
    }
    Send(whole);
    EXPECT_EQ(GetStall(), "0:p5x25");
}
