/*
 * Applies the rules for HP, MP, pet food and a timed item on slow ticks, and keeps them in step
 * with the server. Settings that arrive are limited and checked, then replace the rules; changes
 * by the player go through Change, which sends the whole set back. SlowTick walks the slots in
 * order, uses at most one thing, and then waits for Answer to run out before it looks again. Two
 * of the slots work only while the service runs, which RequestService asks for with a ticket.
 */
#include "logic/automation/BattleHelpManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "logic/bag/BagManage.h"
#include "logic/pet/PetSysManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

namespace
{
constexpr uint32_t MostPercent = 100, ShortestInterval = 1000;

// The things that fit a rule, and the text that says so.
struct Rule
{
    std::array<ItemType, 3> Types;
    const char* Text;
};
constexpr Rule HPRule = {{ItemType::HealingPotion, ItemType::Food}, "BattleHelp_MustHeal"};
constexpr Rule MPRule = {{ItemType::ManaPotion, ItemType::Tea}, "BattleHelp_MustGiveMana"};
// The slot is the index, so the order here must follow the values of BattleHelpSlot. The entry
// without types belongs to the Time slot, which Fits decides without looking here.
constexpr Rule Rules[BattleHelpSlotCount] = {
    HPRule,
    MPRule,
    HPRule,
    MPRule,
    {{}, "BattleHelp_MustBeUsable"},
    {{ItemType::PetMeat, ItemType::PetBerries, ItemType::PetBowl}, "BattleHelp_MustBePetFood"}};

bool Fits(BattleHelpSlot slot, uint32_t thing)
{
    constexpr uint32_t firstOrdinary = 8000; // those before are for quests
    const ItemBaseAttribute* item = ThingAttributeManager::Instance().FindItemAttribute(thing);
    if (slot == BattleHelpSlot::Time)
    {
        return item && item->UseMode && thing >= firstOrdinary;
    }
    // Rules with fewer than three types leave the rest of the array value-initialized; the test
    // for None keeps an item without a type from matching those entries.
    return item && item->Type != ItemType::None && std::ranges::count(Rules[size_t(slot)].Types, item->Type) != 0;
}

bool IsBelow(uint32_t value, uint32_t most, uint32_t percent)
{
    // The product needs 64 bits, as it can exceed 32. The division rounds down and the comparison
    // is strict: 50 percent of 155 gives 77, so 76 is below it and 77 is not. With 0 percent
    // nothing is below.
    return value < uint64_t(most) * percent / 100;
}

// The food gives only some of what it may lack.
bool IsPetHungry(const BattleHelpUnit& unit)
{
    const PetData* pet = PetSysManager::Instance().GetMainPet();
    const ItemBaseAttribute* food = ThingAttributeManager::Instance().FindItemAttribute(unit.Item);
    // One need is enough: food for both HP and MP is given when either is low. A pet with 0 HP
    // gets none.
    return pet && food && pet->HP != 0 &&
           std::ranges::any_of(GetFedNeeds(food->Type),
                               [&](PetNeed need)
                               {
                                   return need == PetNeed::HP ? IsBelow(pet->HP, pet->MaxHP, unit.Percent)
                                                              : IsBelow(pet->MP, pet->MaxMP, unit.Percent);
                               });
}

bool IsNeeded(BattleHelpSlot slot, const BattleHelpUnit& unit)
{
    const Player& player = GetMainPlayer();
    switch (slot)
    {
    case BattleHelpSlot::HP:
    case BattleHelpSlot::MoreHP: return IsBelow(player.GetHP(), player.GetMaxHP(), unit.Percent);
    case BattleHelpSlot::MP:
    case BattleHelpSlot::MoreMP: return IsBelow(player.GetMP(), player.GetMaxMP(), unit.Percent);
    case BattleHelpSlot::Pet: return IsPetHungry(unit);
    // The Time slot has no threshold; SlowTick checks its interval instead.
    default: return true;
    }
}

bool NeedsService(BattleHelpSlot slot)
{
    return slot == BattleHelpSlot::MoreHP || slot == BattleHelpSlot::MoreMP;
}
}

void BattleHelpManager::SetUp()
{
    Receive(&BattleHelpManager::OnSettings);
    Receive(&BattleHelpManager::OnService);
}

void BattleHelpManager::TellChanged()
{
    Listeners.Notify([](IBattleHelpEvent& listener) { listener.OnBattleHelpChanged(); });
}

// Nothing goes back: it would be what the server has just said.
void BattleHelpManager::OnSettings(const BattleHelpSettings& settings)
{
    Units = settings.Units;
    for (size_t slot = 0; slot < Units.size(); ++slot)
    {
        Units[slot].Percent = std::min(Units[slot].Percent, BattleHelpUnit::MostPercent);
        // A thing that does not fit its slot becomes 0, which SlowTick skips as an empty slot.
        Units[slot].Item = Fits(BattleHelpSlot(slot), Units[slot].Item) ? Units[slot].Item : 0;
    }
    IsKnown = true;
    TellChanged();
}

void BattleHelpManager::Change(BattleHelpSlot slot, const BattleHelpUnit& unit)
{
    // The new unit is stored in any case; when it equals the old one, nothing is sent and no
    // listener is called.
    if (std::exchange(Units[size_t(slot)], unit) == unit)
    {
        return;
    }
    // Until the first settings arrive a change stays local, and OnSettings then overwrites it.
    if (IsKnown)
    {
        SendRecord(BattleHelpSettings{Units});
    }
    TellChanged();
}

void BattleHelpManager::SetUnit(BattleHelpSlot slot, const BattleHelpUnit& unit)
{
    BattleHelpUnit changed = unit;
    changed.Percent = std::min(unit.Percent, BattleHelpUnit::MostPercent);
    changed.Item = GetUnit(slot).Item;
    // This must be compared before Change, which overwrites the stored unit that GetUnit refers
    // to. Other edits leave a running interval alone.
    const bool hasNewInterval = slot == BattleHelpSlot::Time && unit.Interval != GetUnit(slot).Interval;
    Change(slot, changed);
    if (hasNewInterval)
    {
        StartInterval();
    }
}

void BattleHelpManager::StartInterval()
{
    const uint32_t interval = GetUnit(BattleHelpSlot::Time).Interval;
    // The timer takes a signed number, hence the upper limit. An interval of 0 becomes 1000, while
    // 5000 stays as it is.
    Interval.Start(int32_t(std::clamp<uint32_t>(interval, ShortestInterval, INT32_MAX)));
}

const char* BattleHelpManager::GetRuleText(BattleHelpSlot slot)
{
    return Rules[size_t(slot)].Text;
}

void BattleHelpManager::SetShortcut(BattleHelpSlot slot, uint32_t thing)
{
    if (!Fits(slot, thing))
    {
        return TellPlayer(GetRuleText(slot));
    }
    BattleHelpUnit unit = GetUnit(slot);
    unit.Item = thing;
    Change(slot, unit);
}

void BattleHelpManager::ClearShortcut(BattleHelpSlot slot)
{
    BattleHelpUnit unit = GetUnit(slot);
    unit.Item = 0;
    Change(slot, unit);
}

void BattleHelpManager::SlowTick()
{
    constexpr int32_t untilAnswer = 1000; // which begins the cool-down that potions share
    if (GetMainPlayer().GetHP() == 0 || !Answer.IsTimeUp())
    {
        return;
    }
    // The order of the slots is their priority, since the first successful use ends the loop. A
    // slot whose use fails lets the next one try.
    for (size_t i = 0; i < Units.size(); ++i)
    {
        const auto slot = BattleHelpSlot(i);
        const BattleHelpUnit& unit = Units[i];
        const bool isTimed = slot == BattleHelpSlot::Time;
        if (!unit.IsEnabled || unit.Item == 0 || (NeedsService(slot) && !IsServiceActive()) ||
            (isTimed && !Interval.IsTimeUp()) || !IsNeeded(slot, unit))
        {
            continue;
        }
        // Each slot has its own AutomaticUse, so a refusal pauses that slot and not the others.
        if (Uses[i].Use(unit.Item))
        {
            if (isTimed)
            {
                // The interval begins only after a use was sent; a failed attempt may be repeated
                // without waiting for all of it.
                StartInterval();
            }
            return Answer.Start(untilAnswer);
        }
    }
}

void BattleHelpManager::OnService(const BattleHelpService& service)
{
    service.IsOn != 0 ? Service.Start(int32_t(std::min<uint32_t>(service.Seconds, INT32_MAX))) : Service.Stop();
    TellChanged();
}

void BattleHelpManager::RequestService()
{
    constexpr uint32_t longest = 299 * 24 * 3600; // more of it would be lost
    if (GetServiceRemaining() >= longest)
    {
        return TellPlayer("BattleHelp_LongEnough");
    }
    std::optional<ThingPlace> ticket;
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                const Item* item = thing.AsItem();
                const bool isTicket = item && item->GetItemType() == ItemType::BattleHelpTicket && !item->IsLocked();
                // The lambda cannot end the walk through the bag, so it keeps the first unlocked
                // ticket and passes over later ones.
                ticket = isTicket && !ticket ? std::optional(place) : ticket;
            });
    if (!ticket)
    {
        return TellPlayer("BattleHelp_NoTicket");
    }
    // The request names the slot alone, which is enough because the search was confined to the
    // normal bag.
    ThingContainers::Instance().Ask(BattleHelpServiceRequest{uint32_t(ticket->Slot)}, ThingLockState::Use, {*ticket});
}
