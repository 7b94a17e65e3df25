/*
 * Checks the list of announcements from the notice to the row on the screen. Texts come in through
 * the player notices or a script, the list keeps them, the sign counts the unread ones and the
 * window shows the newest first. The list outlives a single test, so the fixture marks everything
 * read before it begins.
 */
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIText.h"
#include "platform/Text.h"
#include "tests/UILogic/ThingsGame.h"
#include "UILogic/chat/AnnouncementUI.h"

namespace
{
constexpr int32_t RowList = 892002, SignButton = 900521, UnreadCount = 900522;

class AnnouncementUITest : public ThingsGame
{
protected:
    AnnouncementUITest()
    {
        AnnouncementList::Instance().MarkRead();
        // The sign and the rows follow the list only as the game plays on, so a pause comes before
        // they are read, here and in Announce.
        PlayFor(60);
    }

    void Announce(const std::u16string& text)
    {
        GetPlayerNotices().ShowMessage(text, IPlayerNotices::Announcement, 0);
        PlayFor(60);
    }
    // A hidden count reads as empty, whatever text it may still hold.
    std::u16string GetUnread() { return Widget(UnreadCount).IsVisible() ? Widget(UnreadCount).GetText() : u""; }
    UI::GUIListBox& GetList() { return *UI::As<UI::GUIListBox>(&Widget(RowList)); }
    // The first rows without their times.
    std::u16string ReadRows(int32_t count)
    {
        std::u16string rows;
        for (int32_t row = 0; row < count; ++row)
        {
            const std::u16string text = UI::GetPlainText(GetList().GetListItem(row)->GetChild(0)->GetText());
            // A row holds its time, a line break and then the text, so everything up to the first
            // break is dropped. Without a break, find gives npos, and adding 1 wraps to 0, which
            // keeps the whole text.
            rows += text.substr(text.find(u'\n') + 1) + u'/';
        }
        return rows;
    }
};
}

TEST_F(AnnouncementUITest, TheSignTellsOfWhatIsNewAndOpensIt)
{
    EXPECT_EQ(GetUnread(), u"");
    Announce(u"one");
    Announce(u"|cffff0000{two|881062}");
    EXPECT_EQ(GetUnread(), u"2");
    Click(Widget(SignButton));
    PlayFor(60);
    // The colour code is gone, but the braces stay as plain letters.
    EXPECT_EQ(ReadRows(2), u"{two|881062}/one/");
    EXPECT_EQ(GetUnread(), u"");
    Announce(u"three"); // while he reads
    // The open window takes in the new row at once.
    EXPECT_EQ(ReadRows(3), u"three/{two|881062}/one/");
    Click(Widget(SignButton));
    EXPECT_FALSE(AnnouncementUI::Instance().IsShown());
    LuaSystem::Instance().DoString("INFO.ShowAnnouncement('four') INFO.ShowAnnouncement('') INFO.ShowAnnouncement()");
    PlayFor(60);
    // Of the three calls only the first counts, as an empty or absent text adds nothing.
    EXPECT_EQ(GetUnread(), u"1");
    LuaSystem::Instance().DoString("UIShow.ShowAnnouncementUI()");
    PlayFor(60);
    EXPECT_EQ(ReadRows(2), u"four/three/");
}

TEST_F(AnnouncementUITest, AServerThatNeverStopsFillsNothing)
{
    AnnouncementUI::Instance().Show();
    for (int i = 0; i < 300; ++i)
    {
        // The texts are by turns all line breaks and all wide letters, which strains the height
        // and the width of a row.
        GetPlayerNotices().ShowMessage(std::u16string(30'000, i % 2 == 0 ? u'\n' : u'W'), IPlayerNotices::Announcement,
                                       0);
    }
    Announce(u"one");
    EXPECT_EQ(AnnouncementList::Instance().GetCount(), AnnouncementList::MostKept);
    // Newest 0 is "one", so 1 is the last text of wide letters. It may be a single letter longer
    // than MostLetters.
    EXPECT_LE(AnnouncementList::Instance().GetNewest(1)->Text.size(), AnnouncementList::MostLetters + 1);
    ASSERT_EQ(GetList().GetListCount(), int32_t(AnnouncementList::MostKept));
    // Row 2 is made of line breaks alone and must still fit into the list.
    EXPECT_LE(GetList().GetListItem(2)->GetLocalRect().GetHeight(), GetList().GetLocalRect().GetHeight());

    // What he has scrolled to stays there.
    GetList().ScrollTo(50);
    const float top = GetList().GetListItem(50)->GetRect().Top;
    Announce(u"two");
    // The new row pushes number 50 to 51, yet it must not move on the screen. At the very top it
    // is otherwise: there the newest row comes into view.
    EXPECT_EQ(GetList().GetListItem(51)->GetRect().Top, top);
    GetList().ScrollTo(0);
    Announce(u"three");
    EXPECT_EQ(GetList().GetListItem(0)->GetRect().Top, GetList().GetRect().Top);
}
