#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/Inhabitant.h"
#include "logic/object/Player.h"
#include "logic/object/ProxyPlayer.h"

#include <memory>
#include <unordered_map>

// One or several objects are out of view.
struct ObjectLeft
{
    static constexpr uint16_t Identifier = 15003;
    explicit ObjectLeft(ByteReader& reader)
    {
        reader.Skip(4);
        Id = reader.Read<uint32_t>();
    }
    uint32_t Id;
};
struct ObjectsLeft
{
    static constexpr uint16_t Identifier = 15004;
    explicit ObjectsLeft(ByteReader& reader);
    std::vector<uint32_t> Ids;
};

class IGameObjectManagerEvent : public virtual ListenerBase
{
public:
    // Once it is complete, and again when the server describes it anew.
    virtual void OnObjectAdded(GameObject&) {}
    virtual void OnObjectRemoved(GameObject&) {} // its id still finds it

protected:
    ~IGameObjectManagerEvent() = default;
};

// All that stands on the current map, as the server brings and takes it. Objects may leave in any call, also in their
// own; those that a walk over them has yet to reach are left out then.
class GameObjectManager final : public GameManager, public RecordReceiver, public Singleton<GameObjectManager>
{
public:
    void SetUp() override;
    void SlowTick() override;
    void Step() override;
    void Release() override { ClearAll(); }

    void AddListener(IGameObjectManagerEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IGameObjectManagerEvent* listener) { Listeners.Remove(listener); }

    Player& GetMainPlayer() { return MainPlayer; }

    // Null once it has left, or for another kind of object.
    GameObject* FindObject(uint32_t id);
    ProxyPlayer* FindProxyPlayer(uint32_t id) { return Find<ProxyPlayer>(id); }
    NPC* FindNPC(uint32_t id) { return Find<NPC>(id); }
    template <typename Kind>
    Kind* Find(uint32_t id)
    {
        GameObject* object = FindObject(id);
        return object && object->GetType() == Kind::ClassType ? static_cast<Kind*>(object) : nullptr;
    }
    ProxyPlayer* FindProxyPlayerByName(const std::u16string& name);

    // Calls `call` for each, the player first and then type by type as they came.
    template <typename Call>
    void ForEach(Call call);
    // The same for one type.
    template <typename Call>
    void ForEach(GameObjectType type, Call call);
    size_t GetCount() const { return Objects.size(); } // without the player

    // The object with that id, made when there is none; one of another type leaves first. Add() has to follow once it
    // is filled.
    template <typename Kind>
    Kind& Obtain(uint32_t id, GameObjectType type = Kind::ClassType);
    void Add(GameObject& object);

    // False when there is none. The player stays.
    bool RemoveObject(uint32_t id);
    void ClearAll();

private:
    using ObjectPtr = std::unique_ptr<GameObject>;

    void OnWorldEntry(const WorldEntry& entry);
    void OnPlayer(const PlayerArrival& arrival);
    void OnNPC(const NPCArrival& arrival);
    void OnMonster(const MonsterArrival& arrival);
    void OnOwner(const OwnerNotice& owner);
    void OnLeft(const ObjectLeft& left) { RemoveObject(left.Id); }
    void OnLeft(const ObjectsLeft& left);

    template <typename Kind, typename Arrival>
    void Arrive(const Arrival& arrival, GameObjectType type = Kind::ClassType);
    void Insert(ObjectPtr object);
    void EndWalk();

    Player MainPlayer;
    std::unordered_map<uint32_t, ObjectPtr> Objects;
    // As they came; null for those that left during a walk over them.
    std::array<std::vector<GameObject*>, GameObjectTypeCount> ByType;
    std::vector<ObjectPtr> Left; // end with the walk
    uint32_t Walks = 0;
    std::vector<uint32_t> Stepped; // in the latest step
    Register<IGameObjectManagerEvent> Listeners;
};

template <typename Call>
void GameObjectManager::ForEach(GameObjectType type, Call call)
{
    ++Walks;
    const std::vector<GameObject*>& objects = ByType[size_t(type)];
    for (size_t i = 0; i < objects.size(); ++i) // it may grow
    {
        if (objects[i])
        {
            call(*objects[i]);
        }
    }
    EndWalk();
}

template <typename Call>
void GameObjectManager::ForEach(Call call)
{
    ++Walks; // so that nobody ends in between
    call(static_cast<GameObject&>(MainPlayer));
    for (size_t type = 0; type < GameObjectTypeCount; ++type)
    {
        ForEach(GameObjectType(type), call);
    }
    EndWalk();
}

template <typename Kind>
Kind& GameObjectManager::Obtain(uint32_t id, GameObjectType type)
{
    GameObject* present = FindObject(id);
    if (!present || present->GetType() != type)
    {
        RemoveObject(id);
        ObjectPtr object = std::make_unique<Kind>(type, id);
        present = object.get();
        Insert(std::move(object));
    }
    return static_cast<Kind&>(*present);
}
