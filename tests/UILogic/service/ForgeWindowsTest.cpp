/*
 * Tests the smith's four kinds of work: strengthening a piece, raising its limit, and moving
 * energy out of boxes and into them. Two tables check the manager directly, first what each slot
 * accepts and then what each request lacks, and expect a message, a lock or no waiting. The later
 * tests go through talk, windows and buttons and follow numbers from one step to the next, so
 * their order matters: energy, money and stacks left by one step are the start of the next.
 */
#include "logic/service/EquipmentForgeManager.h"
#include "practice/server/Neighbours.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/hud/PlayerAttributeUI.h"

namespace
{
constexpr uint32_t Potion = 8001, EnergyBox = 8100, Whetstone = 8115, Sword = 20002, Ring = 20040;

class ForgeWindowsTest : public WorkGame
{
protected:
    ForgeWindowsTest() { GoTo(MeadowPlaces::Smith - glm::vec2(0, 3)); }

    // Skips the talk, which is enough for the tables; Choose goes through the smith's entry, whose
    // number is the same enum value.
    void Open(ForgeWork work) { Forge.Open(int32_t(work), Smith); }
    // By the smith's own words.
    void Choose(ForgeWork work)
    {
        TalkTo(Smith);
        ChooseEntry(uint32_t(work), Forge);
    }

    // Conso is the strength reached and MaxConso the limit it may reach, so (5, 5) can't be
    // strengthened until the limit is raised.
    ThingRecord MakeStrong(uint8_t conso, uint8_t most) const
    {
        auto piece = std::get<EquipmentRecord>(Make(Sword));
        piece.Conso = conso;
        piece.MaxConso = most;
        return piece;
    }
    ThingRecord MakeFullBox(uint16_t count = 1) const
    {
        auto box = std::get<ItemRecord>(Make(EnergyBox, count));
        // The flag tells a full box from an empty one of the same id: import takes it with 1 and
        // export takes it without.
        box.SpecialFlag = 1;
        return box;
    }
    // As his game knows it.
    void SetEnergy(uint32_t energy)
    {
        // The message carries the new total, not an addition, and the wait ends when the hero has
        // exactly that much.
        Server.Send(EnergyGain{.Energy = energy});
        PlayUntil([=] { return GetHero().GetEnergy() == energy; });
    }

    EquipmentForgeManager& Forge = EquipmentForgeManager::Instance();
};
}

TEST_F(ForgeWindowsTest, WhatDoesNotFitStaysInTheBagAndThePlayerReadsWhy)
{
    using enum ForgeWork;
    const ThingRecord unknown = MakeUnknown(Sword), sword = Make(Sword);
    const struct
    {
        ForgeWork Window;
        std::vector<ThingRecord> Things; // the second one lies with the piece already
        ForgeSlot Slot;
        // Kept apart from Told, because a piece at its limit is put into the window and the player
        // still reads that it can go no further.
        bool IsPut;
        const char* Told;
        const char16_t* Missing = u""; // the thing that it names
    } cases[] = {
        {Strengthen, {Make(Potion)}, StrengthenedPiece, false, "EquipIntensify_MustbeEquip"},
        {Strengthen, {unknown}, StrengthenedPiece, false, "EquipIntensify_NoAppraisal"},
        {Strengthen, {MakeStrong(5, 5)}, StrengthenedPiece, true, "EquipIntensify_OverLimit"},
        {Strengthen, {sword}, StrengthenedPiece, true, ""},
        {RaiseLimit, {Make(Potion)}, LimitPiece, false, "EquipIntensify_MustbeEquip"},
        {RaiseLimit, {unknown}, LimitPiece, false, "EquipAppend_NoAppraisal"},
        {RaiseLimit, {MakeStrong(0, 15)}, LimitPiece, false, "EquipAppend_Overlimit"},
        {RaiseLimit, {MakeStrong(5, 14)}, LimitPiece, true, ""},
        {RaiseLimit, {Make(Whetstone)}, LimitMaterial, false, "EquipIntensify_EquipFirst"},
        {RaiseLimit,
         {Make(Potion), sword},
         LimitMaterial,
         false,
         "EquipIntensify_ItemLevelNotAllowed",
         u"Whetstone ×2"},
        {RaiseLimit, {Make(Whetstone), sword}, LimitMaterial, true, ""},
        {ImportEnergy, {Make(EnergyBox)}, FullBox, false, "EquipEnergyExportError_No_Item"},
        {ImportEnergy, {MakeFullBox()}, FullBox, true, ""},
        {ExportEnergy, {MakeFullBox()}, EmptyBox, false, "EquipEnergyExportError_No_Item"},
        {ExportEnergy, {Make(EnergyBox)}, EmptyBox, true, ""},
    };
    for (const auto& [window, things, slot, isPut, told, missing] : cases)
    {
        SCOPED_TRACE(Format("%u into %d", GetHead(things[0])->Id, int(slot)) + ": " + told);
        Open(window);
        Carry(things);
        // With one thing in the row Bag(1) is empty, and the attempt must fail without a word, or
        // the rows that expect no text would not hold.
        EXPECT_EQ(Forge.Put(Bag(1), LimitPiece), things.size() == 2);
        EXPECT_EQ(Forge.Put(Bag(0), slot), isPut);
        EXPECT_EQ(TakeTold(), *told ? FillText(told, {{u"{%Thing}", missing}}) : u"");
        // A thing in a window is locked in the bag, and a refused one must stay free to use.
        EXPECT_EQ(FindThing(Bag(0))->IsLocked(), isPut);
    }
}

TEST_F(ForgeWindowsTest, HeReadsWhatIsMissingAndNothingIsAskedOfTheServer)
{
    using enum ForgeWork;
    using Work = void (EquipmentForgeManager::*)();
    constexpr Work strengthen = &EquipmentForgeManager::RequestStrengthen,
                   raise = &EquipmentForgeManager::RequestRaiseLimit, take = &EquipmentForgeManager::RequestImport,
                   store = &EquipmentForgeManager::RequestExport;
    const struct
    {
        ForgeWork Window;
        Work Request;
        PutThings Things;
        // The amounts sit just below the need: from strength 1 the next step takes 10 energy and
        // 80 money, so 9 energy fails first, and 10 energy with 79 money fails on the price. A box
        // takes 20, so 19 is too little.
        uint32_t Energy, Money;
        const char* Told;
        const char16_t* Missing = u""; // the thing that it names
    } cases[] = {
        {Strengthen, strengthen, {}, 99, 999, "EquipIntensify_MustbeEquip"},
        {Strengthen, strengthen, {{MakeStrong(5, 5), StrengthenedPiece}}, 99, 999, "EquipIntensify_OverLimit"},
        {Strengthen, strengthen, {{MakeStrong(1, 5), StrengthenedPiece}}, 9, 999, "EquipIntensify_NotEnoughEnergy"},
        {Strengthen, strengthen, {{MakeStrong(1, 5), StrengthenedPiece}}, 10, 79, "EquipIntensify_NoEnoughMoney"},
        {RaiseLimit, raise, {}, 0, 0, "EquipIntensify_MustbeEquip"},
        {RaiseLimit, raise, {{MakeStrong(1, 5), LimitPiece}}, 0, 0, "EquipAppendNoItem", u"Whetstone ×2"},
        {RaiseLimit,
         raise,
         {{MakeStrong(1, 5), LimitPiece}, {Make(Whetstone), LimitMaterial}},
         0,
         0,
         "EquipAppend_ItemNotEnough",
         u"Whetstone ×2"},
        {ImportEnergy, take, {}, 0, 0, "EquipEnergyExportError_No_Item"},
        {ExportEnergy, store, {}, 99, 0, "EquipEnergyExportError_No_Item"},
        {ExportEnergy, store, {{Make(EnergyBox), EmptyBox}}, 19, 0, "EquipExportNotEnoughEnergy"},
    };
    for (const auto& [window, request, things, energy, money, told, missing] : cases)
    {
        SCOPED_TRACE(told);
        Open(window);
        SetMoney(money);
        SetEnergy(energy);
        CarryAndPut(Forge, things);
        // Putting a piece that is at its limit already tells the player so; that text is dropped,
        // so that the check below sees what the request itself says.
        TakeTold();
        std::invoke(request, Forge);
        EXPECT_EQ(TakeTold(), FillText(told, {{u"{%Thing}", missing}}));
        EXPECT_FALSE(Forge.IsWaiting());
    }
    Open(ExportEnergy);
    // All 45 cells hold two empty boxes. Filling one leaves the other in its cell, so the full box
    // would need a cell of its own, and there is none. The energy is exactly enough, which leaves
    // the bag as the reason.
    Carry(std::vector(45, Make(EnergyBox, 2)));
    SetEnergy(20);
    Forge.Put(Bag(0), EmptyBox);
    Forge.RequestExport();
    EXPECT_EQ(TakeTold(), GetMessageText("EquipEnergyExportItemBagFull"));
}

TEST_F(ForgeWindowsTest, ABoxIsOnlyEmptiedWhenItHasAPlace)
{
    // Emptying one box of two needs another cell for the empty one. The bag must come back
    // unchanged, with the same counts and all boxes still full.
    const std::vector<ThingRecord> full(45, MakeFullBox(2));
    Open(ForgeWork::ImportEnergy);
    Carry(full);
    Forge.Put(Bag(0), FullBox);
    Forge.RequestImport();
    ExpectTold("EquipIntensify_Failed");
    EXPECT_EQ(GetBag(), full);
}

TEST_F(ForgeWindowsTest, ASwordBecomesStrongerUpToItsLimitAndBeyond)
{
    constexpr int32_t strengthen = 200204, energy = 200206, cost = 200203, chance = 200205, price = 200208,
                      raise = 200303;
    const auto getPiece = [] { return FindThing(Bag(0))->AsEquipment(); };
    // Energy, cost, chance, then gold, silver and bronze. Without a piece the last five are blank
    // and leave just their spaces.
    const auto show = [&] { return ReadAll({energy, cost, chance, price, price + 1, price + 2}); };
    Carry({MakeStrong(0, 1), Make(Whetstone, 3), Make(Ring)});
    SetMoney(10'000);
    Choose(ForgeWork::Strengthen);
    EXPECT_EQ(show(), u"60/100     ");
    Fill({0});
    // From strength n a step costs 5 × (n + 1) energy and 20 × (n + 1)² money: 5 and 20 from 0, 10
    // and 80 from 1, 20 and 320 from 3, 25 and 500 from 4.
    EXPECT_EQ(show(), u"60/100 5 100% 0 0 20");
    // The piece had a limit of 1, so the success is followed at once by the text that it is at its
    // limit.
    Press(strengthen, "EquipIntensify_Success", "EquipIntensify_OverLimit");
    EXPECT_EQ(getPiece()->GetConso(), 1);
    EXPECT_EQ(show(), u"55/100 10 100% 0 0 80");
    Press(strengthen, "EquipIntensify_OverLimit");

    Choose(ForgeWork::RaiseLimit);
    Fill({0, 1});
    // Raising the limit from 1 to 2 takes one whetstone of three, while the piece with a limit of
    // 5 in the table above needs two.
    Press(raise, "EquipMaxAppendSuccess");
    EXPECT_EQ(getPiece()->GetMaxConso(), 2);
    EXPECT_EQ(FindThing(Bag(1))->GetCount(), 2);

    Carry({MakeStrong(3, 5)});
    Choose(ForgeWork::Strengthen);
    Fill({0});
    // Still 55 energy: neither the refused attempt nor the raised limit cost any.
    EXPECT_EQ(show(), u"55/100 20 76% 0 3 20");
    Press(strengthen, "EquipIntensify_Success");
    Carry({MakeStrong(3, 5)});
    Fill({0});
    Press(strengthen, "EquipIntensify_Success");
    // The open window must follow the hero's energy without a new Fill. The piece now has strength
    // 4, hence the cost of 25.
    SetEnergy(0);
    EXPECT_EQ(show(), u"0/100 25 68% 0 5 0");
}

// Five boxes of 20.
TEST_F(ForgeWindowsTest, EnergyGoesIntoBoxesAndOutAgain)
{
    constexpr int32_t more = 200103, fewer = 200104, amount = 200105, take = 200106, count = 200109, store = 200004;
    const auto show = [&] { return ReadAll({count, amount}); };
    Carry({MakeFullBox(5)});
    Choose(ForgeWork::ImportEnergy);
    Click(Widget(more));
    EXPECT_EQ(show(), u" ");
    Fill({0});
    EXPECT_EQ(show(), u"1 20");
    // The number stays between 1 and the 5 boxes in the stack; a click past either end changes
    // nothing.
    for (const auto& [button, shown] : {std::pair(fewer, u"1 20"),
                                        {more, u"2 40"},
                                        {more, u"3 60"},
                                        {more, u"4 80"},
                                        {more, u"5 100"},
                                        {more, u"5 100"},
                                        {fewer, u"4 80"},
                                        {fewer, u"3 60"}})
    {
        Click(Widget(button));
        EXPECT_EQ(show(), shown);
    }
    // Three boxes give 60, and 60 + 60 would pass 100, so he is asked first. After Escape two
    // boxes make exactly 100 and go in without a question.
    Click(Widget(take));
    EXPECT_TRUE(IsAsked()); // he has 60 of 100
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(IsAsked() || Forge.IsWaiting());
    Click(Widget(fewer));
    Press(take, "EquipImportSuccess");
    EXPECT_EQ(GetHero().GetEnergy(), 100u);
    EXPECT_EQ(FindThing(Bag(0))->GetCount(), 3);
    EXPECT_EQ(show(), u"1 20");
    PlayFor(500); // or it is a double click
    Click(Widget(take));
    PressKey(VK_RETURN); // then the rest is lost
    ExpectTold("EquipImportSuccess");

    Choose(ForgeWork::ExportEnergy);
    // Three boxes have been emptied and lie in Bag(1), with two full ones left in Bag(0). Filling
    // one takes 20 of the 100 energy and adds it to the full stack, which makes three.
    Fill({1});
    Press(store, "EquipExportSuccess");
    EXPECT_EQ(GetHero().GetEnergy(), 80u);
    EXPECT_EQ(std::get<ItemRecord>(FindThing(Bag(0))->GetRecord()).Count, 3);
}

// From the sheet that shows the hero: the smith is not needed, and may go.
TEST_F(ForgeWindowsTest, APieceIsMadeStrongerAnywhere)
{
    constexpr int32_t open = 900191, window = 200200, strengthen = 200204;
    const auto isOpen = [&] { return Widget(window).IsVisible(); };
    GoTo(MeadowPlaces::Arrival);
    PlayerAttributeUI::Instance().Show();
    Click(Widget(open));
    Carry({Make(Sword)});
    Fill({0});
    // Opened from the hero's sheet, the window is not tied to the smith; the short wait gives it
    // time to close if it were.
    World->Get<PracticeNeighbours>().Hide(Smith);
    PlayFor(100);
    EXPECT_TRUE(isOpen());
    Press(strengthen, "EquipIntensify_Success");
    // The same button closes the window again, and closing must also release the sword that lay in
    // it.
    Click(Widget(open));
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(ListLocked(), "");
}
