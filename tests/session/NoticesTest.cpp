/*
 * Checks which notices the game puts before the player when a login fails, the window is closed or
 * the connection is lost, and what his answer leads to. A box without a picture takes the place of
 * the real one and notes its text, buttons and seconds. Window messages reach the state machine
 * through the window's receiver, or directly where a test plays the sender. Nothing counts down
 * here: a test reports the time-out or a button itself.
 */
#include "core/message/MessageBox.h"
#include "core/message/NetClient.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Text.h"
#include "platform/WindowMessages.h"
#include "practice/server/World.h"
#include "session/KeepLiveManager.h"
#include "Show/GraphicsManager.h"
#include "tests/GlWindow.h"
#include "tests/session/PracticeGame.h"

namespace
{
// Shows nothing, and notes what it is asked to show.
class TestBox : public IMessageBox
{
public:
    TestBox() { SetMessageBox(this); }
    ~TestBox() { SetMessageBox(nullptr); }

    // Like a box on the screen, it takes no second question while one is open: the call returns
    // false, and neither the count nor the text changes.
    bool Show(uint32_t id, Buttons buttons, const std::u16string& text, IMessageBoxEvent* sink) override
    {
        if (IsVisible())
        {
            return false;
        }
        ++Shown;
        Id = id;
        Choice = buttons;
        Text = WideToUtf8(text);
        Sink = sink;
        return true;
    }
    bool ShowTimed(uint32_t id, Buttons buttons, const std::u16string& text, const std::u16string&, uint32_t seconds,
                   IMessageBoxEvent* sink) override
    {
        Seconds = seconds;
        return Show(id, buttons, text, sink);
    }
    void SetText(const std::u16string& text) override { Text = WideToUtf8(text); }
    // Clears only the number; the text and the sink stay, so a test can still read them
    // afterwards.
    void Close() override { Id = NoBox; }
    // Closes the box only if it belongs to this sink; the box of another stays open.
    void Forget(const IMessageBoxEvent* sink) override { Id = Sink == sink ? NoBox : Id; }
    bool IsVisible() const override { return Id != NoBox; }
    uint32_t GetBoxId() const override { return Id; }
    const IMessageBoxEvent* GetSink() const override { return IsVisible() ? Sink : nullptr; }

    // Needs a box that was shown with a sink. The box does not close by itself: whoever gets the
    // answer has to do that.
    void Press(uint32_t button) { Sink->OnMessageBoxResult({0, Id, button}); }

    int Shown = 0;
    uint32_t Id = NoBox;
    Buttons Choice = None;
    std::string Text;
    uint32_t Seconds = 0;
    IMessageBoxEvent* Sink = nullptr;
};

class NoticesTest : public PracticeGame
{
protected:
    NoticesTest()
    {
        Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
    }

    std::string GetText(const char* key) { return WideToUtf8(MessageTextManager::Instance().GetMessage(key)); }
    void PlayUntilTold(const char* key)
    {
        PlayUntil([&] { return Box.Text == GetText(key); });
    }

    // Both are destroyed before the base class, so the last state is left when there is no box any
    // more.
    GlWindow Window;
    TestBox Box;
};
}

TEST_F(NoticesTest, EachAnswerOfTheLoginServerHasItsText)
{
    const std::pair<int, const char*> cases[] = {{0, "AccountError"}, {2, "AccountUnuse"}, {3, "VersionError"},
                                                 {4, "IPUnuse"},      {5, "VersionError"}, {6, "AccountUnuse"},
                                                 {7, "MACNotMatch"},  {8, "VersionError"}};
    for (auto [answer, key] : cases)
    {
        // Sets the server's answer anew for each case, and the login then starts over from the
        // logo state.
        ServeWorld(Server, {LoginAnswers::Login(answer), {}});
        LogIn();
        // The box is up as soon as the login has begun, before the first frame.
        EXPECT_EQ(Box.Text, GetText("VerifyAccount"));
        EXPECT_EQ(Box.Seconds, 10u);
        PlayUntil([&] { return Box.Text != GetText("VerifyAccount"); });
        EXPECT_EQ(Box.Text, GetText(key)) << answer;
        EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Closed);
    }
}

TEST_F(NoticesTest, ALoginWithoutAnAnswerIsGivenUp)
{
    // ServeWorld has not been called, so the connection stands but the login gets no answer.
    LogIn();
    PlayUntil([] { return NetClient::Instance().GetState() == NetClient::State::Connected; });
    Box.Press(MessageBoxResult::TimeOut);
    EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Closed);
    EXPECT_EQ(Box.Text, GetText("RefreshBrowser"));

    Server.Refuse();
    LogIn();
    PlayUntilTold("ServerNotOpen");
}

TEST_F(NoticesTest, ThePlayerIsAskedBeforeTheGameEnds)
{
    EnterWorld();
    auto close = [&] { Machine.OnMessage(WM_CLOSE, 0, 0); };
    // An open box would refuse the question, so the game has to remove this one first.
    Box.Show(4095, IMessageBox::None, u"A map is on its way", nullptr);
    int before = Box.Shown;
    close();
    // The second request finds the question open and must not ask again.
    close();
    EXPECT_EQ(Box.Shown, before + 1);
    EXPECT_EQ(Box.Text, GetText("ExitGame"));
    EXPECT_EQ(Box.Seconds, 20u);
    // The text stays as it is at 12 seconds and turns red from 11 on.
    Box.Sink->OnMessageBoxCountDown(12);
    EXPECT_EQ(Box.Text, GetText("ExitGame"));
    Box.Sink->OnMessageBoxCountDown(11);
    EXPECT_EQ(Box.Text, "|cFFFF0000" + GetText("ExitGame"));
    Box.Press(MessageBoxResult::SecondButton);
    EXPECT_FALSE(Box.IsVisible());
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetMainState());

    close();
    EXPECT_EQ(Box.Shown, before + 2);
    // Silence counts as consent to the end, unlike the second button above.
    Box.Press(MessageBoxResult::TimeOut);
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetExitState());
    EXPECT_FALSE(KeepLiveManager::Exists());
}

TEST_F(NoticesTest, ALostConnectionIsToldOnceAndEndsTheGame)
{
    EnterWorld();
    Machine.OnMessage(WM_CLOSE, 0, 0);
    // Counted with the question about the end already open, so the notice of the loss is the only
    // one added.
    int before = Box.Shown;
    Machine.OnMessage(WM_CONNECTION_LOST, 0, 0); // late: it is about a connection before this one
    EXPECT_EQ(Box.Shown, before);
    WorldCamera& view = GraphicsManager::Instance().GetCamera();
    view.StartCameraDrag();
    Server.HangUp();
    PlayUntilTold("DisconnectServer");
    EXPECT_FALSE(view.IsDragged()) << "he needs the mouse to answer";
    // The connection stays lost in all these frames, and still the notice must not come again.
    for (int frame = 0; frame < 100; ++frame)
    {
        Machine.Frame();
    }
    EXPECT_EQ(Box.Shown, before + 1);
    Box.Press(MessageBoxResult::FirstButton);
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetExitState());
}

TEST_F(NoticesTest, AnOrderToReconnectThatFailsIsALostConnection)
{
    EnterWorld();
    Server.Refuse();
    Tell(ReconnectOrder{"127.0.0.1", Server.GetPort()});
    PlayUntilTold("DisconnectServer");
    // The first pass closes the notice, and the second shows that the next frame brings it back,
    // as it has not been answered.
    for (int frame = 0; frame < 2; ++frame)
    {
        Machine.Frame();
        EXPECT_TRUE(Box.IsVisible());
        Box.Close(); // another window may do so
    }
}
