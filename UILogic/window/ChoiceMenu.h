#pragma once

#include "UILogic/window/PopUpWindow.h"

#include <functional>

// A menu below a button. Its window holds nothing but the choices; their ids follow that of the window.
class ChoiceMenu final : public PopUpWindow
{
public:
    // The function hears which one the player takes, from 0 on.
    void SetUp(std::string_view layout, int32_t window, std::function<void(int32_t choice)> choose);
    // Another click on the button closes it.
    void OpenBelow(const UI::IGUIElement& button);

private:
    bool OnClick(int32_t id) override;

    int32_t First = 0;
    std::function<void(int32_t choice)> Choose;
};
