#pragma once

#include "logic/object/PetRecord.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/RowTable.h"

// The player's pets by name, in a list of a window. One of them is always chosen.
class PetList
{
public:
    PetList() = default;
    explicit PetList(UI::ElementRef<UI::GUIListBox> list);

    void Refresh();
    const PetData* GetChosen() const; // null without any

private:
    RowTable Rows;
};

// What a cell shows of a skill; null for none.
CellView ShowPetSkill(const PetSkill* skill, bool isShort = false);
void ShowPetFace(UI::IGUIElement& element, const PetRecord* pet);
