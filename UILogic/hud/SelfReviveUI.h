#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/ReviveConfig.h"
#include "UILogic/window/LayoutWindow.h"

// Asks the player who has fallen where he wants to get up. After five minutes he does so at the safe place.
class SelfReviveUI final : public GameManager, public LayoutWindow, public Singleton<SelfReviveUI>
{
public:
    void SetUp() override;
    void SlowTick() override;

private:
    bool OnClick(int32_t id) override;
    std::u16string GetHint(const UI::IGUIElement& button) const override;

    void Ask();
    void Choose(ReviveMode mode);

    CountDownTimer TimeLeft;
    CountDownTimer Answer; // the server's: without one, the player chooses again
};
