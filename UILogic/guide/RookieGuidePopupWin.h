#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/LayoutWindow.h"

// A window with a picture that moves, or one that does not, and a sentence. A click closes it, and so do thirty
// seconds.
class RookieGuidePopupWin final : public GameManager, public LayoutWindow, public Singleton<RookieGuidePopupWin>
{
public:
    void SetUp() override;
    void SlowTick() override;

    // An effect by the name of its file (.eff), or a texture. False while another one is open.
    bool Open(const std::string& picture, const std::u16string& text);

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override;

    CountDownTimer Time;
};
