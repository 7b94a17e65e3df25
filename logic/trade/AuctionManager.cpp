/*
 * Handles the player's dealings with the auction: it checks a wish, sends it, and keeps Store in
 * step with what the server reports. Selling, buying, stopping, retrieving and collecting go out
 * through Ask, and their answers end in Settle. Searches and pages are sent without it;
 * IsSearching and SearchTime tell there which page is still wanted. Own lots change by notices of
 * their own, while results come as a total followed by pages. The Check methods return the name of
 * a text that says why not, or null when nothing is in the way.
 */
#include "logic/trade/AuctionManager.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingLink.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"

#include <algorithm>

namespace
{
constexpr size_t MostLots = 10; // of one player
// In milliseconds, as the clock counts.
constexpr uint32_t SearchPause = 1000;

// Why the server does not do it. The player reads nothing for other numbers.
constexpr std::pair<uint32_t, const char*> Errors[] = {
    {1, "Auction_TransactionBusy"},  {2, "Auction_DataBusy"},          {200, "Auction_BuyStateStop"},
    {201, "Auction_BuyStateExpiry"}, {202, "Auction_BuyStateWorkOff"}, {203, "Auction_BuySelf"},
    {204, "Auction_NoItemSearched"}, {205, "Auction_NotEnoughMoney"},  {206, "Auction_BagFull"},
    {300, "Auction_StopStateStop"},  {301, "Auction_StopStateExpiry"}, {302, "Auction_StopStateWorkOff"},
    {303, "Auction_BuySelf"},        {304, "Auction_NoItemSearched"},
};

void TellError(uint32_t number)
{
    const auto found = std::ranges::find(Errors, number, &std::pair<uint32_t, const char*>::first);
    if (found != std::end(Errors))
    {
        TellPlayer(found->second);
    }
}

// The first thing; null for what the tables do not have.
std::shared_ptr<const Thing> ReadLink(std::string_view link)
{
    std::vector<std::unique_ptr<Thing>> things;
    // Only the part before the first '#' is read. The return value does not matter, since an entry
    // that fails leaves the list empty.
    ThingFromLinkText(link.substr(0, link.find('#')), things);
    return things.empty() ? nullptr : std::move(things.front());
}

// Serves both the notice of a new lot and that of a changed one, which differ only in their
// number.
template <uint16_t Number>
AuctionLot MakeLot(const OwnLotNotice<Number>& notice)
{
    return {notice.Key, ReadLink(notice.Link), notice.Price, notice.Seconds, notice.Seller, notice.Status};
}
}

AuctionManager::AuctionManager()
    : WorkService(HoldsAuctions, {{"Auction_Item", House}}, ThingLockState::Auction, NpcVisit::TalkReach)
{
}

void AuctionManager::SetUp()
{
    WorkService::SetUp();
    // Each handler must be named here, or its record never reaches it.
    Receive(&AuctionManager::OnSold);
    Receive(&AuctionManager::OnBought);
    Receive(&AuctionManager::OnStopped);
    Receive(&AuctionManager::OnRetrieved);
    Receive(&AuctionManager::OnCollected);
    Receive(&AuctionManager::OnLotAdded);
    Receive(&AuctionManager::OnLotRemoved);
    Receive(&AuctionManager::OnLotUpdated);
    Receive(&AuctionManager::OnTotal);
    Receive(&AuctionManager::OnPage);
    MapManager::Instance().AddListener(this);
    LuaSystem::Instance().Bind("Common.GetAuctionError",
                               [](uint32_t index)
                               {
                                   const std::vector<std::string>& oddities = Instance().Oddities;
                                   // Beyond the last note comes an empty text, so a script can
                                   // count up from 0 until it gets one.
                                   return index < oddities.size() ? oddities[index] : std::string();
                               });
}

void AuctionManager::Begin(int32_t entry, uint32_t npc)
{
    // Clears what an earlier visit found, before the window opens.
    Store.BeginResults(0);
    Open(entry, npc);
}

void AuctionManager::OnLineChanged(uint8_t)
{
    // Own lots and results go together, as both belong to the line that was left.
    Store = {};
    TellChanged();
}

const char* AuctionManager::Check(const Thing& thing, int32_t) const
{
    const ThingAttribute& kind = thing.GetAttributes();
    if (IsSelling())
    {
        return "Auction_TransactionBusy";
    }
    if (thing.GetHead().IsBound)
    {
        return "Auction_ThingBind";
    }
    return kind.Sale && kind.BagFlag == ContainerType::NormalBag ? nullptr : "Auction_ThingNoSale";
}

void AuctionManager::Remove(int32_t slot)
{
    // While a sale has no answer, the thing must stay in its slot, because OnSold compares it with
    // the one that was offered.
    if (!IsSelling())
    {
        WorkService::Remove(slot);
    }
}

uint64_t AuctionManager::GetTax(uint8_t duration) const
{
    const Thing* thing = GetThing(SaleSlot);
    // Widened before it is multiplied: a base of 200 for a duration of 12 makes 2400. Without a
    // thing for sale it is 0.
    return thing ? uint64_t(thing->GetAttributes().AuctionBaseTax) * duration : 0;
}

bool AuctionManager::HasFreeSlot() const
{
    const bool isFree = ThingContainers::Instance().FindFreeSlot(ContainerType::NormalBag) != -1;
    // Refuse is reached only with a full bag, so the player reads the message only then.
    return isFree || Refuse("Auction_BagFull");
}

const char* AuctionManager::Check(const AuctionSale& sale) const
{
    const Thing* thing = GetThing(SaleSlot);
    // An empty slot, or another thing than the one the wish names, leaves 0 for sale, and so any
    // count is refused below.
    const uint32_t most = thing && thing->GetNumber() == sale.Thing ? GetMostForSale(*thing) : 0;
    if (sale.Count == 0 || sale.Count > most)
    {
        return "Auction_NoSellThing";
    }
    // What the seller pays now is the tax, not the price.
    if (!CurrencyManager::Instance().CanPay(GetTax(sale.Duration), Currency::Money))
    {
        return "Auction_NoMoneyForTax";
    }
    if (Store.GetOwnLotCount() >= MostLots)
    {
        return "Auction_OverSell";
    }
    // Both ends are checked here: 0 is no price, and MostMoney itself is still allowed.
    return sale.Price != 0 && sale.Price <= CurrencyManager::MostMoney ? nullptr : "Auction_NoPrice";
}

void AuctionManager::Sell(const AuctionSale& sale)
{
    if (const char* why = Check(sale))
    {
        Refuse(why);
        return;
    }
    // Remembered before the request goes out, so that OnSold knows which thing was meant.
    Sold = sale.Thing;
    // Check has found a thing in the slot, so there is a first place. The casts cut silently: the
    // limits in Check must stay within 8 bits for the count and 32 for the price.
    Ask(AuctionSaleRequest{.Place = GetPlaces(SaleSlot).front(),
                           .Count = uint8_t(sale.Count),
                           .Duration = sale.Duration,
                           .Price = uint32_t(sale.Price),
                           .Npc = GetNpc()});
}

const char* AuctionManager::Check(const AuctionLot& lot) const
{
    const AuctionLot* found = Store.FindResult(lot.Key);
    // The lot may have been shown a while ago, so it is compared with what Store has now. The
    // request carries only the key, and the server does not learn which price the player saw.
    if (!found || !IsSameOffer(lot, *found))
    {
        return "Auction_BuyStateStop";
    }
    if (lot.Seller == GetMainPlayer().GetName())
    {
        return "Auction_BuySelf";
    }
    return CurrencyManager::Instance().CanPay(lot.Price, Currency::Money) ? nullptr : "Auction_NotEnoughMoney";
}

void AuctionManager::Buy(const AuctionLot& lot)
{
    if (const char* why = Check(lot))
    {
        Refuse(why);
    }
    else if (HasFreeSlot())
    {
        Ask(AuctionBuyRequest{GetNpc(), lot.Key});
    }
}

void AuctionManager::StopSale(const AuctionLotKey& key)
{
    // Nothing is checked beforehand; a refusal comes back in OnStopped.
    Ask(AuctionStopRequest{GetNpc(), key});
}

void AuctionManager::Retrieve(const AuctionLotKey& key)
{
    if (HasFreeSlot())
    {
        Ask(RetrieveLotRequest{GetNpc(), key});
    }
}

void AuctionManager::CollectMoney(const AuctionLotKey& key)
{
    Ask(CollectMoneyRequest{GetNpc(), key});
}

void AuctionManager::Search(const AuctionSearch& search)
{
    const uint64_t now = Clock::Milliseconds();
    // A search 400 ms after the last one is refused and does not prolong the pause.
    if (now - SearchTime < SearchPause)
    {
        Refuse("Auction_MuchOperator");
        return;
    }
    // Set before the name is looked up, so an unknown name costs the pause as well.
    SearchTime = now;
    const bool hasName = !search.Name.empty();
    const uint32_t thing = hasName ? ThingAttributeManager::Instance().FindThingByName(search.Name) : 0;
    if (hasName && thing == 0)
    {
        Refuse("Auction_NoItemSearched");
        return;
    }
    // Only once a request really goes out, or OnPage would drop pages while waiting for a total
    // that nobody asked for.
    IsSearching = true;
    // With a name the thing itself is sought, and kind and subkind stay 0. Levels and grade still
    // count.
    SendRecord(AuctionSearchRequest{.Kind = hasName ? uint8_t() : search.Kind,
                                    .SubKind = hasName ? uint8_t() : search.SubKind,
                                    .LowestLevel = search.LowestLevel,
                                    .HighestLevel = search.HighestLevel,
                                    .Grade = search.Grade,
                                    .Thing = thing,
                                    .Order = search.Order,
                                    .Direction = search.Direction,
                                    .Npc = GetNpc()});
}

void AuctionManager::RequestPage(uint32_t page)
{
    SendRecord(AuctionPageRequest{page, GetNpc()});
}

void AuctionManager::OnSold(const LotOffered& answer)
{
    // Forgotten whatever the answer says, so that a later answer cannot match an old sale.
    const uint64_t sold = std::exchange(Sold, 0);
    const Thing* thing = GetThing(SaleSlot);
    if (answer.IsDone && thing && thing->GetNumber() == sold)
    {
        // Calls the base directly, past the check in the Remove of this class.
        WorkService::Remove(SaleSlot);
    }
    Settle();
}

void AuctionManager::OnBought(const LotBought& answer)
{
    if (answer.IsDone)
    {
        // Does not wait for Settle: a lot that was bought is gone from the results in any case.
        // Only the message depends on it.
        Store.RemoveResult(answer.Key);
    }
    if (Settle())
    {
        answer.IsDone ? TellPlayer("Auction_BuySuc") : TellError(answer.Error);
    }
}

void AuctionManager::OnStopped(const LotStopped& answer)
{
    if (answer.IsDone)
    {
        // The lot stays among the player's own with a new status; OnLotRemoved is what takes it
        // out.
        Store.SetOwnLotStatus(answer.Key, AuctionLotStatus::Stopped);
    }
    if (Settle() && !answer.IsDone)
    {
        TellError(answer.Error);
    }
}

void AuctionManager::OnRetrieved(const LotRetrieved& answer)
{
    // Settle stands first so that it also runs after a failure, which the player is not told of
    // here.
    if (Settle() && answer.IsDone)
    {
        TellPlayer("Auction_ReposSuc");
    }
}

void AuctionManager::OnCollected(const MoneyCollected& answer)
{
    if (Settle() && answer.IsDone)
    {
        TellPlayer("Auction_FootSuc");
    }
}

void AuctionManager::OnLotAdded(const OwnLotAdded& notice)
{
    // When Store does not take the lot, nothing has changed for the listeners, and only a note for
    // scripts remains.
    Store.AddOwnLot(MakeLot(notice)) ? TellChanged() : NoteOddity("data add same key");
}

void AuctionManager::OnLotRemoved(const OwnLotRemoved& notice)
{
    if (Store.RemoveOwnLot(notice.Key))
    {
        TellChanged();
    }
}

void AuctionManager::OnLotUpdated(const OwnLotChanged& notice)
{
    Store.UpdateOwnLot(MakeLot(notice)) ? TellChanged() : NoteOddity("data update same key");
}

void AuctionManager::NoteOddity(const char* oddity)
{
    constexpr size_t most = 100;
    // Keeps the first hundred notes and drops later ones, so the list cannot grow without end.
    if (Oddities.size() < most)
    {
        Oddities.emplace_back(oddity);
    }
}

void AuctionManager::OnTotal(const AuctionTotal& notice)
{
    // From here on OnPage accepts pages again, those of the new search.
    IsSearching = false;
    Store.BeginResults(notice.Total);
    TellChanged();
    if (notice.Total == 0)
    {
        TellPlayer("Auction_NoItemSearched");
    }
}

// One that comes between a search and its total belongs to the search before.
void AuctionManager::OnPage(const AuctionPage& notice)
{
    // The time limit matters when a total never comes: without it, every later page would be
    // dropped.
    if (IsSearching && Clock::Milliseconds() - SearchTime < LongestAnswer)
    {
        return;
    }
    std::vector<AuctionLot> lots;
    for (const AuctionPage::Lot& lot : notice.Lots)
    {
        // A thing that cannot be made is left out, and the page is shorter by one lot.
        if (std::shared_ptr<const Thing> thing = Thing::Create(lot.Thing))
        {
            lots.push_back({lot.Key, std::move(thing), lot.Price, lot.Seconds, lot.Seller});
        }
    }
    // First counts lots from 0, pages count from 1: were Size 10, a First of 20 would give page 3.
    Store.SetPage(notice.First / uint32_t(AuctionPage::Size) + 1, std::move(lots));
    TellChanged();
}
