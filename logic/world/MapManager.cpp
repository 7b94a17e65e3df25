/*
 * Passes on to the map listeners what moves, appears and vanishes, and finds the config of a map
 * by its number. SetUp registers this with GameObjectManager for objects that come and go; the
 * Notify methods are called for steps and moves.
 */
#include "logic/world/MapManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

void MapManager::SetUp()
{
    GameObjectManager::Instance().AddListener(this);
}

void MapManager::Release() {}

const MapConfig* MapManager::FindMapConfig(uint32_t map) const
{
    return FindMapValue(Maps, map);
}

void MapManager::NotifyMainPlayerStep()
{
    Listeners.Notify([](IMapEvent& listener) { listener.OnMainPlayerStep(); });
}

void MapManager::NotifyObjectStep(uint32_t object)
{
    Listeners.Notify([=](IMapEvent& listener) { listener.OnObjectStep(object); });
}

void MapManager::NotifyMainPlayerMoved()
{
    Listeners.Notify([](IMapEvent& listener) { listener.OnMainPlayerMoved(); });
}

void MapManager::NotifyPlayerMoved(uint32_t player)
{
    Listeners.Notify([=](IMapEvent& listener) { listener.OnPlayerMoved(player); });
}

void MapManager::OnObjectAdded(GameObject& object)
{
    // Listeners get the id alone and have to look the object up themselves.
    Listeners.Notify([id = object.GetId()](IMapEvent& listener) { listener.OnObjectAdded(id); });
}

void MapManager::OnObjectRemoved(GameObject& object)
{
    Listeners.Notify([id = object.GetId()](IMapEvent& listener) { listener.OnObjectRemoved(id); });
}
