/*
 * Small XML texts go through ReadRules, which writes one to a folder, loads it, checks the verdict
 * of ConsortiaRules::Read and hands back the rules by value, so they are asked after the folder
 * and the XML object are gone. One test looks up numbers, lists and building levels in the result,
 * and the other is content with the verdict.
 */
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/guild/ConsortiaRules.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
constexpr auto Embassy = BuildingKind::Embassy, Wood = BuildingKind::Wood;

ConsortiaRules ReadRules(const std::string& text, bool isWhole = true)
{
    const GameFolder folder;
    folder.Write("Rules.xml", text);
    XMLBase file;
    file.Load("Rules.xml");
    ConsortiaRules rules;
    EXPECT_EQ(rules.Read(file), isWhole) << text;
    return rules;
}
}

TEST(ConsortiaRules, ALevelGivesWhatItsListsSay)
{
    // The first of two entries with one ID wins: building 3 keeps limit 1 rather than 9, and its
    // highest level is 7 although a later entry names level 9.
    const ConsortiaRules rules = ReadRules(R"(<Consortia>
        <DefaultValue><M ConsortiaMaxMemberNum="250"/><I ConsortiaItem="-1" SpeedBuildItem="5,6"/></DefaultValue>
        <BuildInfo><B ID="3" LimitNum="1"/><B ID="3" LimitNum="9"/><B LimitNum="9"/></BuildInfo>
        <BuildingImpact>
            <B ID="3"><L Clevel="1" Type="1,2,3" Value="0.99,1.0,4.9"/><L Clevel="7" Type="1,2" Value="1"/></B>
            <B ID="3"><L Clevel="9"/></B>
            <B ID="30"><L Type="30,33,34,101,113,114,-1" Value="10,40,9,1,13,9,9" Wood="5" Food="8"/></B>
        </BuildingImpact></Consortia>)");
    EXPECT_EQ(rules.GetMostMembers(), 250u);
    EXPECT_EQ(rules.GetFoundingItem(), ConsortiaRules::NoItem);
    EXPECT_EQ(rules.GetSpeedItems(), (std::vector{5, 6}));
    EXPECT_EQ(rules.FindBuildingKind(Embassy)->Limit, 1);
    EXPECT_EQ(rules.GetMaxLevel(Embassy), 7);
    EXPECT_EQ(rules.GetMaxLevel(BuildingKind::Hall), 0);

    const BuildingLevelRecord& first = *rules.FindBuildingLevel(Embassy, 1);
    // Types and values pair up by position. 0.99 for type 1 falls short of 1 and denies joining,
    // 1.0 for type 2 is enough, and 4.9 for type 3 is cut to 4.
    EXPECT_FALSE(first.CanJoinUnion);
    EXPECT_TRUE(first.CanFoundUnion);
    EXPECT_EQ(first.UnionSize, 4u);
    EXPECT_FALSE(rules.FindBuildingLevel(Embassy, 7)->CanJoinUnion) << "lists of different lengths say nothing";
    // 257 is 1 modulo 256, so a level squeezed into one byte would wrongly find level 1.
    EXPECT_FALSE(rules.FindBuildingLevel(Embassy, 257)) << "is not the first";
    // An entry without Clevel counts as level 0.
    const BuildingLevelRecord& wood = *rules.FindBuildingLevel(Wood, 0);
    EXPECT_EQ(wood.Cost, (ResourceSet{{5, 0, 0, 8}}));
    EXPECT_EQ(wood.Production, (ResourceSet{{10, 0, 0, 40}}));
    // Types 101 to 113 fill places 0 to 12, here 1 + 13 = 14. Types 34, 114 and -1 lie just
    // outside the ranges and must not write anywhere.
    EXPECT_EQ(wood.ShrineValues[0] + wood.ShrineValues[12], 14u);
}

TEST(ConsortiaRules, AFileWithoutOneOfItsPartsIsNotWhole)
{
    ReadRules("<Consortia><DefaultValue/><BuildInfo/></Consortia>", false);
    ReadRules("<Guilds><DefaultValue/><BuildInfo/><BuildingImpact/></Guilds>", false);
    ReadRules("", false);
}
