#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

TEST(TellPlayerTest, ANumberWithoutAPlaceStandsBehindTheText)
{
    GameFolder folder;
    folder.Write("L/Text/Message.xml", "<T><A name='Own' string='{%Percent}% of {%Map}'/><A name='None' string='On: '/>"
                                       "<A name='Empty' string=''/></T>");
    MessageTextManager::BeginAnew().LoadAll("L");
    EXPECT_EQ(GetProgressText("Own", 7), u"7% of {%Map}");
    EXPECT_EQ(GetProgressText("None", 100), u"On: 100%");
    EXPECT_EQ(GetProgressText("Empty", 0), u"0%");
    MessageTextManager::Destroy();
}
