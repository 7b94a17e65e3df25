/*
 * Checks that a row is found by its type and level in a table of fifteen levels, and that a
 * damaged table leaves nothing behind. Read parses a text and hands it to the table; MakeTable
 * builds such texts with a chosen number of rows.
 */
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/service/BaseConsolidateInfo.h"

#include <gtest/gtest.h>

namespace
{
std::string Repeat(std::string_view row, size_t count)
{
    std::string rows;
    for (size_t i = 0; i < count; ++i)
    {
        rows += row;
    }
    return rows;
}

// The type is passed as a whole attribute, so that a test can also leave it out.
std::string MakeTable(const char* type, size_t levels, size_t limits)
{
    return "<T><Consolidate><A " + std::string(type) + ">" + Repeat("<B Energy='5' Money='20'/>", levels) +
           "</A></Consolidate><UpgradeUpperLimit>" + Repeat("<A ThingID='8115'/>", limits) + "</UpgradeUpperLimit></T>";
}

bool Read(BaseConsolidateInfo& table, const std::string& text)
{
    XMLBase file;
    file.Parse(text, "table");
    return table.Read(file);
}
}

TEST(BaseConsolidateInfoTest, HasARowForEachLevel)
{
    BaseConsolidateInfo table;
    // Rows count from 1: after 14 plain ones the filled row is level 15, while the first limit is
    // level 1.
    ASSERT_TRUE(Read(table, "<T><Consolidate><A ConsoType='7'>" + Repeat("<B/>", 14) +
                                "<B Probability='10' Energy='75' Money='4500'/></A></Consolidate><UpgradeUpperLimit>" +
                                "<A ThingID='8115' ThingNum='3'/>" + Repeat("<A/>", 14) + "</UpgradeUpperLimit></T>"));
    const BaseConsolidateInfo::Level* last = table.FindLevel(7, 15);
    ASSERT_TRUE(last);
    EXPECT_EQ(Format("%u %u %u", last->Probability, last->Energy, last->Money), "10 75 4500");
    EXPECT_EQ(table.FindUpperLimit(1)->ThingID, 8115u);
    EXPECT_EQ(table.FindUpperLimit(1)->ThingNum, 3u);
    for (uint32_t level : {0, 16})
    {
        EXPECT_FALSE(table.FindLevel(7, level));
        EXPECT_FALSE(table.FindUpperLimit(level));
    }
    EXPECT_FALSE(table.FindLevel(8, 1));
}

TEST(BaseConsolidateInfoTest, CountsAsNoneUnlessItIsWhole)
{
    BaseConsolidateInfo table;
    for (const std::string& damaged :
         {MakeTable("ConsoType='1'", 14, 15), MakeTable("ConsoType='1'", 16, 15), MakeTable("ConsoType='0'", 15, 15),
          MakeTable("", 15, 15), MakeTable("ConsoType='1'", 15, 14), std::string("<T/>"), std::string()})
    {
        // A whole table is read first in each round, so the damaged one must clear what is already
        // there, not merely add nothing.
        ASSERT_TRUE(Read(table, MakeTable("ConsoType='1'", 15, 15)));
        EXPECT_FALSE(Read(table, damaged)) << damaged;
        EXPECT_FALSE(table.FindLevel(1, 1) || table.FindUpperLimit(1)) << damaged;
    }
}
