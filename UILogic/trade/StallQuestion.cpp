/*
 * Asks for a count and, when selling, a price, then hands both to a function. Ask replaces the
 * question before and fills the fields; each change of text runs Check, which keeps the values in
 * range. The button or the Enter key leads to Agree, which closes the window and then calls the
 * function. Any other way of hiding drops the function uncalled.
 */
#include "UILogic/trade/StallQuestion.h"

#include "gui/widget/GUIManager.h"
#include "platform/VirtualKeys.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/pet/PetList.h"

namespace
{
constexpr int32_t Icon = 1, Gold = 2, Copper = 4, Count = 5, Confirm = 6, Cancel = 7; // silver lies between
}

CellView ShowStallEntry(const StallEntry& entry)
{
    return entry.Pet ? ShowPet(*entry.Pet) : ShowThing(entry.Sample.get());
}

void StallQuestion::Open(std::string_view layout, int32_t window, bool isForSale)
{
    First = window;
    IsForSale = isForSale;
    LayoutWindow::Open(layout, window);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect());
    Number.Open(Find<UI::GUIEdit>(First + Count), *this);
    SetCloseButtons({First + Cancel});
    Money.Widgets = FindAll(First + Gold, 3);
    for (const UI::ElementRef<>& edit : Money.Widgets)
    {
        edit->SetEventReceiver(this); // the Enter key, too
    }
    Cells.Add(Find(First + Icon));
}

void StallQuestion::Ask(const StallEntry& entry, uint32_t most, OnAnswer onAnswer)
{
    Hide(); // the function of a question before may hold something
    Answer = {};
    Entry = entry;
    Most = most;
    Cells.RefreshAll();
    Show();
    Number.Begin(entry.Count);
    if (IsForSale)
    {
        ShowPrice(entry.Price);
    }
    Check();
    // Stored last: the Hide() above clears Answer through OnHidden, and events raised while the
    // fields are filled find no function to call.
    Answer = std::move(onAnswer);
}

CellView StallQuestion::GetCell(int32_t) const
{
    return ShowStallEntry(Entry);
}

// Without zeros: the digits that he types would stand beside them.
void StallQuestion::ShowPrice(uint64_t price)
{
    Money.Show(price);
    for (const UI::ElementRef<>& edit : Money.Widgets)
    {
        edit->SetText(edit->GetText() == u"0" ? u"" : edit->GetText());
    }
}

// Nobody sells for nothing, or more than he has.
void StallQuestion::Check()
{
    Number.Limit(Most);
    if (Number.Get() == 0)
    {
        Number.Begin();
    }
    const uint64_t price = Money.Get();
    if (!IsForSale)
    {
        // For a buyer the money fields are output: they show the total for the count just entered.
        Money.Show(Entry.GetTotal(Number.Get()));
    }
    else if (price == 0 || price == CurrencyManager::MostMoney)
    {
        // Three empty fields read as 0, which becomes 1 here.
        ShowPrice(std::max<uint64_t>(price, 1));
        Find<UI::GUIEdit>(First + Copper)->SelectAll(); // the next digit takes its place
    }
}

void StallQuestion::Agree()
{
    Check();
    // Taken out before Hide(), which would clear it through OnHidden. Count and price are read
    // before that as well, and the function runs with the window already closed, so it may ask
    // again.
    const OnAnswer answer = std::exchange(Answer, {});
    const uint32_t count = Number.Get();
    // A buyer's money fields hold the total, so the price of one comes from the entry.
    const uint32_t price = IsForSale ? uint32_t(Money.Get()) : Entry.Price;
    Hide();
    if (answer)
    {
        answer(count, price);
    }
}

bool StallQuestion::OnClick(int32_t id)
{
    if (id == First + Confirm)
    {
        Agree();
    }
    return id == First + Confirm;
}

bool StallQuestion::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TextChanged) || event.Is(UI::GUINotice::FocusLost))
    {
        Check();
    }
    const bool isLeastPrice = IsForSale && Money.Get() == 1;
    if (event.Is(UI::GUINotice::FocusGot) && event.Element->GetID() == First + Copper && isLeastPrice)
    {
        event.Element->SetText(u""); // or "50" would become "150"
    }
    if (event.IsRelease(VK_RETURN))
    {
        if (isLeastPrice && Find<UI::GUIEdit>(First + Count)->IsEditing()) // or a hasty key sells all for a copper each
        {
            Find<UI::GUIEdit>(First + Copper)->SetEdit(true);
        }
        else
        {
            Agree();
        }
    }
    return Cells.OnEvent(event);
}
