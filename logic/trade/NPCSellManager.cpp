/*
 * Trades with the merchants whom the player talks to, and checks purchases, sales and buy-backs
 * before the server is asked. Choosing the talk entry starts a visit: a merchant whose goods are
 * all known is asked only for his version, another one for his list, and the shop opens when the
 * answer fits the visit. Sales and buy-backs are noted in BuyBackMoves, which holds up further
 * buy-backs until the server has answered or the wait has run out. The buy-back list itself
 * follows the container records of the server, not the clicks.
 */
#include "logic/trade/NPCSellManager.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/BagManage.h"
#include "logic/thing/ThingAttributeManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"

#include <algorithm>

namespace
{
// One more arrival pushes out the oldest thing, while a whole content with more than these is
// ignored.
constexpr size_t MostBuyBacks = 6;
constexpr Currency Currencies[] = {Currency::Money, Currency::BindMoney}; // in the order of the records, from 1 on

// The numbers of texts, "eNPCSellError_3" and so on.
enum SellError
{
    NoSuchGoods = 3,
    TooPoorToBuyBack = 4,
    BagFull = 5,
    NotForSale = 6,
    TooMuchMoney = 8,
    TooMuchBindMoney = 9,
    TooPoor = 10,
    TooPoorWithBound = 11
};

void TellError(SellError error)
{
    TellPlayer(Format("eNPCSellError_%d", int(error)));
}

// Merchants pay with that currency, and take it when the player buys the thing back. Nothing without a price.
std::optional<Currency> GetSaleCurrency(const Thing& thing)
{
    switch (thing.GetAttributes().SaleCurrencyType)
    {
    case 1: return Currency::Money;
    case 3: return Currency::BindMoney;
    case 4: return thing.GetHead().IsBound ? Currency::BindMoney : Currency::Money;
    default: return {};
    }
}

uint64_t GetSalePrice(const Thing& thing)
{
    // Widened before the multiplication: 3,000,000 for each of 2,000 pieces makes 6,000,000,000,
    // more than 32 bits hold.
    return uint64_t(thing.GetAttributes().SaleCurrencyNum) * thing.GetCount();
}
}

void TellSold(const std::u16string& name, uint32_t count, uint64_t price, Currency currency)
{
    const Coins coins = SplitMoney(price);
    TellPlayer(currency == Currency::BindMoney ? "SellCueInfo2" : "SellCueInfo1",
               {{u"{%name}", name},
                {u"{%num}", Format(u"%u", count)},
                {u"{%Money}", DescribeMoney(price, true)},
                {u"{%Gold}", Format(u"%u", coins.Gold)},
                {u"{%Silver}", Format(u"%u", coins.Silver)},
                {u"{%Copper}", Format(u"%u", coins.Copper)}});
}

void NPCSellManager::SetUp()
{
    Receive(&NPCSellManager::OnGoods);
    Receive(&NPCSellManager::OnVersion);
    Receive(&NPCSellManager::OnBought);
    Receive(&NPCSellManager::OnSold);
    Receive(&NPCSellManager::OnSaleAnswer);
    Receive(&NPCSellManager::OnContent);
    Receive(&NPCSellManager::OnAdded);
    Receive(&NPCSellManager::OnRemoved);
    NPCTalkManager::Instance().AddInjector(this);
}

void NPCSellManager::Release()
{
    // Goes down first, so that a Close from here on finds nothing open and tells no listener.
    IsOpen = false;
    Visit.Finish();
    Shops.clear();
    BuyBackList.clear();
    BuyBackMoves.clear();
}

std::vector<NPCTalkEntry> NPCSellManager::GetTalkEntries(uint32_t, uint32_t services)
{
    return services & SellsThings ? std::vector{NPCTalkEntry{.Id = 1, .Label = GetMessageText("NPCTrade")}}
                                  : std::vector<NPCTalkEntry>();
}

void NPCSellManager::OnTalkEntrySelected(uint32_t npc, uint32_t)
{
    // Whatever shop was open is closed before the new visit begins, so its listeners hear of the
    // end even if Begin then refuses.
    Close();
    if (!Visit.Begin(npc))
    {
        return;
    }
    // The index creates the entry of this merchant, without which OnGoods and OnVersion would
    // ignore his answers.
    Shops[npc].IsWhole() ? SendRecord(ShopVersionRequest{npc}) : RequestList(npc);
}

void NPCSellManager::RequestList(uint32_t npc)
{
    if (Shops[npc].Await())
    {
        SendRecord(ShopGoodsRequest{npc});
    }
}

const GoodsList& NPCSellManager::GetGoods() const
{
    // Without an open shop GetNpc gives 0. The list is static because the caller gets a reference
    // that must outlive this call.
    static const GoodsList none;
    const GoodsList* goods = FindMapValue(Shops, GetNpc());
    return goods ? *goods : none;
}

void NPCSellManager::OpenShop(uint32_t npc)
{
    // The answer can come late, when the player has left or talks to another merchant. Then the
    // goods stay in Shops, but nothing opens. An NPC of 0 means nobody and must not match.
    if (Visit.GetNpc() == npc && npc != 0)
    {
        IsOpen = true;
        Listeners.Notify([](INPCSellEvent& listener) { listener.OnShopOpened(true); });
        BagManage::Instance().ShowBag(true);
    }
}

void NPCSellManager::Close()
{
    Visit.Finish();
    // The exchange lets Close be called at any time: listeners hear of it only if the shop was
    // open, and by then GetNpc already gives 0.
    if (std::exchange(IsOpen, false))
    {
        Listeners.Notify([](INPCSellEvent& listener) { listener.OnShopOpened(false); });
    }
}

void NPCSellManager::OnGoods(const ShopGoods& part)
{
    GoodsList* shop = FindMapValue(Shops, part.Npc);
    if (!shop)
    {
        return; // nobody has asked him
    }
    // Only for the merchant being visited, and only before his shop is open; otherwise a whole
    // list is not set to waiting again.
    if (shop->IsWhole() && !IsOpen && Visit.GetNpc() == part.Npc)
    {
        shop->Await(); // asked for his version, he may also say all of it again
    }
    if (shop->Add({.Version = part.Version,
                   .Tab = part.Tab,
                   .Entries = MakeGoods(part.Page, Currencies),
                   .IsLast = part.IsLast,
                   .IsDamaged = part.Page.Lost != 0}))
    {
        OpenShop(part.Npc);
    }
}

void NPCSellManager::OnVersion(const ShopVersion& version)
{
    const GoodsList* shop = FindMapValue(Shops, version.Npc);
    // The list kept from an earlier visit is shown only if it is whole and of the same version.
    // Otherwise it is requested again, and OnGoods opens the shop later.
    if (shop && shop->IsWhole() && shop->GetVersion() == version.Version)
    {
        if (GetNpc() != version.Npc) // an open one would turn back its page
        {
            OpenShop(version.Npc);
        }
    }
    else if (shop)
    {
        RequestList(version.Npc);
    }
}

void NPCSellManager::Buy(const GoodsKey& key, uint32_t count)
{
    // The request carries the count in 16 bits, where 65,537 would arrive as 1.
    if (count == 0 || count > UINT16_MAX || GetNpc() == 0)
    {
        return;
    }
    const Goods* goods = GetGoods().Find(key);
    if (!goods)
    {
        TellError(NoSuchGoods);
        return;
    }
    if (!CurrencyManager::Instance().CanPay(uint64_t(goods->Price) * count, goods->PaidWith))
    {
        TellError(goods->PaidWith == Currency::Money ? TooPoor : TooPoorWithBound);
        return;
    }
    // One piece of the goods can be a whole stack: 3 of a sample of 20 need room for 60.
    if (!BagManage::Instance().HasRoomFor(*goods->Sample, count * goods->Sample->GetCount()))
    {
        TellError(BagFull);
        return;
    }
    // Tab and index name the goods only within one list, so its version goes along.
    SendRecord(ShopBuyRequest{GetNpc(), GetGoods().GetVersion(), key.Tab, uint16_t(key.Index), uint16_t(count)});
}

void NPCSellManager::Sell(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    const std::optional<Currency> currency = thing ? GetSaleCurrency(*thing) : std::nullopt;
    // Clicks that cannot be a sale end without a text: an empty place, one outside the bags, a
    // locked thing, or no open shop. What follows is refused with a reason.
    if (!thing || !IsBag(place.Container) || thing->IsLocked() || GetNpc() == 0)
    {
        return;
    }
    if (!thing->GetAttributes().Sale || !currency)
    {
        TellError(NotForSale);
        return;
    }
    // The whole price must still fit in what the player may own of that currency.
    if (!CurrencyManager::Instance().CanAdd(*currency, GetSalePrice(*thing)))
    {
        TellError(*currency == Currency::Money ? TooMuchMoney : TooMuchBindMoney);
        return;
    }
    const ShopSellRequest request{GetNpc(), place, thing->GetCount()};
    ThingContainers::Instance().Ask(request, ThingLockState::Sale, {place});
    // From now on BuyBack waits. The note goes with the answer, or in TellBuyBack once the thing
    // is gone or no longer locked for sale; after LongestAnswer it no longer counts.
    BuyBackMoves[place] = Clock::Milliseconds();
}

void NPCSellManager::BuyBack(size_t index)
{
    const uint64_t now = Clock::Milliseconds();
    // The server is told only an index, so the list must not shift meanwhile. If a sale arrives at
    // a full list, the oldest thing falls out, and what was at 3 is then at 2.
    const bool isMoving =
        std::ranges::any_of(BuyBackMoves, [=](const auto& move) { return now - move.second < LongestAnswer; });
    const bool isSecondClick = now - LastBuyBack < DoubleClickTime; // which would mean the next thing
    // An entry can be null, for a thing that the tables do not have; it takes up its index but
    // cannot be bought back.
    if (index >= BuyBackList.size() || !BuyBackList[index] || isMoving || isSecondClick || GetNpc() == 0)
    {
        return;
    }
    const Thing& thing = *BuyBackList[index];
    const std::optional<Currency> currency = GetSaleCurrency(thing);
    if (!currency)
    {
        return;
    }
    // Buying back costs what the sale has brought, in the same currency.
    if (!CurrencyManager::Instance().CanPay(GetSalePrice(thing), *currency))
    {
        TellError(TooPoorToBuyBack);
        return;
    }
    if (!BagManage::Instance().HasRoomFor(thing, thing.GetCount()))
    {
        TellError(BagFull);
        return;
    }
    SendRecord(BuyBackRequest{GetNpc(), uint8_t(index)});
    // The thing stays in the list until OnRemoved; here only the time is noted, for the wait and
    // for the double click.
    BuyBackMoves[{ContainerType::BuyBack, int32_t(index)}] = LastBuyBack = now;
}

void NPCSellManager::OnSaleAnswer(const ShopSellAnswer& answer)
{
    // Done whatever the answer says. If the sale went through, the list grows in OnAdded, not
    // here.
    ThingContainers::Instance().Free(answer.Place, ThingLockState::Sale);
    BuyBackMoves.erase(answer.Place);
}

void NPCSellManager::OnBought(const ShopPurchase& purchase)
{
    TellPlayer("BuyCueInfo", {{u"{%name}", ThingAttributeManager::Instance().GetThingName(purchase.Thing)},
                              {u"{%num}", Format(u"%u", purchase.Count)}});
}

void NPCSellManager::OnSold(const ShopSale& sale)
{
    const ThingAttribute* thing = ThingAttributeManager::Instance().FindThingAttribute(sale.Thing);
    if (!thing)
    {
        return;
    }
    // Type 4 gets no text here: its currency depends on whether the piece was bound, and the table
    // entry does not say that.
    if (thing->SaleCurrencyType == 1 || thing->SaleCurrencyType == 3)
    {
        TellSold(thing->Name, sale.Count, uint64_t(thing->SaleCurrencyNum) * sale.Count,
                 thing->SaleCurrencyType == 1 ? Currency::Money : Currency::BindMoney);
    }
}

// The list is up to date with all that has left the bag, and with what he has bought back.
void NPCSellManager::TellBuyBack()
{
    // Drops the moves that are over: the thing has left its place, or is no longer locked for
    // sale. A sale that still has its lock stays noted and goes on holding up BuyBack.
    std::erase_if(BuyBackMoves,
                  [](const auto& move)
                  {
                      const Thing* thing = FindThing(move.first);
                      return !thing || thing->GetLockState() != ThingLockState::Sale;
                  });
    Listeners.Notify([](INPCSellEvent& listener) { listener.OnBuyBackChanged(); });
}

void NPCSellManager::OnAdded(const ThingAdded& added)
{
    if (added.Place.Container != ContainerType::BuyBack)
    {
        return;
    }
    // Pushed even when it is null, so that the positions keep matching the indices sent to the
    // server.
    BuyBackList.push_back(Thing::Create(added.Thing));
    if (BuyBackList.size() > MostBuyBacks)
    {
        BuyBackList.pop_front();
    }
    TellBuyBack();
}

void NPCSellManager::OnRemoved(const ThingRemoved& removed)
{
    // A negative slot turns into a huge number here and fails the range check below.
    const auto slot = size_t(removed.Place.Slot);
    if (removed.Place.Container == ContainerType::BuyBack && slot < BuyBackList.size())
    {
        BuyBackList.erase(BuyBackList.begin() + removed.Place.Slot);
        TellBuyBack();
    }
}

void NPCSellManager::OnContent(const ContainerContent& content)
{
    // Replaces the whole list or nothing: with too many things the old list stays as it was.
    if (content.Container != ContainerType::BuyBack || content.Things.size() > MostBuyBacks)
    {
        return;
    }
    BuyBackList.clear();
    for (const ThingRecord& record : content.Things)
    {
        BuyBackList.push_back(Thing::Create(record));
    }
    TellBuyBack();
}
