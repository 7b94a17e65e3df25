/*
 * Keeps the objects of the map, apart from the player, in two places: Objects owns them and finds
 * them by id, and ByType lists them in order of arrival for the passes. An arrival goes through
 * Obtain, the object's own Arrive, ShowLife and Add, and a departure through RemoveObject. Since
 * objects and listeners may remove others in the middle of a call, removal has stages: the place
 * in the list becomes null while a Pass is open, and the object itself is destroyed in a later
 * Step.
 */
#include "logic/world/object/GameObjectManager.h"

#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Log.h"
#include "logic/world/control/CameraManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "Show/object/HVObject.h"

namespace
{
// The lookups copy their answer into an optional, empty for an unknown name, type or id, so no
// pointer to an object that may leave gets into a script.
void BindScripts()
{
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("GameObject.GetMonsterNameByLocKey",
                 [](const std::string& name)
                 {
                     const std::u16string* text = GameObjectInfoRegistry::Instance().GetMonsterLocal(name);
                     return text ? std::optional(*text) : std::nullopt;
                 });
    scripts.Bind("GameObject.GetMonsterLocKeyByType",
                 [](uint32_t type)
                 {
                     const CfgMonsterInfo* info = GameObjectInfoRegistry::Instance().FindMonsterInfo(type);
                     return info ? std::optional(info->Name) : std::nullopt;
                 });
    scripts.Bind("GameObject.GetMonsterNameByID",
                 [](uint32_t id)
                 {
                     const auto* monster = GameObjectManager::Instance().Find<Monster>(id);
                     return monster ? std::optional(monster->GetName()) : std::nullopt;
                 });
    scripts.Bind("Common.GetProxyPlayerIDByName",
                 [](const std::u16string& name)
                 {
                     const ProxyPlayer* player = GameObjectManager::Instance().FindProxyPlayerByName(name);
                     return player ? std::optional(player->GetId()) : std::nullopt;
                 });
    scripts.Bind("Common.SetObjectHVVisible",
                 [](uint32_t id)
                 {
                     const GameObject* object = GameObjectManager::Instance().FindObject(id);
                     if (HVObject* model = object ? object->GetModel() : nullptr)
                     {
                         model->SetEntityFlag(true);
                     }
                 });
}
}

void GameObjectManager::SetUp()
{
    GameObjectInfoRegistry::Instance(); // read now, and not when the first of them comes into view
    BindScripts();
    Receive(&GameObjectManager::OnWorldEntry);
    Receive(&GameObjectManager::OnTransfer);
    Receive(&GameObjectManager::OnPlayer);
    Receive(&GameObjectManager::OnMonster);
    Receive(&GameObjectManager::OnOwner);
    Receive(&GameObjectManager::OnNPC);
    // OnLeft is overloaded, so the message type is spelled out to choose between the two.
    Receive<GameObjectManager, ObjectLeft>(&GameObjectManager::OnLeft);
    Receive<GameObjectManager, ObjectsLeft>(&GameObjectManager::OnLeft);
}

void GameObjectManager::SlowTick()
{
    ForEach([](GameObject& object) { object.SlowTick(); });
}

void GameObjectManager::Step()
{
    // The list is swapped out before it is cleared, so whatever leaves during the destruction goes
    // into a fresh Left and waits for the next step.
    std::exchange(Left, {}).clear(); // others may leave with them
    Stepped.clear();
    ForEach(
        [this](GameObject& object)
        {
            object.FixedStep();
            // Still valid if the object has removed itself in FixedStep, because Left keeps it
            // alive until the next step.
            if (object.IsMoving() && &object != &MainPlayer)
            {
                Stepped.push_back(object.GetId());
            }
        });
    if (!Stepped.empty())
    {
        // Told after the pass, and by id: one that has moved may have been removed later in the
        // same pass.
        MapManager::Instance().NotifyObjectSteps(Stepped);
    }
}

void GameObjectManager::Update()
{
    ForEach([](GameObject& object) { object.ShowStep(); });
}

GameObject* GameObjectManager::FindObject(uint32_t id)
{
    if (id == MainPlayer.GetId())
    {
        return &MainPlayer;
    }
    auto found = Objects.find(id);
    return found == Objects.end() ? nullptr : found->second.Object.get();
}

ProxyPlayer* GameObjectManager::FindProxyPlayerByName(const std::u16string& name)
{
    for (GameObject* object : ByType[size_t(GameObjectType::ProxyPlayer)])
    {
        // Null marks a place whose object left while a pass was open.
        if (object && object->GetName() == name)
        {
            return static_cast<ProxyPlayer*>(object);
        }
    }
    return nullptr;
}

PlayerObject* GameObjectManager::FindPlayerByRole(uint32_t role)
{
    if (role == MainPlayer.GetRoleId())
    {
        return &MainPlayer;
    }
    for (GameObject* object : ByType[size_t(GameObjectType::ProxyPlayer)])
    {
        // The cast leaves a null as it is, so the check can follow it.
        auto* player = static_cast<ProxyPlayer*>(object);
        if (player && player->GetRoleId() == role)
        {
            return player;
        }
    }
    return nullptr;
}

bool GameObjectManager::MakeRoom(uint32_t id)
{
    constexpr size_t most = 5000; // far more than can be told apart, and still played
    // Comes before the count: with 5000 objects, replacing one of them leaves 4999 and succeeds,
    // while a new id is refused.
    RemoveObject(id);
    if (Objects.size() >= most)
    {
        LogSys("There are too many objects for %u to join them", id);
        return false;
    }
    // Still found means that the id is the player's, or that its object is just being removed and
    // its listeners are not done yet.
    return !FindObject(id);
}

void GameObjectManager::Insert(ObjectPtr object)
{
    // The list takes its pointer first, as the next line moves the ownership away.
    ByType[size_t(object->GetType())].push_back(object.get());
    Objects[object->GetId()].Object = std::move(object);
}

void GameObjectManager::Add(GameObject& object)
{
    // Compares the address as well as the id, since another object may have taken over the id. It
    // is asked before each listener, because the one before may have removed the object.
    auto isHere = [&, id = object.GetId()] { return FindObject(id) == &object; };
    if (isHere())
    {
        object.ShowModel();
    }
    auto tell = [&](IGameObjectManagerEvent& listener)
    {
        if (isHere())
        {
            listener.OnObjectAdded(object);
        }
    };
    Listeners.Notify(tell);
}

bool GameObjectManager::RemoveObject(uint32_t id)
{
    const auto found = Objects.find(id);
    // The mark makes a nested call for the same id, say from a listener, return false instead of
    // removing it twice.
    if (found == Objects.end() || std::exchange(found->second.IsLeaving, true))
    {
        return false;
    }
    const Pass pass(*this);
    // Taken before the listeners run: if they add objects, the map may rehash and the iterator
    // becomes invalid. That is why the entry is extracted by id below.
    GameObject& object = *found->second.Object;
    Listeners.Notify([&](IGameObjectManagerEvent& listener) { listener.OnObjectRemoved(object); });
    *std::ranges::find(ByType[size_t(object.GetType())], &object) = nullptr;
    HasGaps = true;
    // From here on the id is free, but the object lives on in Left for OnRemove and for callers
    // that still hold a reference.
    Left.push_back(std::move(Objects.extract(id).mapped().Object));
    object.OnRemove();
    return true;
}

void GameObjectManager::EndPass()
{
    // Passes may be nested, and only the end of the outermost closes the gaps. While others are
    // open the second condition is not evaluated, so HasGaps stays set for them.
    if (--Passes != 0 || !std::exchange(HasGaps, false))
    {
        return;
    }
    for (std::vector<GameObject*>& objects : ByType)
    {
        std::erase(objects, nullptr);
    }
}

void GameObjectManager::ClearAll()
{
    const Pass pass(*this); // one end for all
    using enum GameObjectType;
    for (GameObjectType type : {Pet, ProxyPet, Artifact, ProxyPlayer, Monster, Boss, NPC, DropObject})
    {
        ForEach(type, [this](GameObject& object) { RemoveObject(object.GetId()); });
    }
}

void GameObjectManager::OnLeft(const ObjectsLeft& left)
{
    const Pass pass(*this);
    for (uint32_t id : left.Ids)
    {
        RemoveObject(id);
    }
}

void GameObjectManager::OnWorldEntry(const WorldEntry& entry)
{
    // Anything else with this id has to go first, as FindObject answers with the player for it and
    // would never reach the other.
    RemoveObject(entry.PlayerId);
    MainPlayer.EnterMap(entry);
    MainPlayer.ShowModel();
    CameraManager::Instance().ApplyPreset();
}

void GameObjectManager::OnTransfer(const MapTransfer& transfer)
{
    RemoveObject(transfer.PlayerId);
    MainPlayer.SetId(transfer.PlayerId);
}

// An object that is already known is filled anew, not replaced. ShowLife comes before Add, so that
// listeners of the arrival find it lying or standing as its HP demands. Without room the arrival
// is dropped.
template <typename Kind, typename Arrival>
void GameObjectManager::Arrive(const Arrival& arrival, GameObjectType type)
{
    if (Kind* object = Obtain<Kind>(arrival.Id, type))
    {
        object->Arrive(arrival);
        GameObjectDeadHandler::Instance().ShowLife(*object);
        Add(*object);
    }
}

void GameObjectManager::OnPlayer(const PlayerArrival& arrival)
{
    const ProxyPlayer* known = FindProxyPlayer(arrival.Id);
    // Obtain compares only id and type, so it would hand the old object to the newcomer: id 7 with
    // role 100, then id 7 with role 200.
    if (known && known->GetRoleId() != arrival.RoleId)
    {
        RemoveObject(arrival.Id); // he has left unnoticed
    }
    Arrive<ProxyPlayer>(arrival);
}

void GameObjectManager::OnNPC(const NPCArrival& arrival)
{
    Arrive<NPC>(arrival);
}

void GameObjectManager::OnMonster(const MonsterArrival& arrival)
{
    // Both ranks share one class and differ in type alone. An id that comes back with the other
    // rank gets a new object, because Obtain removes one of another type.
    Arrive<Monster>(arrival,
                    arrival.Rank == MonsterArrival::Kind::Boss ? GameObjectType::Boss : GameObjectType::Monster);
}

void GameObjectManager::OnOwner(const OwnerNotice& owner)
{
    if (auto* inhabitant = Find<Inhabitant>(owner.Id))
    {
        inhabitant->SetOwner(owner);
    }
}
