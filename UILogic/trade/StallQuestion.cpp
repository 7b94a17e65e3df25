#include "UILogic/trade/StallQuestion.h"

#include "gui/widget/GUIManager.h"
#include "platform/VirtualKeys.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/MoneyTexts.h"

namespace
{
constexpr int32_t Icon = 1, Gold = 2, Count = 5, Confirm = 6, Cancel = 7; // silver and copper follow
}

void StallQuestion::Open(std::string_view layout, int32_t window, bool isForSale)
{
    First = window;
    IsForSale = isForSale;
    LayoutWindow::Open(layout, window);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect());
    Number.Open(Find<UI::GUIEdit>(First + Count), *this);
    for (const UI::ElementRef<>& price : FindAll(First + Gold, 3))
    {
        price->SetEventReceiver(this); // a window keeps the Enter key to itself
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
    Number.Begin();
    Number.Step(entry.Count - 1);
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
    }
}

void StallQuestion::Agree()
{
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
    if (event.Is(UI::GUINotice::TextChanged))
    {
        Check();
    }
    if (event.IsRelease(VK_RETURN))
    {
        const UI::ElementRef<UI::GUIEdit> count = Find<UI::GUIEdit>(First + Count),
                                          copper = Find<UI::GUIEdit>(First + Gold + 2);
        if (IsForSale && count->IsEditing()) // or a hasty key sells all for a copper each
        {
            copper->SetEdit(true);
            copper->SelectAll();
        }
        else
        {
            Agree();
        }
    }
    return Cells.OnEvent(event);
}
