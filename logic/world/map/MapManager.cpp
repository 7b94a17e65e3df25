/*
 * Turns the server's entry, placement and transfer records into map changes and passes on what
 * happens on the map to the registered listeners. A change is handed to Loader, which comes back
 * here twice: LeaveMap stops the player and announces the unloading, and EnterMap clears the
 * objects, places the player and announces the new map. A change of line goes past Loader, as map
 * and position stay the same. The rest forwards events from the display, the objects and the
 * movers.
 */
#include "logic/world/map/MapManager.h"

#include "core/config/ClientConfig.h"
#include "core/message/DataStreamControlManager.h"
#include "core/message/GameSession.h"
#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "Show/sound/SystemSoundManager.h"

void MapManager::SetUp()
{
    Receive(&MapManager::OnWorldEntry);
    Receive(&MapManager::OnLineEntry);
    Receive(&MapManager::OnPlacement);
    Receive(&MapManager::OnTransfer);
    ShowLayerEventList::Instance().Add(this);
    GameObjectManager::Instance().AddListener(this);
    LoadTable();
    DataStreamControlManager::Instance().SetControl(&Loader); // the first map is yet to come
}

void MapManager::Release()
{
    DataStreamControlManager& controls = DataStreamControlManager::Instance();
    // The control set in SetUp is a member of this object, so the stream must not keep it after
    // the release.
    controls.SetControl(&controls.GetUserControl());
}

void MapManager::LoadTable()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSceneMapFile());
    for (XMLRow row : table.GetRows("Map"))
    {
        uint32_t id = 0;
        MapConfig map;
        row.Read("ID", id);
        row.Read("Name", map.Name);
        // Has to stay ahead of the read of "Caption", or the name would overwrite a caption of the
        // row's own.
        row.Read("Name", map.Caption); // when it has no other one
        row.Read("Caption", map.Caption);
        row.Read("MiniMap", map.MiniMap);
        row.Read("MapTexture", map.MapTexture);
        row.Read("MapReach", map.MapReach);
        row.Read("Treasury", map.Treasury);
        // The first row with an id wins: of two rows with ID 7, the second is dropped.
        Maps.try_emplace(id, std::move(map));
    }
}

const MapConfig* MapManager::FindMapConfig(uint32_t map) const
{
    return FindMapValue(Maps, map);
}

void MapManager::OnWorldEntry(const WorldEntry& entry)
{
    if (!IsChangingMap()) // else the way there has just ended
    {
        ChangeMap(entry.Map, entry.Place);
    }
}

void MapManager::LeaveMap(uint32_t nextMap)
{
    Player& player = GetMainPlayer();
    // Set before the listeners are told, so GetCurMapID already gives the next map while they
    // unload the old one.
    CurrentMap = int32_t(nextMap);
    player.ClearMoveSteps();
    player.StopActing();
    Listeners.Notify([](IMapEvent& listener) { listener.OnMapUnloading(); });
}

void MapManager::EnterMap(const glm::vec3& place)
{
    GameObjectManager& objects = GameObjectManager::Instance();
    Player& player = objects.GetMainPlayer();
    // The player is still used below, so this has to leave the main player alive.
    objects.ClearAll();
    player.ClearMoveSteps();
    player.SetPosition(place);
    SystemSoundManager::Instance().OnMapEntered(CurrentMap);
    Listeners.Notify(
        [&](IMapEvent& listener)
        {
            listener.OnMapLoaded(place);
            // OnMapLoaded may have taken the listener off the list or ended it. Only its address
            // is compared here, and it is called again only if it is still registered.
            if (Listeners.Contains(&listener))
            {
                listener.OnMapEntered();
            }
        });
    SendRecord(MapReadyRequest{uint16_t(player.GetId())}); // for all that stands there
}

void MapManager::OnLineEntry(const LineEntry& entry)
{
    GetMainPlayer().ClearMoveSteps();
    SendRecord(LineEntryAnswer{entry.Token});
    Listeners.Notify([](IMapEvent& listener) { listener.OnLineChanged(CurrentSession.Line); });
}

void MapManager::OnCameraRotated()
{
    Listeners.Notify([](IMapEvent& listener) { listener.OnCameraRotated(); });
}

void MapManager::OnCameraTargetMoved()
{
    Listeners.Notify([](IMapEvent& listener) { listener.OnCameraTargetMoved(); });
}

void MapManager::NotifyMainPlayerLed()
{
    Listeners.Notify([](IMapEvent& listener) { listener.OnMainPlayerLed(); });
}

void MapManager::NotifyMainPlayerStep()
{
    Listeners.Notify([](IMapEvent& listener) { listener.OnMainPlayerStep(); });
}

void MapManager::NotifyObjectSteps(std::span<const uint32_t> objects)
{
    // The ids are not copied, so a listener that needs them after the call has to copy them
    // itself.
    Listeners.Notify([=](IMapEvent& listener) { listener.OnObjectSteps(objects); });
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
    // The id is taken out before anybody is told, so later listeners still get the right one if an
    // earlier one ends the object.
    Listeners.Notify([id = object.GetId()](IMapEvent& listener) { listener.OnObjectAdded(id); });
}

void MapManager::OnObjectRemoved(GameObject& object)
{
    Listeners.Notify([id = object.GetId()](IMapEvent& listener) { listener.OnObjectRemoved(id); });
}
