/*
 * Turns clicks, drags, key presses and waiting into the window messages and frames that the state
 * machine gets, so that a test drives the interface from its outer edge. The mouse helpers all end
 * in Mouse, with points taken from the rectangles of widgets. What a message only starts is
 * finished by the frames that PlayFor runs.
 */
#pragma once

#include "game/StateMachineManager.h"
#include "gui/widget/GUIManager.h"
#include "platform/Window.h"
#include "platform/WindowMessages.h"
#include "tests/session/PracticeGame.h"

// The practice game, whose interface gets input as the host sends it.
class InterfaceGame : public PracticeGame
{
protected:
    using PracticeGame::PracticeGame;

    // The widget must exist, since the result is dereferenced at once.
    UI::IGUIElement& Widget(int32_t id) { return *Interface.FindElementByID(id); }
    UI::IGUIElement& Widget(const char* name) { return *Interface.FindElement(name); }
    static UI::GUIPoint Middle(const UI::IGUIElement& widget)
    {
        const UI::GUIRect place = widget.GetRect();
        return {place.Left + place.GetWidth() / 2, place.Top + place.GetHeight() / 2};
    }
    void Mouse(uint32_t message, UI::GUIPoint point)
    {
        // Fractions of a pixel are cut off: the middle of a widget 25 wide at 0 is 12.5 and is
        // sent as 12.
        Machine.OnMessage(message, 0, PackWords(int32_t(point.X), int32_t(point.Y)));
    }
    void ClickAt(UI::GUIPoint point)
    {
        for (uint32_t message : {WM_MOUSEMOVE, WM_LBUTTONDOWN, WM_LBUTTONUP})
        {
            Mouse(message, point);
        }
    }
    void Drag(UI::GUIPoint from, UI::GUIPoint to)
    {
        Mouse(WM_MOUSEMOVE, from);
        Mouse(WM_LBUTTONDOWN, from);
        Mouse(WM_MOUSEMOVE, to);
        Mouse(WM_LBUTTONUP, to);
    }
    void Click(const UI::IGUIElement& widget)
    {
        // A failed assertion leaves only this method, so the test goes on without the click.
        ASSERT_TRUE(widget.IsOnScreen()) << widget.GetName();
        ClickAt(Middle(widget));
    }
    void PressKey(uint32_t key)
    {
        Machine.OnMessage(WM_KEYDOWN, key, 0);
        Machine.OnMessage(WM_KEYUP, key, 0);
    }
    void PlayFor(int32_t milliseconds)
    {
        // Rounds up to whole frames: 50 ms run three frames of 20 ms, and 0 runs none.
        for (int32_t time = 0; time < milliseconds; time += FrameTime)
        {
            // A game that repeats waits in each frame for whom it needs.
            GameWindow::IsRepeatable() ? Clock::Advance(FrameTime) : Clock::Sleep(FrameTime);
            Machine.Frame();
        }
    }

    static constexpr int32_t FrameTime = 20;
    UI::GUIManager& Interface = UI::GUIManager::Instance();
};
