#include "UILogic/trade/StallQuestion.h"

#include "gui/widget/GUIManager.h"
#include "platform/VirtualKeys.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/MoneyTexts.h"

namespace
{
constexpr int32_t Icon = 1, Gold = 2, Copper = 4, Count = 5, Confirm = 6, Cancel = 7; // silver lies between
}

void StallQuestion::Open(std::string_view layout, int32_t window, bool isForSale)
{
    First = window;
    IsForSale = isForSale;
    LayoutWindow::Open(layout, window);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect());
    Number.Open(Find<UI::GUIEdit>(First + Count), *this);
    for (const UI::ElementRef<>& edit : FindAll(First + Gold, 3))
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
    Answer = std::move(onAnswer);
}

CellView StallQuestion::GetCell(int32_t) const
{
    return ShowThing(Entry.Sample.get());
}

// Without zeros: the digits that he types would stand beside them.
void StallQuestion::ShowPrice(uint64_t price)
{
    const std::vector<UI::ElementRef<>> edits = FindAll(First + Gold, 3);
    MoneyTexts{edits}.Show(price);
    for (const UI::ElementRef<>& edit : edits)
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
    const MoneyTexts money{FindAll(First + Gold, 3)};
    const uint64_t price = money.Get();
    if (!IsForSale)
    {
        money.Show(Entry.GetTotal(Number.Get()));
    }
    else if (price == 0 || price == CurrencyManager::MostMoney)
    {
        ShowPrice(std::max<uint64_t>(price, 1));
        Find<UI::GUIEdit>(First + Copper)->SelectAll(); // the next digit takes its place
    }
}

void StallQuestion::Agree()
{
    Check();
    const OnAnswer answer = std::exchange(Answer, {});
    const uint32_t count = Number.Get();
    const uint32_t price = IsForSale ? uint32_t(MoneyTexts{FindAll(First + Gold, 3)}.Get()) : Entry.Price;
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
    else if (id == First + Cancel)
    {
        Hide();
    }
    return id == First + Confirm || id == First + Cancel;
}

bool StallQuestion::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TextChanged) || event.Is(UI::GUINotice::FocusLost))
    {
        Check();
    }
    const bool isLeastPrice = IsForSale && MoneyTexts{FindAll(First + Gold, 3)}.Get() == 1;
    if (event.Is(UI::GUINotice::FocusGot) && event.Element->GetID() == First + Copper && isLeastPrice)
    {
        event.Element->SetText(u""); // or "50" would become "150"
    }
    if (event.IsRelease(VK_RETURN))
    {
        Agree();
    }
    return Cells.OnEvent(event);
}
