/*
 * Plays a running game through keys, clicks and incoming messages, and checks what the chat window
 * does with them. Words typed into the edit line go out with Return, come back as chat records and
 * are read again from the rows of the history list, while Hear and TellGame feed records and
 * answers in without any typing. The fixture waits for Lin before a test begins, because several
 * tests need her as a speaker or as a target. Text is written wherever the focus is, so a test has
 * to open the line with Return or a click before it calls Say. Game singletons such as ChatLogic
 * and LuaSystem hold the state that the checks look at.
 */
#include "core/config/ClientConfig.h"
#include "core/message/AskPlayer.h"
#include "core/message/MessageBox.h"
#include "core/script/LuaSystem.h"
#include "gui/layout/UILoader.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIEditBase.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIMessageBox.h"
#include "gui/widget/GUITabBar.h"
#include "platform/VirtualKeys.h"
#include "practice/server/social/Chat.h"
#include "records/RelationRecords.h"
#include "records/TeamRecords.h"
#include "records/TradeRecords.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/chat/ChatUI.h"
#include "UILogic/chat/PlayerMenu.h"
#include "UILogic/hud/MainOptionUI.h"

namespace
{
constexpr int32_t HistoryList = 881051, IndexWindow = 882000, IndexList = 882020, IndexButton = 882004, Tabs = 882041,
                  MainEdit = 881062, WhisperEdit = 881063, TargetEdit = 881064, ChannelButton = 881061,
                  ChannelMenu = 881101;

// The player stands near Lin, who answers him.
class ChatInWinUITest : public ServiceGame
{
protected:
    ChatInWinUITest()
    {
        PlayUntil([] { return GameObjectManager::Instance().FindProxyPlayerByName(u"Lin"); });
    }

    // Adds to what already stands in the line and sends the whole of it: after "Hel" was typed,
    // Say(u"lo") sends "Hello". It does not open the line itself. A test that wants to be too fast
    // has to use Type and PressKey instead, since the wait here comes first.
    void Say(std::u16string_view text)
    {
        PlayFor(600); // nobody may talk faster
        Type(text);
        PressKey(VK_RETURN);
    }
    // The rows of a list, each with the words of one line.
    std::vector<std::u16string> ReadList(int32_t list)
    {
        // Lets the interface run for a moment, so that records which have just arrived can become
        // rows before they are counted.
        PlayFor(40);
        std::vector<std::u16string> lines;
        const auto& box = static_cast<UI::GUIListBox&>(Widget(list));
        for (int32_t i = 0; i < box.GetListCount(); ++i)
        {
            // Links are asked for because the name of a speaker is itself a link; with them a row
            // reads "Lin: 40".
            lines.push_back(UI::GetPlainText(box.GetListItem(i)->GetChild(0)->GetText(), {.Links = true}));
        }
        return lines;
    }
    bool HasLine(std::u16string_view line, int32_t list = HistoryList)
    {
        // Each call of ReadList builds a new vector, so the result is kept once; the iterator that
        // is found and end() must belong to the same one.
        const auto lines = ReadList(list);
        return std::ranges::find(lines, line) != lines.end();
    }
    // Looks for the tab by the id of its page and clicks the button at the same index. With an id
    // that no tab has, nothing is clicked and the former tab stays, so a wrong id shows up only in
    // the checks that follow.
    void ChooseTab(int32_t page)
    {
        auto& bar = static_cast<UI::GUITabBar&>(Widget(Tabs));
        for (int32_t i = 0; i < bar.GetTabCount(); ++i)
        {
            if (bar.GetTab(i)->GetID() == page)
            {
                Click(*bar.GetTabButton(i));
            }
        }
    }
    static void Hear(const ChatRecord& line) { TellGame(ChatMessage{line}); }
    // The last line that the game has heard.
    static ChatRecord GetNewest()
    {
        // A copy is returned, and an empty record when nothing has been heard, so that conditions
        // polled by PlayUntil can compare its fields from the first frame on.
        const auto lines = ChatLogic::Instance().GetRecords(AllChannels);
        return lines.empty() ? ChatRecord() : *lines.back();
    }
    static void Run(const char* script) { LuaSystem::Instance().DoString(script); }
    // Narrower than Interface.IsTyping(), which is also used here to find out whether some other
    // edit box is taking the keys.
    bool IsWriting() { return Interface.GetFocusElement() == &Widget(MainEdit); }

    ChatInWinUI& Window = ChatInWinUI::Instance();
};
}

TEST_F(ChatInWinUITest, SomebodyAnswers)
{
    PressKey(VK_RETURN);
    EXPECT_TRUE(IsWriting());
    Type(u"Hel");
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(Interface.IsTyping());
    // One press of Escape may do one thing: it leaves the line, and must not open the main options
    // as well.
    EXPECT_FALSE(MainOptionUI::Instance().IsShown());
    PressKey(VK_RETURN);
    EXPECT_TRUE(IsWriting());
    EXPECT_EQ(Read(MainEdit), u"Hel"); // he sees what he has begun before others do
    Say(u"lo");
    PlayUntil([&] { return HasLine(GetHero().GetName() + u": Hello"); });
    PlayUntil([&] { return HasLine(u"Lin: Hello, " + GetHero().GetName() + u"! #001"); });
    EXPECT_EQ(Read(MainEdit), u"");
    EXPECT_TRUE(IsWriting());
    PressKey(VK_RETURN); // he has no more to say, and his keys mean the world again
    EXPECT_FALSE(Interface.IsTyping());
}

TEST_F(ChatInWinUITest, TheMenuOfChannelsGoesWithEscapeAndAClickElsewhere)
{
    const UI::IGUIElement& menu = Widget(ChannelMenu);
    // The same button opens and closes the menu, so each way of closing it has to start from a
    // closed menu; otherwise the next toggle would hide it instead.
    const auto toggle = [&] { Click(Widget(ChannelButton)); };
    toggle();
    EXPECT_TRUE(menu.IsVisible());
    toggle();
    EXPECT_FALSE(menu.IsVisible());
    toggle();
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(menu.IsVisible());
    EXPECT_FALSE(MainOptionUI::Instance().IsShown());
    toggle();
    Click(Widget(IndexButton));
    EXPECT_FALSE(menu.IsVisible());
}

TEST_F(ChatInWinUITest, BesideThePageHisLineLiesWhereATemplateSays)
{
    // The template is written as a file of the game and loaded at run time, so the test does not
    // depend on the position that a shipped layout gives. Its left and top edges, 300 and 200, are
    // the position expected below.
    Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "UI/XML/Places.xml",
                 "<UITemplate><UIT_ChatEditPos Rectangle='300,200,668,228'/></UITemplate>");
    UILoader::Instance().Load("UI/XML/Places.xml");
    const UI::IGUIElement& line = *Widget(MainEdit).GetParent();
    // Taken before the first change of mode, as a copy, so that it still holds the place in the
    // window after the line has been moved.
    const UI::GUIPoint home = line.GetPosition();
    // The second round shows that the way back restores the place completely: a home position
    // overwritten while the page was shown would be noticed here.
    for (int i = 0; i < 2; ++i)
    {
        ChatUI::Instance().SetMode(ChatUI::Mode::Page);
        PressKey(VK_RETURN);
        EXPECT_TRUE(line.IsOnScreen());
        EXPECT_EQ(line.GetPosition(), (UI::GUIPoint{300, 200}));
        PressKey(VK_ESCAPE);
        ChatUI::Instance().SetMode(ChatUI::Mode::Window);
        EXPECT_EQ(line.GetPosition(), home);
    }
}

TEST_F(ChatInWinUITest, AKeyBelongsToWhoeverHadItsPress)
{
    // The question has the key first. Return answers it, and the same press must not open the chat
    // line too.
    AskPlayer(u"Really?", [] {});
    PressKey(VK_RETURN);
    EXPECT_FALSE(GetMessageBox().IsVisible());
    EXPECT_FALSE(Interface.IsTyping());

    for (const uint32_t key : {VK_RETURN, VK_ESCAPE})
    {
        AskPlayer(u"Really?", [] {});
        // The press goes to the question, which is gone before the release comes. That release
        // must not count as a whole key stroke for the chat or the main options, so press and
        // release are sent one by one here instead of with PressKey.
        Machine.OnMessage(WM_KEYDOWN, key, 0);
        WithdrawQuestion();
        Machine.OnMessage(WM_KEYUP, key, 0);
        EXPECT_FALSE(Interface.IsTyping() || MainOptionUI::Instance().IsShown());
    }

    UI::GUIEditBase& other = Interface.AddEditBox(UI::GUIRect::FromEdges(0, 0, 90, 20));
    other.SetEdit(true);
    PressKey(VK_RETURN);
    EXPECT_TRUE(other.IsEditing()); // a name is typed there, say
    // The same rule for an edit box: it had the press and is closed before the release, so the
    // release alone must not open the chat line.
    Machine.OnMessage(WM_KEYDOWN, VK_RETURN, 0);
    other.Close(); // that was all
    Machine.OnMessage(WM_KEYUP, VK_RETURN, 0);
    EXPECT_FALSE(Interface.IsTyping());

    PressKey(VK_RETURN);
    EXPECT_TRUE(IsWriting());
    // Unlike the wishes of other players in the next test, this question takes Return even while
    // he writes. So "x" is not sent, and no record appears under the mask.
    AskPlayer(u"Really?", [] {}); // while he writes
    Type(u"x");
    PressKey(VK_RETURN);
    EXPECT_FALSE(GetMessageBox().IsVisible());
    EXPECT_EQ(ChatLogic::Instance().GetRecords(0x10).size(), 0u);
}

TEST_F(ChatInWinUITest, WhatOthersWantLeavesTheKeysToHisLine)
{
    // Three different messages that each bring up a question. They are run through the same steps
    // below, so a new kind of request needs just one more entry.
    const std::pair<const char*, std::function<void()>> wishes[] = {
        {"to be his friend",
         [] {
             TellGame(RelationRequest{u"Ann", GetHero().GetName(), RelationKind::Friend, 1});
         }},
        {"him in a team",
         [] { TellGame(TeamInvitation{.Inviter = 1, .InviterName = {}, .InvitedName = {}, .TeamName = {}}); }},
        {"to trade",
         []
         {
             const GameObject& lin = *GameObjectManager::Instance().FindProxyPlayerByName(u"Lin");
             // He is put where Lin stands before she asks, so that the distance between them plays
             // no part in the case.
             GetHero().SetPosition(lin.GetPosition());
             TellGame(TradeInvitation{.Asker = lin.GetId()});
         }},
    };
    Server.SetKnownIds({}); // nobody there has asked
    const auto isAsked = [] { return GetMessageBox().IsVisible(); };
    for (const auto& [what, ask] : wishes)
    {
        SCOPED_TRACE(what);
        PressKey(VK_RETURN);
        // Return opened the line, and this sends "Hel" at once. The "lo" typed next is still
        // unsent when the question appears, and that is the text which must survive it.
        Say(u"Hel");
        Type(u"lo");
        ask();
        ASSERT_TRUE(isAsked());
        Type(u" all");
        Click(Widget(MainEdit)); // he goes on in the middle of it
        EXPECT_EQ(Widget(MainEdit).GetText(), u"lo all");
        // Sends "lo all!" although the question is still open: Return belongs to the line here and
        // does not answer it.
        Say(u"!");
        EXPECT_TRUE(Widget(MainEdit).GetText().empty()) << "it was sent";
        PressKey(VK_RETURN); // no more lines, and then another one
        EXPECT_FALSE(IsWriting());
        PressKey(VK_RETURN);
        EXPECT_TRUE(IsWriting());
        // Escape leaves the line but not the question, which is why the question is still expected
        // afterwards.
        PressKey(VK_ESCAPE);
        EXPECT_TRUE(isAsked());
        // Closes the question by its button, so that the next wish starts without one and
        // isAsked() tells of the new question.
        Click(*UI::As<UI::GUIMessageBox>(&Widget(445000))->GetCancelButton());
        EXPECT_FALSE(isAsked());
    }
}

TEST_F(ChatInWinUITest, EscapeClosesWhatItsButtonsOpen)
{
    // The first pair is spelled out because the element type of the list is deduced from it; the
    // second pair in bare braces then takes that type.
    for (const auto& [button, window] : {std::pair(IndexButton, IndexWindow), {ChannelButton, ChannelMenu}})
    {
        Click(Widget(button));
        EXPECT_TRUE(Widget(window).IsVisible());
        PressKey(VK_ESCAPE);
        EXPECT_FALSE(Widget(window).IsVisible());
    }
}

TEST_F(ChatInWinUITest, LinksStandBetweenBracesAndComeBack)
{
    // Two fields of 2 and 12 zero bytes. Their content does not matter here, as the test follows
    // the words of the links and not what they lead to.
    const ChatField skill(2), place(12);
    Window.InsertLink(u"[Skill]", skill);
    // The signs that mark up a link cannot be typed: of " {|&}, " the line keeps " , ". Otherwise
    // a player could write something that looks like a link without inserting one.
    Type(u" {|&}, ");
    Type(u"#001");
    Window.InsertLink(u"[Pond]", place);
    // Two links are as many as the line takes. The third is refused with a message, and the text
    // stays as it was.
    Window.InsertLink(u"[Third]", place);
    EXPECT_EQ(TakeTold(), GetMessageText("ChatLinksFull"));
    const std::u16string typed = u"[Skill] , #001[Pond]";
    EXPECT_EQ(Read(MainEdit), typed);
    const auto waitForEcho = [&](std::u16string_view text)
    { PlayUntil([=] { return GetNewest().Speaker == GetHero().GetName() && GetNewest().Text == text; }); };
    PressKey(VK_RETURN);
    // The line shows links without braces, while the message that is sent has them. A check of the
    // echo therefore needs another text than a check of the line.
    waitForEcho(u"{[Skill]} , #001{[Pond]}");

    Say(u"Hi");
    Say(u"Hi"); // once is enough to remember it
    // Up goes to older lines and stops at the oldest, Down comes back and ends with an empty line.
    // With "Hi" sent twice the steps are "Hi", the line with links, the same again, "Hi", empty,
    // empty; a repeated "Hi" in the memory would make the second step fail.
    const struct
    {
        uint32_t Key;
        std::u16string Expected;
    } steps[] = {{VK_UP, u"Hi"}, {VK_UP, typed}, {VK_UP, typed}, {VK_DOWN, u"Hi"}, {VK_DOWN, u""}, {VK_DOWN, u""}};
    for (const auto& step : steps)
    {
        PressKey(step.Key);
        EXPECT_EQ(Read(MainEdit), step.Expected);
    }
    // Brings back the line with the links and adds to it. The braces in the echo show that the
    // names returned as links and not as mere words.
    PressKey(VK_UP);
    PressKey(VK_UP);
    Say(u"!");
    waitForEcho(u"{[Skill]} , #001{[Pond]}!");
}

TEST_F(ChatInWinUITest, OnlyWhatIsTypedForAllIsAScript)
{
    const auto hasRun = [] { return LuaSystem::Instance().Call<bool>("HasRun").value_or(false); };
    // Scripts below would set Ran, and HasRun hands it back to the test. Both are defined anew
    // here, so a value left from before cannot count.
    Run("Ran = false; function HasRun() return Ran end");
    // From here to the check, the command comes in ways that must not run it: heard from another
    // player, as the words of a link, after a space, in small letters, and said to one player.
    Hear({.Id = 1, .Channel = ChatChannel::Local, .Text = u"/Lua Ran = true", .Speaker = u"Lin"});
    PressKey(VK_RETURN);
    Window.InsertLink(u"/Lua Ran = true", ChatField(2));
    Say(u"");
    Say(u" /Lua Ran = true");
    Say(u"/lua Ran = true");
    Click(Widget(ChannelButton));
    Click(Widget(881132)); // to one player
    Type(u"Lin");
    PressKey(VK_RETURN); // the name is there, and the words come next
    Say(u"/Lua Ran = true");
    // Waits for the last of these lines to come back, since a check made earlier would say nothing
    // about it.
    PlayUntil([&] { return GetNewest().Channel == ChatChannel::Whisper; });
    EXPECT_FALSE(hasRun());

    // What was begun for one player is dropped when the channel changes, so it cannot go out to
    // others by mistake.
    Type(u"only for Lin");
    Click(Widget(ChannelButton));
    Click(Widget(881128));
    EXPECT_EQ(Read(MainEdit), u"");
    Say(u"/Lua Ran = true");
    EXPECT_TRUE(hasRun());
    // A command that was run stays in the line, unlike a sentence that was sent.
    EXPECT_EQ(Read(MainEdit), u"/Lua Ran = true");
}

TEST_F(ChatInWinUITest, EachTabHasItsLines)
{
    // Lines holds the words expected in the history, in order, with a space after each. The order
    // of the entries matters: the tabs for the system and for all expect Guild as input, which is
    // what the guild tab before them has chosen.
    const struct
    {
        const char* Name;
        int32_t Page;
        std::u16string Lines;
        ChatChannel Input;
    } cases[] = {
        {"near", 882025, u"5 ", ChatChannel::Local},
        {"camp", 882026, u"4 ", ChatChannel::Camp},
        {"private", 882027, u"1 11 ", ChatChannel::Whisper},
        {"team", 882028, u"2 own ", ChatChannel::Team},
        {"guild", 882029, u"3 ", ChatChannel::Guild},
        {"system", 882032, u"8 10 own ", ChatChannel::Guild},
        {"all", 882031, u"1 2 3 4 5 10 11 own ", ChatChannel::Guild},
    };
    // Sends one line for each channel number from 0 to 15, with the number as its text, so a list
    // of words tells which channels a tab lets through. The line "own" has the channel Team, yet
    // is expected under the system tab as well.
    const auto hearAll = []
    {
        for (int channel = 0; channel <= 15; ++channel)
        {
            Hear({.Id = channel + 1,
                  .Channel = ChatChannel(channel),
                  .Text = Format(u"%d", channel),
                  .Speaker = u"Lin",
                  .Target = u"Lin"});
        }
        ChatLogic::Instance().AddLocalMessage(u"own", ChatChannel::Team, true);
    };
    const auto readWords = [&](int32_t list)
    {
        std::u16string words;
        for (const std::u16string& line : ReadList(list))
        {
            const bool isGreeting = line.ends_with(u"#001"); // by Lin
            // Takes the last word, so "Lin: 5" gives "5 ". A line without a space is taken whole:
            // find_last_of then gives npos, and npos + 1 wraps to 0.
            words += isGreeting ? u"" : line.substr(line.find_last_of(u' ') + 1) + u" ";
        }
        return words;
    };
    hearAll();
    for (const auto& c : cases)
    {
        ChooseTab(c.Page);
        EXPECT_EQ(readWords(HistoryList), c.Lines) << c.Name;
        EXPECT_EQ(ChatLogic::Instance().GetInputChannel(), c.Input) << c.Name;
    }
    Click(Widget(IndexButton));
    Click(Widget(882013)); // no lines of the team
    Click(Widget(882003));
    // With the team switched off, both "2" and "own" are missing. Unlike the tab for all, this
    // list also has 8.
    EXPECT_EQ(readWords(IndexList), u"1 3 4 5 8 10 11 ");
    for (const auto& c : cases)
    {
        ChooseTab(c.Page);
        // Empties the history before the same lines come again. The expected words are the same as
        // in the first round, so lines that were left would appear twice and fail.
        Click(Widget(880010));
        hearAll(); // while he looks at it
        EXPECT_EQ(readWords(HistoryList), c.Lines) << c.Name;
    }
}

TEST_F(ChatInWinUITest, LinesOfOthersStayInTheirRows)
{
    ChooseTab(882025);
    for (int line = 1; line <= 100; ++line)
    {
        Hear({.Id = line, .Channel = ChatChannel::Local, .Text = Format(u"%d", line), .Speaker = u"Lin"});
    }
    PlayFor(800); // in a flood, they come a few at a time
    const auto shown = ReadList(HistoryList);
    // The list keeps 61 rows, and older ones give way: of 100 lines, 40 to 100 remain.
    ASSERT_EQ(shown.size(), 61u);
    EXPECT_EQ(shown.front(), u"Lin: 40");
    EXPECT_EQ(shown.back(), u"Lin: 100");

    auto& list = static_cast<UI::GUIListBox&>(Widget(HistoryList));
    // Reads the words of the lowest row that lies within the list, with one pixel of tolerance.
    // ReadList has to come first, because it lets the game run and the rows may move meanwhile.
    const auto getLowest = [&]
    {
        const auto lines = ReadList(HistoryList);
        int32_t index = list.GetListCount() - 1;
        while (list.GetListItem(index)->GetRect().Bottom > list.GetRect().Bottom + 1)
        {
            --index;
        }
        return lines[size_t(index)];
    };
    list.ScrollTo(30);
    // Words are compared and not indices: when a line is added to a full list the oldest row goes,
    // so the same words then have another index.
    const std::u16string read = getLowest();
    Hear({.Id = 101, .Channel = ChatChannel::Local, .Text = u"|cff00ff00{Boss|&} {{{|c{|", .Speaker = u"Lin"});
    EXPECT_EQ(getLowest(), read); // he reads there
    Hear({.Id = 102, .Channel = ChatChannel::Local, .Text = std::u16string(159, u'W'), .Speaker = u"Lin"});
    Hear({.Id = 103, .Channel = ChatChannel::Local, .Text = u"x", .Speaker = u"Lin"});
    list.ScrollTo(60);
    PlayFor(40);

    const auto getLink = [&](int32_t row, int32_t link) -> UI::IGUIElement&
    { return *list.GetListItem(row)->GetChild(0)->GetChild(link); };
    list.ScrollTo(58);
    Click(getLink(58, 1)); // only looks like a name
    EXPECT_FALSE(PlayerMenu::Instance().IsShown());
    Click(getLink(58, 0));
    EXPECT_TRUE(PlayerMenu::Instance().IsShown());

    // A hundred spaces might push the false name to the start of a new row, where it would look
    // like a speaker. It has to stay to the right of the real name.
    Hear({.Id = 104, .Channel = ChatChannel::Local, .Text = std::u16string(100, u' ') + u"{Mei|&}", .Speaker = u"Lin"});
    PlayFor(40);
    EXPECT_GT(getLink(60, 1).GetRect().Left, getLink(60, 0).GetRect().Left) << "where Mei's own lines would begin";
}

TEST_F(ChatInWinUITest, ThePlayerLearnsWhyNobodyHearsHim)
{
    const auto answer = [](uint32_t result, uint32_t value) { TellGame(ChatAnswer{.Result = {result, value}}); };
    for (uint32_t result : {198, 199, 200, 203, 204, 205, 207, 208})
    {
        answer(result, 0);
        // TakeTold also empties what was told, so each result must bring its own message, and the
        // silent results below start from an empty text.
        EXPECT_NE(TakeTold(), u"") << result;
    }
    for (uint32_t result : {0, 197, 201, 202, 209})
    {
        answer(result, 0);
        EXPECT_EQ(Told, u"") << result;
    }
    // The one answer here with a value: 7 is put between two texts to tell how long he has to
    // wait.
    answer(206, 7);
    EXPECT_EQ(TakeTold(), GetMessageText("UWorldMsgWill") + u"7" + GetMessageText("WorldDelayInTime"));

    PressKey(VK_RETURN);
    Say(u"a");
    // Typed and sent without the pause that Say makes, so the line is refused for coming too soon.
    Type(u"b");
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeTold(), GetMessageText("Delay"));
    EXPECT_EQ(Read(MainEdit), u"b"); // he need not type it again

    Click(Widget(ChannelButton));
    Click(static_cast<UI::GUICheckBox&>(Widget(881113))); // he does not want to hear who is near
    Say(u"Hello");
    PlayFor(2000);
    EXPECT_FALSE(HasLine(u"Lin: Hello, " + GetHero().GetName() + u"! #001"));
}
