/*
 * Keeps a time-limited fighting stance for objects other than pets. Step puts it on those that
 * have no deportment, GetState offers it to callers who ask, and SlowTick takes it off and forgets
 * it when the time is over or the object is gone. Unloading a map clears the list.
 */
#include "logic/world/status/PreattackModeManager.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/deportment/WalkDeportment.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"

void PreattackModeManager::SetUp()
{
    MapManager::Instance().AddListener(this);
}

void PreattackModeManager::Begin(uint32_t object)
{
    constexpr uint64_t duration = 6000;
    const GameObject* fighter = GameObjectManager::Instance().FindObject(object);
    if (!fighter || fighter->GetType() == GameObjectType::Pet || fighter->GetType() == GameObjectType::ProxyPet)
    {
        return;
    }
    Stance& stance = Stances[object];
    // A new entry, or an id that now belongs to another object, gets a fresh state. The same
    // fighter keeps the state that it may be wearing, and just the end moves.
    if (stance.Object != ObjectRef(fighter))
    {
        stance = {ObjectRef(fighter), Ref<DeportmentState>(new WalkDeportment(ObjectAction::PreAttack))};
    }
    stance.End = Clock::Milliseconds() + duration;
}

Ref<DeportmentState> PreattackModeManager::GetState(uint32_t object) const
{
    const Stance* stance = FindMapValue(Stances, object);
    return stance && stance->Object.Find() && Clock::Milliseconds() < stance->End ? stance->State : nullptr;
}

void PreattackModeManager::Step()
{
    for (const auto& [id, stance] : Stances)
    {
        GameObject* object = stance.Object.Find();
        if (object && !object->GetCurrentDeportment() && Clock::Milliseconds() < stance.End)
        {
            object->SetDeportment(stance.State);
        }
    }
}

void PreattackModeManager::SlowTick()
{
    const auto endIfOver = [now = Clock::Milliseconds()](const auto& entry)
    {
        const Stance& stance = entry.second;
        const bool isOver = now >= stance.End || !stance.Object.Find();
        // Taken off before the entry goes, by the owner that the state itself knows.
        if (GameObject* fighter = stance.State->GetOwner(); isOver && fighter) // the player may have another id now
        {
            fighter->SetDeportment(nullptr);
        }
        return isOver;
    };
    std::erase_if(Stances, endIfOver);
}
