/*
 * Joins a window to the service that does its work. Clicks and things from the bag go to the
 * service as requests, and its events come back to show, hide or redraw the window, so the two
 * agree on what is open and what lies in a slot. Open() or OpenFirst() has to come first in
 * SetUp(), since the other methods use the service through a pointer that is null until then.
 */
#include "UILogic/service/WorkWindow.h"

#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/cell/ThingCell.h"

#include <algorithm>

void WorkWindow::Open(std::string_view layout, WidgetKey window, WorkService& service, int32_t number, HandKind hand)
{
    LayoutWindow::Open(layout, window);
    Serve(service, number, hand);
}

void WorkWindow::OpenFirst(std::string_view layout, WorkService& service, int32_t number, HandKind hand)
{
    LayoutWindow::OpenFirst(layout);
    Serve(service, number, hand);
}

void WorkWindow::Serve(WorkService& service, int32_t number, HandKind hand)
{
    Service = &service;
    Number = number;
    Hand = hand;
    // The commands keep a reference to the service and the window a pointer, so it must outlive
    // both.
    AddSlotCommands(
        hand, [&service](const ThingPlace& place, int32_t slot) { service.Put(place, slot); },
        [&service](int32_t slot) { service.Remove(slot); });
    service.AddListener(this);
}

void WorkWindow::AddCell(int32_t cell, int32_t slot)
{
    Slots.emplace_back(cell, slot);
    Cells.Add(Find(cell));
}

void WorkWindow::AddPrice(const std::array<WidgetKey, 9>& row, PaymentMode mode)
{
    // Settled once, at set-up: one set of coins is shown and the other hidden. Silver, for
    // example, has its text at 1, its coin at 4 and its bound coin at 7.
    const bool isBound = CurrencyManager::Instance().CanUseBindMoney(mode);
    for (size_t coin = 0; coin < 3; ++coin)
    {
        Price.push_back(Find(row[coin]));
        FindOptional(row[coin + 3])->SetVisible(!isBound);
        FindOptional(row[coin + 6])->SetVisible(isBound);
    }
}

void WorkWindow::AddPrice(int32_t firstText, int32_t firstCoin, PaymentMode mode)
{
    AddPrice({firstText, firstText + 1, firstText + 2, firstCoin, firstCoin + 1, firstCoin + 2, firstCoin + 3,
              firstCoin + 4, firstCoin + 5},
             mode);
}

void WorkWindow::AddRequest(int32_t button, std::function<void()> request)
{
    Requests.emplace_back(button, std::move(request));
}

void WorkWindow::ShowPrice(uint64_t price)
{
    const MoneyTexts texts{Price};
    price == 0 ? texts.Clear() : texts.Show(price);
}

void WorkWindow::OnWorkOpened()
{
    // A service can have several windows, and each compares its own number. Opening one thereby
    // hides the others.
    if (Service->GetWindow() == Number)
    {
        // The bag is listened to only while the window is shown; OnHidden() ends it.
        ItemBagsUI::Instance().AddListener(this);
        Show();
        OnWorkChanged();
    }
    else
    {
        Hide();
    }
}

void WorkWindow::OnHidden()
{
    ItemBagsUI::Instance().RemoveListener(this);
    // When the player closes the window, the service still has it open and must be told. When the
    // service has moved on to another window, the number differs, and closing would shut that one.
    if (Service->GetWindow() == Number)
    {
        Service->Close();
    }
}

void WorkWindow::OnWorkChanged()
{
    Cells.RefreshAll();
    for (const auto& [button, request] : Requests)
    {
        Find(button)->SetEnable(!Service->IsWaiting());
    }
    RefreshLater();
}

int32_t WorkWindow::GetSlot(int32_t cell) const
{
    const auto found = std::ranges::find(Slots, cell, &std::pair<int32_t, int32_t>::first);
    return found == Slots.end() ? NoSlot : found->second;
}

// Things in its cells are covered in the bag, and not here.
CellView WorkWindow::GetCell(int32_t id) const
{
    CellView view = ShowThing(Service->GetThing(GetSlot(id)));
    const HandSource& held = HandShow::Instance().GetSource();
    view.IsCovered = held.Kind == Hand && held.Index == GetSlot(id);
    return view;
}

HandSource WorkWindow::GetHandSource(int32_t id) const
{
    const Thing* thing = Service->GetThing(GetSlot(id));
    return thing ? HandSource{.Kind = Hand, .Index = GetSlot(id)} : HandSource();
}

HandTarget WorkWindow::GetHandTarget(int32_t id) const
{
    return GetSlot(id) == NoSlot ? HandTarget() : HandTarget{Hand, GetSlot(id)};
}

void WorkWindow::OnCellClick(int32_t id, bool rightButton)
{
    if (rightButton)
    {
        Service->Remove(GetSlot(id));
    }
}

// None is used by mistake.
bool WorkWindow::OnBagSlotAction(const ThingPlace& place, Action action)
{
    // A plain click is left to the bag. Any other action counts as handled here, whether or not a
    // slot takes the thing.
    if (action == Action::Click)
    {
        return false;
    }
    std::vector<int32_t> slots;
    std::ranges::transform(Slots, std::back_inserter(slots), &std::pair<int32_t, int32_t>::second);
    // Cells without a slot are in the list too, and must not be offered as places.
    std::erase(slots, NoSlot);
    Service->Offer(place, slots);
    return true;
}

// The answer may come between the two clicks of a double one. The second would pay for the next step, whose price
// nobody has read yet.
bool WorkWindow::OnClick(int32_t id)
{
    const auto found = std::ranges::find(Requests, id, &std::pair<int32_t, std::function<void()>>::first);
    const bool isSecondClick = Clock::Milliseconds() - Asked < DoubleClickTime;
    if (found != Requests.end() && !Service->IsWaiting() && !isSecondClick)
    {
        found->second();
        // The time is kept only if the service now waits. A request that led to nothing leaves 0,
        // so the player can try again at once. If the double click time were 500, a click 300
        // after a request would be dropped and one 600 after it would count.
        Asked = Service->IsWaiting() ? Clock::Milliseconds() : 0;
    }
    // A button that is held back still counts as handled.
    return found != Requests.end();
}

bool WorkWindow::OnWidgetEvent(const UI::GUIEvent& event)
{
    return Cells.OnEvent(event);
}
