#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Text.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
class TellPlayerTest : public testing::Test, protected IPlayerNotices
{
protected:
    TellPlayerTest() { SetPlayerNotices(this); }
    ~TellPlayerTest() override
    {
        SetPlayerNotices(nullptr);
        MessageTextManager::Destroy();
    }
    void Load(const char* texts)
    {
        Folder.Write("L/Text/Message.xml", Format("<T>%s</T>", texts));
        MessageTextManager::BeginAnew().LoadAll("L");
    }
    void ShowMessage(const std::u16string& text, uint8_t areas, uint8_t, uint32_t) override
    {
        Told += Format("%s in %u;", WideToUtf8(text).c_str(), areas);
    }

    GameFolder Folder;
    std::string Told;
};
}

TEST_F(TellPlayerTest, ANumberWithoutAPlaceStandsBehindTheText)
{
    Load("<A name='Own' string='{%Percent}% of {%Map}'/><A name='None' string='On: '/><A name='Empty' string=''/>");
    EXPECT_EQ(GetProgressText("Own", 7), u"7% of {%Map}");
    EXPECT_EQ(GetProgressText("None", 100), u"On: 100%");
    EXPECT_EQ(GetProgressText("Empty", 0), u"0%");
}

TEST_F(TellPlayerTest, ANoticeStandsWhereItsEntrySaysUnlessItIsToldAnyway)
{
    Load("<A name='Free' string='a'/><A name='Line' string='b' ViewingArea='1'/>"
         "<A name='Quiet' string='c' ViewingArea='0'/><A name='Empty' string=''/>");
    for (const char* key : {"Free", "Line", "Quiet", "Empty", "Missing"})
    {
        TellPlayer(key);
        TellPlayerAnyway(key);
    }
    EXPECT_EQ(Told, "a in 3;a in 3;b in 1;b in 3;c in 3;");
}
