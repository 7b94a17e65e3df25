#pragma once

#include "logic/world/object/PetData.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/RowTable.h"

// One pet by name in each row.
RowTable MakePetTable(UI::ElementRef<UI::GUIListBox> list);

// The player's pets, in a list of a window. One of them is always chosen.
class PetList
{
public:
    PetList() = default;
    explicit PetList(UI::ElementRef<UI::GUIListBox> list) : Rows(MakePetTable(list)) {}

    void Refresh();
    const PetData* GetChosen() const; // null without any

private:
    RowTable Rows;
};

// A skill in a cell; null for none.
CellView ShowPetSkill(const PetSkill* skill, bool isShort = false);
void ShowPetFace(UI::IGUIElement& element, const PetRecord* pet);
// A pet in a cell. The tooltip has its {%name} and its level, {%value}.
CellView ShowPet(const PetRecord& pet, const char* tipKey = "Pet_CellTip");
