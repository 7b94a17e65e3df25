/*
 * Runs the windows in which a thing is used on one of the player's pets. The base opens the
 * window, keeps the list of pets and draws the chosen one with its skills; a derived class
 * supplies the Request that the button sends. Clicks on a row refresh at once, changes of the pets
 * through RefreshLater. The locking window also keeps a chosen skill, which is valid only for the
 * pet in Owner.
 */
#include "UILogic/pet/PetSkillWindows.h"

#include "logic/pet/PetSkillManager.h"

constexpr int32_t SkillCount = 10;

void PetSkillWindow::Open(const Layout& layout, int32_t number, HandKind hand)
{
    WorkWindow::Open(layout.File, layout.Window, PetSkillManager::Instance(), number, hand);
    Window = layout.Window;
    // Ids follow from that of the window: for 416200 the name is 416201, the portrait 416202, and
    // the skills are 416203 to 416212.
    FirstSkill = layout.Window + 3;
    AddCell(layout.Thing, number);
    for (int32_t i = 0; i < SkillCount; ++i)
    {
        AddCell(FirstSkill + i);
    }
    OpenBeside(layout.File, layout.List);
    Pets = PetList(Find<UI::GUIListBox>(layout.List));
    AddRequest(layout.Button,
               [this]
               {
                   // Looked up when the button is pressed; without a pet nothing is sent.
                   if (const PetData* pet = Pets.GetChosen())
                   {
                       Request(*pet);
                   }
               });
    PetEventHub::Instance().Add(this);
}

void PetSkillWindow::Refresh()
{
    // Comes first, because it may choose another pet, and all below shows the chosen one.
    Pets.Refresh();
    const PetData* pet = Pets.GetChosen();
    ShowText(Window + 1, pet ? pet->Name : u"");
    ShowPetFace(*Find(Window + 2), pet);
    RefreshCells();
}

bool PetSkillWindow::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::RowClicked))
    {
        Refresh();
        return true;
    }
    return WorkWindow::OnWidgetEvent(event);
}

CellView PetSkillWindow::GetCell(int32_t id) const
{
    const int32_t place = id - FirstSkill;
    if (place < 0 || place >= SkillCount)
    {
        return WorkWindow::GetCell(id);
    }
    const PetData* pet = Pets.GetChosen();
    // Place 0 shows skill 1; the skill at index 0 has no cell here.
    return ShowPetSkill(pet ? &pet->Skills[size_t(place) + 1] : nullptr);
}

void PetLearnSkillUI::SetUp()
{
    Open({"PetLearnSkillUI.xml", 416100, 416151, 416130, 416131}, PetSkillManager::Learning, HandKind::PetLearnUI);
}

void PetLearnSkillUI::Request(const PetData& pet)
{
    PetSkillManager::Instance().RequestLearn(pet.Id);
}

void PetLockSkillUI::SetUp()
{
    Open({"PetLockSkillUI.xml", 416200, 416251, 416230, 416231}, PetSkillManager::Locking, HandKind::PetLockUI);
}

void PetLockSkillUI::Request(const PetData& pet)
{
    PetSkillManager::Instance().RequestLock(pet.Id, Chosen);
}

void PetLockSkillUI::Refresh()
{
    PetSkillWindow::Refresh();
    const PetData* pet = Pets.GetChosen();
    const uint32_t owner = pet ? pet->Id : 0;
    // The choice ends when the pet changes or is gone, or when the skill has become locked. The
    // exchange stands first so that Owner is updated in every case, and the test for null comes
    // before the skill is read.
    if (std::exchange(Owner, owner) != owner || !pet || pet->Skills[Chosen].IsLocked)
    {
        Chosen = 0;
        // The base has already drawn the cells with the old choice, so they are drawn once more.
        RefreshCells();
    }
}

CellView PetLockSkillUI::GetCell(int32_t id) const
{
    CellView view = PetSkillWindow::GetCell(id);
    // Means something only for the ten skill cells, 416205 giving 3; for other ids it is not used.
    const auto index = size_t(id - FirstSkill + 1);
    const PetData* pet = Pets.GetChosen();
    if (id >= FirstSkill && id < FirstSkill + SkillCount && pet)
    {
        view.IsChosen = index == Chosen;
        view.IsCovered = pet->Skills[index].IsLocked; // it is protected already
    }
    return view;
}

void PetLockSkillUI::OnCellClick(int32_t id, bool rightButton)
{
    const auto index = size_t(id - FirstSkill + 1);
    const PetData* pet = Pets.GetChosen();
    if (id < FirstSkill || id >= FirstSkill + SkillCount)
    {
        WorkWindow::OnCellClick(id, rightButton);
    }
    else if (pet && pet->Skills[index].IsFilled && !pet->Skills[index].IsLocked)
    {
        // Only a filled skill without a lock gets here, with either mouse button. A click on
        // another one leaves the earlier choice as it was.
        Chosen = index;
        RefreshCells();
    }
}
