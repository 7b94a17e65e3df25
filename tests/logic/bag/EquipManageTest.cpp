/*
 * Checks putting pieces on and taking them off: which reason against it comes first, which slot is
 * chosen, and what is sent. Requests go through EquipManage, and the answers and changes of the
 * server are played back as records. Until an answer comes, the pieces and slots of a request are
 * held, and a second request has to get by without them. The fixture also acts as a check that can
 * forbid every change at once.
 */
#include "logic/bag/EquipManage.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

#include <functional>

using enum EquipResult;
using enum EquipAction;

namespace
{
class EquipManageTest : public ThingsTest, protected IEquipEquipmentCheck
{
protected:
    EquipManageTest()
    {
        Pieces.SetUp();
        // The fixture is asked before a piece is put on or taken off, and IsAllowed is its answer
        // to both.
        Pieces.AddEquipCheck(this);
    }

    bool CanEquip(int32_t, const Equipment&) override { return IsAllowed; }
    bool CanUnequip(int32_t, const Equipment&) override { return IsAllowed; }

    EquipManage& Pieces = Begin<EquipManage>();
    bool IsAllowed = true;
};
}

// Everything speaks against it at first, and one thing after the other is mended.
TEST_F(EquipManageTest, OfAllThatSpeaksAgainstItThePlayerHearsTheFirst)
{
    const ThingPlace place{Bag, 1}, worn{Worn, 0};
    // Only makes the change ready and copies its values, so that it can stand in the table as a
    // step. The extra call further down applies one at once.
    const auto setLook = [&](const RoleLook& look, uint8_t level)
    { return [=, this] { Hero.SetRole({.Name = u"Hero", .Level = level, .Look = look}); }; };
    Fill(Bag, {{}, {}});
    TellGame(ThingAdded{worn, MakePiece(Banner)}); // comes from the other bag
    // The worn piece is locked and also comes from the other bag, two separate reasons that show
    // up only when the slot is right.
    Things.SetThingState(worn, ThingLockState::Mend);
    IsAllowed = false;
    // Class, race, level and sex are all wrong for the fine sword at this point.
    setLook({.Sex = 2, .Race = 1, .Job = 2}, 4)();
    // The table changes it by reference. A sword belongs in slot 0, so 1 is wrong until its step
    // comes.
    int32_t slot = 1;

    // Each row expects the first reason that still stands and then mends just that one. So
    // WrongClass is seen while race, level, sex and slot are wrong too, and after the class is
    // mended WrongRace takes its place. The order of the rows is the order of the checks.
    const struct
    {
        EquipResult Expected;
        std::string Text;
        std::function<void()> Mend;
    } steps[] = {
        {Impossible, "",
         [&]
         {
             TellGame(ThingAdded{place, MakeItem(Fang)});
             Things.SetThingState(place, ThingLockState::Forge);
         }},
        {Impossible, "", [&] { Things.SetThingState(place, ThingLockState::Free); }},
        {NotEquipment, "",
         [&] {
             Fill(Bag, {{}, MakePiece(FineSword, 1)});
         }},
        {NotAppraised, "EM_CanNotEquipOfAppraisal",
         [&] {
             Fill(Bag, {{}, MakePiece(FineSword)});
         }},
        {WrongClass, "EM_ClassError", setLook({.Sex = 2, .Race = 1, .Job = 1}, 4)},
        {WrongRace, "EM_RaceError", setLook({.Sex = 2, .Race = 2, .Job = 1}, 4)},
        {LevelTooLow, "EM_LevelError", setLook({.Sex = 2, .Race = 2, .Job = 1}, 5)},
        {WrongSex, "EM_SexError", setLook({.Sex = 1, .Race = 2, .Job = 1}, 5)},
        {WrongSlot, "", [&] { slot = 0; }},
        {Impossible, "", [&] { Things.SetThingState(worn, ThingLockState::Free); }},
        {Impossible, "",
         [&]
         {
             TellGame(ThingRemoved{false, {Worn, 0}});
             TellGame(ThingAdded{worn, MakePiece(Sword)});
         }},
        {Impossible, "", [&] { IsAllowed = true; }},
        {Sent, "", [] {}},
    };
    for (const auto& [expected, text, mend] : steps)
    {
        const EquipResult result = Pieces.Equip(place, slot);
        EXPECT_EQ(result, expected) << text;
        EquipManage::ShowEquipError(result);
        EXPECT_EQ(TakeTold(), text);
        // Only the last row sends a record. Each refusal has to be found in the game itself.
        EXPECT_EQ(Server.TakeSent().size(), size_t(expected == Sent)) << text;
        mend();
    }
    // The star marks the fine sword as held until the server answers.
    EXPECT_EQ(Show(), "- S*");
    // The sword that is to be exchanged is held as well and cannot be taken off meanwhile.
    EXPECT_EQ(Pieces.Unequip(0), Impossible);
}

// The player is quicker than the server.
TEST_F(EquipManageTest, PiecesThatChangeAtOnceHaveASlotEach)
{
    Fill(Bag, {MakePiece(Ring), {}, MakePiece(Ring), {}, {}});
    TellGame(ThingAdded{{Worn, 0}, MakePiece(Sword)});
    TellGame(ThingAdded{{Worn, 1}, MakePiece(Helmet)});
    Things.RequestMove({Bag, 0}, {Bag, 1});
    // The server refuses this move, so the ring stays in slot 0 and slot 1 is free again.
    TellGame(ThingMoved{true, Way(0, 1)});
    // Not answered yet, so slot 3 looks empty but is already promised to the ring.
    Things.RequestMove({Bag, 0}, {Bag, 3});
    Server.TakeSent();
    // Goes to slot 1, the first free one. The helmet then cannot have that slot, skips 2 and 3 and
    // gets 4.
    EXPECT_EQ(Pieces.Unequip(0), Sent);
    EXPECT_EQ(Pieces.Unequip(1, 1), SlotTaken);
    EXPECT_EQ(Pieces.Unequip(1), Sent);
    EXPECT_EQ(Server.TakeSent(), Write(EquipRequest{{Bag, 1}, 0, TakeOff}, EquipRequest{{Bag, 4}, 1, TakeOff}));

    Fill(Bag, {MakePiece(Ring), MakePiece(Ring)});
    // A ring fits slots 9 and 10. Neither is worn yet when the second is asked for, but 9 is
    // already spoken for.
    EXPECT_EQ(Pieces.Equip({Bag, 0}), Sent);
    EXPECT_EQ(Pieces.Equip({Bag, 1}), Sent);
    EXPECT_EQ(Server.TakeSent(), Write(EquipRequest{{Bag, 0}, 9, PutOn}, EquipRequest{{Bag, 1}, 10, PutOn}));
}

// And back into the bag. The pieces come and go with records of their own.
TEST_F(EquipManageTest, EachPieceHasItsSlot)
{
    const auto isWorn = [&](int32_t slot, uint32_t id) { TellGame(ThingAdded{{Worn, slot}, MakePiece(id)}); };
    Fill(Bag, {MakePiece(Ring), MakePiece(Helmet), {}});
    // Answers the request as the server does. The bag is then shown without a star, so the hold is
    // over, yet the piece has not moved.
    const auto expectSent = [&](int32_t bagSlot, uint8_t wornSlot, EquipAction action)
    {
        EXPECT_EQ(Server.TakeSent(), Write(EquipRequest{{Bag, bagSlot}, wornSlot, action}));
        TellGame(EquipAnswer{true, {Bag, bagSlot}, wornSlot});
        EXPECT_EQ(Show(), "r h -") << "still held";
    };
    EXPECT_EQ(Pieces.Equip({Bag, 1}), Sent);
    expectSent(1, 1, PutOn);
    EXPECT_EQ(Pieces.Equip({Bag, 0}), Sent);
    expectSent(0, 9, PutOn);
    // The ring is added as worn but not removed from the bag, so the same one can be put on again
    // and again.
    isWorn(9, Ring);
    EXPECT_EQ(Pieces.Equip({Bag, 0}), Sent);
    expectSent(0, 10, PutOn);
    isWorn(10, Ring);
    // Both ring slots are full now, so the ring takes the place of the first, and the worn ring is
    // held until the answer.
    EXPECT_EQ(Pieces.Equip({Bag, 0}), Sent);
    EXPECT_EQ(Show(Worn), "- - - - - - - - - r* r - -");
    expectSent(0, 9, EquipAction::Exchange);
    EXPECT_EQ(Show(Worn), "- - - - - - - - - r r - -");
    EXPECT_EQ(Pieces.Equip({Bag, 0}, 8), WrongSlot);
    // Naming the slot overrides that choice, as long as the slot takes rings.
    EXPECT_EQ(Pieces.Equip({Bag, 0}, 10), Sent);
    expectSent(0, 10, EquipAction::Exchange);

    EXPECT_EQ(Pieces.Unequip(9), Sent);
    // The first request is still on its way and holds the ring.
    EXPECT_EQ(Pieces.Unequip(9), Impossible);
    expectSent(2, 9, TakeOff);
    EXPECT_EQ(Pieces.Unequip(8), NothingWorn);
    // The helmet lies in slot 1 of the bag.
    EXPECT_EQ(Pieces.Unequip(9, 1), SlotTaken);
    IsAllowed = false;
    EXPECT_EQ(Pieces.Unequip(9), Impossible);
    TellGame(ThingAdded{{Bag, 2}, MakeItem(Fang)});
    // The check still forbids it, but the full bag is noticed before that.
    EXPECT_EQ(Pieces.Unequip(9), BagFull);
    EXPECT_EQ(Server.TakeSent(), Write());
    EXPECT_EQ(Show(Worn), "- - - - - - - - - r r - -");

    Fill(QuestBag, {MakePiece(Banner)}); // has no slot of its own
    IsAllowed = true;
    EXPECT_EQ(Pieces.Equip({QuestBag, 0}, 13), WrongSlot);
    // Without a slot named it goes to 0, where a sword would go, and the request names the quest
    // bag as its source.
    EXPECT_EQ(Pieces.Equip({QuestBag, 0}), Sent);
    EXPECT_EQ(Server.TakeSent(), Write(EquipRequest{{QuestBag, 0}, 0, PutOn}));
}
