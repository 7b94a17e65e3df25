/*
 * Writes small tables into a folder, sets up the configuration from them and checks what becomes
 * of rows and records. Sound rows turn into attributes, and a record becomes a thing only if it
 * fits the attributes of its kind. Equipment then takes its strength and appraisal values from the
 * record and the tables together. The last test leaves the tables aside and passes records through
 * bytes. The configurations are single instances, made anew for each test and destroyed after it.
 */
#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/ByteReader.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/thing/EquipmentAppraisalConfig.h"
#include "logic/thing/Thing.h"
#include "logic/thing/ThingAttributeManager.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
constexpr uint32_t Potion = 8001, Helmet = 20010;
// The helmet is of type 2, which the Matching of Ruby names and that of RingGem does not.
constexpr uint16_t Ruby = 31, RingGem = 32;

class ThingTest : public testing::Test
{
protected:
    ThingTest()
    {
        // 8001 is the sound row. 8002 to 8004 have a wrong icon, 8005 has a time mode with an
        // unreadable date, and one row has no ID. 8006 has such a date too, but no time mode, and
        // is kept.
        WriteTable("ItemBaseAttribute", R"(
            <A ID="8001" BagFlag="1" Destroy="0" Sale="7" Icon="1,2,3,4" Texture="Icons.dds" Overlap="20" CDTime="5000"
               TimeMode="2" ExpiredTime="2030-1-2 3:4:5" SpecialValue="40"/>
            <A ID="8002" Icon="1,2,3"/> <A ID="8003" Icon="1,2,3,4,5"/> <A ID="8004" Icon="1,2,3,x"/>
            <A ID="8005" TimeMode="1" ExpiredTime="soon"/> <A BagFlag="1"/>
            <A ID="8006" CDTime="10" ExpiredTime="soon"/>)");
        // A list needs 16 values, for the levels 0 to 15. 20011 gives 15 and 20012 a single one,
        // which costs them their rows.
        WriteTable("EquipBaseAttribute", R"(
            <A ID="20010" EquipType="2" PlayLv="5" RightHoldID="3" EffID="0,1,2,3,4,5,6,7,8,9,10,11,12,13,14,15"
               MaxHp="10,11,12,13,14,15,16,17,18,19,20,21,22,23,24,25" MagicDefence="1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1"/>
            <A ID="20011" Defence="1,2,3,4,5,6,7,8,9,10,11,12,13,14,15"/> <A ID="20012" EffID="1"/>)");
        WriteTable("AppendAttribute", R"(<A ID="31" Matching="1,2"><B AppType="3" AdditionType="1"/></A>
            <A ID="32" Matching="10"/>)");
        WriteTable("Suit", R"(<A ID="1" EquipID="20010"><B ActivationNum="2"><C AddType="1" AddValue="9"/></B></A>)");
        WriteTable("EquipmentAppraisal", R"(
            <StarShow><A StarPoint="3" starNum="1"/><A StarPoint="9" starNum="4"/><A starNum="5"/></StarShow>
            <AppraisalMoney><A EquipmentLV="5" Money="70"/></AppraisalMoney>
            <AttributeAdditionValue><A EquipmentLV="5" Hit="2.5" AttackAddPer="2.5"/></AttributeAdditionValue>)");
        Folder.Write(
            ClientConfig::Instance().GetLocalizationPath() + "Text/ThingDescription.xml",
            R"(<A><A ID="8001" Name="药 potion" Description="Red"/><A ID="9"/><A ID="20010" Name="Helmet"/></A>)");
        // Reads the files, so they have to be written by now.
        Tables.SetUp();
        Appraisal.SetUp();
    }
    ~ThingTest() override
    {
        ThingAttributeManager::Destroy();
        EquipmentAppraisalConfig::Destroy();
        CDConfiguration::Destroy();
    }

    void WriteTable(const std::string& name, const std::string& rows) const
    {
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Thing/" + name + ".xml", "<T>" + rows + "</T>");
    }

    static EquipmentRecord MakeHelmet()
    {
        EquipmentRecord piece;
        piece.Id = Helmet;
        return piece;
    }

    GameFolder Folder;
    // Tables.SetUp puts the cool-downs of items into it, so it has to exist by then.
    CDConfiguration& CoolDowns = CDConfiguration::BeginAnew();
    ThingAttributeManager& Tables = ThingAttributeManager::BeginAnew();
    EquipmentAppraisalConfig& Appraisal = EquipmentAppraisalConfig::BeginAnew();
};
}

TEST_F(ThingTest, ADamagedRowCostsItsThingAlone)
{
    for (uint32_t id : {0u, 8002u, 8003u, 8004u, 8005u, 20011u, 20012u, 9u})
    {
        EXPECT_FALSE(Tables.FindThingAttribute(id)) << id;
        EXPECT_EQ(Tables.GetThingName(id), u"");
    }
    const ItemBaseAttribute* potion = Tables.FindItemAttribute(Potion);
    ASSERT_TRUE(potion && Tables.FindItemAttribute(8006));
    EXPECT_EQ(potion->Name, u"药 potion");
    EXPECT_EQ(potion->Icon.Left, 1);
    EXPECT_EQ(potion->Icon.Bottom, 4);
    EXPECT_EQ(potion->SpecialValue, "40");
    // The 7 in Sale counts as yes, and so does Storage, which the row does not name.
    EXPECT_TRUE(!potion->Destroy && potion->Sale && potion->Storage);
    EXPECT_NE(potion->ExpiredTime, 0u);
    EXPECT_EQ(Tables.FindItemAttribute(8006)->ExpiredTime, 0u) << "it lasts";

    const EquipBaseAttribute* helmet = Tables.FindEquipAttribute(Helmet);
    ASSERT_TRUE(helmet);
    // RightHoldID lands in place 9, while place 0, of which the row says nothing, holds NoModel.
    EXPECT_EQ(helmet->Models[9], 3);
    EXPECT_EQ(helmet->Models[0], EquipBaseAttribute::NoModel);
    EXPECT_EQ(helmet->EffId[15], 15);
    EXPECT_EQ(Tables.GetSuitTable().at(1).Activations.at(0).Additions.at(0).Value, 9);
}

TEST_F(ThingTest, EachStateHasTheCoolDownsOfItems)
{
    const uint32_t ofPotion = ThingAttributeManager::GetOwnCoolDown(*Tables.FindItemAttribute(Potion));
    EXPECT_EQ(CoolDowns.GetConfigTime(ofPotion), 5000u);
    // From here on CoolDowns refers to an instance that is gone, so the new one is reached through
    // Instance.
    CDConfiguration::Destroy();
    WriteTable("ItemBaseAttribute", ""); // the tables themselves are not read again
    CDConfiguration::BeginAnew();
    Tables.SetUp();
    EXPECT_EQ(CDConfiguration::Instance().GetConfigTime(ofPotion), 5000u);
}

TEST_F(ThingTest, WhatThereCannotBeIsNoThing)
{
    ItemRecord potion;
    potion.Id = Potion;
    EXPECT_TRUE(Thing::Create(potion));
    potion.Count = 0;
    EXPECT_FALSE(Thing::Create(potion));
    potion.Count = 1;
    potion.Id = Helmet;
    EXPECT_FALSE(Thing::Create(potion)) << "of the other kind";

    const std::unique_ptr<Thing> helmet = Thing::Create(MakeHelmet());
    ASSERT_TRUE(helmet);
    // A piece has at most five open slots. The gem goes into the first slot and matters only if
    // that is open: 99 is in no table, yet passes with SlotNum 0.
    const struct
    {
        uint32_t Id = Helmet;
        uint8_t SlotNum = 0;
        uint16_t Gem = 0;
        bool IsPossible = false;
    } cases[] = {{.SlotNum = 5, .IsPossible = true},
                 {.SlotNum = 6},
                 {.SlotNum = 200},
                 {.SlotNum = 1, .Gem = Ruby, .IsPossible = true},
                 {.SlotNum = 1, .Gem = RingGem},
                 {.SlotNum = 1, .Gem = 99},
                 {.SlotNum = 0, .Gem = 99, .IsPossible = true},
                 {.Id = Potion},
                 {.Id = 1}};
    for (const auto& each : cases)
    {
        EquipmentRecord piece;
        piece.Id = each.Id;
        piece.SlotNum = each.SlotNum;
        piece.Slots[0].BijouAttribId = each.Gem;
        EXPECT_EQ(Thing::Create(piece) != nullptr, each.IsPossible) << &each - cases;
        // The same helmet is renewed in each round, and Renew has to judge as Create does.
        EXPECT_EQ(helmet->Renew(piece), each.IsPossible) << &each - cases;
    }
}

TEST_F(ThingTest, StrengthAndAppraisalGiveAttributes)
{
    EquipmentRecord record = MakeHelmet();
    record.Conso = 15;
    record.StarPoint = 3;
    // An addition is the table's value times StarPoint: 2.5 times 3 is 7.5, cut to 7 for the hit
    // but kept for the percentage. Kind 10 stands twice and counts once; kind 1 has no value in
    // the table and adds nothing.
    record.AppraisalAttriType = {10, 20, 10, 200, 46, 1}; // hit, attack in percent, what there is not, life
    const Equipment piece(*Tables.FindEquipAttribute(Helmet), record);
    EXPECT_EQ(piece.GetCurrentLevelAttributes().Get(AttributeKind::MaxHp), 25);
    EXPECT_EQ(piece.GetCurrentLevelAttributes().Get(AttributeKind::MagicDefence), 1);
    AttributeBlock expected;
    expected.Set(AttributeKind(10), 7);
    expected.Set(AttributeKind(20), 7.5);
    EXPECT_EQ(piece.GetAppraisalAddition(), expected);
    EXPECT_EQ(piece.GetStarCount(), 1);

    // Level 200 lies beyond the 16 values and gives no attributes.
    record.Conso = 200;
    record.AppraisalAttriType = {};
    const Equipment other(*Tables.FindEquipAttribute(Helmet), record);
    EXPECT_EQ(other.GetCurrentLevelAttributes(), AttributeBlock());
    EXPECT_EQ(other.GetStarCount(), 0) << "appraisal has found nothing";

    // The highest StarPoint reached decides: 8 is past 3 but short of 9 and gives one star. The
    // row without a StarPoint does not apply, so even 65535 stays at four.
    for (const auto& [points, stars] : {std::pair(0, 0), {2, 0}, {8, 1}, {9, 4}, {65535, 4}})
    {
        EXPECT_EQ(Appraisal.GetStarNum(uint32_t(points)), stars) << points;
    }
    EXPECT_EQ(Appraisal.GetAppraisalMoney(5), 70u);
    EXPECT_FALSE(Appraisal.GetAppraisalMoney(6));
}

TEST_F(ThingTest, RecordsAreReadAsTheyAreWritten)
{
    EquipmentRecord piece = MakeHelmet();
    piece.Name = u"Old 盔";
    piece.SlotNum = 200; // the other things in a list do not suffer for it
    piece.Slots[4] = {1, 2, 3, 4};
    piece.Energy = 5;
    ItemRecord potion;
    potion.Id = Potion;
    potion.SpecialFlag = 6;
    ByteWriter writer;
    for (const ThingRecord& thing : {ThingRecord(), ThingRecord(piece), ThingRecord(potion)})
    {
        WriteThingRecord(writer, thing);
    }
    const std::vector<std::byte> bytes = writer.Take();
    // An empty record takes one byte, a piece 114 and an item 40.
    ASSERT_EQ(bytes.size(), 1u + 114 + 40);
    ByteReader reader(bytes);
    EXPECT_EQ(ReadThingRecord(reader), ThingRecord());
    EXPECT_EQ(ReadThingRecord(reader), ThingRecord(piece));
    EXPECT_EQ(ReadThingRecord(reader), ThingRecord(potion));
    EXPECT_TRUE(reader.Ok() && reader.Left() == 0);

    for (size_t length : {0, 1, 30, 113})
    {
        // Skips the one byte of the empty record, so that the piece is what gets cut; 113 lacks
        // just its last byte.
        const std::vector<std::byte> part(bytes.begin() + 1, bytes.begin() + 1 + length);
        ByteReader cut(part);
        ReadThingRecord(cut);
        EXPECT_FALSE(cut.Ok()) << length;
    }
}
