#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/GaugeBar.h"
#include "UILogic/window/LayoutWindow.h"

// A bar that fills while the player chants.
class IntoneUI final : public GameManager, public LayoutWindow, public Singleton<IntoneUI>
{
public:
    void SetUp() override;
    void Update() override;

private:
    GaugeBar Bar;
};
