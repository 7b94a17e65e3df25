#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/artifact/ArtifactManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/ModelPreview.h"
#include "UILogic/window/ModelTurner.h"

#include <optional>

// A hole of the player's artifact in a cell, with the soul in it.
CellView ShowHole(size_t hole);

// The player's artifact: its holes and souls, what it gives, and the soul that floats beside him.
class ArtifactMainUI final : public GameManager,
                             public LayoutWindow,
                             public ICellOwner,
                             public IWorkEvent,
                             public Singleton<ArtifactMainUI>
{
public:
    void SetUp() override;
    void Step() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    void OnShown() override { RefreshLater(); }
    void Refresh() override;
    void OnWorkOpened() override {}
    void OnWorkChanged() override { RefreshLater(); }

    CellView GetCell(int32_t id) const override;
    void ShowFigure();

    CellGroup Cells{*this};
    std::optional<ModelPreview> Figure;
    const SoulConfig::Model* Shown = nullptr;
    ModelTurner Turner;
};
