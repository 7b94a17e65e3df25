#pragma once

#include "logic/world/object/PetRecord.h"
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

// What a cell shows of a skill; null for none.
CellView ShowPetSkill(const PetSkill* skill, bool isShort = false);
void ShowPetFace(UI::IGUIElement& element, const PetRecord* pet);
// What a cell shows of a pet. The tooltip has its {%name} and its level, {%value}.
CellView ShowPet(const PetRecord& pet, const char* tipKey = "Pet_CellTip");
