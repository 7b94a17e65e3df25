#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/bag/BagManage.h"
#include "logic/shortcut/DefaultShortcuts.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "records/WorldRecords.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/GaugeBar.h"
#include "UILogic/window/LayoutWindow.h"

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

    // The shortcut that he drags out of it.
    Shortcut GetShortcut(const HandSource& source) const;
    // The frame of a cell that is shown.
    UI::ElementRef<> FindCell(size_t slot) const;

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void Refresh() override;
    void MakeRoom();
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    CellView GetCell(int32_t id) const override;
    float GetCoolDown(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnShortcuts(const ShortcutNotice& notice) { Put(notice.Groups); }
    void OnMapDescribed(const MapDescribed&);
    void OnPrologueEnded(const PrologueEnded&) { PutDefaults(Defaults.Out); }
    void OnAmountChanged(uint32_t) override { Cells.RefreshAll(); }
    void OnSkillLearned(uint16_t, uint8_t) override { Cells.RefreshAll(); }
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;

    bool Put(const ShortcutGroups& groups); // false when it is all the same
    void PutDefaults(const std::map<uint8_t, ShortcutGroups>& callings);
    void Exchange(size_t slot, size_t other);

    ShortcutGroups Groups;
    DefaultShortcuts Defaults;
    CellGroup Cells{*this};
    UI::ElementRef<> ExperienceBar;
    std::array<GaugeBar, 4> Experience; // its parts
};
