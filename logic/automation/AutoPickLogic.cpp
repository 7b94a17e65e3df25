/*
 * Picks up drops, by itself during an automatic fight or when the player calls the shortcut. Both
 * ways look for the nearest landed drop that fits and end in Pick, which notes the try and sends
 * him there. Idle tells AutoFightLogic whether it has to wait. IsToldFull remembers that a bag was
 * refused as full, and from then on the automatic search passes over things without room until
 * slots are free again.
 */
#include "logic/automation/AutoPickLogic.h"

#include "core/config/ClientConfig.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Files.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr int32_t PauseTime = 2000;

std::string GetFile()
{
    return ClientConfig::Instance().GetUserSettingsPath() + "AutoPickType.dat";
}

bool IsFull(ContainerType bag)
{
    return ThingContainers::Instance().FindFreeSlot(bag) == -1;
}

// In an empty slot, or in a stack of its kind.
bool HasRoomFor(const DropObject& drop)
{
    const ThingAttribute* thing = ThingAttributeManager::Instance().FindThingAttribute(drop.GetThing());
    // A thing without attributes is judged by the normal bag.
    return !IsFull(thing ? thing->BagFlag : ContainerType::NormalBag) ||
           std::ranges::any_of(BagManage::Instance().FindThings(drop.GetThing()), [](const ThingPlace& place)
                               { return FindThing(place)->GetCount() < FindThing(place)->GetMaxStack(); });
}
}

void AutoPickLogic::SetUp()
{
    LuaSystem::Instance().Bind("Common.PickShortcut", [] { Instance().PickNearby(); });
    CDropManager::Instance().AddListener(this);
    BagManage::Instance().AddListener(this);
    // One byte for the switch and two for the kinds, in the order in which Save writes them. A
    // file of another length is ignored and the defaults stay.
    constexpr size_t size = 3;
    if (const auto bytes = Files::Read(GetFile()); bytes && bytes->size() == size)
    {
        ByteReader reader(*bytes);
        Enabled = reader.Read<uint8_t>() != 0;
        ExcludedKinds = reader.Read<uint16_t>();
    }
}

void AutoPickLogic::Save() const
{
    ByteWriter writer;
    writer.Write(uint8_t(Enabled));
    writer.Write(ExcludedKinds);
    WriteSettings(GetFile(), writer.GetData());
}

void AutoPickLogic::SetPickEnabled(bool enabled)
{
    Enabled = enabled;
    Save();
}

bool AutoPickLogic::IsKindExcluded(uint8_t kind) const
{
    // Kinds count from 1 and bits from 0, so kind 3 is bit value 4. The range is checked first
    // because kind 0 would shift by -1. The shift binds before the "and".
    return kind >= 1 && kind <= KindCount && ExcludedKinds & 1 << (kind - 1);
}

void AutoPickLogic::SetKindExcluded(uint8_t kind, bool excluded)
{
    if (kind >= 1 && kind <= KindCount)
    {
        const auto bit = uint16_t(1 << (kind - 1));
        ExcludedKinds = uint16_t(excluded ? ExcludedKinds | bit : ExcludedKinds & ~bit);
        Save();
    }
}

void AutoPickLogic::SlowTick()
{
    const AutoFightLogic& fight = AutoFightLogic::Instance();
    if (!Enabled || !fight.IsRunning())
    {
        // Without this, a pick cut short by the end of the fight would leave it marked as busy.
        Idle = true;
    }
    else if (Pause.IsTimeUp() && !GetMainPlayer().IsOnTheWay() && !GetMainPlayer().GetIntonate().IsIntoning())
    {
        Pause.Start(PauseTime);
        Pick(FindNearest(
            [&](const DropObject& drop)
            {
                // Room is not asked before a refusal has come, and the distance counts from the
                // fight's anchor, not from the player.
                return !IsKindExcluded(drop.GetKind()) && !IsGivenUp(drop) && (!IsToldFull || HasRoomFor(drop)) &&
                       glm::distance(drop.GetGroundPosition(), fight.GetAnchor()) <= fight.GetRadius();
            }));
    }
}

void AutoPickLogic::PickNearby()
{
    constexpr float reach = 15;
    if (Pause.IsTimeUp() && !GetMainPlayer().IsOnTheWay())
    {
        const auto isNear = [](const DropObject& drop) { return GetGroundDistance(drop, GetMainPlayer()) <= reach; };
        const DropObject* fitting =
            FindNearest([&](const DropObject& drop) { return isNear(drop) && !IsGivenUp(drop) && HasRoomFor(drop); });
        // With nothing fitting, a near drop is tried although it was given up or has no room.
        Pick(fitting ? fitting : FindNearest(isNear)); // he reads why it stays there
    }
}

const DropObject* AutoPickLogic::FindNearest(const auto& isWanted) const
{
    auto isLandedAndWanted = [&](const GameObject& object)
    {
        // The cast relies on the search below being limited to drop objects.
        const auto& drop = static_cast<const DropObject&>(object);
        return drop.IsLanded() && isWanted(drop);
    };
    return static_cast<const DropObject*>(
        GameObjectManager::Instance().FindNearest({GameObjectType::DropObject}, isLandedAndWanted));
}

bool AutoPickLogic::MayPick() const
{
    return ObjectWalk::Instance().CanMainPlayerWalk() &&
           BehaviorMutexRegistry::Instance().GetList(GuardedAction::PickDrop).IsEmpty();
}

void AutoPickLogic::Pick(const DropObject* drop)
{
    // When he may not pick just now this counts as idle too, so the fight is not held up for
    // nothing.
    Idle = !drop || !MayPick();
    if (Idle)
    {
        return;
    }
    std::erase_if(Tried, [](const ObjectRef& each) { return !each.Find(); });
    // The same drop is entered again on each try; IsGivenUp counts these entries, and after three
    // it is left alone.
    Tried.emplace_back(drop);
    CDropManager::Instance().WalkToPickUp(drop->GetId());
}

bool AutoPickLogic::IsGivenUp(const DropObject& drop) const
{
    constexpr ptrdiff_t mostTries = 3;
    return std::ranges::count(Tried, ObjectRef(&drop)) >= mostTries;
}

// Things without room are left until he has made some: else he would stand before them for ever. The rest is not.
void AutoPickLogic::OnPickResult(PickResult result, uint32_t receiver)
{
    const bool isFull = result == PickResult::BagFull || result == PickResult::QuestBagFull;
    // This can only set the mark, and only for his own results; OnAmountChanged takes it away.
    IsToldFull |= isFull && receiver == GetMainPlayer().GetId();
}

void AutoPickLogic::OnAmountChanged(uint32_t)
{
    // The mark stays while either bag is full, and goes once both have a free slot.
    IsToldFull = IsToldFull && (IsFull(ContainerType::NormalBag) || IsFull(ContainerType::QuestBag));
}
