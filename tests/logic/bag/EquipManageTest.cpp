#include "logic/bag/EquipManage.h"
#include "tests/logic/thing/ThingsTest.h"

#include <functional>

using enum EquipResult;

namespace
{
class EquipManageTest : public ThingsTest, protected IEquipEquipmentCheck
{
protected:
    EquipManageTest()
    {
        Pieces.SetUp();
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
    const auto setLook = [&](const RoleLook& look, uint8_t level)
    { return [=, this] { Hero.SetRole({.Name = u"Hero", .Level = level, .Look = look}); }; };
    Fill(Bag, {{}, {}});
    TellThing(21500, worn, MakePiece(Banner)); // comes from the other bag
    Things.SetThingState(worn, ThingLockState::Mend);
    IsAllowed = false;
    setLook({.Sex = 2, .Race = 1, .Job = 2}, 4)();
    int32_t slot = 1;

    const struct
    {
        EquipResult Expected;
        std::string Text;
        std::function<void()> Mend;
    } steps[] = {
        {Impossible, "",
         [&]
         {
             TellThing(21500, place, MakeItem(Fang));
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
             Tell(21501, {0, 6, 0});
             TellThing(21500, worn, MakePiece(Sword));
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
        EXPECT_EQ(TakeWishes().size(), size_t(expected == Sent)) << text;
        mend();
    }
    EXPECT_EQ(Show(), "- S*");
    EXPECT_EQ(Pieces.Unequip(0), Impossible);
}

// The player is quicker than the server.
TEST_F(EquipManageTest, PiecesThatChangeAtOnceHaveASlotEach)
{
    Fill(Bag, {MakePiece(Ring), {}, MakePiece(Ring), {}, {}});
    TellThing(21500, {Worn, 0}, MakePiece(Sword));
    TellThing(21500, {Worn, 1}, MakePiece(Helmet));
    Things.RequestMove({Bag, 0}, {Bag, 1});
    Tell(21502, {1, 1, 0, 1});
    Things.RequestMove({Bag, 0}, {Bag, 3});
    TakeWishes();
    EXPECT_EQ(Pieces.Unequip(0), Sent);
    EXPECT_EQ(Pieces.Unequip(1, 1), SlotTaken);
    EXPECT_EQ(Pieces.Unequip(1), Sent);
    EXPECT_EQ(TakeWishes(), (std::vector<Fields>{{21512, 0, 1, 1, 0, 2, 0}, {21512, 0, 1, 4, 1, 2, 0}}));

    Fill(Bag, {MakePiece(Ring), MakePiece(Ring)});
    EXPECT_EQ(Pieces.Equip({Bag, 0}), Sent);
    EXPECT_EQ(Pieces.Equip({Bag, 1}), Sent);
    EXPECT_EQ(TakeWishes(), (std::vector<Fields>{{21512, 0, 1, 0, 9, 1, 0}, {21512, 0, 1, 1, 10, 1, 0}}));
}

// And back into the bag. The pieces come and go with records of their own.
TEST_F(EquipManageTest, EachPieceHasItsSlot)
{
    const auto isWorn = [&](int32_t slot, uint32_t id) { TellThing(21500, {Worn, slot}, MakePiece(id)); };
    Fill(Bag, {MakePiece(Ring), MakePiece(Helmet), {}});
    const auto expectSent = [&](int32_t bagSlot, int32_t wornSlot, int32_t action)
    {
        EXPECT_EQ(TakeWishes(), (std::vector<Fields>{{21512, 0, 1, bagSlot, wornSlot, action, 0}}));
        Tell(21512, {1, 1, bagSlot, wornSlot, action});
        EXPECT_EQ(Show(), "r h -") << "still held";
    };
    EXPECT_EQ(Pieces.Equip({Bag, 1}), Sent);
    expectSent(1, 1, 1);
    EXPECT_EQ(Pieces.Equip({Bag, 0}), Sent);
    expectSent(0, 9, 1);
    isWorn(9, Ring);
    EXPECT_EQ(Pieces.Equip({Bag, 0}), Sent);
    expectSent(0, 10, 1);
    isWorn(10, Ring);
    EXPECT_EQ(Pieces.Equip({Bag, 0}), Sent);
    EXPECT_EQ(Show(Worn), "- - - - - - - - - r* r - -");
    expectSent(0, 9, 3);
    EXPECT_EQ(Show(Worn), "- - - - - - - - - r r - -");
    EXPECT_EQ(Pieces.Equip({Bag, 0}, 8), WrongSlot);
    EXPECT_EQ(Pieces.Equip({Bag, 0}, 10), Sent);
    expectSent(0, 10, 3);

    EXPECT_EQ(Pieces.Unequip(9), Sent);
    EXPECT_EQ(Pieces.Unequip(9), Impossible);
    expectSent(2, 9, 2);
    EXPECT_EQ(Pieces.Unequip(8), NothingWorn);
    EXPECT_EQ(Pieces.Unequip(9, 1), SlotTaken);
    IsAllowed = false;
    EXPECT_EQ(Pieces.Unequip(9), Impossible);
    TellThing(21500, {Bag, 2}, MakeItem(Fang));
    EXPECT_EQ(Pieces.Unequip(9), BagFull);
    EXPECT_EQ(TakeWishes(), std::vector<Fields>());
    EXPECT_EQ(Show(Worn), "- - - - - - - - - r r - -");

    Fill(QuestBag, {MakePiece(Banner)}); // has no slot of its own
    IsAllowed = true;
    EXPECT_EQ(Pieces.Equip({QuestBag, 0}, 13), WrongSlot);
    EXPECT_EQ(Pieces.Equip({QuestBag, 0}), Sent);
    EXPECT_EQ(TakeWishes(), (std::vector<Fields>{{21512, 0, 2, 0, 0, 1, 0}}));
}
