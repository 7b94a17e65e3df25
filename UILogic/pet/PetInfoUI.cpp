/*
 * Polls the pet that is out and shows its name, level, bars and mode, and turns clicks into
 * selecting it, switching its mode or opening its menu. It keeps no pet between calls: each method
 * asks the managers again, so a pet that has been recalled or replaced leaves no stale pointer
 * here.
 */
#include "UILogic/pet/PetInfoUI.h"

#include "gui/layout/UILoader.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/pet/PetFightManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/pet/PetList.h"
#include "UILogic/pet/PetSysMainUI.h"
#include "UILogic/tooltip/ShowIcon.h"

namespace
{
constexpr int32_t WindowId = 416000, LifeBar = 416001, ManaBar = 416002, LevelText = 416003, NameText = 416004,
                  ModeButton = 416005, Portrait = 416006, MenuId = 416070;

// The icon, the hint and the click all ask this, so they agree on the mode.
bool Attacks()
{
    return PetFightManager::Instance().GetPetMode() == PetMode::Attacks;
}
}

void PetInfoUI::SetUp()
{
    Fasten(*Open("MainPet.xml", WindowId, Placing::AsDrawn));
    Life = GaugeBar(Find(LifeBar));
    Mana = GaugeBar(Find(ManaBar));
    Menu.SetUp("MainPet.xml", MenuId, Choose);
}

// Whatever has changed it, it is right again with the next tick.
void PetInfoUI::SlowTick()
{
    const PetData* pet = PetSysManager::Instance().GetMainPet();
    // From here on pet means a record that also has its object in the world. A record alone hides
    // the window just as no pet does.
    pet = pet && GameObjectManager::Instance().Find<Pet>(pet->Id) ? pet : nullptr; // not yet, on the way to a map
    GetWindow()->SetVisible(pet);
    if (pet)
    {
        Find(NameText)->SetText(pet->Name);
        Find(LevelText)->SetText(Format(u"%u", pet->Level));
        Life.Show(pet->HP, pet->MaxHP);
        Mana.Show(pet->MP, pet->MaxMP);
        ShowPetFace(*Find(Portrait), pet);
        const UITemplate& sign = UILoader::Instance().GetTemplate(Attacks() ? "T_Attack" : "T_Defense");
        ShowIcon(*Find(ModeButton), sign.Texture, sign.GetSource());
    }
}

std::u16string PetInfoUI::GetHint(const UI::IGUIElement& element) const
{
    return element.GetID() == ModeButton
               ? GetMessageText(Attacks() ? "PetInfoBtnDefenceState" : "PetInfoBtnFollowState")
               : LayoutWindow::GetHint(element);
}

bool PetInfoUI::OnClick(int32_t id)
{
    if (id == ModeButton)
    {
        // From Attacks it goes to Waits, from anything else to Attacks. The icon is not touched
        // here; SlowTick draws it anew.
        PetFightManager::Instance().SetPetMode(Attacks() ? PetMode::Waits : PetMode::Attacks);
    }
    return id == ModeButton;
}

// A click selects it, as one on itself does. The right button has a menu.
bool PetInfoUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    // Comes before the pet is looked up, so the menu does not depend on its object being there.
    if (event.Is(UI::GUINotice::WindowReleased))
    {
        OpenMenu(*GetWindow());
        return true;
    }
    GameObject* pet = GameObjectManager::Instance().FindObject(PetSysManager::Instance().GetMainPetId());
    // Without the object a left press is not consumed and falls through to false.
    if (event.Is(UI::MouseAction::LeftDown) && pet)
    {
        TargetGameObjectManager::Instance().SelectTarget(pet);
        return true;
    }
    return false;
}

void PetInfoUI::Choose(int32_t choice)
{
    PetSysManager& pets = PetSysManager::Instance();
    // Asked for when the choice is made, not when the menu opens: rename and release go to the pet
    // that is out at that moment.
    const uint32_t pet = pets.GetMainPetId();
    switch (choice)
    {
    case 0: return pets.RequestRecall();
    case 1: return PetSysMainUI::Instance().ShowRenamePanel(pet);
    case 2: return pets.AskReleasePet(pet);
    default: return;
    }
}
