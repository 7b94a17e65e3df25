/*
 * Tries out the widget manager with one window and a button on it: which widget the pointer hits,
 * where keys and focus go, and what happens when a widget is closed, moved or disabled in the
 * middle of an event. Input enters as pointer or key events, and the resulting notices come back
 * to the fixture through the window's receiver. Tests set Answer to act while an event is still
 * running. A closed widget's memory is not used again before a Render, and the tests on lifetime
 * depend on that order.
 */
#include "gui/widget/GUIButtonEx.h"
#include "gui/widget/GUIEdit.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIMessageBox.h"
#include "gui/widget/GUIWindow.h"
#include "platform/Clock.h"
#include "platform/VirtualKeys.h"
#include "tests/gui/widget/WidgetTest.h"

using namespace UI;

namespace
{
constexpr GUIRect Place = GUIRect::FromEdges(100, 100, 300, 200);

class GUIManagerTest : public WidgetTest
{
protected:
    GUIManagerTest() { Window.SetEventReceiver(this); }

    void Press(uint32_t key) { Manager.OnInputEvent({.Kind = GUIEventKind::Key, .Key = key, .IsDown = true}); }
    bool Release(uint32_t key) { return Manager.OnInputEvent({.Kind = GUIEventKind::Key, .Key = key}); }
    bool PressAndRelease(uint32_t key)
    {
        Press(key);
        return Release(key);
    }

    GUIWindow& Window = Manager.AddWindow(Place, false, 1, nullptr, 7);
    GUIButton& Button = Manager.AddButton(GUIRect::FromEdges(10, 10, 60, 30), &Window, 8);
    // The button's rectangle is relative to the window at (100, 100), so on the screen it covers
    // 110 to 160 by 110 to 130.
    static constexpr float X = 120, Y = 120; // on the button
};
}

TEST_F(GUIManagerTest, AWindowMayEndInTheClickOfItsButton)
{
    LuaSystem::Instance().DoString("clicks = 0 function Count() clicks = clicks + 1 end");
    Button.RegisterScriptEvent(ScriptEvent::Click, "Count");
    ElementRef window(Window);
    ElementRef button(Button);
    IGUIElement* late = nullptr;
    Click(X, Y);
    EXPECT_EQ(TakeNotices(), Notices{GUINotice::Clicked});
    EXPECT_EQ(LuaSystem::Instance().GetGlobal<int>("clicks"), 1);

    // Closes the window from within the click of its own child, while calls on both are still
    // running. The script of the button comes after this notice and must not run any more, so the
    // count stays at 1.
    Answer = [&](const GUIEvent& event)
    {
        if (event.Is(GUINotice::Clicked))
        {
            Window.Close();
            Manager.AddButton(Place).SetText(u"another"); // not in the memory of the one that still runs
            late = &Manager.Add<IGUIElement>(Place, &Window);
        }
        return false;
    };
    Click(X, Y);
    EXPECT_FALSE(window);
    EXPECT_FALSE(button);
    EXPECT_TRUE(late->IsReleased()) << "nobody else would end it";
    EXPECT_EQ(button->GetText(), u""); // leads to a stand-in
    EXPECT_EQ(Manager.GetFocusElement(), nullptr);
    EXPECT_EQ(LuaSystem::Instance().GetGlobal<int>("clicks"), 1) << "the script of a button that is gone";

    // Frees the closed widgets, so the next button can take over the old address. The old
    // reference must still count as dead, though a widget lives there again.
    Manager.Render();
    GUIButton& next = Manager.AddButton(Place);
    EXPECT_EQ(&next, &Button) << "its memory is used again";
    EXPECT_FALSE(button);
    EXPECT_EQ(next.GetParent(), &Manager);
}

TEST_F(GUIManagerTest, NothingLiesInItself)
{
    // Both calls would make the window its own ancestor and must change nothing, or a walk through
    // the tree would not end.
    Window.AddChild(Window);
    Button.AddChild(Window);
    EXPECT_EQ(Manager.HitTest({X, Y}), &Button);
}

TEST_F(GUIManagerTest, AListRowMayRemoveItselfInItsClick)
{
    GUIListBox& list = Manager.AddListBox(GUIRect::FromEdges(0, 40, 100, 100), &Window);
    list.Init("", "", 20);
    for (int32_t id = 0; id < 3; ++id)
    {
        list.AddItem().SetID(id);
    }
    Answer = [&](const GUIEvent& event)
    {
        if (event.Is(GUINotice::RowClicked))
        {
            list.RemoveItem(list.GetActiveList());
        }
        return false;
    };
    // The list starts at y = 140 and its rows are 20 high, so 170 falls in row 1. Once that is
    // removed, the row with id 2 moves up from 40 to 20.
    Click(110, 170);
    EXPECT_EQ(list.GetListCount(), 2);
    EXPECT_EQ(list.GetActiveList(), -1);
    EXPECT_EQ(list.GetListItem(1)->GetID(), 2);
    EXPECT_EQ(list.GetListItem(1)->GetLocalRect().Top, 20);
}

TEST_F(GUIManagerTest, TheHighestAndLastRaisedWindowIsHit)
{
    GUIWindow& sameLayer = Manager.AddWindow(Place, false, 1);
    GUIWindow& below = Manager.AddWindow(Place, false, 0);
    EXPECT_EQ(Manager.HitTest({X, Y}), &sameLayer);
    // Raising works within a layer, so this one stays under the two windows of layer 1.
    Manager.Top(below);
    EXPECT_EQ(Manager.HitTest({X, Y}), &sameLayer);
    Manager.Top(Window);
    EXPECT_EQ(Manager.HitTest({X, Y}), &Button);
    Window.SetVisible(false);
    EXPECT_EQ(Manager.HitTest({X, Y}), &sameLayer) << "hidden with everything inside";
    sameLayer.SetCanHover(false);
    EXPECT_EQ(Manager.HitTest({X, Y}), &below);
    EXPECT_EQ(Manager.HitTest({300, 200}), &below) << "edges are inside";
    EXPECT_EQ(Manager.HitTest({301, 200}), &Manager);
}

TEST_F(GUIManagerTest, OfTwoWithOneNameTheOlderIsFound)
{
    GUIWindow& other = Manager.AddWindow(Place, false, 0);
    for (GUIWindow* window : {&Window, &other})
    {
        Manager.AddButton(Place, window, 9).SetName("Close");
    }
    // Raising changes which window is hit first, and a search in that order would give changing
    // answers. The result must depend on age alone.
    for (GUIWindow* raised : {&Window, &other, &Window})
    {
        Manager.Top(*raised);
        EXPECT_EQ(Manager.FindElement("Close")->GetParent(), &Window);
        EXPECT_EQ(Manager.FindElementByID(9)->GetParent(), &Window);
    }
    Window.Close();
    EXPECT_EQ(Manager.FindElement("Close")->GetParent(), &other);
}

TEST_F(GUIManagerTest, AModalBoxKeepsPointerAndKeysFromTheRest)
{
    Window.SetUseEsc(true);
    GUIMessageBox& box = Manager.AddMessageBox(GUIRect::FromEdges(500, 500, 600, 600), true, 3);
    box.InitFrame({}, nullptr, {});
    box.SetEventReceiver(this);
    // The box takes the press although it lies elsewhere, so the button hears nothing of it.
    EXPECT_TRUE(Send(MouseAction::LeftDown, X, Y));
    Send(MouseAction::LeftUp, X, Y);
    EXPECT_EQ(TakeNotices(), Notices{});
    EXPECT_TRUE(PressAndRelease(VK_RETURN));
    EXPECT_TRUE(PressAndRelease(VK_ESCAPE));
    EXPECT_EQ(TakeNotices(), (Notices{GUINotice::FirstAnswer, GUINotice::SecondAnswer}));

    box.SetVisible(false);
    Click(X, Y);
    EXPECT_EQ(TakeNotices(), Notices{GUINotice::Clicked});
    box.Close();
    EXPECT_EQ(Manager.GetChildren().size(), 1u) << "its screen ends with it";
    EXPECT_TRUE(PressAndRelease(VK_ESCAPE));
    EXPECT_FALSE(Window.IsVisible());

    Window.SetVisible(true);
    Window.SetPhyle(3);
    GUIWindow& next = Manager.AddWindow(Place, true);
    // Hidden first, so that SetVisible(true) is a real change once the group is set, and hides the
    // other window of that group.
    next.SetVisible(false);
    next.SetPhyle(3);
    next.SetVisible(true);
    EXPECT_FALSE(Window.IsVisible()) << "of the same group";
}

TEST_F(GUIManagerTest, AWindowIsDraggedWithinItsLimit)
{
    Window.SetMoveRect(GUIRect::FromEdges(0, 0, 400, 400));
    // The window is 200 by 100. A move by (50, 40) brings it to (150, 140). The next would put its
    // right edge at 500, beyond 400, and is refused, yet the third counts from its pointer
    // position: (400, 190) to (390, 200) is (-10, 10).
    const std::pair<GUIPoint, GUIPoint> steps[] = {
        {{250, 190}, {150, 140}}, // the pointer came from 200, 150
        {{400, 190}, {150, 140}}, // refused
        {{390, 200}, {140, 150}}, // and from where the pointer is now
    };
    Send(MouseAction::LeftDown, 200, 150);
    for (const auto& [pointer, place] : steps)
    {
        Send(MouseAction::Moved, pointer.X, pointer.Y);
        EXPECT_EQ(Window.GetPosition(), place);
    }
    Send(MouseAction::LeftUp, 390, 200);
    Send(MouseAction::Moved, 300, 300);
    EXPECT_EQ(Window.GetPosition(), (GUIPoint{140, 150}));
    EXPECT_EQ(Button.GetRect(), GUIRect::FromEdges(150, 160, 200, 180));

    // An empty rectangle lifts the limit, but a part of the window must still stay within reach on
    // the screen.
    Window.SetMoveRect({});
    Send(MouseAction::LeftDown, 330, 240);
    Send(MouseAction::Moved, -500, 2000); // the pointer may leave the game
    EXPECT_EQ(Manager.HitTest({0, 767}), &Window);
}

TEST_F(GUIManagerTest, ADragEndsWithWhatAllowsIt)
{
    // Detach stands last, since it takes the window out of the manager and no further drag could
    // start on it.
    const std::function<void()> ends[] = {
        [&] { Manager.OnInputLost({}); },
        [&] { Window.Detach(); },
    };
    for (const auto& end : ends)
    {
        Send(MouseAction::LeftDown, 200, 150);
        Send(MouseAction::Moved, 201, 150);
        GUIPoint place = Window.GetPosition();
        end();
        Send(MouseAction::Moved, 400, 400);
        EXPECT_EQ(Window.GetPosition(), place);
        EXPECT_EQ(Manager.GetFocusElement(), nullptr);
    }
}

TEST_F(GUIManagerTest, AKeyIsReleasedWhereItWasPressed)
{
    Window.SetUseEsc(true);
    Manager.Focus(Button);
    // The press goes to the button and the window sees at most the release, which must not hide
    // it. A full press and release then does.
    Press(VK_ESCAPE);
    Manager.KillFocus();
    Release(VK_ESCAPE);
    EXPECT_TRUE(Window.IsVisible());
    PressAndRelease(VK_ESCAPE);
    EXPECT_FALSE(Window.IsVisible());
}

TEST_F(GUIManagerTest, AButtonCanBeDraggedOntoAnotherWidget)
{
    GUIButton& target = Manager.AddButton(GUIRect::FromEdges(500, 500, 550, 550));
    Send(MouseAction::LeftDown, X, Y);
    Send(MouseAction::Moved, 510, 510);
    Send(MouseAction::LeftUp, 510, 510);
    // A press that turns into a drag ends without a Clicked, and the notice comes with the widget
    // under the pointer.
    EXPECT_EQ(Heard.back(), (std::pair<GUINotice, IGUIElement*>{GUINotice::Dropped, &target}));
    EXPECT_EQ(TakeNotices(), (Notices{GUINotice::DragStarted, GUINotice::Dropped}));
    EXPECT_EQ(Button.GetState(), GUIButton::State::Normal);
}

TEST_F(GUIManagerTest, AHeldButtonRepeatsUntilThePointerLeaves)
{
    Clock::SetByHand(1000, 0);
    GUIButtonEx& stepper = Manager.AddButtonEx(GUIRect::FromEdges(10, 50, 60, 70), &Window);
    // One second: at 1000 ms nothing comes yet, at 1001 the first Held, and the next one 50 ms
    // later.
    stepper.SetLastTime(1);
    Send(MouseAction::Moved, 120, 160);
    Send(MouseAction::LeftDown, 120, 160);
    const std::pair<uint64_t, Notices> times[] = {{1000, {}}, {1, {GUINotice::Held}}, {50, {GUINotice::Held}}};
    for (const auto& [wait, expected] : times)
    {
        Clock::Advance(wait);
        Manager.UpdateAll();
        EXPECT_EQ(TakeNotices(), expected) << wait;
    }
    Send(MouseAction::LeftUp, 120, 160);
    Manager.UpdateAll();
    EXPECT_EQ(TakeNotices(), Notices{GUINotice::Clicked});

    Send(MouseAction::LeftDown, 120, 160);
    stepper.SetEnable(false); // at the highest number
    Clock::Advance(2000);
    Manager.UpdateAll();
    EXPECT_EQ(TakeNotices(), Notices{});
    EXPECT_EQ(Manager.GetFocusElement(), nullptr) << "it would keep the keys and the pointer";
}

TEST_F(GUIManagerTest, AReferenceToAClosedWidgetHarmsNobody)
{
    ElementRef button(Button);
    Button.Close();
    ElementRef text(Manager.AddButton(Place, &Button)); // by whoever has not noticed
    button->Close();                                    // once more
    Manager.AddChild(Button);
    Manager.Render();
    EXPECT_FALSE(text);
    EXPECT_EQ(Manager.GetChildren().size(), 1u) << "its memory will be another widget";

    // One of these may take over the memory of the closed button. Calls through the old reference
    // must not reach it.
    GUIButton* others[] = {&Manager.AddButton(Place), &Manager.AddButton(Place), &Manager.AddButton(Place)};
    button->SetText(u"nobody");
    Manager.Focus(*button);
    for (const GUIButton* other : others)
    {
        EXPECT_TRUE(other->IsVisible());
        EXPECT_EQ(other->GetText(), u"");
    }
    EXPECT_EQ(Manager.GetFocusElement(), nullptr) << "it would take all keys";
}

TEST_F(GUIManagerTest, WhoLosesTheFocusMayPassItOn)
{
    GUIButton& next = Manager.AddButton(GUIRect::FromEdges(500, 500, 550, 550));
    GUIEdit& edit = Manager.AddEditBox(GUIRect::FromEdges(0, 0, 5, 5), &Window);
    edit.SetEventReceiver(this);
    // Does not hold the focus against a press on the button. FocusLost comes while the manager is
    // moving the focus, and the choice made in the answer must win over the button that was
    // pressed.
    edit.SetKeepFocus(true);
    edit.SetEdit(true);
    Answer = [&](const GUIEvent& event)
    {
        if (event.Is(GUINotice::FocusLost))
        {
            Manager.Focus(next);
        }
        return false;
    };
    Send(MouseAction::LeftDown, X, Y);
    EXPECT_EQ(Manager.GetFocusElement(), &next);
    Manager.KillFocus();
    Send(MouseAction::LeftUp, X, Y);
    EXPECT_EQ(TakeNotices(), Notices{}) << "a click without a press";
}
