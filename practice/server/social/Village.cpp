#include "practice/server/social/Village.h"

#include "practice/server/Field.h"
#include "practice/server/social/Guilds.h"
#include "practice/server/things/Things.h"

#include <algorithm>

using enum ConsortiaResult;

namespace
{
constexpr size_t MostWaiting = 2;
constexpr uint8_t NoReason = 0, Changed = 1, Built = 4, Upgraded = 5;

BuildingId ReadBuilding(const NetMessage& request)
{
    ByteReader reader = request.GetReader(12);
    return ReadBuildingId(reader);
}

void Write(ByteWriter& writer, const BuildingId& building)
{
    writer.Write(building.Kind);
    writer.Write(building.Index);
}

// Where a request names a slot, its answer does, too.
PracticeRecord MakeAnswer(const NetMessage& request, size_t slot, size_t result, ConsortiaResult given)
{
    PracticeRecord record(request.GetIdentifier());
    record.At(4).WriteBytes(request.GetData().subspan(4, std::min(slot, request.GetData().size()) - 4));
    record.At(slot).WriteBytes(request.GetData().subspan(slot, 2));
    record.At(result).Write(given);
    record.At(result + 3);
    return record;
}
}

PracticeVillage::PracticeVillage(PracticeField& field, const ConsortiaRules& rules, uint32_t guild)
    : Field(field), Rules(rules), Guild(guild), Levels{{{BuildingKind::Hall}, 1}}
{
    Sites[0].IsOpen = true;
}

uint8_t PracticeVillage::GetLevel(const BuildingId& building) const
{
    const auto found = Levels.find(building);
    return found == Levels.end() ? 0 : found->second;
}

const ResourceSet& PracticeVillage::GetCost(const BuildingId& building) const
{
    return Rules.FindBuildingLevel(building.Kind, GetLevel(building) + 1u)->Cost;
}

bool PracticeVillage::IsOrdered(const BuildingId& building) const
{
    return std::ranges::find(Sites, building, &ConstructionSlot::Building) != Sites.end() ||
           std::ranges::find(Waiting, building) != Waiting.end();
}

BuildingId PracticeVillage::GetNext(BuildingKind kind) const
{
    BuildingId next{kind};
    while (GetLevel(next) != 0 || IsOrdered(next))
    {
        ++next.Index;
    }
    return next;
}

void PracticeVillage::Tell(PracticeRecord record)
{
    if (Field.Get<PracticeGuilds>().HasPlayer(Guild))
    {
        Field.Tell(std::move(record));
    }
}

void PracticeVillage::TellAll()
{
    std::vector<BuildingLevels::Entry> levels;
    for (const auto& [building, level] : Levels)
    {
        levels.push_back({building, level});
    }
    TellLevels(NoReason, levels);
    TellSites();
    TellResources();
    for (const auto& [shrine, keeper] : Shrines)
    {
        TellShrine(shrine);
    }
}

void PracticeVillage::TellLevels(uint8_t reason, const std::vector<BuildingLevels::Entry>& levels)
{
    PracticeRecord record(BuildingLevels::Identifier);
    record.At(4).Write(Guild);
    record.At(8).Write(uint32_t(levels.size()));
    record.At(12).Write(reason);
    ByteWriter& writer = record.At(13);
    for (const auto& [building, level] : levels)
    {
        Write(writer, building);
        writer.Write(level);
    }
    Tell(std::move(record));
}

void PracticeVillage::TellSites()
{
    constexpr size_t slots = 44, orders = 108, entrySize = 8;
    PracticeRecord record(ConstructionNotice::Identifier);
    record.At(4).Write(Guild);
    record.At(8).Write(Changed);
    record.At(9).Write(uint8_t(Sites[0].IsOpen | Sites[1].IsOpen << 1));
    record.At(10).Write(uint8_t(MostWaiting));
    ByteWriter& times = record.At(12);
    std::ranges::for_each(Sites, [&](const ConstructionSlot& site) { times.Write(site.ReadyTime); });
    for (size_t i = 0; i < Sites.size(); ++i)
    {
        Write(record.At(slots + i * entrySize), Sites[i].Building);
        record.At(slots + i * entrySize + 4).Write(Sites[i].ReadyTime);
    }
    for (size_t i = 0; i < MostWaiting; ++i)
    {
        Write(record.At(orders + i * entrySize), i < Waiting.size() ? Waiting[i] : BuildingId());
    }
    record.At(orders + MostWaiting * entrySize);
    Tell(std::move(record));
}

void PracticeVillage::TellResources()
{
    PracticeRecord record(24638);
    record.At(4).Write(Guild);
    ByteWriter& writer = record.At(8);
    for (const uint32_t amount : Resources)
    {
        writer.Write(amount);
    }
    Tell(std::move(record));
}

void PracticeVillage::TellShrine(const BuildingId& shrine)
{
    const Shrine& keeper = Shrines[shrine];
    PracticeRecord record(24611);
    record.At(4).Write(Guild);
    Write(record.At(8), shrine);
    record.At(10).Write(keeper.Owner);
    record.At(14).Write(uint8_t(keeper.Values.size()));
    ByteWriter& values = record.At(15);
    for (size_t i = 0; i < keeper.Values.size(); ++i)
    {
        values.Write(uint8_t(i));
        values.Write(keeper.Values[i]);
    }
    Tell(std::move(record));
}

ConstructionSlot* PracticeVillage::FindFreeSite()
{
    const auto site = std::ranges::find_if(Sites, [](const ConstructionSlot& slot)
                                           { return slot.IsOpen && slot.Building.Kind == BuildingKind::None; });
    return site == Sites.end() ? nullptr : &*site;
}

void PracticeVillage::Order(const NetMessage& request, const BuildingId& building)
{
    const bool isNew = request.GetIdentifier() == BuildAnswer::Identifier;
    const BuildingKindRecord* kind = Rules.FindBuildingKind(building.Kind);
    if (!kind || building.Index > kind->Limit || IsOrdered(building))
    {
        return Tell(MakeAnswer(request, 14, 16, isNew ? NoMoreOfKind : IsUpgrading));
    }
    const BuildingLevelRecord* next = Rules.FindBuildingLevel(building.Kind, GetLevel(building) + 1u);
    const bool canPay = next && !Resources.IsShortOf(next->Cost);
    ConstructionSlot* site = FindFreeSite();
    const bool hasPlace = site || Waiting.size() < MostWaiting;
    if (canPay && hasPlace)
    {
        for (size_t i = 0; i < Resources.size(); ++i)
        {
            Resources[i] -= next->Cost[i];
        }
        if (next->Item != ConsortiaRules::NoItem)
        {
            Field.Get<PracticeThings>().TakeOut({ContainerType::NormalBag, request.GetReader(14).Read<int16_t>()}, 1);
        }
        site ? Begin(*site, building) : Waiting.push_back(building);
        TellResources();
        TellSites();
    }
    const ConsortiaResult done = isNew ? BuildOrdered : UpgradeOrdered, tooDear = isNew ? TooDear : UpgradeTooDear,
                          full = isNew ? NoPlaceToBuild : NoPlaceToUpgrade;
    Tell(MakeAnswer(request, 14, 16, !canPay ? tooDear : hasPlace ? done : full));
}

void PracticeVillage::Begin(ConstructionSlot& site, const BuildingId& building)
{
    const uint32_t seconds = Rules.FindBuildingLevel(building.Kind, GetLevel(building) + 1u)->Seconds;
    site.Building = building;
    site.ReadyTime = uint32_t(Field.GetServer().GetCalendarTime()) + seconds;
    FinishLater(size_t(&site - Sites.data()), seconds);
}

void PracticeVillage::FinishLater(size_t site, uint32_t seconds)
{
    Field.Later(seconds * 1000,
                [this, site, order = ++Orders[site]]
                {
                    if (order == Orders[site])
                    {
                        Finish(site);
                    }
                });
}

void PracticeVillage::Finish(size_t site)
{
    const BuildingId building = Sites[site].Building;
    const uint8_t level = ++Levels[building];
    GoOn(Sites[site]);
    TellLevels(level == 1 ? Built : Upgraded, {{building, level}});
}

// With what waits.
void PracticeVillage::GoOn(ConstructionSlot& site)
{
    ++Orders[size_t(&site - Sites.data())];
    site.Building = {};
    site.ReadyTime = 0;
    if (!Waiting.empty())
    {
        const BuildingId next = Waiting.front();
        Waiting.erase(Waiting.begin());
        Begin(site, next);
    }
    TellSites();
}

// The guild gets back what it has paid.
void PracticeVillage::Cancel(const NetMessage& request)
{
    const BuildingId building = ReadBuilding(request);
    const auto site = std::ranges::find(Sites, building, &ConstructionSlot::Building);
    if (site == Sites.end() && std::erase(Waiting, building) == 0)
    {
        return;
    }
    const ResourceSet& cost = GetCost(building);
    std::ranges::transform(Resources, cost, Resources.begin(), std::plus());
    TellResources();
    site != Sites.end() ? GoOn(*site) : TellSites();
    PracticeRecord record(CancelAnswer::Identifier);
    Write(record.At(12), building);
    record.At(15).Write(OrderCancelled);
    Tell(std::move(record));
}

// Each takes half of what is left.
void PracticeVillage::Hurry(const NetMessage& request)
{
    const auto slot = request.GetReader(14).Read<int16_t>();
    const auto count = request.GetReader(16).Read<uint8_t>();
    const auto now = uint32_t(Field.GetServer().GetCalendarTime());
    constexpr auto nothingToHurry = ConsortiaResult(121);
    if (std::ranges::all_of(Sites,
                            [](const ConstructionSlot& site) { return site.Building.Kind == BuildingKind::None; }))
    {
        return Tell(MakeAnswer(request, 14, 17, nothingToHurry));
    }
    for (size_t i = 0; i < Sites.size(); ++i)
    {
        if (Sites[i].Building.Kind != BuildingKind::None)
        {
            const uint32_t left = (std::max(Sites[i].ReadyTime, now) - now) >> std::min<uint8_t>(count, 31);
            Sites[i].ReadyTime = now + left;
            FinishLater(i, left);
        }
    }
    Field.Get<PracticeThings>().TakeOut({ContainerType::NormalBag, slot}, count);
    TellSites();
    Tell(MakeAnswer(request, 14, 17, Hurried));
}

// One thing is enough, however many there are.
void PracticeVillage::OpenSecondSite(const NetMessage& request)
{
    if (Sites[1].IsOpen)
    {
        return Tell(MakeAnswer(request, 22, 25, PlaceIsOpen));
    }
    Field.Get<PracticeThings>().TakeOut({ContainerType::NormalBag, request.GetReader(22).Read<int16_t>()}, 1);
    Sites[1].IsOpen = true;
    GoOn(Sites[1]);
    Tell(MakeAnswer(request, 22, 25, PlaceOpened));
}

void PracticeVillage::Own(const BuildingId& shrine, uint32_t role)
{
    Shrines[shrine].Owner = role;
    Shrines[shrine].Values.fill(role == 0 ? 0 : 3 + role % 5);
    TellShrine(shrine);
}

void PracticeVillage::Build(const NetMessage& request)
{
    Order(request, GetNext(ReadBuilding(request).Kind));
}

void PracticeVillage::Upgrade(const NetMessage& request)
{
    Order(request, ReadBuilding(request));
}

void PracticeVillage::GiveShrine(const NetMessage& request)
{
    const BuildingId shrine = ReadBuilding(request);
    const auto role = request.GetReader(16).Read<uint32_t>();
    Own(shrine, role);
    PracticeRecord record(ShrineOwnerChange::Identifier);
    Write(record.At(12), shrine);
    record.At(16).Write(role);
    record.At(20).Write(ConsortiaResult(210));
    Tell(std::move(record));
}

void PracticeVillage::StepDown(const NetMessage& request)
{
    const BuildingId shrine = ReadBuilding(request);
    Own(shrine, 0);
    PracticeRecord record(StepDownAnswer::Identifier);
    Write(record.At(12), shrine);
    record.At(14).Write(ConsortiaResult(150));
    Tell(std::move(record));
}

void PracticeVillage::TellCandidates(const NetMessage&)
{
    for (const uint32_t role : Field.Get<PracticeGuilds>().ListMembers(Guild))
    {
        PracticeRecord record(ShrineCandidate::Identifier);
        record.At(12).Write(role);
        record.At(19).Write(uint8_t(ShrineValueCount));
        ByteWriter& values = record.At(20);
        for (size_t i = 0; i < ShrineValueCount; ++i)
        {
            values.Write(uint8_t(i));
            values.Write(3 + role % 5);
        }
        Tell(std::move(record));
    }
}

void PracticeVillage::TellKeeper(const NetMessage& request)
{
    const BuildingId shrine = ReadBuilding(request);
    Own(shrine, Shrines[shrine].Owner);
}
