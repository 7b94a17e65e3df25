#pragma once

#include "gui/widget/GUIManager.h"
#include "platform/WindowMessages.h"
#include "tests/core/session/PracticeGame.h"

// The practice game, whose interface gets input as the host sends it.
class InterfaceGame : public PracticeGame
{
protected:
    void ClickAt(UI::GUIPoint point)
    {
        intptr_t place = PackWords(int32_t(point.X), int32_t(point.Y));
        for (uint32_t message : {WM_MOUSEMOVE, WM_LBUTTONDOWN, WM_LBUTTONUP})
        {
            Machine.OnMessage(message, 0, place);
        }
    }
    void Click(const UI::IGUIElement& widget)
    {
        ASSERT_TRUE(widget.IsOnScreen()) << widget.GetName();
        UI::GUIRect rect = widget.GetRect();
        ClickAt({rect.Left + rect.GetWidth() / 2, rect.Top + rect.GetHeight() / 2});
    }
    void PressKey(uint32_t key)
    {
        Machine.OnMessage(WM_KEYDOWN, key, 0);
        Machine.OnMessage(WM_KEYUP, key, 0);
    }
    void PlayFor(int32_t milliseconds)
    {
        for (int32_t time = 0; time < milliseconds; time += FrameTime)
        {
            Clock::Sleep(FrameTime);
            Machine.Frame();
        }
    }

    static constexpr int32_t FrameTime = 20;
    UI::GUIManager& Interface = UI::GUIManager::Instance();
};
