#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

// The shortest way to a trade: with the selected player, or else with the one that is clicked next.
class QuickTradeMgr final : public GameManager, public Singleton<QuickTradeMgr>
{
public:
    void SetUp() override;

    void TradeWithTarget();
};
