#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/map/IMapEvent.h"
#include "logic/world/map/MapLoadManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "records/WorldRecords.h"
#include "Show/ShowLayerEvent.h"

#include <map>
#include <string>

// A map of the world, as the table has it.
struct MapConfig
{
    std::string Name; // of its scene
    std::u16string Caption;
    std::string MiniMap = {}, MapTexture = {}; // pictures
    float MapReach = 256;                      // of the second one, from its middle to its edges
    std::string Treasury = {};
};

// Knows all maps and the one that the player is on, and tells everybody what happens there.
class MapManager final : public GameManager,
                         public RecordReceiver,
                         public IGameObjectManagerEvent,
                         public ShowLayerEvent,
                         public Singleton<MapManager>
{
public:
    void SetUp() override;
    void Release() override;

    void AddListener(IMapEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IMapEvent* listener) { Listeners.Remove(listener); }

    // -1 before the first one.
    int32_t GetCurMapID() const { return CurrentMap; }
    // Null when there is none.
    const MapConfig* FindMapConfig(uint32_t map) const;

    // Brings the player there, also on the same map. Everything else on the map ends, and comes anew with the server.
    void ChangeMap(uint32_t map, const glm::vec3& place) { Loader.Begin({map, place}); }

    bool IsChangingMap() const { return Loader.IsOnTheWay(); }

    // The two ends of a change, when MapLoadManager comes to them.
    void LeaveMap(uint32_t nextMap);
    void EnterMap(const glm::vec3& place);

    // For those who move somebody: in each step, and when he looks in another direction.
    void NotifyMainPlayerLed();
    void NotifyMainPlayerStep();
    void NotifyObjectSteps(std::span<const uint32_t> objects);
    void NotifyMainPlayerMoved();
    void NotifyPlayerMoved(uint32_t player);

private:
    void LoadTable();
    void OnWorldEntry(const WorldEntry& entry);
    void OnLineEntry(const LineEntry& entry);
    void OnPlacement(const MapPlacement& placement) { ChangeMap(placement.Map, placement.Place); }
    void OnTransfer(const MapTransfer& transfer) { ChangeMap(transfer.Map, {transfer.Place.x, 0, transfer.Place.y}); }

    void OnCameraRotated() override;
    void OnCameraTargetMoved() override;
    void OnObjectAdded(GameObject& object) override;
    void OnObjectRemoved(GameObject& object) override;

    int32_t CurrentMap = -1;
    std::map<uint32_t, MapConfig> Maps;
    MapLoadManager Loader;
    Register<IMapEvent> Listeners;
};
