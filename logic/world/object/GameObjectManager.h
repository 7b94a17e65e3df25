#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/Inhabitant.h"
#include "logic/world/object/Player.h"
#include "logic/world/object/ProxyPlayer.h"

#include <memory>
#include <unordered_map>

// Objects may end in each of these calls.
class IGameObjectManagerEvent : public virtual ListenerBase
{
public:
    // Once it is complete, and again when the server describes it anew.
    virtual void OnObjectAdded(GameObject&) {}
    // Its id still finds it, so nobody else can have the id yet.
    virtual void OnObjectRemoved(GameObject&) {}

protected:
    ~IGameObjectManagerEvent() = default;
};

// All that stands on the current map, as the server brings and takes it. Objects may leave in any call, also in their
// own; those that a pass over them has yet to reach are left out then.
class GameObjectManager final : public GameManager, public RecordReceiver, public Singleton<GameObjectManager>
{
public:
    void SetUp() override;
    void SlowTick() override;
    void Step() override;
    void Update() override;
    void Release() override { ClearAll(); }

    void AddListener(IGameObjectManagerEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IGameObjectManagerEvent* listener) { Listeners.Remove(listener); }

    Player& GetMainPlayer() { return MainPlayer; }

    // Null once it has left, or for another kind of object. A Monster may be a boss; and Inhabitant or PlayerObject
    // finds all that are one.
    GameObject* FindObject(uint32_t id);
    ProxyPlayer* FindProxyPlayer(uint32_t id) { return Find<ProxyPlayer>(id); }
    NPC* FindNPC(uint32_t id) { return Find<NPC>(id); }
    template <typename Kind>
    Kind* Find(uint32_t id)
    {
        return dynamic_cast<Kind*>(FindObject(id));
    }
    ProxyPlayer* FindProxyPlayerByName(const std::u16string& name);
    // The player, or another one in view.
    PlayerObject* FindPlayerByRole(uint32_t role);

    // Calls `call` for each, the player first and then type by type as they came.
    template <typename Call>
    void ForEach(Call call);
    // The same for one type.
    template <typename Call>
    void ForEach(GameObjectType type, Call call);
    // The wanted one that is nearest to the player; of several as near, the last. Null without any.
    template <typename Condition>
    GameObject* FindNearest(std::initializer_list<GameObjectType> types, Condition isWanted);
    size_t GetCount() const { return Objects.size(); } // without the player

    // The object with that id, made when there is none; one of another type leaves first. Add() has to follow once it
    // is filled. Null when nobody can have the id now, or there are too many objects already.
    template <typename Kind>
    Kind* Obtain(uint32_t id, GameObjectType type = Kind::ClassType);
    void Add(GameObject& object);

    // False when there is none. The player stays.
    bool RemoveObject(uint32_t id);
    void ClearAll();

private:
    using ObjectPtr = std::unique_ptr<GameObject>;
    struct Entry
    {
        ObjectPtr Object;
        bool IsLeaving = false;
    };

    // While there is one, those who have come and gone keep their places in the lists.
    class Pass
    {
    public:
        explicit Pass(GameObjectManager& manager) : Manager(manager) { ++Manager.Passes; }
        ~Pass() { Manager.EndPass(); }

    private:
        GameObjectManager& Manager;
    };
    void EndPass();

    void OnWorldEntry(const WorldEntry& entry);
    void OnTransfer(const MapTransfer& transfer);
    void OnPlayer(const PlayerArrival& arrival);
    void OnNPC(const NPCArrival& arrival);
    void OnMonster(const MonsterArrival& arrival);
    void OnOwner(const OwnerNotice& owner);
    void OnLeft(const ObjectLeft& left) { RemoveObject(left.Object); }
    void OnLeft(const ObjectsLeft& left);

    template <typename Kind, typename Arrival>
    void Arrive(const Arrival& arrival, GameObjectType type = Kind::ClassType);
    bool MakeRoom(uint32_t id);
    void Insert(ObjectPtr object);

    Player MainPlayer;
    std::unordered_map<uint32_t, Entry> Objects;
    // As they came; null for those that left during a pass.
    std::array<std::vector<GameObject*>, GameObjectTypeCount> ByType;
    uint32_t Passes = 0;
    bool HasGaps = false;
    std::vector<ObjectPtr> Left;   // end with the next step: until then, a call of theirs may still be under way
    std::vector<uint32_t> Stepped; // in the latest step
    Register<IGameObjectManagerEvent> Listeners;
};

inline Player& GetMainPlayer()
{
    return GameObjectManager::Instance().GetMainPlayer();
}

// By his role, which he keeps on all maps.
inline bool IsPlayer(uint32_t role)
{
    return role == GetMainPlayer().GetRoleId();
}

template <typename Call>
void GameObjectManager::ForEach(GameObjectType type, Call call)
{
    const Pass pass(*this);
    const std::vector<GameObject*>& objects = ByType[size_t(type)];
    for (size_t i = 0; i < objects.size(); ++i) // it may grow
    {
        if (objects[i])
        {
            call(*objects[i]);
        }
    }
}

template <typename Call>
void GameObjectManager::ForEach(Call call)
{
    call(static_cast<GameObject&>(MainPlayer));
    for (size_t type = 0; type < GameObjectTypeCount; ++type)
    {
        ForEach(GameObjectType(type), call);
    }
}

template <typename Condition>
GameObject* GameObjectManager::FindNearest(std::initializer_list<GameObjectType> types, Condition isWanted)
{
    GameObject* nearest = nullptr;
    auto compare = [&](GameObject& object)
    {
        const auto isNearer = [&]
        { return GetGroundDistance(object, MainPlayer) <= GetGroundDistance(*nearest, MainPlayer); };
        if (isWanted(object) && (!nearest || isNearer()))
        {
            nearest = &object;
        }
    };
    std::ranges::for_each(types, [&](GameObjectType type) { ForEach(type, compare); });
    return nearest;
}

template <typename Kind>
Kind* GameObjectManager::Obtain(uint32_t id, GameObjectType type)
{
    const auto known = Objects.find(id);
    if (known != Objects.end() && !known->second.IsLeaving && known->second.Object->GetType() == type)
    {
        return static_cast<Kind*>(known->second.Object.get());
    }
    if (!MakeRoom(id))
    {
        return nullptr;
    }
    auto object = std::make_unique<Kind>(type, id);
    Kind* made = object.get();
    Insert(std::move(object));
    return made;
}
