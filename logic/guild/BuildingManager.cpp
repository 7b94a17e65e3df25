/*
 * Keeps what the server tells of the guild's buildings and sends the player's orders for them.
 * Buildings holds levels and shrine values, Slots the sites at work and Waiting the line behind
 * them; the handlers of notices fill these, and questions such as CheckBuild read them. An order
 * to build or upgrade is checked first, then sent with the slot of the item it takes, and OnAnswer
 * frees that slot. Orders do not change levels or sites by themselves: the new state comes with
 * later notices, after which ConsortiaNoticeRegister is told.
 */
#include "logic/guild/BuildingManager.h"

#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/guild/ConsortiaNoticeRegister.h"
#include "logic/guild/GuildThings.h"
#include "logic/guild/MainConsortia.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/object/GameObjectManager.h"

#include <set>

using enum ConsortiaResult;

namespace
{
const BuildingLevelRecord& GetRules(BuildingKind kind, uint32_t level)
{
    // Stands in for a level the table does not have, so that callers may read it without a check;
    // static, as they keep the reference.
    static const BuildingLevelRecord none;
    const BuildingLevelRecord* rules = ConsortiaConfig::Instance().FindBuildingLevel(kind, level);
    return rules ? *rules : none;
}

// That a level takes, for whoever lacks it.
const std::u16string& GetItemName(BuildingKind kind, uint32_t level)
{
    return ThingAttributeManager::Instance().GetThingName(uint32_t(GetRules(kind, level).Item));
}

// In as many records as it takes, one for each stack; a record speaks of 255 at most.
template <typename Wish>
void UseThings(uint32_t item, uint32_t count, Wish wish)
{
    wish.Thing = uint16_t(item);
    for (const ThingPlace& place : GuildThings::Find(item))
    {
        wish.Slot = int16_t(place.Slot);
        // The smallest of what is still wanted, what the stack holds and 255. For 300 out of
        // stacks of 200 and 150 that is 200, then 100; at a further stack nothing is left and the
        // loop ends.
        wish.Count = uint8_t(std::min<uint32_t>({count, FindThing(place)->GetCount(), UINT8_MAX}));
        if (wish.Count == 0)
        {
            return;
        }
        GuildThings::Ask(wish);
        count -= wish.Count;
    }
}
}

void BuildingManager::SetUp()
{
    Receive(&BuildingManager::OnConstruction);
    Receive(&BuildingManager::OnLevels);
    Receive(&BuildingManager::OnShrine<ShrineNotice<24611>>);
    Receive(&BuildingManager::OnShrine<ShrineNotice<24617>>);
    Receive(&BuildingManager::OnOwner);
    Receive(&BuildingManager::OnCandidate);
    Receive(&BuildingManager::OnAnswer<UpgradeOrder>);
    Receive(&BuildingManager::OnAnswer<BuildOrder>);
    Receive(&BuildingManager::OnAnswer<HurryOrder>);
    Receive(&BuildingManager::OnAnswer<SiteOrder>);
    Receive(&BuildingManager::OnSteppedDown);
    Receive(&BuildingManager::OnCancelled);
}

void BuildingManager::Reset()
{
    Buildings.clear();
    Slots = {};
    Waiting.clear();
    Candidates.clear();
}

const BuildingManager::Building* BuildingManager::FindBuilding(const BuildingId& id) const
{
    static const Building notBuilt;
    const Building* found = FindMapValue(Buildings, id);
    // A kind of which there is only one always gets an answer, at level 0 until it is known; for
    // the others null means unknown.
    return found || !IsSingle(id.Kind) ? found : &notBuilt;
}

uint8_t BuildingManager::GetLevel(const BuildingId& id) const
{
    const Building* building = FindBuilding(id);
    return building ? building->Level : 0;
}

std::vector<BuildingId> BuildingManager::GetBuildings(BuildingKind kind) const
{
    std::set<BuildingId> found;
    for (const auto& [id, building] : Buildings)
    {
        // Level 0 is not built yet; if it is ordered, the sites or the line below bring it in.
        if (building.Level != 0)
        {
            found.insert(id);
        }
    }
    for (const ConstructionSlot& slot : Slots)
    {
        found.insert(slot.Building);
    }
    found.insert(Waiting.begin(), Waiting.end());
    // The set holds a building once even if it stands and is being upgraded. Empty places came in
    // too, and leave here by their kind.
    std::erase_if(found, [kind](const BuildingId& id) { return id.Kind != kind; });
    return {found.begin(), found.end()};
}

const ConstructionSlot* BuildingManager::FindSite(const BuildingId& id) const
{
    const auto slot = std::ranges::find(Slots, id, &ConstructionSlot::Building);
    return slot == Slots.end() ? nullptr : &*slot;
}

bool BuildingManager::IsOrdered(const BuildingId& id) const
{
    return FindSite(id) || std::ranges::find(Waiting, id) != Waiting.end();
}

// One that nobody has told of is in nobody's way: the server knows better.
bool BuildingManager::HasFather(const BuildingLevelRecord& level) const
{
    const Building* father = FindBuilding(level.Father);
    // A father of a single kind is never null here but has level 0 when unknown, and so fails a
    // FatherLevel above 0.
    return level.Father.Kind == BuildingKind::None || !father || father->Level >= level.FatherLevel;
}

bool BuildingManager::HasFreePlace() const
{
    constexpr auto isFree = [](const BuildingId& place) { return place.Kind == BuildingKind::None; };
    // Either an open site without a building, or an empty entry in the line, which OnConstruction
    // keeps for that.
    return std::ranges::any_of(Slots,
                               [&](const ConstructionSlot& slot) { return slot.IsOpen && isFree(slot.Building); }) ||
           std::ranges::any_of(Waiting, isFree);
}

ConsortiaResult BuildingManager::CheckBuild(BuildingKind kind) const
{
    const BuildingLevelRecord& rules = GetRules(kind, 1);
    const BuildingKindRecord* record = ConsortiaConfig::Instance().FindBuildingKind(kind);
    // The first reason that applies is the answer, so the order decides what the player hears.
    // GetBuildings counts ordered ones too: with a Limit of 3, two built and one on a site leave
    // room for no more.
    return !Guild.HasConsortia()                                   ? BuilderHasNoGuild
           : !Guild.May(ConsortiaAction::Build)                    ? MayNotBuild
           : !HasFather(rules)                                     ? NeedsBuilding
           : Guild.GetResources().IsShortOf(rules.Cost)            ? TooDear
           : !HasFreePlace()                                       ? NoPlaceToBuild
           : !record || GetBuildings(kind).size() >= record->Limit ? NoMoreOfKind
           : !GuildThings::Has(rules.Item)                         ? BuildingItemMissing
                                                                   : BuildOrdered;
}

ConsortiaResult BuildingManager::CheckUpgrade(const BuildingId& id) const
{
    const uint8_t level = GetLevel(id);
    // At the highest level this may be the empty record, but that case is answered before its
    // father and cost are read.
    const BuildingLevelRecord& rules = GetRules(id.Kind, level + 1u);
    return !Guild.May(ConsortiaAction::Build)                          ? MayNotUpgrade
           : level >= ConsortiaConfig::Instance().GetMaxLevel(id.Kind) ? HighestLevel
           : !HasFather(rules)                                         ? UpgradeNeedsBuilding
           : Guild.GetResources().IsShortOf(rules.Cost)                ? UpgradeTooDear
           : !HasFreePlace()                                           ? NoPlaceToUpgrade
           : IsOrdered(id)                                             ? IsUpgrading
           : !GuildThings::Has(rules.Item)                             ? UpgradeItemMissing
                                                                       : UpgradeOrdered;
}

template <typename Wish>
void BuildingManager::Order(const BuildingId& id)
{
    GuildThings::Ask(Wish{.By = GetMainPlayer().GetRoleId(),
                          .Guild = Guild.GetId(),
                          .Building = id,
                          .Slot = GuildThings::FindSlot(GetRules(id.Kind, GetLevel(id) + 1u).Item)});
}

void BuildingManager::Build(BuildingKind kind)
{
    if (IsPossible(CheckBuild(kind), BuildOrdered, GetItemName(kind, 1)))
    {
        Order<BuildOrder>({kind, 0}); // the server numbers them
    }
}

void BuildingManager::Upgrade(const BuildingId& id)
{
    const uint8_t level = GetLevel(id);
    // What is not built cannot be upgraded, and the wish is dropped without a word.
    if (level != 0 && IsPossible(CheckUpgrade(id), UpgradeOrdered, GetItemName(id.Kind, level + 1u)))
    {
        Order<UpgradeOrder>(id);
    }
}

void BuildingManager::CancelOrder(const BuildingId& id)
{
    if (IsOrdered(id) && IsPossible(Guild.May(ConsortiaAction::Build) ? OrderCancelled : MayNotCancel, OrderCancelled))
    {
        using enum OrderCancellation::Place;
        // It is ordered, so if no site has it, it waits in the line.
        SendRecord(OrderCancellation{GetMainPlayer().GetRoleId(), Guild.GetId(), id, FindSite(id) ? Site : Line});
    }
}

void BuildingManager::UseSpeedItems(uint32_t item, uint32_t count)
{
    // A count of 0 is answered like missing items, and nothing is sent unless the whole count is
    // there.
    const bool isThere = count != 0 && GuildThings::Count(item) >= count;
    if (IsPossible(isThere ? Hurried : HurryItemsMissing, Hurried))
    {
        UseThings(item, count, HurryOrder{.By = GetMainPlayer().GetRoleId(), .Guild = Guild.GetId()});
    }
}

void BuildingManager::UseQueueItems(uint32_t item, uint32_t count)
{
    const bool isThere = count != 0 && GuildThings::Count(item) >= count;
    // An open last site is taken to mean that none is left to open, and that is told before
    // missing items are.
    const ConsortiaResult checked = Slots.back().IsOpen ? PlaceIsOpen : isThere ? PlaceOpened : PlaceItemsMissing;
    if (IsPossible(checked, PlaceOpened))
    {
        UseThings(item, count, SiteOrder{.By = GetMainPlayer().GetRoleId(), .Guild = Guild.GetId()});
    }
}

// Null for another building, which nobody keeps.
BuildingManager::Building* BuildingManager::FindShrine(const BuildingId& id)
{
    // Null too for a shrine that OnLevels has not brought yet.
    return IsShrine(id.Kind) ? FindMapValue(Buildings, id) : nullptr;
}

bool BuildingManager::IsOwner(const BuildingId& shrine) const
{
    const Building* building = FindBuilding(shrine);
    return building && IsPlayer(building->Owner);
}

void BuildingManager::RequestCandidates(const BuildingId& shrine)
{
    if (FindShrine(shrine) && Guild.May(ConsortiaAction::ChooseOwner))
    {
        // Answers come one by one and only add or change entries; without this, those of an
        // earlier request would stay among them.
        Candidates.clear();
        SendRecord(ShrineCandidatesRequest{Guild.GetId(), GetMainPlayer().GetRoleId(), shrine});
    }
}

void BuildingManager::AssignOwner(const BuildingId& shrine, uint32_t member)
{
    if (FindShrine(shrine) && Guild.May(ConsortiaAction::ChooseOwner) && Guild.FindMember(member))
    {
        SendRecord(ShrineOwnerChange{Guild.GetId(), GetMainPlayer().GetRoleId(), shrine, member});
    }
}

void BuildingManager::RenewOwnValues(const BuildingId& shrine)
{
    if (IsOwner(shrine))
    {
        SendRecord(ShrineRenewalRequest{Guild.GetId(), GetMainPlayer().GetRoleId(), shrine});
    }
}

void BuildingManager::StepDown(const BuildingId& shrine)
{
    if (IsOwner(shrine))
    {
        SendRecord(ShrineStepDown{Guild.GetId(), GetMainPlayer().GetRoleId(), shrine});
    }
}

// It may come before the player hears which guild is his.
void BuildingManager::OnConstruction(const ConstructionNotice& notice)
{
    if (Guild.HasConsortia() && notice.Guild != Guild.GetId())
    {
        return;
    }
    for (size_t i = 0; i < Slots.size(); ++i)
    {
        // A closed site in the notice leaves ours as it is, so a site once open stays open until
        // Reset.
        if (notice.Slots[i].IsOpen)
        {
            Slots[i] = notice.Slots[i];
        }
    }
    // The line never gets shorter before Reset. With 3 places known and 1 building in the notice,
    // Waiting holds that one and 2 empty ids, which HasFreePlace finds.
    const size_t places = std::max(Waiting.size(), notice.Waiting.size());
    Waiting.clear();
    std::ranges::transform(notice.Waiting, std::back_inserter(Waiting), &ConstructionSlot::Building);
    Waiting.resize(places);
    ConsortiaNoticeRegister::Instance().NotifyDataChanged();
}

void BuildingManager::OnLevels(const BuildingLevels& levels)
{
    const bool isNews = levels.Why == BuildingLevels::Reason::Built || levels.Why == BuildingLevels::Reason::Upgraded;
    for (const BuildingLevels::Entry& entry : levels.Entries)
    {
        // Most limits how many are kept, but those already known are still updated at the limit.
        // Only the level is set, so a shrine keeps its owner and values.
        if (Buildings.size() < BuildingLevels::Most || Buildings.contains(entry.Building))
        {
            Buildings[entry.Building].Level = entry.Level;
        }
        const std::u16string name = ConsortiaConfig::Instance().GetBuildingName(entry.Building.Kind);
        if (isNews && !name.empty())
        {
            ConsortiaNoticeRegister::Instance().NotifyNews(
                name + GetMessageText(levels.Why == BuildingLevels::Reason::Built ? "CEvent_34" : "CEvent_35"));
        }
    }
    ConsortiaNoticeRegister::Instance().NotifyDataChanged();
}

// An index beyond the values is skipped, and values without a change stay.
static void Apply(const ShrineChanges& changes, ShrineValues& values)
{
    for (const auto& [index, value] : changes)
    {
        if (index < values.size())
        {
            values[index] = value;
        }
    }
}

template <typename Notice>
void BuildingManager::OnShrine(const Notice& notice)
{
    if (Building* shrine = FindShrine(notice.Shrine))
    {
        shrine->Owner = notice.Owner;
        // A whole notice starts again from default values, so what it leaves out is reset; the
        // other kind keeps it. If index 1 holds 5 and a notice brings only index 0, the 5 stays in
        // the second case alone.
        shrine->Values = Notice::IsWhole ? ShrineValues() : shrine->Values;
        Apply(notice.Changes, shrine->Values);
        ConsortiaNoticeRegister::Instance().NotifyDataChanged();
    }
}

void BuildingManager::OnOwner(const ShrineOwnerChange& change)
{
    if (Building* shrine = FindShrine(change.Shrine))
    {
        shrine->Owner = change.Owner;
        ConsortiaNoticeRegister::Instance().NotifyDataChanged();
    }
    ConsortiaNoticeRegister::Instance().NotifyResult(change.Given);
}

void BuildingManager::OnCandidate(const ShrineCandidate& candidate)
{
    if (Guild.FindMember(candidate.Role))
    {
        Apply(candidate.Changes, Candidates[candidate.Role]);
        ConsortiaNoticeRegister::Instance().NotifyDataChanged();
    }
}

template <typename Answer>
void BuildingManager::OnAnswer(const Answer& answer)
{
    // The slot is freed for refusals as well as successes.
    GuildThings::Free(answer.Slot);
    ConsortiaNoticeRegister::Instance().NotifyResult(answer.Given);
}

void BuildingManager::OnSteppedDown(const ShrineStepDown& answer)
{
    // The owner stays as he is until OnShrine or OnOwner brings the new one.
    ConsortiaNoticeRegister::Instance().NotifyResult(answer.Given);
}

void BuildingManager::OnCancelled(const OrderCancellation& cancelled)
{
    const Building* building = FindMapValue(Buildings, cancelled.Building);
    // Level 0 means it was only on its way to being built, so it goes with the order; a building
    // whose upgrade ends has 1 or more and stays. Slots and Waiting follow with the next
    // OnConstruction.
    if (building && building->Level == 0)
    {
        Buildings.erase(cancelled.Building);
        ConsortiaNoticeRegister::Instance().NotifyDataChanged();
    }
    ConsortiaNoticeRegister::Instance().NotifyResult(cancelled.Given);
}
