/*
 * Opens the window of a private talk as the player would and reads from its widgets what he would
 * see. Mei's and Lin's words go in through the practice server's chat, and the tests wait until
 * ChatLogic has them and the window has had time to show them. What he does himself goes through
 * the widgets and the keyboard. Read turns a list into one string, so a whole window can be
 * compared at once.
 */
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIListBox.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/social/RelationManager.h"
#include "platform/VirtualKeys.h"
#include "practice/server/social/Chat.h"
#include "tests/records/TellGame.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/ThingsGame.h"
#include "UILogic/chat/ChatUI.h"
#include "UILogic/chat/P2PChatUI.h"

namespace
{
constexpr int32_t TalkWindow = 890001, Up = 890004, Down = 890005, Line = 890006, SendButton = 890011, History = 890013,
                  RecordButton = 890014;
constexpr int32_t RecordWindow = 891001, Record = 891002, ForgetButton = 891003;

// The player talks to Mei alone.
class P2PChatUITest : public SteppingScreen, public ThingsGame
{
protected:
    P2PChatUITest() { PlayFor(60); }

    // Waits until the speaker's private list has grown, then a little longer so that the windows
    // show the new line. A line that reaches no private list of the speaker would keep it waiting.
    void HearFrom(const std::u16string& speaker, const std::u16string& text, ChatChannel channel = ChatChannel::Private)
    {
        const auto count = [&] { return ChatLogic::Instance().GetPrivateList(speaker).size(); };
        const size_t before = count();
        World->Get<PracticeChat>().Say(
            {.Channel = channel, .Text = text, .Speaker = speaker, .Target = GetHero().GetName()});
        PlayUntil([&] { return count() > before; });
        PlayFor(200);
    }
    void Type(std::u16string_view text)
    {
        for (char16_t letter : text)
        {
            Machine.OnMessage(WM_CHAR, letter, 0);
        }
    }

    // The words of each row, with a stroke between them.
    std::u16string Read(int32_t list)
    {
        std::u16string rows;
        const auto& box = *UI::As<UI::GUIListBox>(&Widget(list));
        for (int32_t row = 0; row < box.GetListCount(); ++row)
        {
            const std::u16string text = UI::GetPlainText(box.GetListItem(row)->GetChild(0)->GetText());
            // What stands before the first line break is left out, so a row of "Mei\n4" gives
            // "4/". Without a break find gives npos, npos + 1 is 0, and the whole text stays.
            rows += text.substr(text.find(u'\n') + 1) + u'/';
        }
        return rows;
    }
};

TEST_F(P2PChatUITest, FacesGoIntoItsLine)
{
    constexpr int32_t faceButton = 890010, otherButton = 880009;
    ChatUI::Instance().StartPrivateChat(u"Mei");
    Click(Widget(otherButton)); // whose picker gives way
    Click(Widget(faceButton));
    Click(Widget("#004"));
    Click(Widget("#010"));
    // The picker puts the marks of the faces into the line as text, and the line has the focus, so
    // he can type on.
    EXPECT_EQ(Widget(Line).GetText(), u"#004#010");
    EXPECT_EQ(Interface.GetFocusElement(), &Widget(Line));
}

TEST_F(P2PChatUITest, ShowsTenLinesUpToOnePosition)
{
    for (int32_t number = 1; number <= 13; ++number)
    {
        HearFrom(u"Mei", Format(u"%d", number));
    }
    ChatUI::Instance().StartPrivateChat(GetHero().GetName());
    EXPECT_FALSE(Widget(TalkWindow).IsVisible()) << "nobody talks to himself";
    ChatUI::Instance().StartPrivateChat(u"Mei");
    // Thirteen lines less the ten that fit: the window begins at 4. Two clicks up begin it at 2,
    // one down at 3.
    EXPECT_EQ(Read(History), u"4/5/6/7/8/9/10/11/12/13/");
    EXPECT_FALSE(Widget(Down).IsEnable());
    Click(Widget(Up));
    Click(Widget(Up));
    EXPECT_EQ(Read(History), u"2/3/4/5/6/7/8/9/10/11/");
    HearFrom(u"Lin", u"Lin!");
    EXPECT_EQ(Read(History), u"2/3/4/5/6/7/8/9/10/11/") << "what somebody else says is not for here";
    Click(Widget(Down));
    EXPECT_EQ(Read(History), u"3/4/5/6/7/8/9/10/11/12/");
    // The button is held and not clicked, and the list goes on scrolling up to the oldest line.
    Mouse(WM_MOUSEMOVE, Middle(Widget(Up)));
    Mouse(WM_LBUTTONDOWN, Middle(Widget(Up)));
    PlayFor(5000);
    Mouse(WM_LBUTTONUP, Middle(Widget(Up)));
    const UI::GUIListBox& list = *UI::As<UI::GUIListBox>(&Widget(History));
    // How many rows there are at the top is left open; what counts is that the last one ends
    // within the list.
    EXPECT_TRUE(Read(History).starts_with(u"1/2/3/4/"));
    const UI::GUIListItem& last = *list.GetListItem(list.GetListCount() - 1);
    EXPECT_LE(last.GetLocalRect().Bottom, list.GetLocalRect().GetHeight()) << "the oldest can be read";
    EXPECT_EQ(last.GetChild(0)->GetLocalRect().GetWidth(), list.GetLocalRect().GetWidth()) << "no scroll bar is there";
    // A new line from Mei takes him back to the newest ten, 5 to 14, although he had scrolled to
    // the top.
    HearFrom(u"Mei", u"14");
    EXPECT_EQ(Read(History), u"5/6/7/8/9/10/11/12/13/14/");
}

TEST_F(P2PChatUITest, EnterSendsWhatHeTypesThere)
{
    HearFrom(u"Mei", Format(u"{this|%d} {that|LineEdit}", Line)); // as if these were his line
    ChatUI::Instance().StartPrivateChat(u"Mei");
    Type(u"Good morning");
    PressKey(VK_RETURN);
    EXPECT_EQ(Widget(Line).GetText(), u"");
    // Her first line, his own and her answer make three.
    PlayUntil([&] { return ChatLogic::Instance().GetPrivateList(u"Mei").size() == 3; });
    PlayFor(200);
    EXPECT_NE(Read(History).find(u"/Good morning/Hello, "), std::u16string::npos) << "she answers";

    // Too soon after the last one, it stays.
    PlayFor(600);
    // Enough time has gone by for "a" to be sent; "b" follows at once and stays in the line.
    Type(u"a");
    PressKey(VK_RETURN);
    Type(u"b");
    PressKey(VK_RETURN);
    EXPECT_EQ(Widget(Line).GetText(), u"b");

    ChatUI::Instance().StartPrivateChat(u"Lin");
    EXPECT_EQ(Widget(Line).GetText(), u"") << "what is for Mei is not for Lin";
    EXPECT_EQ(Read(History), u"");
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(Widget(TalkWindow).IsVisible());
    EXPECT_FALSE(P2PChatUI::Instance().SendIfTyping());
}

TEST_F(P2PChatUITest, ReadsAtTheBottomWhyMeiDoesNotHearHim)
{
    ChatUI::Instance().StartPrivateChat(u"Mei");
    HearFrom(u"Mei", u"Leave me alone");
    TellGame(ChatAnswer{.Result = {ChatResult::BlockedByTarget}});
    PlayFor(200);
    // The refusal stands below the talk as its last row and goes when the next line arrives.
    EXPECT_EQ(Read(History), u"Leave me alone/" + GetMessageText("ChatDestInThatBlack") + u"/");
    HearFrom(u"Mei", u"Well");
    EXPECT_EQ(Read(History), u"Leave me alone/Well/");
}

TEST_F(P2PChatUITest, TheRecordKeepsAllUntilItIsForgotten)
{
    for (const char16_t* text : {u"one", u"two"})
    {
        HearFrom(u"Mei", text);
    }
    ChatUI::Instance().StartPrivateChat(u"Mei");
    Click(Widget(RecordButton));
    PlayFor(60);
    EXPECT_EQ(Read(Record), u"Mei: one/Mei: two/");
    HearFrom(u"Lin", u"Lin!");
    HearFrom(u"Mei", u"three");
    EXPECT_EQ(Read(Record), u"Mei: one/Mei: two/Mei: three/");
    Click(Widget(ForgetButton));
    PlayFor(200);
    // Both texts are joined, so neither window may have a row left. Lin's list keeps its one line.
    EXPECT_EQ(Read(Record) + Read(History), u"");
    EXPECT_TRUE(ChatLogic::Instance().GetPrivateList(u"Mei").empty());
    EXPECT_EQ(ChatLogic::Instance().GetPrivateList(u"Lin").size(), 1u);
}
}
