/*
 * Keeps two stalls: the player's own, from which one piece is sold every five seconds, and Mei's,
 * from which the player buys. Entries of the player's stall only point to things in his bag or to
 * his pets, so they are checked again before each sale. Open fills the list and starts a chain of
 * timers through SellLater and SellOne, which runs until the stall is closed or opened anew. Both
 * stalls draw their ids from LastId, so no two offers share one.
 */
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

PracticeStalls::PracticeStalls(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeStalls::Open);
    On(&PracticeStalls::OnClosed);
    On(&PracticeStalls::Put);
    On(&PracticeStalls::TakeOut);
    On(&PracticeStalls::ChangePrice);
    On(&PracticeStalls::Rename);
    On(&PracticeStalls::Buy);
    On(&PracticeStalls::Show);
    Config.Read(ReadPracticeTable("Stall/Stall.xml"));
    // Each line gives the thing, how many of it there are and the price of one piece.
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
    // Close tells the client only if a stall was open. It has to run on each arrival, because
    // SellOne relies on the player's map being the one where he opened the stall.
    Close();
    OfPlayer.clear();
    if (const PracticePerson* mei = Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Mei))
    {
        Field.Tell(StallSeen{mei->Id, u"Mei's gems"});
    }
}

// Null when something else lies there by now.
const ThingRecord* PracticeStalls::FindThing(const Entry& entry)
{
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find({ContainerType::NormalBag, int32_t(entry.Slot)});
    // The Guid was noted when the entry was added, so another thing in the same slot is not sold
    // in its place.
    return thing && !IsEmpty(*thing) && GetHead(*thing)->Guid == entry.Guid ? thing : nullptr;
}

bool PracticeStalls::IsThere(const Entry& entry)
{
    // For a pet, Slot holds the number of the pet rather than a place in the bag.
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
                                // Two things may share neither the cell in the stall nor the slot
                                // in the bag. For pets only the pet itself counts, and a thing and
                                // a pet never get in each other's way.
                                const bool isSamePlace = !isPet && other.Cell == entry.Cell;
                                return other.Kind == entry.Kind && (isSamePlace || other.Slot == entry.Slot);
                            });
    if (isTaken || entry.Price == 0 || !IsThere(entry))
    {
        return false;
    }
    // IsThere has succeeded above, so for a thing this is not null.
    const ThingRecord* thing = isPet ? nullptr : FindThing(entry);
    return isPet || (!GetHead(*thing)->IsBound && entry.Count != 0 && entry.Count <= GetCount(*thing));
}

// Null for what cannot be sold.
PracticeStalls::Entry* PracticeStalls::Add(const StallOffer& offer)
{
    Entry entry;
    entry.Kind = offer.Kind;
    entry.Cell = offer.Cell;
    // A pet offered with a count of 0 counts as one, while a thing with 0 keeps it and is refused
    // by CanSell.
    entry.Count = std::max(offer.Count, uint16_t(offer.Kind == StallKind::Pet));
    entry.Slot = offer.Slot;
    entry.Price = offer.Price;
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find({ContainerType::NormalBag, int32_t(entry.Slot)});
    entry.Guid = thing && !IsEmpty(*thing) ? GetHead(*thing)->Guid : ThingGuid();
    if (!CanSell(entry))
    {
        return nullptr;
    }
    // The id is given only after the checks, so refused offers use up none. The pointer returned
    // leads into OfPlayer and has to be used before the list changes.
    entry.Id = ++LastId;
    return &OfPlayer.emplace_back(entry);
}

PracticeStalls::Entry* PracticeStalls::Find(uint64_t id)
{
    const auto found = std::ranges::find(OfPlayer, id, &Entry::Id);
    return found == OfPlayer.end() ? nullptr : &*found;
}

void PracticeStalls::Open(const OpenStallRequest& request)
{
    const glm::vec2 place = Field.GetPlayer().Place;
    const StallArea* area = Config.GetStallArea(Field.GetPlayer().Map);
    // Clamping leaves a place inside the rectangle as it is and moves one outside to its edge.
    // With x from 10 to 20, 25 becomes 20 and differs, so the stall stays closed.
    IsOpen = area && place == glm::clamp(place, area->Top, area->Bottom);
    OfPlayer.clear();
    if (IsOpen)
    {
        // Offers that Add refuses are left out, and the client sees from Entries in the answer
        // which ones were taken.
        std::ranges::for_each(request.Offers, [this](const StallOffer& offer) { Add(offer); });
        Field.Get<PracticeMounts>().GetOff();
    }
    Field.Tell(StallOpened{.Name = request.Name,
                           .Place = place,
                           .Result = IsOpen ? StallOpened::Done : StallOpened::NoPlace,
                           .Entries = {OfPlayer.begin(), OfPlayer.end()}});
    // A new number ends the timers of the opening before, so that two chains never sell from one
    // stall. If the stall did not open, the new timer finds IsOpen false and stops.
    ++Openings;
    SellLater();
}

void PracticeStalls::Close()
{
    if (std::exchange(IsOpen, false))
    {
        Field.Tell(StallClosed{Field.GetPlayerId()});
    }
}

void PracticeStalls::Put(const PutIntoStallRequest& request)
{
    const Entry* entry = IsOpen && request.Offer.Kind == StallKind::Thing ? Add(request.Offer) : nullptr;
    Field.Tell(entry ? StallThingPut{true, *entry} : StallThingPut());
}

void PracticeStalls::TakeOut(const TakeFromStallRequest& request)
{
    const auto isMeant = [&](const Entry& entry) { return entry.Id == request.Id; };
    Field.Tell(StallThingTaken{IsOpen && std::erase_if(OfPlayer, isMeant) != 0, request.Id});
}

// With another price it is another offer.
void PracticeStalls::ChangePrice(const StallPriceRequest& request)
{
    Entry* entry = IsOpen && request.Price != 0 ? Find(request.Id) : nullptr;
    const ThingRecord* thing = entry && entry->Kind == StallKind::Thing ? FindThing(*entry) : nullptr;
    if (!thing || request.Count == 0 || request.Count > GetCount(*thing))
    {
        return Field.Tell(StallPriceChanged());
    }
    entry->Count = request.Count;
    entry->Price = request.Price;
    // The old id finds nothing from now on, so a request made for the old price cannot hit the new
    // offer. The answer carries both ids for the client to match them.
    entry->Id = ++LastId;
    Field.Tell(StallPriceChanged{
        .IsDone = true, .Count = entry->Count, .Price = entry->Price, .OldId = request.Id, .Id = entry->Id});
}

void PracticeStalls::Rename(const RenameStallRequest& request)
{
    Field.Tell(StallRenamed{.Owner = Field.GetPlayerId(), .Name = request.Name});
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
    // Things that he has used up or moved since then are gone.
    std::erase_if(OfPlayer, [this](const Entry& entry) { return !IsThere(entry); });
    if (OfPlayer.empty() || !Field.IsPlayerHere())
    {
        return;
    }
    Entry& entry = OfPlayer.front();
    // Not null, since Open found an area on this map and OnPlayerCame closes the stall on arrival
    // at a map.
    const float tax = Config.GetStallArea(Field.GetPlayer().Map)->Tax;
    // The tax is rounded to whole coins before it is taken off: a price of 45 with a tax of 0.05
    // gives 2.25, so 2 are kept back and 43 earned.
    const uint64_t gain = entry.Price - uint32_t(std::lround(double(entry.Price) * tax));
    // Checked before anything is told or taken, so the entry waits for a later turn when the purse
    // has no room.
    if (!Field.Get<PracticePurse>().CanEarn(Currency::Money, gain))
    {
        return;
    }
    Field.Tell(OwnStallSale{entry.Id});
    Field.Tell(StallPurchase{.Owner = Field.GetPlayerId(), .Count = 1, .Id = entry.Id});

    if (entry.Kind == StallKind::Pet)
    {
        Field.Get<PracticePets>().Exchange({entry.Slot}, {});
    }
    else
    {
        Field.Get<PracticeThings>().TakeOut({ContainerType::NormalBag, int32_t(entry.Slot)}, 1);
    }
    Field.Get<PracticePurse>().Earn(Currency::Money, uint32_t(gain));
    // One piece goes per turn, so ten pieces take ten turns. The reference into the list is not
    // used after the erase.
    if (--entry.Count == 0)
    {
        OfPlayer.erase(OfPlayer.begin());
    }
}

void PracticeStalls::Show(const VisitStallRequest& request)
{
    const PracticePerson* mei = Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Mei);
    if (!mei || mei->Id != request.Owner)
    {
        return;
    }
    Field.Tell(StallShown{request.Owner});
    for (const Goods& goods : OfMei)
    {
        // The number sent is the present position, which shifts when goods before it sell out. Buy
        // therefore goes by the id, which stays.
        Field.Tell(
            VisitedStallEntry{request.Owner, uint8_t(&goods - OfMei.data()), goods.Price, goods.Id, goods.Thing});
    }
}

void PracticeStalls::Buy(const BuyFromStallRequest& request)
{
    const auto& [owner, count, id] = request;
    const auto goods = std::ranges::find(OfMei, id, &Goods::Id);
    // An unknown id counts as 0 pieces, so the check below answers Gone before goods is
    // dereferenced.
    const uint32_t there = goods == OfMei.end() ? 0 : GetCount(goods->Thing);
    const uint64_t price = there == 0 ? 0 : uint64_t(goods->Price) * count;
    if (count == 0 || count > there || price > Field.Get<PracticeThings>().GetBelongings().Money.at(Currency::Money))
    {
        return Field.Tell(StallPurchase{owner, StallPurchase::Gone});
    }
    // The money has been compared above, so a failure here is reported as a lack of room.
    if (!Field.Get<PracticePurse>().Buy(GetHead(goods->Thing)->Id, count, goods->Price, Currency::Money))
    {
        return Field.Tell(StallPurchase{owner, StallPurchase::NoRoom});
    }
    Field.Tell(StallPurchase{owner, StallPurchase::Done, count, id});
    if (count < there)
    {
        // Reached only with at least two pieces there, of which one or more remain. The last piece
        // takes the whole entry away instead, so no entry with a count of 0 is shown.
        std::get<ItemRecord>(goods->Thing).Count -= count;
    }
    else
    {
        OfMei.erase(goods);
    }
}
