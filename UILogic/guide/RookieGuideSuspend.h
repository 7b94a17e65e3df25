#pragma once

#include "gui/widget/ElementRef.h"

#include <string>

// A few words in a frame beside a widget, with an arrow to it; the widget shines. The frame is above all windows, but
// waits while the player has opened one there; nothing of it is in the pointer's way.
class RookieGuideSuspend
{
public:
    RookieGuideSuspend() = default;
    ~RookieGuideSuspend() { Hide(); }
    RookieGuideSuspend(RookieGuideSuspend&&) = delete;

    // Nothing happens while it is there already, or another guide points there.
    void Show(const std::u16string& text, UI::IGUIElement& target);
    void Hide();
    // In each frame: the widget may have moved, or be hidden.
    void Follow();

private:
    void Place(const UI::GUIRect& target);

    UI::ElementRef<> Frame, Target, Arrow;
};

// An arrow that dances on a widget.
class GuideEffectMark
{
public:
    GuideEffectMark() = default;
    ~GuideEffectMark() { Stop(); }
    GuideEffectMark(GuideEffectMark&&) = delete;

    // Nothing happens while it is there already, or another guide points there.
    void Attach(UI::IGUIElement& widget);
    void Follow(); // likewise
    void Stop();

private:
    UI::ElementRef<> Widget;
};
