/*
 * Declares a window that joins a group of cells, the player's properties and a preview of his
 * figure. The cell group turns to this object as its owner for what a cell shows, gives and
 * accepts. Changes of slots, locks, capacity and properties come in through the listener
 * interfaces.
 */
#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/GameObjectPropertyManager.h"
#include "logic/thing/ThingContainers.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/LayoutWindow.h"
#include "UILogic/ModelPreview.h"
#include "UILogic/ModelTurner.h"

// The player's numbers, what he wears, and his figure in it.
class PlayerAttributeUI final : public GameManager,
                                public LayoutWindow,
                                public ICellOwner,
                                public IContainerEvent,
                                public IGameObjectPropertyEvent,
                                public Singleton<PlayerAttributeUI>
{
public:
    void SetUp() override;
    void Step() override;

private:
    // The overrides from here on are private, so outside code reaches them only through the base
    // classes.
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void Refresh() override;

    CellView GetCell(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnSlotChanged(const ThingPlace& place) override;
    // Locking and unlocking are both treated as a change of the slot, so the flag is not needed.
    void OnLockChanged(const ThingPlace& place, bool) override { OnSlotChanged(place); }
    // Refreshes all cells, whichever container has changed.
    void OnCapacityChanged(ContainerType) override { Cells.RefreshAll(); }
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;

    void ShowExperience();
    void ShowVigour();
    void ShowFigure();

    // Gets this object while the members below are not yet built, so it must not call back from
    // its constructor.
    CellGroup Cells{*this};
    UI::GUIRect FullBar; // of his vigour
    std::optional<ModelPreview> Figure;
    // Empty at first, which can be told apart from a figure that wears nothing.
    std::optional<AvatarParts> FigureParts; // that it wears
    ModelTurner Turner;
    CMSTimer LevelPause; // runs until the server has answered: a second wish would cost him one more level
};
