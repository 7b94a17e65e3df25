#include "UILogic/trade/NPCTradeConfirmUI.h"

#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/MoneyTexts.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 171100, Icon = 171101, NameText = 171102, CountEdit = 171105, More = 171106,
                  Fewer = 171107, Confirm = 171115, Cancel = 171116;
constexpr int32_t TotalText = 171108, HeldText = 171111, UnitText = 171117; // silver and copper follow
constexpr int32_t TotalCoin = 171120, HeldCoin = 171126, UnitCoin = 171132; // and then those of bound money
}

void NPCTradeConfirmUI::SetUp()
{
    LayoutWindow::Open("BuyConfirmUI.xml", WindowId);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect());
    Cells.Add(Find(Icon));
    CurrencyManager::Instance().AddListener(this);
}

void NPCTradeConfirmUI::Open(const Goods& goods, OnCount onCount)
{
    Wanted = goods;
    Find(NameText)->SetText(goods.Sample->GetName());
    ShowMoney(UnitText, UnitCoin, goods.Price);
    SetCount(1);
    Cells.RefreshAll();
    Show();
    Answer = std::move(onCount);
}

CellView NPCTradeConfirmUI::GetCell(int32_t) const
{
    return ShowThing(Wanted.Sample.get());
}

void NPCTradeConfirmUI::ShowMoney(int32_t firstText, int32_t firstCoin, uint64_t amount)
{
    MoneyTexts{FindAll(firstText, 3)}.Show(amount);
    for (int32_t coin = 0; coin < 6; ++coin)
    {
        Find(firstCoin + coin)->SetVisible((coin >= 3) == (Wanted.PaidWith == Currency::BindMoney));
    }
}

void NPCTradeConfirmUI::SetCount(uint64_t count)
{
    if (!Wanted.Sample)
    {
        return;
    }
    const uint64_t funds = CurrencyManager::Instance().GetFunds(Wanted.PaidWith);
    const uint64_t most = Wanted.Price == 0 ? UINT16_MAX : std::min<uint64_t>(funds / Wanted.Price, UINT16_MAX);
    Count = uint32_t(std::min(count, most));
    const UI::ElementRef<> edit = Find(CountEdit);
    if (ParseNumber<int64_t>(WideToUtf8(edit->GetText())).value_or(0) != Count) // else he may be about to go on
    {
        edit->SetText(Format(u"%u", Count));
    }
    ShowMoney(TotalText, TotalCoin, uint64_t(Wanted.Price) * Count);
    ShowMoney(HeldText, HeldCoin, funds);
    Find(Confirm)->SetEnable(Count != 0);
}

void NPCTradeConfirmUI::Agree()
{
    const OnCount answer = std::exchange(Answer, {});
    Hide();
    if (answer && Count != 0)
    {
        answer(Count);
    }
}

bool NPCTradeConfirmUI::OnClick(int32_t id)
{
    switch (id)
    {
    case More: SetCount(uint64_t(Count) + 1); return true;
    case Fewer: SetCount(std::max(Count, 2u) - 1); return true;
    case Confirm: Agree(); return true;
    case Cancel: Hide(); return true;
    default: return false;
    }
}

bool NPCTradeConfirmUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TextChanged) && event.Element->GetID() == CountEdit)
    {
        SetCount(
            uint64_t(std::max<int64_t>(ParseNumber<int64_t>(WideToUtf8(event.Element->GetText())).value_or(0), 0)));
        return true;
    }
    return Cells.OnEvent(event);
}
