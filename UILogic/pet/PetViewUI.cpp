/*
 * Shows one pet in a window of its own. SetUp ties the page's fields to the widget IDs of the
 * layout, Show fills the page before the window appears, and Step turns the figure as long as the
 * window is shown.
 */
#include "UILogic/pet/PetViewUI.h"

void PetViewUI::SetUp()
{
    constexpr int32_t window = 417000;
    Open("PetViewUI.xml", window);
    OpenPage({.Name = 417009,
              .Level = 417001,
              .CarryLevel = 417002,
              .Sex = 417003,
              .AttackType = 417004,
              .Type = 417005,
              .Quality = 417008,
              .HP = 417014,
              .MP = 417015,
              .Energy = 417010,
              .Loyalty = 417011,
              .Exp = 417012,
              .ExtraStatus = 417013,
              .CombatValues = 417016,
              .Points = 417019,
              .Attributes = 417100,
              .SkillAttributes = 417120,
              .Model = 417020,
              .TurnBack = 417006,
              .TurnForth = 417007,
              .Skills = 417160});
}

void PetViewUI::Step()
{
    if (IsShown())
    {
        TurnFigure();
    }
}

void PetViewUI::Show(const PetRecord& pet)
{
    ShowPet(&pet);
    // The class must be named here: Show(const PetRecord&) hides the Show() of the base.
    LayoutWindow::Show();
}
