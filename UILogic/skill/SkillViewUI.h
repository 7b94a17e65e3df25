#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/artifact/ArtifactManager.h"
#include "logic/bag/BagManage.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/skill/SkillLevelupUI.h"

// The skills of the player's calling, which he learns here, the special ones, and those that he has from the souls in
// his artifact. From here they go onto the bar.
class SkillViewUI final : public GameManager,
                          public LayoutWindow,
                          public ICellOwner,
                          public ISkillEvent,
                          public IGameObjectPropertyEvent,
                          public ICurrencyEvent,
                          public IBagEvent,
                          public IWorkEvent,
                          public Singleton<SkillViewUI>
{
public:
    void SetUp() override;

    void ShowSouls();

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void OnHidden() override { Question.Hide(); }
    void Refresh() override;

    CellView GetCell(int32_t id) const override;
    float GetCoolDown(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnSkillLearned(uint16_t, uint8_t) override { OnWorkChanged(); }
    void OnWorkOpened() override {}
    void OnWorkChanged() override; // in his artifact
    // All that a lesson may take.
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;
    void OnBalanceChanged(Currency) override { RefreshLater(); }
    void OnAmountChanged(uint32_t) override { RefreshLater(); }

    CellGroup Cells{*this};
    SkillLevelupUI Question;
};
