/*
 * Runs the player's pet window: a list, the page of the chosen pet, and buttons that send requests
 * for it. Potential points are first collected in Points, and Refresh lays them over a copy of the
 * record, so the window shows their effect before anything is sent; the assign button sends them.
 * Chosen ties them to one pet. Row clicks and points refresh at once, while opening the window and
 * changes of the pets go through RefreshLater.
 */
#include "UILogic/pet/PetSysMainUI.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/pet/PetActivityManager.h"
#include "logic/pet/PetPropertyManager.h"
#include "logic/pet/PetSysManager.h"
#include "UILogic/mount/MountMainUI.h"
#include "UILogic/pet/PetActivityWindows.h"

#include <numeric>

namespace
{
constexpr int32_t WindowId = 410000, CloseButton = 410001, ListId = 410015, ReleaseButton = 410016, CallButton = 410017,
                  RenameButton = 410080, EnergyButton = 410081, LoyaltyButton = 410082, LifeButton = 410083,
                  AssignButton = 410084, WorkButton = 410085, TrainButton = 410087, BusyButton = 410088,
                  FirstPointGroup = 410130, FirstPlus = 410200, FirstMinus = 410210;
// Equals the length of Points, as the number of a button is used as an index into it.
constexpr int32_t AttributeCount = 5;
}

void PetSysMainUI::SetUp()
{
    // Opened before OpenPage, which looks up widgets of the window.
    Open("PetInfoUI.xml", WindowId);
    // Exp is left at 0, so only the experience still missing is written.
    OpenPage({.Name = 410060,
              .Level = 410010,
              .CarryLevel = 410011,
              .Sex = 410012,
              .AttackType = 410013,
              .Type = 410014,
              .Quality = 410022,
              .HP = 410065,
              .MP = 410066,
              .Energy = 410061,
              .Loyalty = 410062,
              .ExpLeft = 410063,
              .ExtraStatus = 410064,
              .CombatValues = 410067,
              .Points = 410019,
              .Attributes = 410100,
              .SkillAttributes = 410120,
              .ExtraAttributes = 410110,
              .Model = 410002,
              .TurnBack = 410020,
              .TurnForth = 410021,
              .Skills = 410040});
    SetHints({{EnergyButton, "PetSys_FeedEnergyTip"},
              {LoyaltyButton, "PetSys_FeedLoyaltyTip"},
              {LifeButton, "PetSys_FeedLifeTip"}});
    SetCloseButtons({CloseButton});
    Pets = PetList(Find<UI::GUIListBox>(ListId));
    Hatching.SetUp();
    constexpr int32_t letters = PetRecord::NameUnits - 1; // and a zero in records
    Renaming.SetUp({"PetMessageBoxUI.xml", 414000, 414001, 414002, 414003}, letters);
    PetEventHub::Instance().Add(this);
    LuaSystem::Instance().Bind("UIShow.ShowPetMainUI", [] { Instance().Toggle(); });
}

void PetSysMainUI::Step()
{
    if (IsShown())
    {
        TurnFigure();
    }
}

void PetSysMainUI::ShowRenamePanel(uint32_t pet)
{
    if (PetSysManager::Instance().FindPet(pet))
    {
        // The callback keeps the id and not a pointer, since the pet may be gone by the time a
        // name is entered.
        Renaming.Ask(u"",
                     [pet](const std::u16string& name)
                     {
                         PetPropertyManager::Instance().RequestRename(pet, name);
                         return true;
                     });
    }
}

// A layout may give the mounts a window of their own.
void PetSysMainUI::OnShown()
{
    MountMainUI::Instance().Show();
    RefreshLater();
}

void PetSysMainUI::OnHidden()
{
    MountMainUI::Instance().Hide();
}

// Points that he is about to give are for one pet, and count as given.
void PetSysMainUI::Refresh()
{
    // The list may choose another pet here, for instance when the old one is gone. Only after that
    // can Points be checked against the pet they were meant for.
    Pets.Refresh();
    const PetData* pet = Pets.GetChosen();
    const uint32_t id = pet ? pet->Id : 0;
    // Stores the new id in any case and clears the points only when it differs: points meant for
    // pet 7 never reach pet 9.
    if (std::exchange(Chosen, id) != id)
    {
        Points = {};
    }
    for (int32_t i = 0; i < AttributeCount; ++i)
    {
        Find(FirstPointGroup + i)->SetVisible(pet);
    }
    // BusyButton is not among them, because OnClick serves it without a pet too.
    for (const int32_t button : {CallButton, ReleaseButton, RenameButton, EnergyButton, LoyaltyButton, LifeButton,
                                 AssignButton, WorkButton, TrainButton})
    {
        Find(button)->SetEnable(pet);
    }
    FindOptional("NoPet")->SetVisible(!pet);
    const bool isOut = pet && pet->State == PetState::CalledOut;
    Find(CallButton)->SetText(GetMessageText(isOut ? "PetSys_UnCallText" : "PetSys_callText"));
    if (!pet)
    {
        return ShowPet(nullptr);
    }
    // A copy, so that unconfirmed points do not get into the record that the game keeps.
    PetRecord shown = *pet;
    for (size_t i = 0; i < Points.size(); ++i)
    {
        // Earlier attributes come first when points run short. With 5 free and 3 and 4 given, the
        // first keeps 3, which leaves 2, and the second is cut to 2. Afterwards the sum never
        // exceeds what the pet has.
        Points[i] = std::min(Points[i], shown.PotentialPoints); // they may have gone
        shown.Attributes[i] = uint16_t(shown.Attributes[i] + Points[i]);
        shown.PotentialPoints = uint16_t(shown.PotentialPoints - Points[i]);
    }
    ShowPet(&shown);
}

void PetSysMainUI::AddPoint(size_t attribute, int32_t point)
{
    const PetData* pet = Pets.GetChosen();
    const uint32_t given = std::accumulate(Points.begin(), Points.end(), 0u);
    // With 5 free points and 5 given, another plus does nothing.
    const bool canAdd = point > 0 && pet && given < pet->PotentialPoints;
    // A minus takes back only points that are not confirmed yet; what the attribute already has
    // stays. The index must be below 5, which both callers check.
    if (canAdd || (point < 0 && Points[attribute] > 0))
    {
        Points[attribute] = uint16_t(Points[attribute] + point);
        Refresh();
    }
}

bool PetSysMainUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::RowClicked))
    {
        Refresh();
        // Follows Refresh, which is what sets Chosen to the pet of the clicked row.
        PetWorkUI::Instance().Follow(Chosen);
        PetDrillUI::Instance().Follow(Chosen);
        return true;
    }
    if (event.Is(UI::GUINotice::Held)) // a point with each tick
    {
        // The distance from the first id is the attribute: 410202 gives plus 2 and minus -8. The
        // two ranges, 410200 to 410204 and 410210 to 410214, do not meet, so at most one of them
        // fits.
        const int32_t plus = event.Element->GetID() - FirstPlus, minus = event.Element->GetID() - FirstMinus;
        const bool isPlus = plus >= 0 && plus < AttributeCount, isMinus = minus >= 0 && minus < AttributeCount;
        if (isPlus || isMinus)
        {
            AddPoint(size_t(isPlus ? plus : minus), isPlus ? 1 : -1);
            return true;
        }
    }
    return PetPage::OnWidgetEvent(event);
}

bool PetSysMainUI::OnClick(int32_t id)
{
    const PetData* pet = Pets.GetChosen();
    if (id == BusyButton)
    {
        PetExamineJobUI::Instance().Toggle();
        return true;
    }
    if (pet)
    {
        Act(id, *pet);
    }
    // Each click counts as handled, also one that did nothing for want of a pet.
    return true;
}

void PetSysMainUI::Act(int32_t button, const PetData& pet)
{
    PetSysManager& pets = PetSysManager::Instance();
    switch (button)
    {
    case ReleaseButton: return pets.AskReleasePet(pet.Id);
    case CallButton: return pet.State == PetState::CalledOut ? pets.RequestRecall() : pets.RequestCallOut(pet.Id);
    case RenameButton: return ShowRenamePanel(pet.Id);
    case EnergyButton: return pets.RequestRestore(pet.Id, PetNeed::Energy);
    case LoyaltyButton: return pets.RequestRestore(pet.Id, PetNeed::Loyalty);
    case LifeButton:
        // HP comes first; MP is restored only when HP is full and MP is not. HP 80 of 100 with MP
        // 10 of 50 asks for HP, HP 100 of 100 for MP, and with both full it is HP again.
        return pets.RequestRestore(pet.Id, pet.HP >= pet.MaxHP && pet.MP < pet.MaxMP ? PetNeed::MP : PetNeed::HP);
    case AssignButton:
        // Sends the points and leaves zeros behind in one step, so neither a second press nor the
        // next refresh counts them again.
        PetPropertyManager::Instance().RequestAssignPotential(pet.Id, std::exchange(Points, {}));
        return RefreshLater();
    case WorkButton: return PetWorkUI::Instance().OpenFor(pet.Id);
    case TrainButton: return PetDrillUI::Instance().OpenFor(pet.Id);
    default: break;
    }
    // A single click gives or takes one point, by the same ranges as a held button in
    // OnWidgetEvent. Other ids do nothing.
    const int32_t plus = button - FirstPlus, minus = button - FirstMinus;
    if (plus >= 0 && plus < AttributeCount)
    {
        AddPoint(size_t(plus), 1);
    }
    else if (minus >= 0 && minus < AttributeCount)
    {
        AddPoint(size_t(minus), -1);
    }
}
