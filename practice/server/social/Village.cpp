/*
 * Runs a guild's building site: levels, paid orders, the queue behind them, and the shrines. Build
 * and Upgrade both go through Order, which checks and pays, then either starts the work on a free
 * site or puts it in the queue. Begin sets the clock, Finish raises the level, and GoOn clears the
 * site and pulls in the next waiting order. Sites, queue, levels and resources are shared by all
 * these steps, and Orders numbers the timers of each site so that only the latest one counts.
 * Whatever changes is told to the player, but only while he belongs to the guild.
 */
#include "practice/server/social/Village.h"

#include "practice/server/Field.h"
#include "practice/server/social/Guilds.h"
#include "practice/server/things/Things.h"

#include <algorithm>

using enum ConsortiaResult;

namespace
{
// Also the fixed length of the waiting list that TellSites sends.
constexpr size_t MostWaiting = 2;

ShrineChanges DescribeValues(const ShrineValues& values)
{
    ShrineChanges changes;
    for (const uint32_t value : values)
    {
        // The size before the push is the index, so the values are numbered 0, 1, 2 and so on.
        changes.push_back({uint8_t(changes.size()), value});
    }
    return changes;
}

// The values that a shrine gets from the player with that role.
ShrineValues GetValuesOf(uint32_t role)
{
    ShrineValues values;
    // Between 3 and 7 for a player, the same in every place: role 7 gives 3 + 2 = 5. Role 0 stands
    // for no owner and gives zeros.
    values.fill(role == 0 ? 0 : 3 + role % 5);
    return values;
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
    // Only for a building that has a next level, as the row is read without a check. Order has
    // looked it up before it accepts anything.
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
    // With the first built and the second waiting, this gives the third. The result may lie beyond
    // the limit of its kind; Order refuses it then.
    while (GetLevel(next) != 0 || IsOrdered(next))
    {
        ++next.Index;
    }
    return next;
}

void PracticeVillage::Tell(auto record)
{
    if (Field.Get<PracticeGuilds>().HasPlayer(Guild))
    {
        Field.Tell(std::move(record));
    }
}

// The wish itself, with its result.
void PracticeVillage::Answer(auto wish, ConsortiaResult given)
{
    // The wish is a copy, so the result can be written into it and the request goes back with its
    // own fields.
    wish.Given = given;
    Tell(std::move(wish));
}

void PracticeVillage::TellAll()
{
    std::vector<BuildingLevels::Entry> levels;
    for (const auto& [building, level] : Levels)
    {
        levels.push_back({building, level});
    }
    TellLevels(BuildingLevels::Reason::None, levels);
    TellSites();
    TellResources();
    // TellShrine looks up with operator[], which adds nothing for a key that is there, so the loop
    // over the map stays valid.
    for (const auto& [shrine, keeper] : Shrines)
    {
        TellShrine(shrine);
    }
}

void PracticeVillage::TellLevels(BuildingLevels::Reason reason, const std::vector<BuildingLevels::Entry>& levels)
{
    Tell(BuildingLevels{Guild, reason, levels});
}

void PracticeVillage::TellSites()
{
    ConstructionNotice notice{.Guild = Guild, .Slots = Sites};
    for (const BuildingId& building : Waiting)
    {
        notice.Waiting.push_back({.Building = building});
    }
    // Pads with empty entries: one waiting order is sent as that order and one blank.
    notice.Waiting.resize(MostWaiting);
    Tell(std::move(notice));
}

void PracticeVillage::TellResources()
{
    Tell(ConsortiaResources{Guild, Resources});
}

void PracticeVillage::TellShrine(const BuildingId& shrine)
{
    const Shrine& keeper = Shrines[shrine];
    Tell(ShrineNotice<24611>{Guild, shrine, keeper.Owner, DescribeValues(keeper.Values)});
}

ConstructionSlot* PracticeVillage::FindFreeSite()
{
    const auto site = std::ranges::find_if(Sites, [](const ConstructionSlot& slot)
                                           { return slot.IsOpen && slot.Building.Kind == BuildingKind::None; });
    return site == Sites.end() ? nullptr : &*site;
}

ConsortiaResult PracticeVillage::Order(const BuildingId& building, bool isNew, int16_t slot)
{
    const BuildingKindRecord* kind = Rules.FindBuildingKind(building.Kind);
    // An ordered building is refused here, so its level can't change between payment and
    // completion. Cancel relies on that to find the same cost again.
    if (!kind || building.Index > kind->Limit || IsOrdered(building))
    {
        return isNew ? NoMoreOfKind : IsUpgrading;
    }
    const BuildingLevelRecord* next = Rules.FindBuildingLevel(building.Kind, GetLevel(building) + 1u);
    ConstructionSlot* site = FindFreeSite();
    // A building without a next level gets the same answer as one that costs too much.
    if (!next || Resources.IsShortOf(next->Cost))
    {
        return isNew ? TooDear : UpgradeTooDear;
    }
    if (!site && Waiting.size() >= MostWaiting)
    {
        return isNew ? NoPlaceToBuild : NoPlaceToUpgrade;
    }
    // Nothing is taken before all checks are passed, and the check for shortage keeps the
    // subtraction from going below zero. Orders that must wait are paid now, too.
    std::ranges::transform(Resources, next->Cost, Resources.begin(), std::minus());
    if (next->Item != ConsortiaRules::NoItem)
    {
        Field.Get<PracticeThings>().TakeOut({ContainerType::NormalBag, slot}, 1);
    }
    // A waiting order has no finishing time yet; it gets one when GoOn hands it a site.
    site ? Begin(*site, building) : Waiting.push_back(building);
    TellResources();
    TellSites();
    return isNew ? BuildOrdered : UpgradeOrdered;
}

void PracticeVillage::Begin(ConstructionSlot& site, const BuildingId& building)
{
    const uint32_t seconds = Rules.FindBuildingLevel(building.Kind, GetLevel(building) + 1u)->Seconds;
    site.Building = building;
    site.ReadyTime = uint32_t(Field.GetServer().GetCalendarTime()) + seconds;
    // The index comes from the address, so the site has to be an element of Sites, not a copy.
    FinishLater(size_t(&site - Sites.data()), seconds);
}

void PracticeVillage::FinishLater(size_t site, uint32_t seconds)
{
    // Each call takes a new number and thereby silences the earlier timers of the site: if timer 4
    // is replaced by timer 5, the first one finds 5 and does nothing. The callback holds this, so
    // the village must stay in place while it is pending.
    Field.Later(seconds * 1000,
                [this, site, order = ++Orders[site]]
                {
                    if (order == Orders[site])
                    {
                        Finish(site);
                    }
                });
}

void PracticeVillage::GoOnBuilding()
{
    const auto now = uint32_t(Field.GetServer().GetCalendarTime());
    const auto findNext = [this](const BuildingId& building)
    { return Rules.FindBuildingLevel(building.Kind, GetLevel(building) + 1u); };
    // Orders whose next level the rules don't have are dropped, since Begin and GetCost would have
    // no row to read.
    std::erase_if(Waiting, [&](const BuildingId& building) { return !findNext(building); });
    for (ConstructionSlot& site : Sites)
    {
        const BuildingLevelRecord* next = findNext(site.Building);
        site.Building = next ? site.Building : BuildingId();
        if (next)
        {
            // The rest is kept between nothing and the full time. With now at 1000 and 60 seconds
            // for the level, 900 becomes 1000 and finishes at once, 1030 keeps its 30 seconds, and
            // 5000 becomes 1060.
            site.ReadyTime = std::clamp(site.ReadyTime, now, now + next->Seconds);
            FinishLater(size_t(&site - Sites.data()), site.ReadyTime - now);
        }
    }
}

void PracticeVillage::Finish(size_t site)
{
    // A copy, because GoOn clears the site or gives it to the next order before the level is told.
    const BuildingId building = Sites[site].Building;
    const uint8_t level = ++Levels[building];
    GoOn(Sites[site]);
    using enum BuildingLevels::Reason;
    TellLevels(level == 1 ? Built : Upgraded, {{building, level}});
}

// With what waits.
void PracticeVillage::GoOn(ConstructionSlot& site)
{
    // Needed when a running order is cancelled and nothing waits: its timer would otherwise still
    // finish the emptied site.
    ++Orders[size_t(&site - Sites.data())];
    site.Building = {};
    site.ReadyTime = 0;
    if (!Waiting.empty())
    {
        // Copied before the erase, which would leave a reference pointing at something else.
        const BuildingId next = Waiting.front();
        Waiting.erase(Waiting.begin());
        Begin(site, next);
    }
    TellSites();
}

// The guild gets back what it has paid.
void PracticeVillage::Cancel(const OrderCancellation& order)
{
    const auto site = std::ranges::find(Sites, order.Building, &ConstructionSlot::Building);
    // The queue is searched only if no site has the building. When neither has it, nothing is
    // refunded and no answer is sent.
    if (site == Sites.end() && std::erase(Waiting, order.Building) == 0)
    {
        return;
    }
    // The level hasn't risen since the order was paid, so its next level still has the cost that
    // was taken.
    const ResourceSet& cost = GetCost(order.Building);
    std::ranges::transform(Resources, cost, Resources.begin(), std::plus());
    TellResources();
    site != Sites.end() ? GoOn(*site) : TellSites();
    Answer(order, OrderCancelled);
}

// Each takes half of what is left.
void PracticeVillage::Hurry(const HurryOrder& order)
{
    const auto now = uint32_t(Field.GetServer().GetCalendarTime());
    constexpr auto nothingToHurry = ConsortiaResult(121);
    if (std::ranges::all_of(Sites,
                            [](const ConstructionSlot& site) { return site.Building.Kind == BuildingKind::None; }))
    {
        return Answer(order, nothingToHurry);
    }
    for (size_t i = 0; i < Sites.size(); ++i)
    {
        if (Sites[i].Building.Kind != BuildingKind::None)
        {
            // Halved once per thing: 100 seconds and a count of 3 leave 12. The maximum keeps an
            // overdue time from wrapping round, and the limit of 31 keeps the shift within the 32
            // bits.
            const uint32_t left = (std::max(Sites[i].ReadyTime, now) - now) >> std::min<uint8_t>(order.Count, 31);
            Sites[i].ReadyTime = now + left;
            // The new timer makes the one from before the hurry void.
            FinishLater(i, left);
        }
    }
    Field.Get<PracticeThings>().TakeOut({ContainerType::NormalBag, order.Slot}, order.Count);
    TellSites();
    Answer(order, Hurried);
}

// One thing is enough, however many there are.
void PracticeVillage::OpenSecondSite(const SiteOrder& order)
{
    if (Sites[1].IsOpen)
    {
        return Answer(order, PlaceIsOpen);
    }
    Field.Get<PracticeThings>().TakeOut({ContainerType::NormalBag, order.Slot}, 1);
    Sites[1].IsOpen = true;
    // The first waiting order starts here at once; without one, this just tells the sites.
    GoOn(Sites[1]);
    Answer(order, PlaceOpened);
}

void PracticeVillage::Own(const BuildingId& shrine, uint32_t role)
{
    Shrines[shrine] = {role, GetValuesOf(role)};
    TellShrine(shrine);
}

void PracticeVillage::Build(const BuildOrder& order)
{
    // Only the kind of the request counts; the index is chosen here.
    Answer(order, Order(GetNext(order.Building.Kind), true, order.Slot));
}

void PracticeVillage::Upgrade(const UpgradeOrder& order)
{
    Answer(order, Order(order.Building, false, order.Slot));
}

void PracticeVillage::GiveShrine(const ShrineOwnerChange& change)
{
    Own(change.Shrine, change.Owner);
    Answer(change, ConsortiaResult(210));
}

void PracticeVillage::StepDown(const ShrineStepDown& wish)
{
    Own(wish.Shrine, 0);
    Answer(wish, ConsortiaResult(150));
}

void PracticeVillage::TellCandidates(const ShrineCandidatesRequest&)
{
    for (const uint32_t role : Field.Get<PracticeGuilds>().ListMembers(Guild))
    {
        // The same formula as in Own, so a candidate shows what the shrine would get from him.
        Tell(ShrineCandidate{role, DescribeValues(GetValuesOf(role))});
    }
}

void PracticeVillage::TellKeeper(const ShrineRenewalRequest& request)
{
    // The values are worked out anew for the same owner. A shrine not yet known is entered without
    // one.
    Own(request.Shrine, Shrines[request.Shrine].Owner);
}
