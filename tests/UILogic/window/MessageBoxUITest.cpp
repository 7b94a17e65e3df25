/*
 * Follows the one message box of the game through its uses: the login's countdown, the question
 * before leaving, script errors, timed questions with a sink, and questions asked through
 * AskPlayer and AskForOthers. Box is the service the game calls, Window the widget the player
 * sees, and the tests go from one to the other. Much of it is about rank: who may replace whom in
 * the single box, and which key press belongs to which question.
 */
#include "core/message/AskPlayer.h"
#include "core/message/NetClient.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/window/ItemCounterUI.h"
#include "UILogic/window/MessageBoxUI.h"

namespace
{
class MessageBoxUITest : public InterfaceGame
{
protected:
    // What the player reads.
    std::string GetText() { return WideToUtf8(Window.GetChild(3)->GetText()); }
    static std::string GetText(const char* key) { return WideToUtf8(GetMessageText(key)); }

    MessageBoxUI& Box = MessageBoxUI::Instance();
    // Bound once, when the fixture is built, so the widget must exist by then. A test that closes
    // it has to look it up again.
    UI::GUIMessageBox& Window = *UI::As<UI::GUIMessageBox>(Interface.FindElementByID(445000));
};

// Keeps all calls in order, so that a missing or doubled second shows.
struct TestSink : IMessageBoxEvent
{
    void OnMessageBoxResult(const MessageBoxResult& result) override { Results.push_back(result.Button); }
    void OnMessageBoxCountDown(uint32_t seconds) override { Seconds.push_back(seconds); }

    std::vector<uint32_t> Results, Seconds;
};
}

TEST_F(MessageBoxUITest, TheLoginTellsWhatItWaitsForAndThatItGaveUp)
{
    LogIn();
    EXPECT_EQ(GetText(), "Logging in (10 s)");
    EXPECT_TRUE(Window.IsOnScreen());
    PlayFor(5000);
    EXPECT_EQ(GetText(), "Logging in (5 s)");
    PressKey(VK_RETURN); // it has no button
    EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Connected);
    // Eleven seconds have now passed, more than the ten of the countdown.
    PlayFor(6000);
    EXPECT_EQ(GetText(), GetText("RefreshBrowser"));
    EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Closed);
}

TEST_F(MessageBoxUITest, AsksBeforeTheGameEnds)
{
    EnterWorld();
    Machine.OnMessage(WM_CLOSE, 0, 0);
    EXPECT_EQ(GetText(), "Do you want to leave the game?\nIt closes by itself in 20 s.");
    Click(*Window.GetCancelButton());
    EXPECT_FALSE(Box.IsVisible());
    Machine.OnMessage(WM_CLOSE, 0, 0);
    // The countdown began anew with the second question, and its end counts as consent: the game
    // leaves without an answer.
    PlayFor(22'000);
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetExitState());
    EXPECT_FALSE(Box.IsVisible());
}

TEST_F(MessageBoxUITest, AnErrorOfAScriptIsReadWhileTheGameGoesOn)
{
    EnterWorld();
    // The 0 keeps Lua from putting the place of the error in front, so the text can be compared
    // whole.
    LuaSystem::Instance().DoString("error('the wolf has no teeth', 0)");
    EXPECT_EQ(GetText(), "lua error:\nthe wolf has no teeth");
    PressKey(VK_RETURN);
    EXPECT_FALSE(Box.IsVisible());
}

TEST_F(MessageBoxUITest, CountsEachSecondAlsoAfterTheGameStoodStill)
{
    TestSink sink;
    // The second text is made from the seconds left, "4", and put into each %s of the first.
    EXPECT_TRUE(Box.ShowTimed(7, IMessageBox::First, u"%s and %s", u"%s", 4, &sink));
    EXPECT_FALSE(Box.Show(8, IMessageBox::First, u"Another", &sink));
    EXPECT_EQ(GetText(), "4 and 4");
    // Time passes without a step, so the whole countdown is over at the next one. Seconds 3 to 0
    // are still told one by one, followed by a single TimeOut.
    Clock::Sleep(10'000);
    PlayFor(400);
    EXPECT_EQ(sink.Seconds, (std::vector<uint32_t>{3, 2, 1, 0}));
    EXPECT_EQ(sink.Results, std::vector{MessageBoxResult::TimeOut});
    // The end of the time is only reported; it does not close the box.
    EXPECT_TRUE(Box.IsVisible());
}

TEST_F(MessageBoxUITest, ClosesWithItsSink)
{
    {
        TestSink sink;
        Box.ShowTimed(7, IMessageBox::Both, u"Trade?", u"", 2, &sink);
    }
    EXPECT_FALSE(Box.IsVisible());
    // Longer than the countdown of two seconds: neither its end nor the key may reach the sink
    // that is gone.
    PlayFor(3000);
    PressKey(VK_RETURN);
}

TEST_F(MessageBoxUITest, AQuestionIsKeptUntilItsAnswer)
{
    std::string answers;
    LogIn();
    Box.Close();
    // The key goes down before the question exists, and its release comes after it.
    Machine.OnMessage(WM_KEYDOWN, VK_RETURN, 0);
    auto ask = [&](const char* name) { return AskPlayer(u"Sure?", [&answers, name] { answers += name; }); };
    EXPECT_TRUE(ask("a"));
    EXPECT_FALSE(ask("b"));
    Machine.OnMessage(WM_KEYUP, VK_RETURN, 0); // the player did not know of the question when he pressed it
    EXPECT_EQ(answers, "");
    Click(*Window.GetOkButton());
    EXPECT_EQ(answers, "a");

    EXPECT_TRUE(ask("c"));
    // Escape gives no answer, so "c" must never turn up in answers.
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(Box.IsVisible());

    // The box is already free when the answer is carried out, so a new question may be asked from
    // within it.
    EXPECT_TRUE(AskPlayer(u"First?", [&] { ask("d"); }));
    PressKey(VK_RETURN);
    EXPECT_TRUE(Box.IsVisible());
    // The login takes the box from question "d", which is dropped without being answered.
    LogIn();
    EXPECT_EQ(GetText(), "Logging in (10 s)");
    EXPECT_EQ(answers, "a");
}

// A wish is somebody else's question. If he is idle it is asked like one of his own; if he is busy
// it waits beside his work, leaves him the keys, and is answered with no when a question of his
// own needs the box.
TEST_F(MessageBoxUITest, WhatHeWantsHimselfTakesThePlaceOfAWish)
{
    std::string answers;
    const auto wish = [&]
    {
        return AskForOthers(
            u"Friends?", [&] { answers += 'y'; }, [&] { answers += 'n'; });
    };
    EnterWorld();
    EXPECT_TRUE(wish()); // he does nothing
    EXPECT_FALSE(AskPlayer(u"Sure?", [] {}));
    PressKey(VK_RETURN);
    EXPECT_EQ(answers, "y");

    uint32_t count = 0;
    ItemCounterUI::Instance().Open(20, [&](uint32_t chosen) { count = chosen; });
    EXPECT_TRUE(wish());
    EXPECT_FALSE(wish());
    // The keys still go to the counter, and 12 is what it gets; the wish has not taken the Return.
    PressKey('1');
    PressKey('2');
    PressKey(VK_RETURN);
    EXPECT_EQ(count, 12u);
    PressKey(VK_RETURN); // for the next line
    PressKey(VK_RETURN);
    EXPECT_EQ(answers, "y");
    // The wish gives way: its "n" is added before this question is answered.
    EXPECT_TRUE(AskPlayer(u"Sure?", [&] { answers += 'Y'; }));
    EXPECT_EQ(answers, "yn");
    EXPECT_TRUE(Box.IsModal());
    PressKey(VK_RETURN);
    EXPECT_EQ(answers, "ynY");

    ItemCounterUI::Instance().Open(20, {});
    Machine.OnMessage(WM_KEYDOWN, VK_ESCAPE, 0);
    // Comes between press and release of Escape. The release belongs to the counter, which had the
    // press, and closes that alone.
    EXPECT_TRUE(wish());
    Machine.OnMessage(WM_KEYUP, VK_ESCAPE, 0);
    EXPECT_FALSE(ItemCounterUI::Instance().IsShown());
    EXPECT_TRUE(Box.IsVisible());
    PlayFor(60);
    PressKey(VK_ESCAPE); // for nothing else now
    EXPECT_EQ(answers, "ynYn");

    constexpr int32_t faces = 880009;
    Click(Widget(faces)); // in the middle of a line
    EXPECT_TRUE(wish());
    EXPECT_FALSE(Box.IsModal());
    Machine.OnMessage(WM_CLOSE, 0, 0);
    EXPECT_EQ(answers, "ynYnn") << "nobody waits for whoever may leave the game";
}

TEST_F(MessageBoxUITest, CanBeAnsweredWhateverTheTextIs)
{
    // A text far too long for the screen; the button must still lie wholly within it.
    Box.Show(1, IMessageBox::Both, std::u16string(5000, u'中'), nullptr);
    EXPECT_EQ(Window.GetOkButton()->GetRect().CutTo(Interface.GetRect()), Window.GetOkButton()->GetRect());
    Window.Close(); // a script may do so
    EXPECT_TRUE(Box.Show(2, IMessageBox::Both, u"Another", nullptr));
    EXPECT_TRUE(Box.IsVisible());
    // Window refers to the widget closed above, so the button is looked up through the interface
    // each time.
    const auto findButton = [&] { return UI::As<UI::GUIMessageBox>(Interface.FindElementByID(445000))->GetOkButton(); };
    findButton()->Close();
    // Setting the text also brings back the button that was closed.
    Box.SetText(u"The same");
    ASSERT_TRUE(findButton());
    EXPECT_TRUE(findButton()->IsOnScreen());
}
