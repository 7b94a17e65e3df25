/*
 * Lists the player's pets by name and turns pets and skills into the pictures and tooltips that
 * cells show. A row carries the id of its pet, not a pointer, so GetChosen looks the pet up afresh
 * and its result should not be kept across changes of the list. The functions below the class's
 * methods hold no state.
 */
#include "UILogic/pet/PetList.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/pet/PetSysManager.h"
#include "logic/skill/SkillMgr.h"
#include "UILogic/window/RoleIndividualUI.h"

constexpr UI::GUIRect FaceRect = UI::GUIRect::FromEdges(0, 0, 64, 64);

RowTable MakePetTable(UI::ElementRef<UI::GUIListBox> list)
{
    constexpr int32_t rim = 8;
    return {list, {{rim, int32_t(list->GetLocalRect().GetWidth()) - rim}}};
}

void PetList::Refresh()
{
    std::vector<RowTable::Row> rows;
    for (const Ref<PetData>& pet : PetSysManager::Instance().GetPetList())
    {
        rows.push_back({pet->Id, {pet->Name}});
    }
    // Has to be read before the rows are moved away. An empty list has no front, so 0 stands for
    // no pet.
    const uint32_t first = rows.empty() ? 0 : rows.front().Id;
    Rows.Show(std::move(rows));
    // Keeps a choice that is still there. With pets 7 and 9 and no row chosen, 7 becomes the
    // chosen one.
    if (!Rows.GetChosen())
    {
        Rows.Choose(first);
    }
}

const PetData* PetList::GetChosen() const
{
    const RowTable::Row* row = Rows.GetChosen();
    return row ? PetSysManager::Instance().FindPet(row->Id) : nullptr;
}

CellView ShowPetSkill(const PetSkill* skill, bool isShort)
{
    // No skill, an unfilled place and a skill without a config all end as null, and so as an empty
    // cell.
    const VirtualSkill* config =
        skill && skill->IsFilled ? SkillMgr::Instance().FindSkillConfig(skill->Id, skill->Level) : nullptr;
    return config ? CellView{.Icon = config->IconFile,
                             .IconRect = config->GetIconRect(),
                             .Tip = PetSkillTip{skill->Id, skill->Level, isShort}}
                  : CellView();
}

void ShowPetFace(UI::IGUIElement& element, const PetRecord* pet)
{
    RoleIndividualUI::ShowFace(element, pet ? RoleIndividualUI::GetPetTexture(pet->Kind, pet->Level) : "");
}

CellView ShowPet(const PetRecord& pet, const char* tipKey)
{
    return {.Icon = RoleIndividualUI::GetPetTexture(pet.Kind, pet.Level),
            .IconRect = FaceRect,
            .Tip = FillText(tipKey, {{u"{%name}", pet.Name}, {u"{%value}", Format(u"%u", pet.Level)}})};
}
