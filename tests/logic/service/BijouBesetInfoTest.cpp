/*
 * Checks the prices and items for work on gems, and that a table with one part missing is reported
 * as faulty yet keeps its others. Both tests read the same text, the second with one name after
 * the other replaced.
 */
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/service/BijouBesetInfo.h"

#include <gtest/gtest.h>
#include <regex>

namespace
{
constexpr const char* Whole = R"(<T>
    <RelateThingLV><A ThingLv="5" BesetBaseMoney="20" PryBaseMoney="30" DrillBaseMoney="7"/></RelateThingLV>
    <RelateBijouLV>
        <A BijouLv="2" BesetItemID="8112" BesetItemNum="3" BesetMoneyCoefficient="2.5" PryMoneyCoefficient="1e9"/>
        <A BijouLv="2" BesetItemID="1"/>
    </RelateBijouLV>
    <RelateAperture>
        <A ApertureIndex="1" DrillItemID="8110" DrillMoneyCoefficient="1.5"/>
        <A ApertureIndex="4" DrillItemID="8114" DrillMoneyCoefficient="-1" DrillProbability="50"/>
    </RelateAperture>
    <ColorRandom/>
    <HolySoul><A Type="1"><B ID="1" Matching="1,2"/></A></HolySoul>
    <AdditionInfo><MatchingAddition Value="0.1"/><HolySoulAddition Value="0.2"/></AdditionInfo></T>)";

bool Read(BijouBesetInfo& table, const std::string& text)
{
    XMLBase file;
    file.Parse(text, "table");
    return table.Read(file);
}
}

TEST(BijouBesetInfoTest, SaysWhatWorkOnGemsTakes)
{
    BijouBesetInfo table;
    ASSERT_TRUE(Read(table, Whole));
    // Holes count from 0 here but from 1 in the table, and the price is cut to a whole number:
    // 10.5 becomes 10.
    EXPECT_EQ(table.GetDrillMoney(0, 5), 10u); // one and a half times 7
    EXPECT_EQ(table.GetDrillMoney(3, 5), 0u);  // a price below nothing
    EXPECT_EQ(table.GetBesetMoney(2, 5), 50u);
    // 30 * 1e9 does not fit into 32 bits and ends at the largest number.
    EXPECT_EQ(table.GetPryMoney(2, 5), UINT32_MAX);
    EXPECT_EQ(table.GetAperture(0).DrillProbability, 0u);
    EXPECT_EQ(table.GetAperture(3).DrillItemID, 8114u);
    EXPECT_EQ(table.GetBijouLevel(2).BesetItemID, 8112u); // of two rows the first
    EXPECT_EQ(table.GetHolySoulAddition(), 0.2f);

    // What has no row costs nothing: the second hole, things of level 6, gems of level 3.
    EXPECT_EQ(table.GetDrillMoney(1, 5) + table.GetDrillMoney(0, 6) + table.GetBesetMoney(3, 5), 0u);
    EXPECT_EQ(table.GetAperture(4).DrillItemID + table.GetBijouLevel(0).PryItemID, 0u);
}

TEST(BijouBesetInfoTest, APartThatIsMissingTakesNoOtherAlong)
{
    BijouBesetInfo table;
    for (const char* part : {"RelateThingLV", "RelateBijouLV", "RelateAperture", "ColorRandom", "HolySoul",
                             "AdditionInfo", "HolySoulAddition", "Type"})
    {
        EXPECT_FALSE(Read(table, std::regex_replace(Whole, std::regex(part), "Other"))) << part;
        // With one of the two parts lost the sum is still 8112 or 8114; only without both it would
        // be 0.
        const uint32_t found = table.GetBijouLevel(2).BesetItemID + table.GetAperture(3).DrillItemID;
        EXPECT_GE(found, 8112u) << part;
    }
    EXPECT_FALSE(Read(table, ""));
    EXPECT_EQ(table.GetBijouLevel(2).BesetItemID + table.GetAperture(3).DrillItemID, 0u);
}
