/*
 * Declares the page of the player's mounts and the window that prices the next level of one of
 * them. Both keep an index into the grids of MountGridManager and read the grid afresh on each
 * Refresh, so they hold no copy of a mount that could grow stale. Change events just ask for a
 * later Refresh.
 */
#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/bag/BagManage.h"
#include "logic/mount/MountGridManager.h"
#include "logic/thing/CurrencyManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/ModelPreview.h"
#include "UILogic/window/ModelTurner.h"

// The player's mounts, in the second page of the window of his pets.
class MountMainUI final : public GameManager,
                          public LayoutWindow,
                          public ICellOwner,
                          public IMountEvent,
                          public Singleton<MountMainUI>
{
public:
    void SetUp() override;
    void Step() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    void OnShown() override { RefreshLater(); }
    void Refresh() override;
    void OnMountsChanged() override { RefreshLater(); }

    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;
    void ShowMark() const;
    void ShowTexts(const MountGrid& grid) const;
    void ShowFigure(const MountGrid& grid);

    size_t Chosen = 0;
    CellGroup Cells{*this};
    // Needs its widget from the layout, so it stays empty until SetUp.
    std::optional<ModelPreview> Figure;
    // The entry the figure was last drawn from, borrowed from MountConfig and compared by address;
    // null while no figure is shown.
    const RideClientConfig* Shown = nullptr;
    ModelTurner Turner;
};

// The price of the next level of a mount.
class MountIntensifyUI final : public GameManager,
                               public LayoutWindow,
                               public IMountEvent,
                               public ICurrencyEvent,
                               public IBagEvent,
                               public Singleton<MountIntensifyUI>
{
public:
    void SetUp() override;
    void OpenFor(size_t grid);

private:
    bool OnClick(int32_t id) override;
    void Refresh() override;
    void OnMountsChanged() override { RefreshLater(); }
    void OnBalanceChanged(Currency) override { RefreshLater(); }
    void OnAmountChanged(uint32_t) override { RefreshLater(); }

    // The index, not the mount: after a level is gained, Refresh finds the next price by itself.
    size_t Grid = 0;
    uint64_t Asked = 0; // when he has last done so
};
