#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/LayoutWindow.h"

// Leads to the pages on which the player gets crystals, and to the window that turns them into money.
class ChargeUI final : public GameManager, public LayoutWindow, public Singleton<ChargeUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
};
