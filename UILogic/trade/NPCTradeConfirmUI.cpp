#include "UILogic/trade/NPCTradeConfirmUI.h"

#include "gui/widget/GUIManager.h"
#include "platform/VirtualKeys.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/MoneyTexts.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 171100, Icon = 171101, NameText = 171102, NumberEdit = 171105, More = 171106,
                  Fewer = 171107, Confirm = 171115, Cancel = 171116;
constexpr int32_t TotalText = 171108, HeldText = 171111, UnitText = 171117; // silver and copper follow
constexpr int32_t TotalCoin = 171120, HeldCoin = 171126, UnitCoin = 171132; // and then those of bound money
}

void NPCTradeConfirmUI::SetUp()
{
    LayoutWindow::Open("BuyConfirmUI.xml", WindowId);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect());
    Number.Open(Find<UI::GUIEdit>(NumberEdit), *this);
    Cells.Add(Find(Icon));
    CurrencyManager::Instance().AddListener(this);
}

void NPCTradeConfirmUI::Open(const Goods& goods, OnCount onCount)
{
    Wanted = goods;
    Find(NameText)->SetText(goods.Sample->GetName());
    ShowMoney(UnitText, UnitCoin, goods.Price);
    Cells.RefreshAll();
    Show();
    Number.Begin();
    ShowPrice();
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

void NPCTradeConfirmUI::ShowPrice()
{
    constexpr uint64_t most = UINT16_MAX; // that can be bought at once
    const uint64_t funds = CurrencyManager::Instance().GetFunds(Wanted.PaidWith);
    Number.Limit(Wanted.Price == 0 ? most : std::min(funds / Wanted.Price, most));
    ShowMoney(TotalText, TotalCoin, uint64_t(Wanted.Price) * Number.Get());
    ShowMoney(HeldText, HeldCoin, funds);
    Find(Confirm)->SetEnable(Number.Get() != 0);
}

void NPCTradeConfirmUI::Agree()
{
    const uint32_t count = Number.Get();
    const OnCount answer = count != 0 ? std::exchange(Answer, {}) : OnCount();
    if (answer)
    {
        Hide();
        answer(count);
    }
}

bool NPCTradeConfirmUI::OnClick(int32_t id)
{
    switch (id)
    {
    case More:
    case Fewer:
        Number.Step(id == More ? 1 : -1);
        ShowPrice();
        return true;
    case Confirm: Agree(); return true;
    case Cancel: Hide(); return true;
    default: return false;
    }
}

bool NPCTradeConfirmUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TextChanged))
    {
        ShowPrice();
    }
    if (event.IsRelease(VK_RETURN))
    {
        Agree();
    }
    return Cells.OnEvent(event);
}
