/*
 * Tests the player's own stall from his side: what he may offer, what is sent to the server, and
 * what its answers make of the stall. A stall goes from preparing through opening to opened; deeds
 * act at once in the first, do nothing in the second, and in the third wait for an answer. The
 * fixture fills a bag and offers two things, then the tests feed in server messages and compare
 * short texts of stall, bag and pets. Messages to the player and requests pile up until taken, so
 * tests take them before the step they want to check.
 */
#include "logic/world/deportment/DeadPerformState.h"
#include "tests/logic/trade/stall/StallTest.h"
#include "tests/records/TellGame.h"

namespace
{
// The player looks at his stall, with three potions and a sword in it. He has fangs and another sword as well.
class OwnStallTest : public StallTest
{
protected:
    using Asked = std::vector<int>;

    // Bag slots 0 to 4 hold five potions, a sword, nine fangs, a fine sword and two bound fangs.
    // Three of the potions go into cell 0 at 25 each and the sword into cell 4 at 100. The tests
    // name things by these slots, so a new thing belongs at the end.
    OwnStallTest()
    {
        ItemRecord bound = std::get<ItemRecord>(MakeItem(Fang, 2));
        bound.IsBound = true;
        Fill(Bag, {MakeItem(Potion, 5), MakePiece(Sword), MakeItem(Fang, 9), MakePiece(FineSword), bound});
        Own.Hold(true);
        Own.Put({Bag, 0}, 0, {3, 25});
        Own.Put({Bag, 1}, 4, {1, 100});
    }
    std::string GetStall() const { return Describe(Own.GetData()); }
    // An empty cell gives 0. Remove and ChangeOffer want the number along with the cell, and it
    // changes once the server has answered, so it is read afresh for each call.
    uint64_t GetNumber(int32_t cell) const
    {
        const StallEntry* entry = Own.GetData().Get(cell);
        return entry ? entry->Number : 0;
    }

    // The answer repeats both offers exactly and numbers them 7 and 8, which is how purchases and
    // price changes refer to them later. The last call drops the opening request, so that a test
    // sees only what it asks for itself.
    void Open()
    {
        Own.Open(u"Pots");
        TellOpened({{0, 3, 0, 25, 7}, {4, 1, 1, 100, 8}});
        TakeWishes();
    }

    // Each entry reads as cell, colon, thing, count, x and price: three potions in cell 0 at 25,
    // one sword in cell 4 at 100.
    const std::string Prepared = "0:p3x25 4:s1x100";
};
}

TEST_F(OwnStallTest, EachDeedHappensAtOnceOrByTheServer)
{
    enum State
    {
        Preparing,
        Opening,
        Opened
    };
    const std::pair<const char*, std::function<void()>> put = {"put",
                                                               [&] {
                                                                   Own.Put({Bag, 2}, 1, {9, 4});
                                                               }},
                                                        change = {"change",
                                                                  [&] {
                                                                      Own.ChangeOffer(0, GetNumber(0), {5, 30});
                                                                  }},
                                                        remove = {"remove", [&] { Own.Remove(4, GetNumber(4)); }},
                                                        rename = {"rename", [&] { Own.Rename(u"Fangs"); }},
                                                        open = {"open", [&] { Own.Open(u"Pots"); }},
                                                        close = {"close", [&] { Own.Close(); }};
    // After is what the stall shows before any answer to the deed has come. In an opened stall it
    // therefore equals Prepared even when a request went out, for only the server's answer may
    // change it.
    const struct
    {
        std::pair<const char*, std::function<void()>> Deed;
        State When;
        Asked Sent;
        std::string After;
    } cases[] = {
        {put, Preparing, {}, "0:p3x25 1:f9x4 4:s1x100"},
        {put, Opening, {}, Prepared},
        {put, Opened, {PutIntoStallRequest::Identifier}, Prepared},
        {change, Preparing, {}, "0:p5x30 4:s1x100"},
        {change, Opening, {}, Prepared},
        {change, Opened, {StallPriceRequest::Identifier}, Prepared},
        {remove, Preparing, {}, "0:p3x25"},
        {remove, Opening, {}, Prepared},
        {remove, Opened, {TakeFromStallRequest::Identifier}, Prepared},
        {rename, Preparing, {}, Prepared},
        {rename, Opening, {}, Prepared},
        {rename, Opened, {RenameStallRequest::Identifier}, Prepared},
        {open, Preparing, {OpenStallRequest::Identifier}, Prepared},
        {open, Opening, {}, Prepared},
        {open, Opened, {}, Prepared},
        {close, Preparing, {}, Prepared},
        {close, Opening, {}, Prepared},
        {close, Opened, {CloseStallRequest::Identifier}, Prepared},
    };
    for (const auto& [deed, when, sent, after] : cases)
    {
        SCOPED_TRACE(Format("%s in state %d", deed.first, int(when)));
        TellOpened({}, 0); // whatever was asked for before
        // In the first round the constructor has filled both cells already, and the same things
        // simply go into their own cells again. Later rounds find them empty.
        Own.Put({Bag, 0}, 0, {3, 25});
        Own.Put({Bag, 1}, 4, {1, 100});
        when == Opened ? Open() : when == Opening ? Own.Open(u"Pots") : void();
        // Drops the request that opening has sent, or it would be counted as the deed's own.
        TakeWishes();
        deed.second();
        EXPECT_EQ(TakeAsked(), sent);
        // While preparing, the repetition leads to the same stall, and in an opened one the first
        // request is still unanswered, so no second may be sent.
        deed.second(); // a second click
        EXPECT_EQ(TakeAsked(), Asked());
        EXPECT_EQ(GetStall(), after);
        TellClosed(Self);
        // The offers outlast the closing, so they are taken out by hand. That works at once only
        // when the stall is closed, hence after TellClosed. Cell 1 is included for the cases that
        // put fangs there.
        Own.Hold(false);
        for (int32_t cell : {0, 1, 4})
        {
            Own.GetData().Get(cell) ? Own.Remove(cell, GetNumber(cell)) : void();
        }
        Own.Hold(true);
    }
}

TEST_F(OwnStallTest, TheServerLearnsWhatIsForSale)
{
    // Cell 19 is the last one for things, as 20 takes pets only. The price lies above 65,535, so
    // it would arrive changed if it were cut to 16 bits on the way.
    Own.Put({Bag, 2}, 19, {9, 70'000});
    Own.Open(std::u16string(50, u'x'));
    const std::vector<std::vector<std::byte>> sent = Server.TakeSent();
    ASSERT_EQ(sent.size(), 1u);
    const NetMessage message(sent[0]);
    const OpenStallRequest& request = *message.As<OpenStallRequest>();
    // Of the 50 letters typed, 39 are sent.
    EXPECT_EQ(WideToUtf8(request.Name), std::string(39, 'x'));
    ASSERT_EQ(request.Offers.size(), 3u);
    EXPECT_EQ(WriteFields(request.Offers[2]),
              WriteFields(StallOffer{.Cell = 19, .Count = 9, .Slot = 2, .Price = 70'000}));

    // A star marks a thing that is held. The answer below confirms only the sword, so the potions,
    // which it leaves out, and the failed fangs lose both their cells and their stars.
    EXPECT_EQ(Show(), "p5* s* f9* S f2");
    TellOpened({{4, 1, 1, 100, 8},
                {19, 9, 2, 70'000, 9, 0, 0},
                {20, 1, 3, 5, 10, 2}}); // a fang fails, the last is nothing known
    EXPECT_EQ(GetStall(), "4:s1x100");
    EXPECT_EQ(Show(), "p5 s* f9 S f2");
    // The name comes from the answer, not from the letters he typed.
    EXPECT_EQ(WideToUtf8(*Stalls.GetName(Self)), "Pots");
    // Offers that the server drops are no breach of his prices, so he is told nothing and the
    // stall is not closed.
    EXPECT_EQ(TakeTold(), "");
    EXPECT_EQ(TakeAsked(), Asked());
}

TEST_F(OwnStallTest, OthersReadANameAlsoWhenHeHasTypedNone)
{
    Own.Open(u"");
    const std::vector<std::vector<std::byte>> sent = Server.TakeSent();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(WideToUtf8(NetMessage(sent[0]).As<OpenStallRequest>()->Name), "Heros stall");
}

// Whatever the server makes of his prices, he sells for those or not at all.
TEST_F(OwnStallTest, NothingIsSoldForLessThanHeHasTyped)
{
    // The values are cell, count, bag slot, price and number. For a pet a sixth value of 1
    // follows, the pet stands in place of the slot, and cell and count are 0.
    const Entry potions = {0, 3, 0, 25, 7}, sword = {4, 1, 1, 100, 8};
    const auto change = [&] { Own.ChangeOffer(0, GetNumber(0), {3, 30}); };
    const auto put = [&] { Own.Put({Bag, 2}, 1, {5, 4}); };
    const auto nothing = [] {};
    // Opened is the answer to the opening, Ask what he wants afterwards, and Answer what the
    // server then says. Fewer pieces than offered are honest, 2 of 3 potions for instance, but
    // more pieces, a lower price, another slot or another cell are not.
    const struct
    {
        const char* Lie;
        std::vector<Entry> Opened;
        std::function<void()> Ask, Answer;
        bool IsHonest = false;
    } cases[] = {
        {"all is well", {potions, sword}, nothing, nothing, true},
        {"some are sold already", {{0, 2, 0, 25, 7}}, nothing, nothing, true},
        {"cheaper", {{0, 3, 0, 24, 7}}, nothing, nothing},
        {"more of them", {{0, 4, 0, 25, 7}}, nothing, nothing},
        {"another thing", {{0, 3, 2, 25, 7}}, nothing, nothing},
        {"a thing that he keeps", {potions, {5, 1, 3, 100, 9}}, nothing, nothing},
        {"no thing", {potions, {4, 1, 40, 100, 9}}, nothing, nothing},
        {"a pet", {potions, {0, 0, OwnPets::Hare, 50, 9, 1}}, nothing, nothing, true},
        {"a pet that he keeps", {potions, {0, 0, OwnPets::Owl, 50, 9, 1}}, nothing, nothing},
        {"a pet that follows the things",
         {potions},
         nothing,
         [] {
             TellPut({0, 0, OwnPets::Hare, 50, 11, 1});
         },
         true},
        {"a cheaper pet that follows them",
         {potions},
         nothing,
         [] {
             TellPut({0, 0, OwnPets::Hare, 49, 11, 1});
         }},
        {"one that he keeps follows them, while he waits",
         {potions},
         put,
         [] {
             TellPut({0, 0, OwnPets::Owl, 50, 11, 1});
         }},
        {"no cell", {potions, {24, 1, 1, 100, 9}}, nothing, nothing},
        {"a new price", {potions}, change, [] { TellPrice(3, 30, 7, 11); }, true},
        {"another new price", {potions}, change, [] { TellPrice(3, 3, 7, 11); }},
        {"a price that he has not changed", {potions}, nothing, [] { TellPrice(3, 24, 7, 11); }},
        {"put in",
         {potions},
         put,
         [] {
             TellPut({1, 5, 2, 4, 11});
         },
         true},
        {"put in for less",
         {potions},
         put,
         [] {
             TellPut({1, 5, 2, 3, 11});
         }},
        {"put in something else",
         {potions},
         put,
         [] {
             TellPut({1, 1, 3, 4, 11});
         }},
        {"put in elsewhere",
         {potions},
         put,
         [] {
             TellPut({2, 5, 2, 4, 11});
         }},
    };
    for (const auto& [lie, opened, ask, answer, isHonest] : cases)
    {
        SCOPED_TRACE(lie);
        // The offers of the last case are still there after its closing, so all cells are emptied
        // before the same three are put in again.
        for (int32_t cell = 0; cell < StallData::CellCount; ++cell)
        {
            Own.GetData().Get(cell) ? Own.Remove(cell, GetNumber(cell)) : void();
        }
        Own.Put({Bag, 0}, 0, {3, 25});
        Own.Put({Bag, 1}, 4, {1, 100});
        // The hare is for sale at 50 while the owl is his but not offered, which is what tells the
        // honest pet cases from the others.
        Own.PutPet(OwnPets::Hare, 50);
        Own.Open(u"Pots");
        TellOpened(opened);
        ask();
        TakeWishes();
        answer();
        EXPECT_EQ(TakeTold(), isHonest ? "" : "Stall_NotAsTyped");
        // After a dishonest answer he waits for the stall to close, and IsWaiting stays true until
        // TellClosed. An honest answer leaves nothing pending, also when it settles a request of
        // his.
        EXPECT_EQ(Own.IsWaiting(), !isHonest) << "for its end";
        TellClosed(Self);
        EXPECT_FALSE(Own.IsOpen());
    }
}

TEST_F(OwnStallTest, WhatIsSoldLeaves)
{
    Open();
    // Two of entry 7 are sold, so 3 potions become 1. The bag's own message, 5 less 2, comes
    // afterwards and must not be subtracted from the offer a second time.
    TellPurchase(Self, 2, 7);
    EXPECT_EQ(GetStall(), "0:p1x25 4:s1x100");
    TellGame(ThingRenewed{{Bag, 0}, MakeItem(Potion, 3)});
    EXPECT_EQ(GetStall(), "0:p1x25 4:s1x100") << "the bag only follows";
    EXPECT_EQ(Show(), "p3* s* f9 S f2");
    TellPurchase(Self, 200, 7); // more than there are
    // The offer ends at nothing instead of wrapping below zero, and the three potions left in the
    // bag are free again.
    EXPECT_EQ(Show(), "p3 s* f9 S f2");
    TellGame(OwnStallSale{8});
    // With 102 as its last value the message sells nothing: the sword stays in cell 4.
    TellPurchase(Self, 1, 8, 102);
    EXPECT_EQ(GetStall(), "4:s1x100");
    TellGame(ThingRemoved{.Place = {Bag, 1}}); // the bag came first
    EXPECT_EQ(GetStall(), "");
    // The sword's entry is gone by now, yet the sale is still listed at its price of 100. The
    // messages of bag and stall may thus come in either order.
    TellPurchase(Self, 1, 8);
    ASSERT_EQ(Own.GetData().GetSales().size(), 1u);
    EXPECT_EQ(Own.GetData().GetSales()[0].Price, 100u);
    EXPECT_EQ(TakeTold(), "SellCueInfo1SellCueInfo1");
}

TEST_F(OwnStallTest, APetIsHeldUntilItIsSoldOrStays)
{
    Own.PutPet(OwnPets::Fox, 900);
    // The same pet cannot be offered twice, and the first price of 900 stands.
    Own.PutPet(OwnPets::Fox, 800);
    EXPECT_EQ(TakeTold(), "Trade_PetBusy");
    Own.PutPet(OwnPets::Hare, 50);
    Own.PutPet(OwnPets::Owl, 60);
    EXPECT_EQ(GetStall(), Prepared + " 20:Fox1x900 21:Hare1x50 22:Owl1x60");
    EXPECT_EQ(Pets.Show(), "Fox* Hare* Owl* Cat");
    // Before the stall is opened, pets are held only as long as the stall itself is, so they can
    // be released here. The owl then drops out of the offers.
    Own.Hold(false);
    EXPECT_EQ(Pets.Show(), "Fox Hare Owl Cat");
    OwnPets::Release(OwnPets::Owl);
    Own.Remove(0, GetNumber(0));
    Own.Remove(4, GetNumber(4));

    Own.Hold(true);
    Own.Open(u"Pots");
    const std::vector<std::vector<std::byte>> sent = Server.TakeSent();
    ASSERT_EQ(sent.size(), 1u);
    const NetMessage message(sent[0]);
    const OpenStallRequest& request = *message.As<OpenStallRequest>();
    ASSERT_EQ(request.Offers.size(), 2u);
    EXPECT_EQ(WriteFields(request.Offers[0]),
              WriteFields(StallOffer{.Kind = StallKind::Pet, .Slot = OwnPets::Fox, .Price = 900}))
        << "a pet, without a cell or count";
    // The answer gives no cells for pets, yet fox and hare keep cells 20 and 21, as the text after
    // the sale shows.
    TellOpened({{0, 0, OwnPets::Fox, 900, 7, 1}, {0, 0, OwnPets::Hare, 50, 8, 1}});
    // Now that the stall is open, letting go no longer frees the pets.
    Own.Hold(false);
    EXPECT_EQ(Pets.Show(), "Fox* Hare* Cat");
    TakeWishes();
    // Pets can neither be added nor changed in an opened stall. Both tries are refused with a
    // message and nothing is sent.
    Own.PutPet(OwnPets::Cat, 60);
    Own.ChangeOffer(20, OwnPets::Fox, {1, 800});
    EXPECT_EQ(TakeTold(), "Stall_PetsFirstStall_PetsFirst");
    EXPECT_EQ(TakeAsked(), Asked());
    TellPurchase(Self, 1, 7);
    EXPECT_EQ(TakeTold(), "SellCueInfo1");
    OwnPets::Release(OwnPets::Fox);
    EXPECT_EQ(GetStall(), "21:Hare1x50");
    // Leaving the map ends the stall, which frees the unsold hare.
    Maps.LeaveMap(2);
    EXPECT_EQ(Pets.Show(), "Hare Cat");
}

// He can use them as soon as he neither sees nor sells them.
TEST_F(OwnStallTest, ThingsAreHeldAsLongAsNeeded)
{
    const std::string held = "p5* s* f9 S f2", free = "p5 s f9 S f2";
    Own.Hold(false);
    EXPECT_EQ(Show(), free);
    Own.Hold(true);
    EXPECT_EQ(Show(), held);
    Open();
    Own.Hold(false);
    EXPECT_EQ(Show(), held);
    // Fangs are held from the moment he asks to put them in, before any answer. A refusal, ten
    // seconds without an answer or the closing of the stall each free them again.
    Own.Put({Bag, 2}, 1, {9, 4});
    EXPECT_EQ(Show(), "p5* s* f9* S f2");
    TellGame(StallThingPut());
    EXPECT_EQ(Show(), held) << "refused";
    Own.Put({Bag, 2}, 1, {9, 4});
    Clock::Advance(10'000);
    TimerManager::Instance().Update();
    EXPECT_EQ(Show(), held) << "no answer";
    Own.Put({Bag, 2}, 1, {9, 4});
    TellClosed(Self);
    EXPECT_EQ(Show(), free);

    // Another trade takes the potions while they are still listed here, so opening has to check
    // the offers again and not rely on the check made when they were put in.
    Things.SetThingState({Bag, 0}, ThingLockState::Trade);
    Own.Hold(true);
    TakeWishes();
    Own.Open(u"Pots");
    EXPECT_EQ(TakeTold(), "StallTip_142");
    EXPECT_EQ(TakeAsked(), Asked()) << "it would be sold twice";
    Things.SetThingState({Bag, 0}, ThingLockState::Free);
    Own.Hold(false);
    // Nothing is held now, so he may use his things and the offers shrink with the bag: 3 potions
    // for sale become the 2 that are left, and the sword's entry goes.
    TellGame(ThingRenewed{{Bag, 0}, MakeItem(Potion, 2)});
    TellGame(ThingRemoved{.Place = {Bag, 1}});
    EXPECT_EQ(GetStall(), "0:p2x25") << "he has drunk three, and thrown the sword away";
}

TEST_F(OwnStallTest, WhatCannotBeSoldStaysInTheBag)
{
    constexpr uint32_t tooMuch = CurrencyManager::MostMoney + 1;
    // An empty Told means the offer is refused without a word. The potions fail because they are
    // already in cell 0, and 10 fangs because there are 9. A count of 65,537 would become 1 if cut
    // to 16 bits, and so pass as a good offer.
    const struct
    {
        ThingPlace Place;
        int32_t Cell;
        OwnStall::Offer Offer;
        const char* Told = "";
    } cases[] = {
        {{Bag, 4}, 1, {2, 5}, "StallTip_143"},
        {{Bag, 0}, 1, {2, 5}, "StallTip_142"},
        {{Bag, 2}, 20, {2, 5}, "Stall_PetsOnly"},
        {{Bag, 2}, 25, {2, 5}},
        {{Bag, 2}, -1, {2, 5}},
        {{Bag, 9}, 1, {2, 5}},
        {{QuestBag, 0}, 1, {1, 5}},
        {{Bag, 2}, 1, {10, 5}},
        {{Bag, 2}, 1, {0, 5}},
        {{Bag, 2}, 1, {65'537, 5}},
        {{Bag, 2}, 1, {1, 0}},
        {{Bag, 2}, 1, {1, tooMuch}},
    };
    Fill(QuestBag, {MakeItem(Clue)});
    for (const auto& [place, cell, offer, told] : cases)
    {
        SCOPED_TRACE(Format("%u from %d to %d for %u", offer.Count, place.Slot, cell, offer.Price));
        Own.Put(place, cell, offer);
        EXPECT_EQ(TakeTold(), told);
        EXPECT_EQ(GetStall(), Prepared);
    }
    // Putting something into a taken cell replaces what was there and frees it, so the potions
    // lose their star.
    Own.Put({Bag, 2}, 0, {2, 5}); // in place of the potions
    EXPECT_EQ(Show(), "p5 s* f9* S f2");
}

TEST_F(OwnStallTest, HeStaysAtAnOpenStallAndDoesNothingElse)
{
    UseItemManager& use = Begin<UseItemManager>();
    EquipManage& equipment = Begin<EquipManage>();
    // The managers ask the stall before they use or equip anything, so it has to be registered
    // with both. The skill check is called directly in tryAll.
    use.AddUseItemCheck(&Own);
    equipment.AddEquipCheck(&Own);
    const auto tryAll = [&]
    {
        use.UseItem({Bag, 0});
        equipment.Equip({Bag, 3});
        static_cast<const ISkillPrechecker&>(Own).IsForbidden(1, 1);
        return TakeTold();
    };
    Hero.Set(ObjectProperty::HP, 50);
    // A thing in the stall is held and could not be drunk anyway. With the potions taken out, the
    // refusal below can only come from the open stall.
    Own.Remove(0, GetNumber(0)); // he could drink them
    Own.Open(u"Pots");
    TellOpened({{4, 1, 1, 100, 8}});
    EXPECT_EQ(Hero.GetGroundPosition(), glm::vec2(3, 4));
    EXPECT_FALSE(Hero.WalkOnTo({5, 5}));
    EXPECT_EQ(tryAll(), "StallTip_140StallTip_140StallTip_140");
    // Somebody else's stall closes, which must leave his own open.
    TellClosed(Lin);
    EXPECT_TRUE(Own.IsOpen());
    TellClosed(Self);
    EXPECT_TRUE(Hero.WalkOnTo({5, 5}));
    EXPECT_EQ(GetStall(), "4:s1x100") << "for the next time";
    EXPECT_EQ(tryAll(), "");

    Own.Open(u"Pots");
    TellOpened({});
    // Leaving the map ends the stall without a word from the server, and its name goes too. An
    // answer that arrives after that must not open it again on the next map.
    Maps.LeaveMap(2);
    EXPECT_FALSE(Own.IsOpen() || Stalls.GetName(Self));
    TellOpened({}); // an answer that was on its way
    static_cast<IMapEvent&>(Own).OnMapLoaded({});
    EXPECT_FALSE(Own.IsOpen());

    Own.Open(u"Pots");
    TellOpened({});
    const Ref<DeportmentState> fallen(new DeadPerformState(true));
    // Closing normally lets him move again, but it must not replace the deportment of a fallen
    // player. The test keeps its own reference, so the pointer it compares stays valid.
    Hero.SetDeportment(fallen);
    TellClosed(Self);
    EXPECT_EQ(Hero.GetCurrentDeportment(), fallen.Get()) << "nobody gets up for that";
}
