/*
 * Checks the tooltips of items and equipment, with demands, prices, gems, souls, time limits and
 * the comparison with what is worn. The fixture writes its own tables, enters the world and takes
 * the weapon off, so that a test starts without anything to compare a sword with. Records made by
 * MakeItem and MakePiece become things in Fill, while Wear and TakeOff change the worn things
 * through messages to the game. Write turns a page into text, and its ! marks a demand that the
 * hero fails.
 */
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/object/GameObjectManager.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/InterfaceGame.h"
#include "tests/UILogic/tooltip/WriteRows.h"
#include "UILogic/tooltip/TooltipData.h"

#include <source_location>

namespace
{
// CharacterClass, Race and Sex are sets of bits; 15, 7 and 3 let everybody use the thing. Item
// 8002 has class 12 = 4 + 8, which is Mage and Poet, so the warrior sees it marked. Its race 3
// includes his giants and is not marked.
constexpr char Items[] = R"(<Items>
    <Item ID="8001" CharacterClass="15" Race="7" Sex="3" PlayLv="3" DisplayType="5" Quality="1" BindType="1"
        SaleCurrencyType="4" SaleCurrencyNum="1234567"/>
    <Item ID="8002" CharacterClass="12" Race="3" Sex="2" PlayLv="90" DisplayType="3" Quality="200" BindType="2"
        SaleCurrencyType="1"/>
    <Item ID="101" CharacterClass="15" Race="7" Sex="3" DisplayType="4" BindType="1" AbolishBind="1"/>
    <Item ID="9203" CharacterClass="15" Race="7" Sex="3" DisplayType="6"/>
    <Item ID="8100" CharacterClass="15" Race="7" Sex="3" DisplayType="8" SpecialValue="60"/>
    <Item ID="8101" CharacterClass="15" Race="7" Sex="3" DisplayType="9" SpecialValue="101"/>
    <Item ID="8102" CharacterClass="15" Race="7" Sex="3" DisplayType="3" ItemType="1003"/>
    <Item ID="8201" CharacterClass="15" Race="7" Sex="3" DisplayType="3" TimeMode="1"/>
    <Item ID="8202" CharacterClass="15" Race="7" Sex="3" DisplayType="3" TimeMode="2"/>
    <Item ID="8203" CharacterClass="15" Race="7" Sex="3" DisplayType="3" TimeMode="3"/>
    <Item ID="8205" CharacterClass="15" Race="7" Sex="3" DisplayType="3" TimeMode="5"/>
</Items>)";

// The lists hold 16 numbers, one for each strength from +0 to +15. A sword with +2 takes the
// third: life 3 and attack 7 to 12.
constexpr char Pieces[] = R"(<Pieces>
    <Piece ID="20001" CharacterClass="15" Race="7" Sex="3" PlayLv="1" DisplayType="1" EquipType="1"
        MinAttack="2,2,2,3,3,3,3,3,4,4,4,4,4,5,5,5" MaxAttack="4,4,5,5,6,6,6,7,7,8,8,8,9,9,10,10"/>
    <Piece ID="20002" CharacterClass="1" Race="7" Sex="3" PlayLv="5" DisplayType="1" EquipType="1" BindType="2"
        SaleCurrencyType="1" SaleCurrencyNum="350" MaxHp="1,2,3,4,5,6,7,8,9,10,11,12,13,14,15,16"
        MinAttack="6,7,7,8,8,9,10,10,11,11,12,13,13,14,14,15"
        MaxAttack="10,11,12,13,14,15,16,17,18,19,20,21,22,23,24,25"
        Defence="1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1" MinMagicAk="1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1"
        MaxMagicAk="3,3,3,3,3,3,3,3,3,3,3,3,3,3,3,3"/>
    <Piece ID="20040" CharacterClass="15" Race="7" Sex="3" PlayLv="1" DisplayType="1" EquipType="10"/>
    <Piece ID="20050" CharacterClass="15" Race="7" Sex="3" PlayLv="1" DisplayType="2" EquipType="3"/>
</Pieces>)";

// Matching lists the kinds of equipment that a gem fits, 1 for weapons and 10 for rings. An
// AdditionType of 2 is shown as a percentage.
constexpr char Gems[] = R"(<AppendAttributes>
    <Attribute ID="23" AppLv="3" Matching="10,1"><Addition AppType="1" AdditionType="1"/></Attribute>
    <Attribute ID="24" AppLv="1" Matching="1">
        <Addition AppType="10" AdditionType="1"/><Addition AppType="20" AdditionType="2"/>
    </Attribute>
</AppendAttributes>)";

// Item 101 has a name but no description, and piece 20050 is not listed at all.
constexpr char Names[] = R"(<Things>
    <Thing ID="8001" Name="Potion" Description="Heals."/> <Thing ID="8002" Name="Letter" Description="Sealed."/>
    <Thing ID="101" Name="Token"/> <Thing ID="9203" Name="Gem"/> <Thing ID="8100" Name="Box"/>
    <Thing ID="8101" Name="Wisp"/> <Thing ID="8102" Name="Map"/>
    <Thing ID="8201" Name="Tea"/> <Thing ID="8202" Name="Tea"/> <Thing ID="8203" Name="Tea"/> <Thing ID="8205" Name="Tea"/>
    <Thing ID="20001" Name="Stick"/> <Thing ID="20002" Name="Sword"/> <Thing ID="20040" Name="Ring"/>
</Things>)";

class ThingTooltipTest : public InterfaceGame
{
protected:
    ThingTooltipTest()
    {
        const std::string root = "Localization/zh_cn/", tables = root + "Settings/Sys/Thing/";
        Folder.Write(tables + "ItemBaseAttribute.xml", Items);
        Folder.Write(tables + "EquipBaseAttribute.xml", Pieces);
        Folder.Write(tables + "AppendAttribute.xml", Gems);
        Folder.Write(root + "Text/ThingDescription.xml", Names);
        // The dates below are written in local time, so a fixed zone keeps them the same on any
        // machine.
        setenv("TZ", "UTC0", 1);
        EnterWorld(); // as a warrior of the giants on level 10
        PlayUntil([] { return GameObjectManager::Instance().GetMainPlayer().GetAttribute(3) != 0; }); // he is dressed
        // Taken off after he is dressed, since otherwise his first weapon would come later and
        // stand beside the sword.
        TakeOff(0);
    }

    // The thing is a temporary that lives until FillTooltip has returned, so the pages must not
    // point into it.
    static TooltipPages Fill(const ThingRecord& record) { return FillTooltip(Thing::Create(record).get()); }

    static void Wear(uint8_t slot, const EquipmentRecord& piece)
    {
        TellGame(ThingAdded{{ContainerType::Worn, slot}, piece});
    }
    static void TakeOff(uint8_t slot) { TellGame(ThingRemoved{.Place = {ContainerType::Worn, slot}}); }

    // What special and time mean depends on the item: special is a gem's attribute, a soul's power
    // or a place on a map, and time is a moment or a number of seconds.
    static ItemRecord MakeItem(uint32_t id, uint32_t special = 0, uint64_t time = 0, bool isBound = false)
    {
        ItemRecord item;
        item.Id = id;
        item.SpecialFlag = special;
        item.ExpiredTime = time;
        item.IsBound = isBound;
        return item;
    }
    // 31 of 80 gives the row for durability numbers that are easy to recognise.
    static EquipmentRecord MakePiece(uint32_t id)
    {
        EquipmentRecord piece;
        piece.Id = id;
        piece.MaxDurable = 80;
        piece.CurrentDurable = 31;
        return piece;
    }
};
}

TEST_F(ThingTooltipTest, ItemsTellWhatTheyAre)
{
    // The gem's flag 12'00'230 holds the amount 12 and the attribute 23; 99 is no attribute and
    // adds no row. The map's flag 1'345'678 holds the map 1 and the place, of which 345 is shown
    // as it is and 678 as -166; there is no map 999. The box shows 60 for a flag of 1, and nothing
    // for 2. A bound item is sold for bound money.
    const std::pair<ItemRecord, const char*> cases[] = {
        {MakeItem(8001), "[Potion]\n-\nicon: Level 3\n-\nBinds when picked up\nHeals.\n-\n1234567\n"},
        {MakeItem(8001, 0, 0, true), "[Potion]\n-\nicon: Level 3\n-\nBound to you\nHeals.\n-\n1234567 bound\n"},
        {MakeItem(8002), "[Letter]\n-\nicon: !Level 90; People: Humans, Giants; !Class: Mage, Poet; !For women\n-\n"
                         "Sealed.\n-\nNobody buys it.\n"},
        {MakeItem(101), "[Token]\n-\nicon: \n-\nBinds when picked up (can be undone)\n"},
        {MakeItem(9203, 12'00'230), "[Gem]\n-\nicon: \n-\nGives: Life +12\nFits: weapons, rings\n"},
        {MakeItem(9203, 12'00'240), "[Gem]\n-\nicon: \n-\nGives: Accuracy +12, Extra damage +12%\nFits: weapons\n"},
        {MakeItem(9203, 12'00'990), "[Gem]\n-\nicon: \n-\n"},
        {MakeItem(8100, 0), "[Box]\n-\nicon: \n-\nEnergy: 0\n"},
        {MakeItem(8100, 1), "[Box]\n-\nicon: \n-\nEnergy: 60\n"},
        {MakeItem(8100, 2), "[Box]\n-\nicon: \n-\n"},
        {MakeItem(8102, 1'345'678), "[Map]\n-\nicon: \n-\nLeads to Meadow (345, -166)\n"},
        {MakeItem(8102, 999'345'678), "[Map]\n-\nicon: \n-\n"},
    };
    for (const auto& [item, expected] : cases)
    {
        const TooltipPages pages = Fill(item);
        EXPECT_EQ(Write(pages[0]), expected) << item.Id << ", " << item.SpecialFlag;
        // Items are not worn, so there is nothing to show beside them.
        EXPECT_TRUE(pages[1].Rows.empty());
    }
    EXPECT_TRUE(FillTooltip(nullptr)[0].Rows.empty());
    // Write leaves the colour out, so the title is compared as a row here.
    EXPECT_EQ(Fill(MakeItem(8001))[0].Rows[0], TooltipRow(TooltipTitle{u"|cff8fe08fPotion"}));
    EXPECT_EQ(Fill(MakeItem(8002))[0].Rows[0], TooltipRow(TooltipTitle{u"Letter"})) << "no colour has that quality";
}

TEST_F(ThingTooltipTest, ASoulTellsOfTheSkillThatItGives)
{
    const std::string text = Write(Fill(MakeItem(8101, 7))[0]);
    // The start and the end are fixed; the rows between them depend on the skill and are not
    // compared.
    EXPECT_TRUE(text.starts_with("[Wisp]\n-\nicon: \n-\nPower: 7\nSkill: Fire missile\nArtifact: any\n")) << text;
    EXPECT_TRUE(text.ends_with("\n-\n")) << text;
}

TEST_F(ThingTooltipTest, ThingsTellHowLongTheyLast)
{
    const auto now = uint64_t(TimeTools::GetServerTime());
    // TimeMode 1 takes the time as a date, 2 as a moment from which the present is subtracted, 3
    // as seconds that are left. 90'061 seconds are a day, an hour, a minute and one second, which
    // leaves a second to spare while the test runs. The year 2147485547 is the last that fits into
    // an int counted from 1900, and a later time gives no row. Times that are over, also -5 stored
    // without a sign, read as 0 min.
    const std::tuple<uint32_t, uint64_t, const char*> cases[] = {
        {8201, 1'230'865'445, "Until 2009-01-02, 03:04\n"},
        {8201, 67'768'036'191'676'799, "Until 2147485547-12-31, 23:59\n"},
        {8201, INT64_MAX, ""},
        {8202, now + 90'061, "Lasts 1 d 1 h 1 min\n"},
        {8202, now + 59, "Lasts 0 min\n"},
        {8202, now - 5, "Lasts 0 min\n"},
        {8203, 2 * 3600 + 120, "Lasts 2 h 2 min\n"},
        {8203, uint64_t(-5), "Lasts 0 min\n"},
        {8205, 0, "Gone when you leave the game\n"},
    };
    for (const auto& [id, time, expected] : cases)
    {
        EXPECT_EQ(Write(Fill(MakeItem(id, 0, time))[0]), std::string("[Tea]\n-\nicon: \n-\n") + expected);
    }
}

TEST_F(ThingTooltipTest, EquipmentStandsBesideWhatIsWornInItsPlace)
{
    EquipmentRecord sword = MakePiece(20002);
    sword.Conso = 2;
    sword.SlotNum = 4;
    // A slot holds two numbers that are shown in brackets, the gem's attribute and its value. In
    // the first the two are equal, so the gem is matched and its 20 counts as 22. The third is
    // still empty, and the fourth holds the soul.
    sword.Slots = {{{3, 3, 23, 20}, {2, 3, 24, 150}, {1}, {1, 2, 23, 8}}};
    sword.AppraisalAttriType = {1};
    // Four points are shown as 2 stars.
    sword.StarPoint = 4;
    const std::string stick = "[Worn now]\n[Stick]\n-\nicon: Weapon; Can reach +15; Level 1\n-\nAttack | 2 - 4\n"
                              "Durability  | 31/80\n";
    const std::string own =
        "[Sword +2]\n-\nicon: Weapon; Can reach +15; Level 5; Class: Warrior\n-\n2 stars\n-\nBinds when worn\n"
        "Life | +3\nAttack | 7 - 12\nMagic | 1 - 3\nArmour | 1\nLife | +8\n";
    // The row "[ ]" stands above the thing's own page when a worn one is shown beside it, level
    // with "[Worn now]".
    const std::string end = "-\n350\n", beside = "[ ]\n";
    // The default argument is evaluated at the call, so a failure names the line of the case and
    // not this one. Pages left out of the braces are expected to be empty.
    const auto expect = [](const ThingRecord& thing, const std::array<std::string, 3>& expected,
                           const std::source_location& where = std::source_location::current())
    {
        const TooltipPages pages = Fill(thing);
        for (size_t i = 0; i < pages.size(); ++i)
        {
            EXPECT_EQ(Write(pages[i]), expected[i]) << "line " << where.line() << ", page " << i;
        }
    };

    const std::string gems = "(3 3) Lv3 Life +22 (matched)\n(2 3) Lv1 Accuracy +150, Extra damage +1.50%\n";
    expect(sword, {own + "Soul: Life +8 (asleep: it needs three gems)\nDurability  | 31/80\n" + gems +
                   "(1 0) For any gem\n" + end});
    // Slot 0 is the place of weapons, so the stick now gets a page of its own.
    Wear(0, MakePiece(20001));
    // With the third gem the soul wakes, and its life of 8 is doubled to 16.
    sword.Slots[2] = {1, 2, 23, 5};
    expect(sword, {beside + own + "Soul: Life +16 (+100% by its gems)\nDurability  | 31/80\n" + gems +
                       "(1 2) Lv3 Life +5\n" + end,
                   stick});

    sword.SlotNum = 5; // no soul lies in the fourth
    expect(sword, {beside + own + "Durability  | 31/80\n" + gems + "(1 2) Lv3 Life +5\n" + end, stick});

    // A fresh piece without gems. As long as it is unappraised, its strength is hidden and the
    // values are those of +0.
    sword = MakePiece(20002);
    sword.AppraisalScores = 1;
    expect(sword,
           {beside +
                "[Sword (unappraised)]\n-\nicon: Weapon; Strength unknown; Level 5; Class: Warrior\n-\nBinds when "
                "worn\nLife | +1\n"
                "Attack | 6 - 10\nMagic | 1 - 3\nArmour | 1\nDurability  | 31/80\nAn appraiser can find more in it.\n" +
                end,
            stick});

    const std::string ring = "[Ring]\n-\nicon: Ring; Can reach +15; Level 1\n-\n", worn = "[Worn now]\n" + ring;
    // Rings have two places, 9 and 10. With none worn there is one page, and each worn ring adds
    // another.
    expect(MakePiece(20040), {ring});
    Wear(10, MakePiece(20040));
    expect(MakePiece(20040), {beside + ring, worn});
    Wear(9, MakePiece(20040));
    expect(MakePiece(20040), {beside + ring, worn, worn});
    // This ring comes from the worn slot itself and not from a new record, so it is not compared
    // with itself or with the other ring.
    const TooltipPages pages = FillTooltip(FindThing({ContainerType::Worn, 9}));
    EXPECT_EQ(Write(pages[0]), ring);
    EXPECT_TRUE(pages[1].Rows.empty()) << "it is worn itself";

    // This piece has data but no name, and it leaves every page empty.
    expect(MakePiece(20050), {});
}
