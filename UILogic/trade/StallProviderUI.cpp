#include "UILogic/trade/StallProviderUI.h"

#include "core/message/AskPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/trade/stall/StallConfig.h"
#include "logic/world/MapManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/cell/ThingCell.h"

namespace
{
constexpr int32_t NameEdit = 450001, OwnerText = 450002, RenameButton = 450003, TaxText = 450005, SwitchButton = 450006,
                  PriceButton = 450007, RemoveButton = 450008, PriceWindow = 450200;

OwnStall& GetStall()
{
    return StallManager::Instance().GetOwn();
}
}

void StallProviderUI::SetUp()
{
    Open("StallProviderUI.xml");
    Question.Open("StallProviderUI.xml", PriceWindow, true);
    AddSlotCommands(
        HandKind::Stall, [this](const ThingPlace& place, int32_t slot) { AskPrice(place, slot); },
        [this](int32_t slot) { AskToRemove(slot); });
}

const StallData& StallProviderUI::GetData() const
{
    return GetStall().GetData();
}

void StallProviderUI::OnShown()
{
    ItemBagsUI::Instance().AddListener(this);
    GetStall().Hold(true);
    Find(OwnerText)->SetText(GetMainPlayer().GetName());
    ShowName();
    Refresh();
}

void StallProviderUI::OnHidden()
{
    ItemBagsUI::Instance().RemoveListener(this);
    Question.Hide();
    GetStall().Hold(false);
}

void StallProviderUI::ShowName()
{
    Find(NameEdit)->SetText(GetStall().GetName());
}

void StallProviderUI::OnStallNamed(uint32_t owner)
{
    if (owner == GetMainPlayer().GetId())
    {
        ShowName();
    }
    if (owner == GetMainPlayer().GetId() && !GetStall().IsOpen())
    {
        Hide(); // he is done with it, and can use his things again
    }
}

void StallProviderUI::Refresh()
{
    StallWindow::Refresh();
    const bool isReady = !GetStall().IsWaiting(), isChosen = GetChosen() != nullptr;
    Find(SwitchButton)->SetText(GetMessageText(GetStall().IsOpen() ? "Stall_StopStall" : "Stall_StartStall"));
    Find(SwitchButton)->SetEnable(isReady);
    Find(RenameButton)->SetEnable(isReady);
    Find(PriceButton)->SetEnable(isReady && isChosen);
    Find(RemoveButton)->SetEnable(isReady && isChosen);
    const StallArea* area = StallConfig::Instance().GetStallArea(uint16_t(MapManager::Instance().GetCurMapID()));
    Find(TaxText)->SetText(area ? Format(u"%g%%", double(area->Tax) * 100) : u"");
}

// Until he has answered, the question holds the thing.
void StallProviderUI::AskPrice(const ThingPlace& place, int32_t slot)
{
    Question.Hide(); // it may hold this thing
    if (!GetStall().CanPut(place, slot))
    {
        return;
    }
    const Thing& thing = *FindThing(place);
    const uint16_t count = thing.GetCount();
    const StallEntry entry = {.Price = 1, .Count = count, .Sample = Thing::Create(thing.GetRecord())};
    const auto held = std::make_shared<ThingLock>(place, ThingLockState::Stall);
    Question.Ask(entry, count,
                 [=, this](uint32_t count, uint32_t price)
                 {
                     const std::optional<ThingPlace> there = held->GetPlace();
                     *held = {};
                     if (there)
                     {
                         GetStall().Put(*there, slot, {count, price});
                         Choose(slot);
                     }
                 });
}

void StallProviderUI::AskNewPrice()
{
    const StallEntry* entry = GetChosen();
    const std::optional<ThingPlace> place = entry ? ThingContainers::Instance().FindPlace(entry->Number) : std::nullopt;
    if (place)
    {
        Question.Ask(*entry, FindThing(*place)->GetCount(),
                     [slot = GetChosenSlot(), number = entry->Number](uint32_t count, uint32_t price) {
                         GetStall().ChangeOffer(slot, number, {count, price});
                     });
    }
}

void StallProviderUI::AskToRemove(int32_t slot)
{
    if (const StallEntry* entry = GetData().Get(slot))
    {
        AskPlayer(GetMessageText("Stall_ConfirmDel"),
                  [slot, number = entry->Number] { GetStall().Remove(slot, number); });
    }
}

// The second click of a double one would undo the first.
void StallProviderUI::OpenOrClose()
{
    const uint64_t now = Clock::Milliseconds();
    if (now - std::exchange(Switched, now) >= DoubleClickTime)
    {
        GetStall().IsOpen() ? GetStall().Close() : GetStall().Open(Find(NameEdit)->GetText());
    }
}

bool StallProviderUI::OnClick(int32_t id)
{
    switch (id)
    {
    case RenameButton: GetStall().Rename(Find(NameEdit)->GetText()); return true;
    case SwitchButton: OpenOrClose(); return true;
    case PriceButton: AskNewPrice(); return true;
    case RemoveButton: AskToRemove(GetChosenSlot()); return true;
    default: return false;
    }
}

bool StallProviderUI::OnBagSlotAction(const ThingPlace& place, Action action)
{
    if (action == Action::Click)
    {
        return false;
    }
    int32_t slot = 0;
    while (slot < StallData::CellCount && GetData().Get(slot))
    {
        ++slot;
    }
    AskPrice(place, slot);
    return true;
}

HandSource StallProviderUI::GetHandSource(int32_t id) const
{
    return GetData().Get(GetSlot(id)) ? HandSource{.Kind = HandKind::Stall, .Index = GetSlot(id)} : HandSource();
}

HandTarget StallProviderUI::GetHandTarget(int32_t id) const
{
    return {HandKind::Stall, GetSlot(id)};
}
