/*
 * Lays out the active skills of the pet that is out as one centred row of cells, and uses the one
 * that is clicked. OnPetsChanged builds Shown, which maps each visible cell to an index in the
 * pet's skills; drawing, cooldown and clicks go back through that map. SetUp has to run before it,
 * since the row is placed from Place.
 */
#include "UILogic/pet/PetBottomUI.h"

#include "logic/pet/PetSkillManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/skill/SkillMgr.h"
#include "UILogic/pet/PetList.h"

constexpr int32_t WindowId = 416300, FirstCell = 416301, CellCount = 10;

void PetBottomUI::SetUp()
{
    Place = Open("PetBottomBarUI.xml", WindowId)->GetLocalRect();
    Cells.Add(FindAll(FirstCell, CellCount));
    PetEventHub::Instance().Add(this);
}

// Without gaps: skills that work by themselves have no cell.
void PetBottomUI::OnPetsChanged()
{
    const PetData* pet = PetSysManager::Instance().GetMainPet();
    Shown.clear();
    // Starts at 1, so skill 0 gets no cell. Without a pet the loop ends at once, Shown stays empty
    // and the window is hidden.
    for (size_t i = 1; pet && i < pet->Skills.size(); ++i)
    {
        const PetSkill& skill = pet->Skills[i];
        const std::optional<SkillConfig> config = SkillMgr::Instance().GetSkillConfig(skill.Id, skill.Level);
        if (skill.IsFilled && config && !config->Passive)
        {
            Shown.push_back(i);
        }
    }
    for (int32_t i = 0; i < CellCount; ++i)
    {
        Find(FirstCell + i)->SetVisible(size_t(i) < Shown.size());
    }
    // Half the width of the unused cells: 400 wide with 4 skills gives 40 * 6 / 2 = 120. It is
    // added to the stored Place, not to the current position, so repeated changes do not add up.
    const float gap = Place.GetWidth() / CellCount * float(CellCount - Shown.size()) / 2;
    GetWindow()->SetPosition(UI::Floor({Place.Left + gap, Place.Top}));
    GetWindow()->SetVisible(!Shown.empty());
    Cells.RefreshAll();
}

const PetSkill* PetBottomUI::FindSkill(int32_t cell) const
{
    // An id below FirstCell becomes a huge number here, so the one comparison with the size
    // rejects both ends.
    const auto place = size_t(cell - FirstCell);
    const uint32_t pet = PetSysManager::Instance().GetMainPetId();
    return place < Shown.size() ? PetSkillManager::Instance().FindSkill(pet, Shown[place]) : nullptr;
}

CellView PetBottomUI::GetCell(int32_t id) const
{
    CellView view = ShowPetSkill(FindSkill(id), true);
    view.IsInRow = true;
    return view;
}

float PetBottomUI::GetCoolDown(int32_t id) const
{
    const PetSkill* skill = FindSkill(id);
    return skill ? PetSkillManager::GetCoolDown(*skill) : 0;
}

void PetBottomUI::OnCellClick(int32_t id, bool rightButton)
{
    if (!rightButton && FindSkill(id))
    {
        PetSkillManager::Instance().UseSkill(Shown[size_t(id - FirstCell)], nullptr, true);
    }
}
