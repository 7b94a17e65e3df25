#pragma once

#include "gui/widget/GUIButton.h"

namespace UI
{
// A button that goes on telling that it is held (GUINotice::Held), with each slow tick after its delay.
class GUIButtonEx final : public GUIButton
{
public:
    void SetLastTime(uint32_t seconds) { Delay = seconds; }

    void Update() override;
    bool OnEvent(const GUIEvent& event) override;

private:
    uint32_t Delay = 0;
    uint64_t PressTime = 0; // 0 while it is not pressed
    bool Hovered = false;
};
}
