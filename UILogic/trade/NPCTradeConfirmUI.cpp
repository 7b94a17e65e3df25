/*
 * Asks how many of some goods the player wants and gives the count to the function that came with
 * the question. There are two questions, one laid out for money and one for crystals, and the
 * currency of the goods picks between them. Ask stores the goods, and ShowPrice then keeps limit,
 * total, funds and confirm button in step with the number and the balance. Agreeing uses the
 * function up, and hiding the window drops it.
 */
#include "UILogic/trade/NPCTradeConfirmUI.h"

#include "gui/widget/GUIManager.h"
#include "platform/VirtualKeys.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/window/MoneyTexts.h"

#include <algorithm>

namespace
{
// Only the first id of each run is given, and ShowAmount counts on from it: with three kinds of
// coins, Unit has the texts 171117 to 171119 and the pictures 171132 to 171137.
constexpr TradeQuestion::Widgets MoneyWidgets{.Layout = "BuyConfirmUI.xml",
                                              .Window = 171100,
                                              .Icon = 171101,
                                              .Name = 171102,
                                              .Number = 171105,
                                              .More = 171106,
                                              .Fewer = 171107,
                                              .Confirm = 171115,
                                              .Cancel = 171116,
                                              .CoinKinds = 3,
                                              .Unit = {171117, 171132},
                                              .Total = {171108, 171120},
                                              .Held = {171111, 171126}};
constexpr TradeQuestion::Widgets CrystalWidgets{.Layout = "CrystalBuyConfirmUI.xml",
                                                .Window = 172001,
                                                .Icon = 172002,
                                                .Name = 172003,
                                                .Number = 172004,
                                                .More = 172013,
                                                .Fewer = 172014,
                                                .Confirm = 172016,
                                                .Cancel = 172017,
                                                .CoinKinds = 1,
                                                .Unit = {172008, 172018},
                                                .Total = {172006, 172009},
                                                .Held = {172007, 172011}};

bool IsBound(Currency currency)
{
    return currency == Currency::BindMoney || currency == Currency::BindCrystal;
}
}

void TradeQuestion::SetUp()
{
    constexpr int32_t aboveShops = 1;
    Open(Ids.Layout, Ids.Window)->SetLayer(aboveShops);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect());
    Number.Open(Find<UI::GUIEdit>(Ids.Number), *this);
    SetCloseButtons({Ids.Cancel});
    Cells.Add(Find(Ids.Icon));
    CurrencyManager::Instance().AddListener(this);
}

void TradeQuestion::Ask(const Goods& goods, OnCount onCount)
{
    // Must be stored before the rest, as the coin pictures, the icon and the price are all drawn
    // from it.
    Wanted = goods;
    Find(Ids.Name)->SetText(goods.Sample->GetName());
    ShowAmount(Ids.Unit, goods.Price);
    Cells.RefreshAll();
    Show();
    Number.Begin();
    ShowPrice();
    // Stored after the Hide in NPCTradeConfirmUI::Open, which clears the function of the question
    // before.
    Answer = std::move(onCount);
}

CellView TradeQuestion::GetCell(int32_t) const
{
    // The icon is the only cell, so the id does not matter.
    return ShowThing(Wanted.Sample.get());
}

void TradeQuestion::ShowAmount(const Amount& place, uint64_t amount)
{
    MoneyTexts{FindAll(place.FirstText, Ids.CoinKinds)}.Show(amount);
    for (int32_t coin = 0; coin < 2 * Ids.CoinKinds; ++coin)
    {
        // The plain pictures come first, then the bound ones: with three kinds, 0 to 2 and 3 to 5.
        // Both sides of the comparison must agree, so exactly one set is visible.
        FindOptional(place.FirstCoin + coin)->SetVisible((coin >= Ids.CoinKinds) == IsBound(Wanted.PaidWith));
    }
}

void TradeQuestion::ShowPrice()
{
    constexpr uint64_t most = UINT16_MAX; // that can be bought at once
    const uint64_t funds = CurrencyManager::Instance().GetFunds(Wanted.PaidWith);
    // As many whole pieces as the funds cover: 1000 at 300 each allow 3. Free goods must not reach
    // the division and have only the upper limit.
    Number.Limit(Wanted.Price == 0 ? most : std::min(funds / Wanted.Price, most));
    // Widened before multiplying, because 65535 pieces at 100000 each come to 6553500000, which 32
    // bits cannot hold.
    ShowAmount(Ids.Total, uint64_t(Wanted.Price) * Number.Get());
    ShowAmount(Ids.Held, funds);
    Find(Ids.Confirm)->SetEnable(Number.Get() != 0);
}

void TradeQuestion::Agree()
{
    const uint32_t count = Number.Get();
    // Taken out before Hide, since OnHidden clears Answer. With a count of 0 it stays for a later
    // try, and a second call after agreeing finds it empty and does nothing.
    const OnCount answer = count != 0 ? std::exchange(Answer, {}) : OnCount();
    if (answer)
    {
        // Hidden before the call, so that a question opened by the function is not closed again
        // here.
        Hide();
        answer(count);
    }
}

bool TradeQuestion::OnClick(int32_t id)
{
    if (id == Ids.More || id == Ids.Fewer)
    {
        Number.Step(id == Ids.More ? 1 : -1);
        ShowPrice();
    }
    else if (id == Ids.Confirm)
    {
        Agree();
    }
    else
    {
        return false;
    }
    return true;
}

bool TradeQuestion::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TextChanged))
    {
        ShowPrice();
    }
    // Enter does not pass through the confirm button, so it is Agree that turns a count of 0 away.
    if (event.IsRelease(VK_RETURN))
    {
        Agree();
    }
    return Cells.OnEvent(event);
}

NPCTradeConfirmUI::NPCTradeConfirmUI() : ForMoney(MoneyWidgets), ForCrystals(CrystalWidgets) {}

void NPCTradeConfirmUI::SetUp()
{
    ForMoney.SetUp();
    ForCrystals.SetUp();
}

void NPCTradeConfirmUI::Open(const Goods& goods, TradeQuestion::OnCount onCount)
{
    const bool isForCrystals = goods.PaidWith == Currency::Crystal || goods.PaidWith == Currency::BindCrystal;
    // The question before may have used the other layout, so both are hidden. This drops its
    // function too, and its goods are not bought.
    Hide();
    (isForCrystals ? ForCrystals : ForMoney).Ask(goods, std::move(onCount));
}

void NPCTradeConfirmUI::Hide()
{
    ForMoney.Hide();
    ForCrystals.Hide();
}
