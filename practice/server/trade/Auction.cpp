#include "practice/server/trade/Auction.h"

#include "logic/thing/ContainerRecords.h"
#include "logic/thing/ThingLink.h"
#include "practice/server/Field.h"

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

AuctionLotKey ReadKey(ByteReader& reader)
{
    AuctionLotKey key{};
    reader.ReadInto(std::span<uint32_t>(key));
    return key;
}
}

PracticeAuction::PracticeAuction(PracticeField& field) : Field(field)
{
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
        Add(Field.GetThings().GetTable().Make(thing, count), price, hours * 3600 + 1800, seller, 0);
    }
}

PracticeAuction::Lot& PracticeAuction::Add(const ThingRecord& thing, uint32_t price, uint32_t seconds,
                                           const std::u16string& seller, uint32_t role)
{
    return Lots.emplace_back(PracticeThingTable::MakeGuid(), thing, price, seconds, seller, role);
}

void PracticeAuction::OnPlayerCame()
{
    if (std::exchange(Told, Field.PlayerId) == Field.PlayerId)
    {
        return; // only to another map
    }
    for (const Lot& lot : Lots)
    {
        if (lot.Role == Field.Role)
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

void PracticeAuction::OnRequest(const NetMessage& request)
{
    const uint16_t identifier = request.GetIdentifier();
    ByteReader reader = request.GetReader();
    PracticeRecord answer(identifier);
    switch (identifier)
    {
    case 22400: answer.At(4).Write(Sell(reader)); break;
    case 22401:
    case 22402:
    {
        reader.Skip(12);
        const AuctionLotKey key = ReadKey(reader);
        const uint32_t error = identifier == 22401 ? Buy(key) : Stop(key);
        answer.At(4).Write(error == Done);
        answer.At(8).Write(error);
        answer.At(16).WriteBytes(std::as_bytes(std::span(key)));
        break;
    }
    case 22403:
    case 22404:
    {
        reader.Skip(8);
        Lot* lot = FindOwn(reader);
        answer.At(4).Write(lot && (identifier == 22403 ? GiveBack(*lot) : PayOut(*lot)));
        break;
    }
    case 22408: return Search(reader);
    default: return TellPage(reader.Read<uint32_t>());
    }
    Field.Tell(std::move(answer));
}

bool PracticeAuction::Sell(ByteReader& request)
{
    request.Skip(1);
    const ThingPlace place = ReadThingPlace(request);
    const auto count = request.Read<uint8_t>(), duration = request.Read<uint8_t>();
    request.Skip(3);
    const auto price = request.Read<uint32_t>();
    const ThingRecord* slot = IsBag(place.Container) ? Field.GetPlayer().Belongings.Find(place) : nullptr;
    const ThingAttribute* kind = Field.Things.GetTable().Find(slot);
    if (!kind || !kind->Sale || GetHead(*slot)->IsBound || count == 0 || count > GetCount(*slot) || price == 0 ||
        !Field.Things.Pay(Currency::Money, kind->AuctionBaseTax * duration))
    {
        return false;
    }
    ThingRecord sold = *slot;
    if (count < GetCount(sold))
    {
        std::get<ItemRecord>(sold).Count = count;
        GetHead(sold)->Guid = PracticeThingTable::MakeGuid();
    }
    Field.Things.TakeOut(place, count);
    const Lot& lot = Add(sold, price, duration * HalfDay, Field.Name, Field.Role);
    TellOwn(22405, lot);
    Field.Later(TimeToSell, [this, key = lot.Key] { BuyFromPlayer(key); });
    return true;
}

void PracticeAuction::BuyFromPlayer(const AuctionLotKey& key)
{
    const auto pause = Field.Server.Pause();
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    if (lot == Lots.end() || lot->Status != AuctionLotStatus::OnSale)
    {
        return;
    }
    lot->Status = AuctionLotStatus::Sold;
    if (lot->Role == Field.Role)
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
    if (lot->Role == Field.Role)
    {
        return BuySelf;
    }
    if (lot->Status != AuctionLotStatus::OnSale)
    {
        return GetError(BuyStopped, lot->Status);
    }
    if (!Field.Things.HasRoomFor(lot->Thing))
    {
        return BagFull;
    }
    if (!Field.Things.Pay(Currency::Money, lot->Price))
    {
        return TooPoor;
    }
    Field.Things.Give(lot->Thing);
    Lots.erase(lot);
    return Done;
}

uint32_t PracticeAuction::Stop(const AuctionLotKey& key)
{
    const auto lot = std::ranges::find(Lots, key, &Lot::Key);
    if (lot == Lots.end() || lot->Role != Field.Role)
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

PracticeAuction::Lot* PracticeAuction::FindOwn(ByteReader& request)
{
    const auto lot = std::ranges::find(Lots, ReadKey(request), &Lot::Key);
    return lot != Lots.end() && lot->Role == Field.Role ? &*lot : nullptr;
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
    if (!isHis || !Field.Things.Give(lot.Thing))
    {
        return false;
    }
    Remove(lot);
    return true;
}

bool PracticeAuction::PayOut(Lot& lot)
{
    if (lot.Status != AuctionLotStatus::Sold || !Field.Things.CanEarn(Currency::Money, lot.Price))
    {
        return false;
    }
    Field.Things.Earn(Currency::Money, lot.Price);
    Remove(lot);
    return true;
}

void PracticeAuction::Search(ByteReader& request)
{
    const auto kind = request.Read<uint8_t>(), subKind = request.Read<uint8_t>();
    const auto lowest = request.Read<uint8_t>(), highest = request.Read<uint8_t>(), grade = request.Read<uint8_t>();
    request.Skip(3);
    const auto thing = request.Read<uint32_t>();
    const auto column = request.Read<AuctionColumn>();
    const bool isDescending = request.Read<uint8_t>() == 1;

    const auto getKind = [this](const Lot& lot) -> const ThingAttribute&
    { return *Field.Things.GetTable().Find(&lot.Thing); };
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
