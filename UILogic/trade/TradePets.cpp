/*
 * Shows the pets of a trade in three lists and turns clicks into calls of TradeManager and
 * PetViewUI. Refresh reads both offers anew from the manager's slots and then sets the buttons by
 * what is chosen, so it has to run after a change of the trade. A click on a button changes no
 * list by itself: OnClick asks the manager, and the rows follow with the next Refresh.
 */
#include "UILogic/trade/TradePets.h"

#include "logic/pet/PetSysManager.h"
#include "UILogic/pet/PetViewUI.h"

namespace
{
// The id of a row is its slot, not its place in the list: with pets in slots 0 and 2, the second
// row has the id 2.
std::vector<RowTable::Row> ListPets(TradeSide side)
{
    std::vector<RowTable::Row> rows;
    for (uint32_t slot = 0; slot < TradeManager::PetSlotCount; ++slot)
    {
        if (const PetRecord* pet = TradeManager::Instance().GetPet(side, slot))
        {
            rows.push_back({slot, {pet->Name}});
        }
    }
    return rows;
}
}

TradePets::TradePets(const Widgets& widgets)
    : Shown(widgets), Own(MakePetTable(widgets.Own)), Other(MakePetTable(widgets.Other)), Pets(widgets.All)
{
}

bool TradePets::AreAny() const
{
    return !PetSysManager::Instance().GetPetList().empty() || !ListPets(TradeSide::Other).empty();
}

void TradePets::Refresh()
{
    const std::vector<RowTable::Row> offered = ListPets(TradeSide::Own);
    Own.Show(offered);
    // After Show, as the new rows decide whether a choice is left. The button for taking back then
    // has a target without a click on a row.
    if (!Own.GetChosen() && !offered.empty())
    {
        Own.Choose(offered.back().Id); // to be taken back
    }
    Other.Show(ListPets(TradeSide::Other));
    Pets.Refresh();
    const bool canChange = TradeManager::Instance().CanChange();
    Shown.Offer->SetEnable(canChange && Pets.GetChosen());
    Shown.TakeBack->SetEnable(canChange && Own.GetChosen());
    Shown.Look->SetEnable(Pets.GetChosen());
}

bool TradePets::OnEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Clicked))
    {
        return OnClick(*event.Element);
    }
    const bool isRow = event.Is(UI::GUINotice::RowClicked) || event.Is(UI::GUINotice::RowClickedAgain);
    if (isRow)
    {
        ShowOffered(*event.Element);
        Refresh();
    }
    return isRow;
}

void TradePets::ShowOffered(const UI::IGUIElement& row)
{
    for (const auto& [list, side] : {std::pair(Shown.Own, TradeSide::Own), {Shown.Other, TradeSide::Other}})
    {
        // A row's id is a slot just in these two lists. A row of the third one lies in neither and
        // gives null here.
        const PetRecord* pet =
            row.IsInside(*list) ? TradeManager::Instance().GetPet(side, size_t(row.GetID())) : nullptr;
        if (pet)
        {
            PetViewUI::Instance().Show(*pet);
        }
    }
}

bool TradePets::OnClick(const UI::IGUIElement& button)
{
    const PetData* pet = Pets.GetChosen();
    const RowTable::Row* offered = Own.GetChosen();
    const bool isOffer = &button == Shown.Offer.Get(), isLook = &button == Shown.Look.Get(),
               isTakeBack = &button == Shown.TakeBack.Get();
    if (isTakeBack && offered)
    {
        TradeManager::Instance().RemovePet(offered->Id);
    }
    else if (isOffer && pet)
    {
        TradeManager::Instance().PutPet(pet->Id);
    }
    else if (isLook && pet)
    {
        PetViewUI::Instance().Show(*pet);
    }
    // True for these buttons even when nothing was chosen, so the click goes no further.
    return isOffer || isTakeBack || isLook;
}
