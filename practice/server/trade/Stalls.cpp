#include "practice/server/trade/Stalls.h"

#include "practice/server/companions/Mounts.h"
#include "practice/server/companions/Pets.h"
#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

namespace
{
constexpr uint8_t ForSale = 20;
constexpr size_t NameField = 40;

void WriteEntry(ByteWriter& fields, const auto& entry)
{
    fields.Write(entry.Kind);
    fields.Write(entry.Cell);
    fields.Write(entry.Count);
    fields.Write(ForSale);
    fields.WriteZeros(3);
    fields.Write(entry.Slot);
    fields.Write(entry.Price);
    fields.Write(entry.Id);
}
}

PracticeStalls::PracticeStalls(PracticeField& field) : PracticeArea(field)
{
    On(23100, &PracticeStalls::Open);
    On(23102, &PracticeStalls::OnClosed);
    On(23104, &PracticeStalls::Put);
    On(23106, &PracticeStalls::TakeOut);
    On(23108, &PracticeStalls::ChangePrice);
    On(23110, &PracticeStalls::Rename);
    On(23112, &PracticeStalls::Buy);
    On(23115, &PracticeStalls::Show);
    Config.Read(ReadPracticeTable("Stall/Stall.xml"));
    constexpr struct
    {
        uint32_t Thing;
        uint16_t Count;
        uint32_t Price;
    } goods[] = {{8001, 10, 45}, {8002, 5, 55}, {9201, 1, 480}, {9301, 1, 480}, {20002, 1, 650}, {20010, 1, 110}};
    for (const auto& [thing, count, price] : goods)
    {
        OfMei.push_back({Field.Get<PracticeThings>().GetTable().Make(thing, count), price, ++LastId});
    }
}

// Nobody takes his stall along.
void PracticeStalls::OnPlayerCame()
{
    Close();
    OfPlayer.clear();
    if (const PracticePerson* mei = Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Mei))
    {
        PracticeRecord record(23114);
        record.At(4).Write(mei->Id);
        record.At(8).WriteText16(u"Mei's gems", NameField);
        Field.Tell(std::move(record));
    }
}

// Null when something else lies there by now.
const ThingRecord* PracticeStalls::FindThing(const Entry& entry)
{
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find({ContainerType::NormalBag, int32_t(entry.Slot)});
    return thing && !IsEmpty(*thing) && GetHead(*thing)->Guid == entry.Guid ? thing : nullptr;
}

bool PracticeStalls::IsThere(const Entry& entry)
{
    return entry.Kind == StallKind::Pet ? Field.Get<PracticePets>().FindIdle(entry.Slot) != nullptr
                                        : FindThing(entry) != nullptr;
}

bool PracticeStalls::CanSell(const Entry& entry)
{
    const bool isPet = entry.Kind == StallKind::Pet;
    const bool isTaken =
        std::ranges::any_of(OfPlayer,
                            [&](const Entry& other)
                            {
                                const bool isSamePlace = !isPet && other.Cell == entry.Cell;
                                return other.Kind == entry.Kind && (isSamePlace || other.Slot == entry.Slot);
                            });
    if (isTaken || entry.Price == 0 || !IsThere(entry))
    {
        return false;
    }
    const ThingRecord* thing = isPet ? nullptr : FindThing(entry);
    return isPet || (!GetHead(*thing)->IsBound && entry.Count != 0 && entry.Count <= GetCount(*thing));
}

// Null for what cannot be sold.
PracticeStalls::Entry* PracticeStalls::Add(ByteReader& request)
{
    Entry entry;
    entry.Kind = request.Read<StallKind>();
    entry.Cell = request.Read<uint8_t>();
    entry.Count = std::max(request.Read<uint16_t>(), uint16_t(entry.Kind == StallKind::Pet));
    entry.Slot = request.Read<uint32_t>();
    entry.Price = request.Read<uint32_t>();
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find({ContainerType::NormalBag, int32_t(entry.Slot)});
    entry.Guid = thing && !IsEmpty(*thing) ? GetHead(*thing)->Guid : ThingGuid();
    if (!CanSell(entry))
    {
        return nullptr;
    }
    entry.Id = ++LastId;
    return &OfPlayer.emplace_back(entry);
}

PracticeStalls::Entry* PracticeStalls::Find(uint64_t id)
{
    const auto found = std::ranges::find(OfPlayer, id, &Entry::Id);
    return found == OfPlayer.end() ? nullptr : &*found;
}

void PracticeStalls::Open(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    constexpr uint8_t opened = 1, noPlace = 4;
    const std::u16string name = reader.ReadText16(NameField);
    const auto count = reader.Read<uint8_t>();
    reader.Skip(3);
    const glm::vec2 place = Field.GetPlayer().Place;
    const StallArea* area = Config.GetStallArea(Field.GetPlayer().Map);
    const bool canStand = area && place == glm::clamp(place, area->Top, area->Bottom);
    OfPlayer.clear();
    for (size_t i = 0; i < count && canStand && reader.Ok(); ++i)
    {
        Add(reader);
    }
    IsOpen = canStand;
    if (canStand)
    {
        Field.Get<PracticeMounts>().GetOff();
    }
    PracticeRecord record(23101);
    record.At(4).WriteText16(name, NameField);
    record.At(84).Write(place.x);
    record.At(88).Write(place.y);
    record.At(92).Write(uint8_t(OfPlayer.size()));
    record.At(93).Write(canStand ? opened : noPlace);
    for (const Entry& entry : OfPlayer)
    {
        WriteEntry(record.At(96 + 24 * size_t(&entry - OfPlayer.data())), entry);
    }
    record.At(96 + 24 * OfPlayer.size());
    Field.Tell(std::move(record));
    ++Openings;
    SellLater();
}

void PracticeStalls::Close()
{
    constexpr uint8_t closed = 10;
    if (std::exchange(IsOpen, false))
    {
        PracticeRecord record(23103);
        record.At(4).Write(Field.GetPlayerId());
        record.At(8).Write(closed);
        Field.Tell(std::move(record));
    }
}

void PracticeStalls::Put(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    const bool isThing = ByteReader(reader).Read<StallKind>() == StallKind::Thing; // pets come as it opens
    const Entry* entry = IsOpen && isThing ? Add(reader) : nullptr;
    PracticeRecord record(23105);
    record.At(4).Write(entry ? ForSale : uint8_t());
    if (entry)
    {
        WriteEntry(record.At(8), *entry);
    }
    Field.Tell(std::move(record));
}

void PracticeStalls::TakeOut(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    constexpr uint8_t taken = 40;
    reader.Skip(4);
    const auto id = reader.Read<uint64_t>();
    const bool isTaken = IsOpen && std::erase_if(OfPlayer, [=](const Entry& entry) { return entry.Id == id; }) != 0;
    PracticeRecord record(23107);
    record.At(4).Write(isTaken ? taken : uint8_t());
    record.At(8).Write(id);
    Field.Tell(std::move(record));
}

// With another price it is another offer.
void PracticeStalls::ChangePrice(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    constexpr uint8_t changed = 60;
    const auto count = reader.Read<uint16_t>();
    reader.Skip(2);
    const auto price = reader.Read<uint32_t>();
    reader.Skip(4);
    const auto id = reader.Read<uint64_t>();
    Entry* entry = IsOpen && price != 0 ? Find(id) : nullptr;
    const ThingRecord* thing = entry && entry->Kind == StallKind::Thing ? FindThing(*entry) : nullptr;
    entry = thing && count != 0 && count <= GetCount(*thing) ? entry : nullptr;
    PracticeRecord record(23109);
    record.At(4).Write(entry ? changed : uint8_t());
    if (entry)
    {
        entry->Count = count;
        entry->Price = price;
        entry->Id = ++LastId;
        record.At(6).Write(count);
        record.At(8).Write(price);
        record.At(16).Write(id);
        record.At(24).Write(entry->Id);
    }
    Field.Tell(std::move(record));
}

void PracticeStalls::Rename(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    constexpr uint8_t renamed = 80;
    PracticeRecord record(23111);
    record.At(4).Write(Field.GetPlayerId());
    record.At(8).Write(renamed);
    record.At(10).WriteText16(reader.ReadText16(NameField), NameField);
    Field.Tell(std::move(record));
}

void PracticeStalls::SellLater()
{
    constexpr uint32_t pause = 5000;
    Field.Later(pause,
                [this, opening = Openings]
                {
                    if (IsOpen && opening == Openings)
                    {
                        SellOne();
                        SellLater();
                    }
                });
}

void PracticeStalls::SellOne()
{
    // What he has used up or moved since then is gone.
    std::erase_if(OfPlayer, [this](const Entry& entry) { return !IsThere(entry); });
    if (OfPlayer.empty() || !Field.IsPlayerHere())
    {
        return;
    }
    Entry& entry = OfPlayer.front();
    const float tax = Config.GetStallArea(Field.GetPlayer().Map)->Tax;
    const uint64_t gain = entry.Price - uint32_t(std::lround(double(entry.Price) * tax));
    if (!Field.Get<PracticePurse>().CanEarn(Currency::Money, gain))
    {
        return;
    }
    PracticeRecord sale(23122);
    sale.At(8).Write(entry.Id);
    sale.At(18).WriteText16(u"Lin", NameField);
    Field.Tell(std::move(sale));
    TellPurchase(Field.GetPlayerId(), 100, 1, entry.Id);

    if (entry.Kind == StallKind::Pet)
    {
        Field.Get<PracticePets>().Exchange({entry.Slot}, {});
    }
    else
    {
        Field.Get<PracticeThings>().TakeOut({ContainerType::NormalBag, int32_t(entry.Slot)}, 1);
    }
    Field.Get<PracticePurse>().Earn(Currency::Money, uint32_t(gain));
    if (--entry.Count == 0)
    {
        OfPlayer.erase(OfPlayer.begin());
    }
}

void PracticeStalls::Show(const NetMessage& request)
{
    const auto owner = request.GetReader().Read<uint32_t>();
    const PracticePerson* mei = Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Mei);
    if (!mei || mei->Id != owner)
    {
        return;
    }
    PracticeRecord shown(23123);
    shown.At(4).Write(owner);
    Field.Tell(std::move(shown));
    for (const Goods& goods : OfMei)
    {
        PracticeRecord record(23116);
        record.At(4).Write(owner);
        record.At(8).Write(uint8_t(&goods - OfMei.data()));
        record.At(12).Write(goods.Price);
        record.At(16).Write(goods.Id);
        WriteThingRecord(record.At(24), goods.Thing);
        record.At(24 + 118); // every kind of thing has room there
        Field.Tell(std::move(record));
    }
}

void PracticeStalls::TellPurchase(uint32_t owner, uint8_t result, uint16_t count, uint64_t id)
{
    PracticeRecord record(23113);
    record.At(4).Write(owner);
    record.At(8).Write(result);
    record.At(10).Write(count);
    record.At(16).Write(id);
    Field.Tell(std::move(record));
}

void PracticeStalls::Buy(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    constexpr uint8_t bought = 100, gone = 102, noRoom = 105;
    const auto owner = reader.Read<uint32_t>();
    const auto count = reader.Read<uint16_t>();
    reader.Skip(6);
    const auto id = reader.Read<uint64_t>();
    const auto goods = std::ranges::find(OfMei, id, &Goods::Id);
    const uint32_t there = goods == OfMei.end() ? 0 : GetCount(goods->Thing);
    const uint64_t price = there == 0 ? 0 : uint64_t(goods->Price) * count;
    if (count == 0 || count > there || price > Field.Get<PracticeThings>().GetBelongings().Money.at(Currency::Money))
    {
        TellPurchase(owner, gone, count, id);
        return;
    }
    if (!Field.Get<PracticePurse>().Buy(GetHead(goods->Thing)->Id, count, goods->Price, Currency::Money))
    {
        TellPurchase(owner, noRoom, count, id);
        return;
    }
    TellPurchase(owner, bought, count, id);
    if (count < there)
    {
        std::get<ItemRecord>(goods->Thing).Count -= count;
    }
    else
    {
        OfMei.erase(goods);
    }
}
