/*
 * Keeps three pet lists in step with a trade: what the player offers, what the other side offers,
 * and the pets he has. The trade and pet events handled here end in OnTradeChanged, which shows or
 * hides the window and asks for a later Refresh; that refills the lists and sets the buttons. The
 * buttons pass a request on to TradeManager and leave the lists alone.
 */
#include "UILogic/trade/PetTradeUI.h"

#include "logic/pet/PetSysManager.h"
#include "UILogic/pet/PetViewUI.h"

namespace
{
constexpr int32_t OwnList = 114262, OtherList = 114263, PetsList = 114264, OfferButton = 114265, TakeButton = 114266,
                  LookButton = 114267;

// Empty slots are skipped, so a row's position is not its slot: with pets in slots 0 and 2, the
// second row has the id 2. RemovePet and GetPet later get that id.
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

void PetTradeUI::SetUp()
{
    Open("TradeUI.xml", "PetTradeWin");
    Own = MakePetTable(Find<UI::GUIListBox>(OwnList));
    Other = MakePetTable(Find<UI::GUIListBox>(OtherList));
    Pets = PetList(Find<UI::GUIListBox>(PetsList));
    TradeManager::Instance().AddListener(this);
    PetEventHub::Instance().Add(this);
}

void PetTradeUI::OnTradeChanged()
{
    // Somebody without pets still needs the window when the other side offers one.
    const bool hasPets = !PetSysManager::Instance().GetPetList().empty() || !ListPets(TradeSide::Other).empty();
    const bool isNeeded = TradeManager::Instance().IsOpen() && hasPets;
    if (isNeeded != GetWindow()->IsVisible())
    {
        isNeeded ? Show() : Hide();
    }
    RefreshLater();
}

void PetTradeUI::Refresh()
{
    const std::vector<RowTable::Row> offered = ListPets(TradeSide::Own);
    Own.Show(offered);
    if (!Own.GetChosen() && !offered.empty())
    {
        Own.Choose(offered.back().Id); // to be taken back
    }
    Other.Show(ListPets(TradeSide::Other));
    Pets.Refresh();
    const bool canChange = TradeManager::Instance().CanChange();
    Find(OfferButton)->SetEnable(canChange && Pets.GetChosen());
    Find(TakeButton)->SetEnable(canChange && Own.GetChosen());
    Find(LookButton)->SetEnable(Pets.GetChosen());
}

// A click on what is offered shows it.
bool PetTradeUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (!event.Is(UI::GUINotice::RowClicked) && !event.Is(UI::GUINotice::RowClickedAgain))
    {
        return false;
    }
    // Both lists number their rows by slot, so the id alone does not tell whose pet was clicked;
    // the list around the row does.
    for (const auto& [list, side] : {std::pair(OwnList, TradeSide::Own), {OtherList, TradeSide::Other}})
    {
        const bool isHere = event.Element->IsInside(*Find(list));
        const PetRecord* pet = isHere ? TradeManager::Instance().GetPet(side, size_t(event.Element->GetID())) : nullptr;
        if (pet)
        {
            PetViewUI::Instance().Show(*pet);
        }
    }
    // A click can change what is chosen, and the buttons depend on that.
    Refresh();
    return true;
}

bool PetTradeUI::OnClick(int32_t id)
{
    const PetData* pet = Pets.GetChosen();
    const RowTable::Row* offered = Own.GetChosen();
    if (id == TakeButton && offered)
    {
        TradeManager::Instance().RemovePet(offered->Id);
    }
    else if (id == OfferButton && pet)
    {
        TradeManager::Instance().PutPet(pet->Id);
    }
    else if (id == LookButton && pet)
    {
        PetViewUI::Instance().Show(*pet);
    }
    return id == TakeButton || id == OfferButton || id == LookButton;
}
