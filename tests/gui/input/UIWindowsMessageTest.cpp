/*
 * Sends window messages through the real chain of observers and checks who gets them. PreUIMessage
 * comes first, then UIWindowsMessage turns messages into input for the widgets, and what nobody
 * has taken goes on to the world. Post answers whether somebody took the message, and Answer,
 * called for each event of a widget that has the fixture as receiver, records it and decides
 * whether it counts as taken.
 */
#include "gui/input/PreUIMessage.h"
#include "gui/input/ShowLevelMessage.h"
#include "gui/input/UIWindowsMessage.h"
#include "platform/Clock.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"
#include "tests/gui/widget/WidgetTest.h"

using namespace UI;

namespace
{
class UIWindowsMessageTest : public WidgetTest
{
protected:
    UIWindowsMessageTest()
    {
        PreUIMessage::BeginAnew().SetUp();
        UIWindowsMessage::BeginAnew().SetUp();
        ShowLevelMessage::BeginAnew().SetUp();
    }
    ~UIWindowsMessageTest()
    {
        PreUIMessage::Destroy();
        UIWindowsMessage::Destroy();
        ShowLevelMessage::Destroy();
        GraphicsManager::Destroy();
    }

    static bool Post(uint32_t message, uintptr_t wParam = 0, intptr_t lParam = 0)
    {
        return MessageSubject::Instance().PostWindowMessage(message, wParam, lParam);
    }
};
}

TEST_F(UIWindowsMessageTest, WidgetsGetMessagesAsInput)
{
    // The steps depend on their order, because Shift and Ctrl are remembered from one message to
    // the next. Shift goes down, marks the double click and is released; WM_KILLFOCUS reaches no
    // widget but lets go of Ctrl, so the middle button comes without it. Alt belongs to
    // WM_SYSKEYDOWN alone and is gone at the wheel, where the high word, -240, makes two steps of
    // 120 backwards.
    const struct
    {
        uint32_t Message;
        uintptr_t WParam;
        intptr_t LParam;
        const char* Expected;
    } steps[] = {
        {WM_MOUSEMOVE, 0, PackWords(-3, 5), "mouse 7 at -3, 5"},
        {WM_KEYDOWN, VK_SHIFT, 0, "key 16 down shift"},
        {WM_LBUTTONDBLCLK, 0, PackWords(7, 9), "mouse 10 at 7, 9 shift"},
        {WM_KEYDOWN, VK_CONTROL, 0, "key 17 down shift ctrl"},
        {WM_KEYUP, VK_SHIFT, 0, "key 16 ctrl"},
        {WM_KILLFOCUS, 0, 0, ""},
        {WM_MBUTTONUP, 0, PackWords(1, 2), "mouse 6 at 1, 2"},
        {WM_SYSKEYDOWN, 'Q', 0, "key 81 down alt"},
        {WM_MOUSEWHEEL, uintptr_t(uint16_t(-240)) << 16, PackWords(1, 2), "mouse 9 at 1, 2 wheel -2"},
        {WM_CHAR, 'a', 0, "character 97"},
        {WM_IME_CHAR, u'中', 0, "character 20013"},
        {WM_SIZE, 0, 0, ""},
    };
    std::string seen;
    Answer = [&](const GUIEvent& event)
    {
        auto add = [&](bool isTrue, const std::string& text) { seen += isTrue ? text : ""; };
        bool isMouse = event.Kind == GUIEventKind::Mouse, isKey = event.Kind == GUIEventKind::Key;
        add(isMouse, "mouse " + std::to_string(int(event.Mouse)) + " at " + std::to_string(event.MouseX) + ", " +
                         std::to_string(event.MouseY));
        add(isKey && event.IsCharacter, "character " + std::to_string(event.Character));
        add(isKey && !event.IsCharacter, "key " + std::to_string(event.Key));
        add(isKey && event.IsDown, " down");
        add(event.Shift, " shift");
        add(event.Ctrl, " ctrl");
        add(event.Alt, " alt");
        add(event.Is(UI::MouseAction::Wheel), " wheel " + std::to_string(event.WheelSteps));
        return true;
    };
    IGUIElement& widget = Manager.Add<IGUIElement>(GUIRect::FromEdges(0, 0, 10, 10));
    widget.SetEventReceiver(this);
    for (const auto& step : steps)
    {
        // Focused anew for each step, so that none depends on what the last one did to the focus.
        // The first mouse position, (-3, 5), lies outside the widget and is still reported to it.
        Manager.Focus(widget);
        seen.clear();
        // An empty expectation stands for a message that no one takes, so the answer has to be
        // false.
        EXPECT_EQ(Post(step.Message, step.WParam, step.LParam), *step.Expected != 0) << step.Expected;
        EXPECT_EQ(seen, step.Expected);
    }
}

TEST_F(UIWindowsMessageTest, WhatAWidgetTakesDoesNotReachTheWorld)
{
    struct First : MessageObserver
    {
        bool OnWindowMessage(uint32_t, uintptr_t, intptr_t) override { return true; }
    };
    WorldCamera& view = GraphicsManager::Instance().GetCamera();
    // Presses the right button at x and answers whether the camera then moves. The position is
    // taken after a first FollowMouse(0), so only the following 100 count, and the drag is ended
    // so that the next call starts without one.
    auto turnsView = [&](int x)
    {
        Post(WM_MOUSEMOVE, 0, PackWords(x, 10));
        Post(WM_RBUTTONDOWN, 0, PackWords(x, 10));
        view.FollowMouse(0);
        glm::vec3 before = view.GetCamera().GetPosition();
        view.FollowMouse(100);
        view.StopCameraDrag();
        return view.GetCamera().GetPosition() != before;
    };
    Manager.Add<IGUIElement>(GUIRect::FromEdges(0, 0, 100, 100));
    EXPECT_FALSE(turnsView(50));
    EXPECT_TRUE(turnsView(500));
    First window;
    // Takes every message before widgets and world see it, so even the place beside the widget no
    // longer turns the view.
    PreUIMessage::Instance().Add(&window);
    EXPECT_FALSE(turnsView(500));
}

TEST_F(UIWindowsMessageTest, AWindowThatOpensUnderQuickClicksGetsNoneOfThem)
{
    Clock::SetByHand(1000, 0);
    int presses = 0;
    Answer = [&](const GUIEvent& event)
    {
        presses += event.Is(MouseAction::LeftDown);
        return true;
    };
    // Answers whether the press was taken, which is not the same as the widget hearing of it:
    // presses counts the latter.
    const auto click = [](uint32_t pause)
    {
        constexpr intptr_t place = PackWords(5, 5);
        Clock::Advance(pause);
        const bool isTaken = Post(WM_LBUTTONDOWN, 0, place);
        Post(WM_LBUTTONUP, 0, place);
        return isTaken;
    };
    EXPECT_FALSE(click(0)); // on somebody in the world
    IGUIElement& window = Manager.Add<IGUIElement>(GUIRect::FromEdges(0, 0, 10, 10));
    window.SetEventReceiver(this);
    Manager.Focus(window);
    EXPECT_TRUE(click(300));
    // At 1600, 600 after the click on the world but only 300 after the last one. The pause counts
    // from the previous click, so this one is swallowed too; the next comes after 600 and gets
    // through.
    EXPECT_TRUE(click(300));
    EXPECT_EQ(presses, 0);
    EXPECT_TRUE(click(600));
    EXPECT_EQ(presses, 1);
}
