#pragma once

#include "records/PetRecord.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/ModelPreview.h"
#include "UILogic/window/ModelTurner.h"

#include <optional>

// Base of the windows that tell all about a pet: numbers, skills, and its figure.
class PetPage : public LayoutWindow, public ICellOwner
{
protected:
    PetPage() = default;
    ~PetPage() = default;

    // Ids; those of several texts are the first, and 0 is none.
    struct Layout
    {
        int32_t Name = 0, Level = 0, CarryLevel = 0, Sex = 0, AttackType = 0, Type = 0, Quality = 0;
        int32_t HP = 0, MP = 0, Energy = 0, Loyalty = 0;
        int32_t Exp = 0, ExpLeft = 0; // with what the next level takes, or only what is still missing
        int32_t ExtraStatus = 0, CombatValues = 0, Points = 0;
        int32_t Attributes = 0, SkillAttributes = 0, ExtraAttributes = 0;
        int32_t Model = 0, TurnBack = 0, TurnForth = 0, Skills = 0;
    };
    void OpenPage(const Layout& layout);

    // Nothing for null.
    void ShowPet(const PetRecord* pet);
    // In each step of the game, while the window is shown.
    void TurnFigure();

    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    CellView GetCell(int32_t id) const override;

private:
    void ShowNumbers(const PetRecord& pet) const;
    void ShowFigure(const PetRecord* pet);
    void ShowSign(int32_t widget, const char* look, uint8_t value) const;

    Layout Ids{};
    CellGroup Cells{*this};
    std::array<PetSkill, 11> Skills;
    std::optional<ModelPreview> Figure;
    const void* Shown = nullptr; // the model that it has
    ModelTurner Turner;
};
