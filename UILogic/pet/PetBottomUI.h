#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/pet/PetEventHub.h"
#include "records/PetRecord.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// The skills of the pet that is out, for a click.
class PetBottomUI final : public GameManager,
                          public LayoutWindow,
                          public ICellOwner,
                          public IPetEvent,
                          public Singleton<PetBottomUI>
{
public:
    void SetUp() override;

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    void OnPetsChanged() override;

    CellView GetCell(int32_t id) const override;
    float GetCoolDown(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    const PetSkill* FindSkill(int32_t cell) const;

    std::vector<size_t> Shown; // of its skills, cell by cell
    UI::GUIRect Place;         // with all cells
    CellGroup Cells{*this};
};
