#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIButton.h"

// Turns a figure for as long as the player holds one of two buttons.
class ModelTurner
{
public:
    ModelTurner() = default;
    ModelTurner(UI::ElementRef<UI::GUIButton> back, UI::ElementRef<UI::GUIButton> forth) : Back(back), Forth(forth) {}

    void SetVisible(bool visible)
    {
        Back->SetVisible(visible);
        Forth->SetVisible(visible);
    }

    // How far, in one step of the game.
    float GetTurn() const
    {
        constexpr float step = 0.034906585f; // two degrees
        constexpr auto isHeld = [](const UI::GUIButton& button)
        { return button.GetState() == UI::GUIButton::State::Pressed; };
        return step * float(isHeld(*Forth) - isHeld(*Back));
    }

private:
    UI::ElementRef<UI::GUIButton> Back, Forth;
};
