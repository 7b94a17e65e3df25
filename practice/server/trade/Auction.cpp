#include "practice/server/trade/Auction.h"

#include "logic/thing/ContainerRecords.h"
#include "logic/thing/ThingLink.h"
#include "practice/server/Field.h"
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
    return uint32_t(ofStopped) + uint32_t(status) - uint32_t(AuctionLotStatus::Stopped);
}

AuctionLotKey ReadKey(const NetMessage& request, size_t offset)
{
    AuctionLotKey key{};
    request.GetReader(offset).ReadInto(std::span<uint32_t>(key));
    return key;
}
}

PracticeAuction::PracticeAuction(PracticeField& field) : PracticeArea(field)
{
    On(22400, &PracticeAuction::Offer);
    On(22401, &PracticeAuction::Buy);
    On(22402, &PracticeAuction::Stop);
    On(22403, &PracticeAuction::GiveBack);
    On(22404, &PracticeAuction::PayOut);
    On(22408, &PracticeAuction::Search);
    On(22409, &PracticeAuction::Turn);
    constexpr struct
    {
        uint32_t Thing;
        uint16_t Count;
        uint32_t Price, Hours;
        const char16_t* Seller;
    } others[] = {{20002, 1, 9'50, 11, u"Lin"}, {20001, 1, 40, 23, u"Mei"},     {20003, 1, 25'00'00, 5, u"Old Wei"},
                  {20002, 1, 8'80, 2, u"Mei"},  {20004, 1, 45, 20, u"Old Wei"}, {20005, 1, 50, 8, u"Lin"},
                  {20006, 1, 35, 17, u"Mei"},   {20001, 1, 30, 0, u"Lin"},      {8001, 10, 4'00, 22, u"Old Wei"}};
    for (const auto& [thing, count, price, hours, seller] : others) // most are weapons, as a page has seven of a kind
    {
        Add(Field.Get<PracticeThings>().GetTable().Make(thing, count), price, hours * 3600 + 1800, seller, 0);
    }
}

PracticeAuction::Lot& PracticeAuction::Add(const ThingRecord& thing, uint32_t price, uint32_t seconds,
                                           const std::u16string& seller, uint32_t role)
{
    return Lots.emplace_back(PracticeThingTable::MakeGuid(), thing, price, seconds, seller, role);
}

void PracticeAuction::OnPlayerCame()
{
    if (std::exchange(Told, Field.GetPlayerId()) == Field.GetPlayerId())
    {
        return; // only to another map
    }
    for (const Lot& lot : Lots)
    {
        if (lot.Role == Field.GetRole())
        {
            TellOwn(22405, lot);
        }
    }
}

void PracticeAuction::TellOwn(uint16_t identifier, const Lot& lot)
{
    PracticeRecord record(identifier);
    record.At(4).WriteBytes(std::as_bytes(std::span(lot.Key)));
    record.At(20).Write(lot.Status);
    record.At(28).WriteText16(lot.Seller, 32);
    record.At(160).Write(lot.Price);
    record.At(164).Write(lot.Seconds);
    const std::string link = *ThingToLinkText({&lot.Thing, 1});
    record.At(168).WriteText8(link, link.size() + 1);
    Field.Tell(std::move(record));
}

void PracticeAuction::Offer(const NetMessage& request)
{
    PracticeRecord answer(request.GetIdentifier());
    ByteReader reader = request.GetReader();
    answer.At(4).Write(Sell(reader));
    Field.Tell(std::move(answer));
}

// How it went with the lot that the request names.
void PracticeAuction::Answer(const NetMessage& request, uint32_t error)
{
    const AuctionLotKey key = ReadKey(request, 16);
    PracticeRecord answer(request.GetIdentifier());
    answer.At(4).Write(error == Done);
    answer.At(8).Write(error);
    answer.At(16).WriteBytes(std::as_bytes(std::span(key)));
    Field.Tell(std::move(answer));
}

void PracticeAuction::Buy(const NetMessage& request)
{
    Answer(request, Buy(ReadKey(request, 16)));
}

void PracticeAuction::Stop(const NetMessage& request)
{
    Answer(request, Stop(ReadKey(request, 16)));
}

void PracticeAuction::GiveBack(const NetMessage& request)
{
    Lot* lot = FindOwn(ReadKey(request, 12));
    PracticeRecord answer(request.GetIdentifier());
    answer.At(4).Write(lot && GiveBack(*lot));
    Field.Tell(std::move(answer));
}

void PracticeAuction::PayOut(const NetMessage& request)
{
    Lot* lot = FindOwn(ReadKey(request, 12));
    PracticeRecord answer(request.GetIdentifier());
    answer.At(4).Write(lot && PayOut(*lot));
    Field.Tell(std::move(answer));
}

void PracticeAuction::Turn(const NetMessage& request)
{
    TellPage(request.GetReader().Read<uint32_t>());
}

bool PracticeAuction::Sell(ByteReader& request)
{
    request.Skip(1);
    const ThingPlace place = ReadThingPlace(request);
    const auto count = request.Read<uint8_t>(), duration = request.Read<uint8_t>();
    request.Skip(3);
    const auto price = request.Read<uint32_t>();
    const ThingRecord* slot = Field.GetPlayer().Belongings.FindInBag(place);
    const ThingAttribute* kind = Field.Get<PracticeThings>().GetTable().Find(slot);
    if (!kind || !kind->Sale || GetHead(*slot)->IsBound || count == 0 || count > GetCount(*slot) || price == 0 ||
        !Field.Get<PracticePurse>().Pay(Currency::Money, kind->AuctionBaseTax * duration))
    {
        return false;
    }
    ThingRecord sold = *slot;
    if (count < GetCount(sold))
    {
        std::get<ItemRecord>(sold).Count = count;
        GetHead(sold)->Guid = PracticeThingTable::MakeGuid();
    }
    Field.Get<PracticeThings>().TakeOut(place, count);
    const Lot& lot = Add(sold, price, duration * HalfDay, Field.GetName(), Field.GetRole());
    TellOwn(22405, lot);
    Field.Later(TimeToSell, [this, key = lot.Key] { BuyFromPlayer(key); });
    return true;
}

void PracticeAuction::BuyFromPlayer(const AuctionLotKey& key)
{
    const auto pause = Field.GetServer().Pause();
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    if (lot == Lots.end() || lot->Status != AuctionLotStatus::OnSale)
    {
        return;
    }
    lot->Status = AuctionLotStatus::Sold;
    if (lot->Role == Field.GetRole())
    {
        TellOwn(22407, *lot);
    }
}

uint32_t PracticeAuction::Buy(const AuctionLotKey& key)
{
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    if (lot == Lots.end())
    {
        return NoSuchLot;
    }
    if (lot->Role == Field.GetRole())
    {
        return BuySelf;
    }
    if (lot->Status != AuctionLotStatus::OnSale)
    {
        return GetError(BuyStopped, lot->Status);
    }
    if (!Field.Get<PracticeThings>().HasRoomFor(lot->Thing))
    {
        return BagFull;
    }
    if (!Field.Get<PracticePurse>().Pay(Currency::Money, lot->Price))
    {
        return TooPoor;
    }
    Field.Get<PracticeThings>().Give(lot->Thing);
    Lots.erase(lot);
    return Done;
}

uint32_t PracticeAuction::Stop(const AuctionLotKey& key)
{
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    if (lot == Lots.end() || lot->Role != Field.GetRole())
    {
        return NothingToStop;
    }
    if (lot->Status != AuctionLotStatus::OnSale)
    {
        return GetError(StopStopped, lot->Status);
    }
    lot->Status = AuctionLotStatus::Stopped;
    return Done;
}

PracticeAuction::Lot* PracticeAuction::FindOwn(const AuctionLotKey& key)
{
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    return lot != Lots.end() && lot->Role == Field.GetRole() ? &*lot : nullptr;
}

void PracticeAuction::Remove(const Lot& lot)
{
    const AuctionLotKey key = lot.Key;
    std::erase_if(Lots, [&](const Lot& each) { return each.Key == key; });
    PracticeRecord record(22406);
    record.At(4).WriteBytes(std::as_bytes(std::span(key)));
    Field.Tell(std::move(record));
}

bool PracticeAuction::GiveBack(Lot& lot)
{
    const bool isHis = lot.Status == AuctionLotStatus::Stopped || lot.Status == AuctionLotStatus::Expired;
    if (!isHis || !Field.Get<PracticeThings>().Give(lot.Thing))
    {
        return false;
    }
    Remove(lot);
    return true;
}

bool PracticeAuction::PayOut(Lot& lot)
{
    if (lot.Status != AuctionLotStatus::Sold || !Field.Get<PracticePurse>().CanEarn(Currency::Money, lot.Price))
    {
        return false;
    }
    Field.Get<PracticePurse>().Earn(Currency::Money, lot.Price);
    Remove(lot);
    return true;
}

void PracticeAuction::Search(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    const auto kind = reader.Read<uint8_t>(), subKind = reader.Read<uint8_t>();
    const auto lowest = reader.Read<uint8_t>(), highest = reader.Read<uint8_t>(), grade = reader.Read<uint8_t>();
    reader.Skip(3);
    const auto thing = reader.Read<uint32_t>();
    const auto column = reader.Read<AuctionColumn>();
    const bool isDescending = reader.Read<uint8_t>() == 1;

    const auto getKind = [this](const Lot& lot) -> const ThingAttribute&
    { return *Field.Get<PracticeThings>().GetTable().Find(&lot.Thing); };
    const auto isWanted = [&](const Lot& lot)
    {
        const ThingAttribute& is = getKind(lot);
        return lot.Status == AuctionLotStatus::OnSale && (thing == 0 || thing == is.Id) &&
               (kind == 0 || kind == is.AuctionType1) && (subKind == 0 || subKind == is.AuctionType2) &&
               is.PlayLv >= lowest && is.PlayLv <= highest && (grade == 0 || grade == is.Quality);
    };
    const auto isBefore = [&](const Lot* first, const Lot* second)
    {
        std::swap(first, isDescending ? second : first);
        switch (column)
        {
        case AuctionColumn::Thing: return getKind(*first).Id < getKind(*second).Id;
        case AuctionColumn::Level: return getKind(*first).PlayLv < getKind(*second).PlayLv;
        case AuctionColumn::Price: return first->Price < second->Price;
        case AuctionColumn::Time: return first->Seconds < second->Seconds;
        case AuctionColumn::Seller: return first->Seller < second->Seller;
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
    std::ranges::transform(found, std::back_inserter(Found), [](const Lot* lot) { return lot->Key; });
    PracticeRecord record(22410);
    record.At(4).Write(uint32_t(Found.size()));
    Field.Tell(std::move(record));
    TellPage(1);
}

// What has been bought since is missing on it.
void PracticeAuction::TellPage(uint32_t page)
{
    constexpr size_t size = AuctionStore::PageSize;
    const size_t first = (std::max(page, 1u) - 1) * size;
    std::vector<const Lot*> lots;
    for (size_t i = first; i < std::min(first + size, Found.size()); ++i)
    {
        const auto lot = std::ranges::find(Lots, Found[i], &Lot::Key);
        if (lot != Lots.end())
        {
            lots.push_back(&*lot);
        }
    }
    PracticeRecord record(22411);
    record.At(8).Write(uint32_t(first));
    const auto writeAll = [&](size_t offset, auto write)
    { std::ranges::for_each(lots, [&, &fields = record.At(offset)](const Lot* lot) { write(fields, *lot); }); };
    writeAll(12, [](ByteWriter& fields, const Lot& lot) { fields.WriteBytes(std::as_bytes(std::span(lot.Key))); });
    writeAll(124, [](ByteWriter& fields, const Lot& lot) { fields.Write(lot.Price); });
    writeAll(152, [](ByteWriter& fields, const Lot& lot) { fields.Write(lot.Seconds); });
    writeAll(180, [](ByteWriter& fields, const Lot& lot) { fields.WriteText16(lot.Seller, 32); });
    writeAll(628, [](ByteWriter& fields, const Lot& lot) { WriteThingRecord(fields, lot.Thing); });
    Field.Tell(std::move(record));
}
