/*
 * Checks how StallConfig reads stall areas from an XML file in the client's settings path:
 * corners, tax, and rows that give no area.
 */
#include "core/config/ClientConfig.h"
#include "logic/trade/stall/StallConfig.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

TEST(StallConfigTest, ARowNeedsBothCorners)
{
    const GameFolder folder;
    // Map 2 has three numbers for a corner, and map 3 has no second corner. Map 4 has two rows,
    // and the tax of 0.5 comes from the complete one.
    folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Stall/Stall.xml", R"(<T>
        <A Map="1" Cess="0.02" AreaTop="-1.5,2" AreaBottom="3,4"/>
        <A Map="2" Cess="0.02" AreaTop="1,2,3" AreaBottom="3,4"/>
        <A Map="3" Cess="0.02" AreaTop="1,2"/>
        <A Map="4" AreaTop="1,2" AreaBottom="3,4"/>
        <A Map="4" Cess="0.5" AreaTop="5,6" AreaBottom="7,8"/></T>)");
    StallConfig config;
    config.SetUp();
    const StallArea *first = config.GetStallArea(1), *last = config.GetStallArea(4);
    ASSERT_TRUE(first && last);
    EXPECT_EQ(first->Top, glm::vec2(-1.5f, 2));
    EXPECT_EQ(first->Bottom, glm::vec2(3, 4));
    EXPECT_FLOAT_EQ(first->Tax, 0.02f);
    EXPECT_FLOAT_EQ(last->Tax, 0.5f);
    EXPECT_FALSE(config.GetStallArea(2) || config.GetStallArea(3));
}
