/*
 * Writes a small table of friendship steps, out of order and with one step given twice, and checks
 * the text for values around each threshold.
 */
#include "core/config/ClientConfig.h"
#include "logic/social/RelationCfg.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

TEST(RelationCfg, TellsTheHighestStepThatIsReached)
{
    GameFolder folder;
    folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "FriendState.xml",
                 "<T><FriendState Friendly='500' Text='c'/><FriendState Friendly='0' Text='x'/>"
                 "<FriendState Friendly='100' Text='b'/><FriendState Friendly='0' Text='a'/></T>");
    const RelationCfg table;
    std::u16string texts;
    for (const int32_t friendliness : {-1, 0, 99, 100, 499, 500, 10000})
    {
        texts += table.GetText(friendliness) + u";";
    }
    // Below 0 no step is reached. 99 still has the text of 0, and of the two entries for 0 the
    // later one, "a", counts.
    EXPECT_EQ(texts, u";a;a;b;b;c;c;");
}
