#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/GameObjectPropertyManager.h"
#include "logic/shortcut/Shortcut.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/BagManage.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/GaugeBar.h"
#include "UILogic/LayoutWindow.h"

// Two groups, of which only the second one is shown.
using ShortcutGroups = std::array<std::array<Shortcut, 12>, 2>;

// What lies on the bar. The server keeps it: both send it as a whole.
struct ShortcutNotice
{
    static constexpr uint16_t Identifier = 29500;
    explicit ShortcutNotice(ByteReader& reader);
    ShortcutGroups Groups;
};

// The bar at the bottom: things and skills on the keys 1 to 6 and F1 to F6, and the player's experience.
class BottomBarUI final : public GameManager,
                          public LayoutWindow,
                          public RecordReceiver,
                          public ICellOwner,
                          public IBagEvent,
                          public ISkillEvent,
                          public IGameObjectPropertyEvent,
                          public Singleton<BottomBarUI>
{
public:
    void SetUp() override;

    // None for a place that there is not.
    Shortcut GetShortcut(size_t group, size_t slot) const;
    // The server hears of it at once.
    void SetShortcut(size_t group, size_t slot, const Shortcut& shortcut);
    void SetShortcuts(const ShortcutGroups& groups);

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void Refresh() override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    CellView GetCell(int32_t id) const override;
    float GetCoolDown(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnShortcuts(const ShortcutNotice& notice);
    void OnAmountChanged(uint32_t) override { Cells.RefreshAll(); }
    void OnSkillLearned(uint16_t, uint8_t) override { Cells.RefreshAll(); }
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;

    void Save() const;

    ShortcutGroups Groups;
    CellGroup Cells{*this};
    std::array<GaugeBar, 4> Experience;
};
