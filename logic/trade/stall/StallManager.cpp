/*
 * Keeps the names of other players' open stalls and passes each change on to the listeners. A seen
 * stall adds a name, a new name replaces it, and closing or the removal of the object erases it.
 * The map is changed before listeners are told, so GetName already gives them the new state. For
 * the player himself GetName asks Own instead of the map.
 */
#include "logic/trade/stall/StallManager.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/deportment/StallDeportment.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectManager.h"
#include "records/StallRecords.h"

void StallManager::SetUp()
{
    Receive(&StallManager::OnSeen);
    Receive(&StallManager::OnRenamed);
    Receive(&StallManager::OnClosed);
    MapManager::Instance().AddListener(this);
    TargetGameObjectManager::Instance().AddListener(this);
    Own.SetUp();
    Visited.SetUp();
}

void StallManager::Release()
{
    Own.Release();
}

std::optional<std::u16string> StallManager::GetName(uint32_t owner) const
{
    if (owner == GetMainPlayer().GetId())
    {
        return Own.IsOpen() ? std::optional(Own.GetName()) : std::nullopt;
    }
    const std::u16string* name = FindMapValue(Names, owner);
    return name ? std::optional(*name) : std::nullopt;
}

void StallManager::TellNamed(uint32_t owner)
{
    Listeners.Notify([=](IStallEvent& listener) { listener.OnStallNamed(owner); });
}

void StallManager::OnSeen(const StallSeen& seen)
{
    // A stall whose keeper is not found is ignored, and so leaves no name behind.
    if (ProxyPlayer* keeper = GameObjectManager::Instance().FindProxyPlayer(seen.Owner))
    {
        ShowAtStall(*keeper, true);
        Names[seen.Owner] = seen.Name;
        TellNamed(seen.Owner);
    }
}

void StallManager::OnRenamed(const StallRenamed& renamed)
{
    // A refused new name changes nothing, and neither does one for an owner without an entry: only
    // OnSeen adds names.
    std::u16string* name = renamed.IsDone ? FindMapValue(Names, renamed.Owner) : nullptr;
    if (name)
    {
        *name = renamed.Name;
        TellNamed(renamed.Owner);
    }
}

void StallManager::OnClosed(const StallClosed& closed)
{
    ProxyPlayer* keeper = closed.IsDone ? GameObjectManager::Instance().FindProxyPlayer(closed.Owner) : nullptr;
    if (keeper)
    {
        ShowAtStall(*keeper, false);
        Forget(closed.Owner);
    }
}

// As with a villager, the second click leads to him.
void StallManager::OnTargetClickedAgain()
{
    const GameObject* target = TargetGameObjectManager::Instance().GetTargetObject();
    if (target && IsAtStall(*target) && !CanAttack(*target))
    {
        Visited.Visit(target->GetId());
    }
}

void StallManager::Forget(uint32_t owner)
{
    // Called for removed objects of whatever kind, so listeners hear of it only if there was a
    // name to erase.
    if (Names.erase(owner) != 0)
    {
        TellNamed(owner);
    }
}
