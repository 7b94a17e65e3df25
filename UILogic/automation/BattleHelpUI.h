#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/automation/BattleHelpManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// All that the game may do for the player while he fights. Its first page has the rules of the battle help; the others
// are windows of their own.
class BattleHelpUI final : public GameManager,
                           public LayoutWindow,
                           public ICellOwner,
                           public IBattleHelpEvent,
                           public Singleton<BattleHelpUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override { RefreshLater(); }
    void Refresh() override;
    void OnBattleHelpChanged() override;

    CellView GetCell(int32_t id) const override;
    float GetCoolDown(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;

    void TakeRules() const;

    CellGroup Cells{*this};
};
