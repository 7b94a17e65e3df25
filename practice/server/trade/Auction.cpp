/*
 * Runs the auction on one list of lots, both the player's own and those of invented sellers, who
 * have role 0. A lot on sale becomes sold or stopped, and a player's lot then stays in the list
 * until he has collected its money or taken the thing back. The handlers of requests find the lot
 * by its key, let a method do the work and send its result as the answer. A search keeps only the
 * keys it has found, and pages are built from them on demand.
 */
#include "practice/server/trade/Auction.h"

#include "logic/thing/ThingLink.h"
#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
constexpr uint32_t HalfDay = 12 * 3600; // for each duration
constexpr uint32_t TimeToSell = 10'000;

// Why not, as the game numbers it. Two of them are followed by those of an expired lot and of a sold one.
enum Error : uint32_t
{
    Done = 0,
    BuyStopped = 200,
    BuySelf = 203,
    NoSuchLot = 204,
    TooPoor = 205,
    BagFull = 206,
    StopStopped = 300,
    NothingToStop = 304
};

uint32_t GetError(Error ofStopped, AuctionLotStatus status)
{
    // Stopped gives the first number itself, 200 for buying, and a status one higher gives 201.
    // This makes no sense for a lot on sale, so callers rule that out first.
    return uint32_t(ofStopped) + uint32_t(status) - uint32_t(AuctionLotStatus::Stopped);
}
}

PracticeAuction::PracticeAuction(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeAuction::OnSaleWanted);
    On(&PracticeAuction::OnBuyerCame);
    On(&PracticeAuction::OnStopWanted);
    On(&PracticeAuction::OnLotWanted);
    On(&PracticeAuction::OnMoneyWanted);
    On(&PracticeAuction::Search);
    On(&PracticeAuction::Turn);
    field.GetMemory().Keep("auction", Lots);
    AddOthers();
}

// Those of players wait for them. The others are new ones.
void PracticeAuction::OnRemembered(uint64_t)
{
    const PracticeThingTable& table = Field.Get<PracticeThings>().GetTable();
    // Lots of invented sellers go here too, as long as no hero has role 0, and AddOthers puts
    // fresh ones in their place. Things that the tables no longer know would have no kind to
    // search by.
    std::erase_if(Lots,
                  [&](const Lot& lot) { return !table.Knows(lot.Thing) || !Field.GetHeroes().contains(lot.Role); });
    for (const Lot& lot : Lots)
    {
        // Each lot gets a new timer, whatever its status, and BuyFromPlayer passes over those no
        // longer on sale. The timer holds the key and not the lot, which may be gone by then.
        Field.Later(TimeToSell, [this, key = lot.Key] { BuyFromPlayer(key); });
    }
    AddOthers();
}

void PracticeAuction::AddOthers()
{
    // The marks only part the digits: 6'50 is 650.
    constexpr struct
    {
        uint32_t Thing;
        uint16_t Count;
        uint32_t Price, Hours;
        const char16_t* Seller;
    } others[] = {{20002, 1, 6'50, 11, u"Lin"}, {20001, 1, 40, 23, u"Mei"},     {20003, 1, 75'00, 5, u"Old Wei"},
                  {20002, 1, 5'80, 2, u"Mei"},  {20004, 1, 45, 20, u"Old Wei"}, {20005, 1, 50, 8, u"Lin"},
                  {20006, 1, 35, 17, u"Mei"},   {20001, 1, 30, 0, u"Lin"},      {8001, 10, 4'00, 22, u"Old Wei"}};
    for (const auto& [thing, count, price, hours, seller] : others) // most are weapons, as a page has seven of a kind
    {
        // The extra 1800 seconds give even a lot of 0 hours half an hour. One of 11 hours gets
        // 39'600 + 1800 = 41'400 seconds.
        Add(Field.Get<PracticeThings>().GetTable().Make(thing, count), price, hours * 3600 + 1800, seller, 0);
    }
}

PracticeAuction::Lot& PracticeAuction::Add(const ThingRecord& thing, uint32_t price, uint32_t seconds,
                                           const std::u16string& seller, uint32_t role)
{
    // The lot's key is a guid of its own, apart from that of the thing. The status is not passed,
    // so it is the one a new lot begins with.
    return Lots.emplace_back(PracticeThingTable::MakeGuid(), thing, price, seconds, seller, role);
}

void PracticeAuction::OnPlayerCame()
{
    // The exchange stores the present id and gives back the one told last, so the player's lots
    // are sent once for each new id.
    if (std::exchange(Told, Field.GetPlayerId()) == Field.GetPlayerId())
    {
        return; // only to another map
    }
    for (const Lot& lot : Lots)
    {
        if (lot.Role == Field.GetRole())
        {
            TellOwn<OwnLotAdded>(lot);
        }
    }
}

template <typename Notice>
void PracticeAuction::TellOwn(const Lot& lot)
{
    // The notices for added and changed lots have the same fields, so one template fills them all.
    // The link must succeed for the thing, as its text is used unchecked.
    Field.Tell(Notice{.Key = lot.Key,
                      .Status = lot.Status,
                      .Seller = lot.Seller,
                      .Price = lot.Price,
                      .Seconds = lot.Seconds,
                      .Link = *ThingToLinkText({&lot.Thing, 1})});
}

void PracticeAuction::OnSaleWanted(const AuctionSaleRequest& request)
{
    Field.Tell(LotOffered{Sell(request)});
}

void PracticeAuction::OnBuyerCame(const AuctionBuyRequest& request)
{
    const uint32_t error = Buy(request.Key);
    Field.Tell(LotBought{error == Done, error, request.Key});
}

void PracticeAuction::OnStopWanted(const AuctionStopRequest& request)
{
    const uint32_t error = Stop(request.Key);
    Field.Tell(LotStopped{error == Done, error, request.Key});
}

void PracticeAuction::OnLotWanted(const RetrieveLotRequest& request)
{
    Lot* lot = FindOwn(request.Key);
    // A lot that is not his gives null, and the answer is then simply false.
    Field.Tell(LotRetrieved{lot && GiveBack(*lot)});
}

void PracticeAuction::OnMoneyWanted(const CollectMoneyRequest& request)
{
    Lot* lot = FindOwn(request.Key);
    Field.Tell(MoneyCollected{lot && PayOut(*lot)});
}

bool PracticeAuction::Sell(const AuctionSaleRequest& request)
{
    const auto& [place, count, duration, price, npc] = request;
    const ThingRecord* slot = Field.GetPlayer().Belongings.FindInBag(place);
    const ThingAttribute* kind = Field.Get<PracticeThings>().GetTable().Find(slot);
    // Paying stands last in the chain, so the tax is taken only when nothing else speaks against
    // the sale. The price must not be 0, and bound things cannot be sold.
    if (!kind || !kind->Sale || GetHead(*slot)->IsBound || count == 0 || count > GetCount(*slot) || price == 0 ||
        !Field.Get<PracticePurse>().Pay(Currency::Money, kind->AuctionBaseTax * duration))
    {
        return false;
    }
    // The copy is made before TakeOut changes the slot.
    ThingRecord sold = *slot;
    if (count < GetCount(sold))
    {
        // Only a stack can get here, since a piece counts as 1 and the count is at least 1. The
        // part that is sold needs a new guid, because the rest in the bag keeps the old one.
        std::get<ItemRecord>(sold).Count = count;
        GetHead(sold)->Guid = PracticeThingTable::MakeGuid();
    }
    Field.Get<PracticeThings>().TakeOut(place, count);
    // A duration of 2 costs twice the base tax and lasts 2 * 43'200 = 86'400 seconds.
    const Lot& lot = Add(sold, price, duration * HalfDay, Field.GetName(), Field.GetRole());
    TellOwn<OwnLotAdded>(lot);
    Field.Later(TimeToSell, [this, key = lot.Key] { BuyFromPlayer(key); });
    return true;
}

void PracticeAuction::BuyFromPlayer(const AuctionLotKey& key)
{
    const auto pause = Field.GetServer().Pause();
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    // In the meantime the lot may have been stopped or taken back, and then nothing is sold.
    if (lot == Lots.end() || lot->Status != AuctionLotStatus::OnSale)
    {
        return;
    }
    lot->Status = AuctionLotStatus::Sold;
    // Another role hears nothing now; it finds the new status when its lots are sent to it.
    if (lot->Role == Field.GetRole())
    {
        TellOwn<OwnLotChanged>(*lot);
    }
}

uint32_t PracticeAuction::Buy(const AuctionLotKey& key)
{
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    if (lot == Lots.end())
    {
        return NoSuchLot;
    }
    // This comes before the status, so a player always hears that the lot is his own, even if it
    // has been sold.
    if (lot->Role == Field.GetRole())
    {
        return BuySelf;
    }
    if (lot->Status != AuctionLotStatus::OnSale)
    {
        return GetError(BuyStopped, lot->Status);
    }
    // Room is asked for before the money is taken, because a payment is not undone here.
    if (!Field.Get<PracticeThings>().HasRoomFor(lot->Thing))
    {
        return BagFull;
    }
    if (!Field.Get<PracticePurse>().Pay(Currency::Money, lot->Price))
    {
        return TooPoor;
    }
    Field.Get<PracticeThings>().Give(lot->Thing);
    // The lot goes last, as the thing is still read from it in the line before.
    Lots.erase(lot);
    return Done;
}

uint32_t PracticeAuction::Stop(const AuctionLotKey& key)
{
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    // A lot of somebody else is answered like one that does not exist.
    if (lot == Lots.end() || lot->Role != Field.GetRole())
    {
        return NothingToStop;
    }
    if (lot->Status != AuctionLotStatus::OnSale)
    {
        return GetError(StopStopped, lot->Status);
    }
    // The thing does not come back yet. The lot waits as stopped until the player asks for it, so
    // a full bag does not matter here.
    lot->Status = AuctionLotStatus::Stopped;
    return Done;
}

PracticeAuction::Lot* PracticeAuction::FindOwn(const AuctionLotKey& key)
{
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    // The pointer is meant for use at once, before the list changes.
    return lot != Lots.end() && lot->Role == Field.GetRole() ? &*lot : nullptr;
}

void PracticeAuction::Remove(const Lot& lot)
{
    // The key is copied first, because the lot is itself an element of the list and is gone after
    // the erasing. For the same reason callers must not touch the lot once this returns.
    const AuctionLotKey key = lot.Key;
    std::erase_if(Lots, [&](const Lot& each) { return each.Key == key; });
    Field.Tell(OwnLotRemoved{key});
}

bool PracticeAuction::GiveBack(Lot& lot)
{
    const bool isHis = lot.Status == AuctionLotStatus::Stopped || lot.Status == AuctionLotStatus::Expired;
    // The lot is removed only after the thing has found room; with a full bag it stays and can be
    // asked for again.
    if (!isHis || !Field.Get<PracticeThings>().Give(lot.Thing))
    {
        return false;
    }
    Remove(lot);
    return true;
}

bool PracticeAuction::PayOut(Lot& lot)
{
    // Earn gives no answer, so whether the money can be carried has to be settled before.
    // Otherwise the lot stays, with its price still to be collected.
    if (lot.Status != AuctionLotStatus::Sold || !Field.Get<PracticePurse>().CanEarn(Currency::Money, lot.Price))
    {
        return false;
    }
    Field.Get<PracticePurse>().Earn(Currency::Money, lot.Price);
    Remove(lot);
    return true;
}

void PracticeAuction::Search(const AuctionSearchRequest& request)
{
    const auto getKind = [this](const Lot& lot) -> const ThingAttribute&
    { return *Field.Get<PracticeThings>().GetTable().Find(&lot.Thing); };
    const auto isWanted = [&](const Lot& lot)
    {
        const ThingAttribute& is = getKind(lot);
        // For thing, kind, subkind and grade a 0 means that any will do. The two levels always
        // count, and both bounds belong to the range.
        return lot.Status == AuctionLotStatus::OnSale && (request.Thing == 0 || request.Thing == is.Id) &&
               (request.Kind == 0 || request.Kind == is.AuctionType1) &&
               (request.SubKind == 0 || request.SubKind == is.AuctionType2) && is.PlayLv >= request.LowestLevel &&
               is.PlayLv <= request.HighestLevel && (request.Grade == 0 || request.Grade == is.Quality);
    };
    const auto isBefore = [&](const Lot* first, const Lot* second)
    {
        // For direction 1 the two change places, which turns the order around; otherwise the first
        // is swapped with itself and nothing happens. Negating the result instead would call equal
        // lots smaller than each other, which a sort does not allow.
        std::swap(first, request.Direction == 1 ? second : first);
        switch (request.Order)
        {
        case AuctionColumn::Thing: return getKind(*first).Id < getKind(*second).Id;
        case AuctionColumn::Level: return getKind(*first).PlayLv < getKind(*second).PlayLv;
        case AuctionColumn::Price: return first->Price < second->Price;
        case AuctionColumn::Time: return first->Seconds < second->Seconds;
        case AuctionColumn::Seller: return first->Seller < second->Seller;
        // For any other column all lots are equal, and the stable sort leaves them in the order of
        // the list.
        default: return false;
        }
    };
    std::vector<const Lot*> found;
    for (const Lot& lot : Lots)
    {
        if (isWanted(lot))
        {
            found.push_back(&lot);
        }
    }
    std::ranges::stable_sort(found, isBefore);
    Found.clear();
    // Keys outlast changes of the list between two pages, which pointers to lots might not.
    std::ranges::transform(found, std::back_inserter(Found), [](const Lot* lot) { return lot->Key; });
    Field.Tell(AuctionTotal{uint32_t(Found.size())});
    TellPage(1);
}

// Lots that have been bought since the search are missing on it.
void PracticeAuction::TellPage(uint32_t page)
{
    // Page 0 is treated as page 1, and page 3 begins after two full pages. A page beyond the end
    // has no lots, as the loop does not run.
    AuctionPage told{.First = uint32_t((std::max(page, 1u) - 1) * AuctionPage::Size), .Lots = {}};
    size_t count = 0;
    for (size_t i = told.First; i < std::min(told.First + AuctionPage::Size, Found.size()); ++i)
    {
        const auto lot = std::ranges::find(Lots, Found[i], &Lot::Key);
        if (lot != Lots.end())
        {
            // The count grows only for lots that are still there, so the others close up and leave
            // no gap. Nothing is drawn from the next page to fill the end.
            told.Lots[count++] = {lot->Key, lot->Price, lot->Seconds, lot->Seller, lot->Thing};
        }
    }
    Field.Tell(std::move(told));
}
