/*
 * Draws 2000 numbers below six, enough for each of the six values to turn up, and checks that
 * floats stay within their bound and that a maximum of zero gives zero.
 */
#include "Lib_Base/Inc/RandomGen.h"

#include <gtest/gtest.h>
#include <set>

TEST(RandomGen, DrawsEachNumberBelowTheMaximum)
{
    std::set<uint32_t> drawn;
    for (int i = 0; i < 2000; ++i)
    {
        drawn.insert(nsTool::RandomGen::Random(6));
        float number = nsTool::RandomGen::RandomFloat(0.5f);
        EXPECT_TRUE(number >= 0 && number <= 0.5f);
    }
    EXPECT_EQ(drawn, (std::set<uint32_t>{0, 1, 2, 3, 4, 5}));
    EXPECT_EQ(nsTool::RandomGen::Random(0), 0u);
}
