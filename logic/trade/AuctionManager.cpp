#include "logic/trade/AuctionManager.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "logic/thing/ContainerRecords.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingLink.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "records/ReadName.h"

#include <algorithm>

namespace
{
constexpr size_t MostLots = 10; // of one player
constexpr uint32_t SearchPause = 1000;
constexpr size_t NameLength = 32;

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
    ThingFromLinkText(link.substr(0, link.find('#')), things);
    return things.empty() ? nullptr : std::move(things.front());
}

template <uint16_t Number>
AuctionLot MakeLot(const OwnLotNotice<Number>& notice)
{
    AuctionLot lot = notice.Lot;
    lot.Offered = ReadLink(notice.Link);
    return lot;
}
}

AuctionPage::AuctionPage(ByteReader& reader)
{
    constexpr size_t size = AuctionStore::PageSize;
    reader.Skip(8);
    Page = reader.Read<uint32_t>() / uint32_t(size) + 1;
    std::array<AuctionLot, size> lots;
    std::ranges::for_each(lots, [&](AuctionLot& lot) { reader.ReadInto(std::span<uint32_t>(lot.Key)); });
    std::ranges::for_each(lots, [&](AuctionLot& lot) { lot.Price = reader.Read<uint32_t>(); });
    std::ranges::for_each(lots, [&](AuctionLot& lot) { lot.Seconds = reader.Read<uint32_t>(); });
    std::ranges::for_each(lots, [&](AuctionLot& lot) { lot.Seller = ReadName(reader, NameLength); });
    for (size_t i = 0; i < size && reader.Left() != 0; ++i)
    {
        const ThingRecord thing = ReadThingRecord(reader);
        Lots.emplace_back(std::move(lots[i]), thing);
    }
}

template <uint16_t Number>
OwnLotNotice<Number>::OwnLotNotice(ByteReader& reader)
{
    reader.Skip(4);
    reader.ReadInto(std::span<uint32_t>(Lot.Key));
    Lot.Status = reader.Read<AuctionLotStatus>();
    reader.Skip(7);
    Lot.Seller = ReadName(reader, NameLength);
    reader.Skip(68);
    Lot.Price = reader.Read<uint32_t>();
    Lot.Seconds = reader.Read<uint32_t>();
    Link = reader.ReadText8(reader.Left());
}

AuctionManager::AuctionManager()
    : WorkService(HoldsAuctions, {{"Auction_Item", House}}, ThingLockState::Auction, NpcVisit::TalkReach)
{
}

void AuctionManager::SetUp()
{
    WorkService::SetUp();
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
                                   return index < oddities.size() ? oddities[index] : std::string();
                               });
}

void AuctionManager::Begin(int32_t entry, uint32_t npc)
{
    Store.BeginResults(0);
    Open(entry, npc);
}

void AuctionManager::OnLineChanged(uint8_t)
{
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
    if (!IsSelling())
    {
        WorkService::Remove(slot);
    }
}

uint64_t AuctionManager::GetTax(uint8_t duration) const
{
    const Thing* thing = GetThing(SaleSlot);
    return thing ? uint64_t(thing->GetAttributes().AuctionBaseTax) * duration : 0;
}

bool AuctionManager::HasFreeSlot() const
{
    const bool isFree = ThingContainers::Instance().FindFreeSlot(ContainerType::NormalBag) != -1;
    return isFree || Refuse("Auction_BagFull");
}

const char* AuctionManager::Check(const AuctionSale& sale) const
{
    const Thing* thing = GetThing(SaleSlot);
    const uint32_t most = thing && thing->GetNumber() == sale.Thing ? GetMostForSale(*thing) : 0;
    if (sale.Count == 0 || sale.Count > most)
    {
        return "Auction_NoSellThing";
    }
    if (!CurrencyManager::Instance().CanPay(GetTax(sale.Duration), Currency::Money))
    {
        return "Auction_NoMoneyForTax";
    }
    if (Store.GetOwnLotCount() >= MostLots)
    {
        return "Auction_OverSell";
    }
    return sale.Price != 0 && sale.Price <= CurrencyManager::MostMoney ? nullptr : "Auction_NoPrice";
}

void AuctionManager::Sell(const AuctionSale& sale)
{
    if (const char* why = Check(sale))
    {
        Refuse(why);
        return;
    }
    MessageRecord record = BeginWish(22400, GetPlaces(SaleSlot).front());
    record.Write(uint8_t(sale.Count));
    record.Write(sale.Duration);
    record.WriteZeros(3);
    record.Write(uint32_t(sale.Price));
    record.Write(GetNpc());
    Sold = sale.Thing;
    Ask(std::move(record));
}

const char* AuctionManager::Check(const AuctionLot& lot) const
{
    const AuctionLot* found = Store.FindResult(lot.Key);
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
        AskAbout(22401, lot.Key);
    }
}

void AuctionManager::StopSale(const AuctionLotKey& key)
{
    AskAbout(22402, key);
}

void AuctionManager::Retrieve(const AuctionLotKey& key)
{
    if (HasFreeSlot())
    {
        AskAbout(22403, key);
    }
}

void AuctionManager::CollectMoney(const AuctionLotKey& key)
{
    AskAbout(22404, key);
}

void AuctionManager::AskAbout(uint16_t identifier, const AuctionLotKey& key)
{
    const bool hasWideHead = identifier == 22401 || identifier == 22402;
    MessageRecord record(identifier);
    record.WriteZeros(hasWideHead ? 8 : 4);
    record.Write(GetNpc());
    record.WriteBytes(std::as_bytes(std::span(key)));
    Ask(std::move(record));
}

void AuctionManager::Search(const AuctionSearch& search)
{
    const uint64_t now = Clock::Milliseconds();
    if (now - SearchTime < SearchPause)
    {
        Refuse("Auction_MuchOperator");
        return;
    }
    SearchTime = now;
    const bool hasName = !search.Name.empty();
    const uint32_t thing = hasName ? ThingAttributeManager::Instance().FindThingByName(search.Name) : 0;
    if (hasName && thing == 0)
    {
        Refuse("Auction_NoItemSearched");
        return;
    }
    IsSearching = true;
    SendRecord(22408, hasName ? uint8_t() : search.Kind, hasName ? uint8_t() : search.SubKind, search.LowestLevel,
               search.HighestLevel, search.Grade, Gap{3}, thing, search.Order, search.Direction, Gap{2}, GetNpc());
}

void AuctionManager::RequestPage(uint32_t page)
{
    SendRecord(22409, page, GetNpc());
}

void AuctionManager::OnSold(const WorkAnswer<22400>& answer)
{
    const uint64_t sold = std::exchange(Sold, 0);
    const Thing* thing = GetThing(SaleSlot);
    if (answer.IsDone && thing && thing->GetNumber() == sold)
    {
        WorkService::Remove(SaleSlot);
    }
    Settle();
}

void AuctionManager::OnBought(const AuctionAnswer<22401>& answer)
{
    if (answer.IsDone)
    {
        Store.RemoveResult(answer.Key);
    }
    if (Settle())
    {
        answer.IsDone ? TellPlayer("Auction_BuySuc") : TellError(answer.Error);
    }
}

void AuctionManager::OnStopped(const AuctionAnswer<22402>& answer)
{
    if (answer.IsDone)
    {
        Store.SetOwnLotStatus(answer.Key, AuctionLotStatus::Stopped);
    }
    if (Settle() && !answer.IsDone)
    {
        TellError(answer.Error);
    }
}

void AuctionManager::OnRetrieved(const WorkAnswer<22403>& answer)
{
    if (Settle() && answer.IsDone)
    {
        TellPlayer("Auction_ReposSuc");
    }
}

void AuctionManager::OnCollected(const WorkAnswer<22404>& answer)
{
    if (Settle() && answer.IsDone)
    {
        TellPlayer("Auction_FootSuc");
    }
}

void AuctionManager::OnLotAdded(const OwnLotNotice<22405>& notice)
{
    Store.AddOwnLot(MakeLot(notice)) ? TellChanged() : NoteOddity("data add same key");
}

void AuctionManager::OnLotRemoved(const OwnLotRemoved& notice)
{
    if (Store.RemoveOwnLot(notice.Key))
    {
        TellChanged();
    }
}

void AuctionManager::OnLotUpdated(const OwnLotNotice<22407>& notice)
{
    Store.UpdateOwnLot(MakeLot(notice)) ? TellChanged() : NoteOddity("data update same key");
}

void AuctionManager::NoteOddity(const char* oddity)
{
    constexpr size_t most = 100;
    if (Oddities.size() < most)
    {
        Oddities.emplace_back(oddity);
    }
}

void AuctionManager::OnTotal(const AuctionTotal& notice)
{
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
    if (IsSearching && Clock::Milliseconds() - SearchTime < LongestAnswer)
    {
        return;
    }
    std::vector<AuctionLot> lots;
    for (const auto& [lot, record] : notice.Lots)
    {
        if (std::shared_ptr<const Thing> thing = Thing::Create(record))
        {
            lots.push_back(lot);
            lots.back().Offered = std::move(thing);
        }
    }
    Store.SetPage(notice.Page, std::move(lots));
    TellChanged();
}
