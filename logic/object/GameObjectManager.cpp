/*
 * Creates, finds, steps and removes the objects of the current map as messages arrive. Arrive
 * obtains an object, fills it and announces it through Add; Insert enters it in Objects, which
 * owns it, and in ByType, which gives the order of walks. RemoveObject empties the entry in ByType
 * and moves the object to Left, where it lives until EndWalk brings Walks back to 0. The player is
 * a member of his own, outside both containers.
 */
#include "logic/object/GameObjectManager.h"

#include "logic/world/CameraManager.h"
#include "logic/world/MapManager.h"

ObjectsLeft::ObjectsLeft(ByteReader& reader)
{
    reader.Skip(4);
    const auto count = reader.Read<uint16_t>();
    reader.Skip(2);
    // The announced count is limited to the ids that are really there: 500 announced with 40 bytes
    // left gives 10.
    Ids.resize(std::min<size_t>(count, reader.Left() / sizeof(uint32_t)));
    reader.ReadInto(std::span(Ids));
}

void GameObjectManager::SetUp()
{
    Receive(&GameObjectManager::OnWorldEntry);
    Receive(&GameObjectManager::OnPlayer);
    Receive(&GameObjectManager::OnMonster);
    Receive(&GameObjectManager::OnOwner);
    Receive(&GameObjectManager::OnNPC);
    // OnLeft has two overloads, so the message type must be spelled out to choose one.
    Receive<GameObjectManager, ObjectLeft>(&GameObjectManager::OnLeft);
    Receive<GameObjectManager, ObjectsLeft>(&GameObjectManager::OnLeft);
}

void GameObjectManager::SlowTick()
{
    ForEach([](GameObject& object) { object.SlowTick(); });
}

void GameObjectManager::Step()
{
    Stepped.clear();
    ForEach(
        [this](GameObject& object)
        {
            object.FixedStep();
            // The player takes his step like the others, but is not reported with them.
            if (object.IsMoving() && &object != &MainPlayer)
            {
                Stepped.push_back(object.GetId());
            }
        });
    if (!Stepped.empty())
    {
        MapManager::Instance().NotifyObjectSteps(Stepped);
    }
}

GameObject* GameObjectManager::FindObject(uint32_t id)
{
    if (id == MainPlayer.GetId())
    {
        return &MainPlayer;
    }
    auto found = Objects.find(id);
    return found == Objects.end() ? nullptr : found->second.get();
}

ProxyPlayer* GameObjectManager::FindProxyPlayerByName(const std::u16string& name)
{
    for (GameObject* object : ByType[size_t(GameObjectType::ProxyPlayer)])
    {
        // Entries are null for objects that have left during a walk that is still going on.
        if (object && object->GetName() == name)
        {
            return static_cast<ProxyPlayer*>(object);
        }
    }
    return nullptr;
}

void GameObjectManager::Insert(ObjectPtr object)
{
    // Type, pointer and id are taken before the move empties the parameter. The id must be free by
    // now, as Obtain sees to: replacing an object in the map would destroy it while ByType still
    // pointed to it.
    ByType[size_t(object->GetType())].push_back(object.get());
    const uint32_t id = object->GetId();
    Objects[id] = std::move(object);
}

void GameObjectManager::Add(GameObject& object)
{
    object.ShowModel();
    Listeners.Notify([&](IGameObjectManagerEvent& listener) { listener.OnObjectAdded(object); });
}

bool GameObjectManager::RemoveObject(uint32_t id)
{
    const auto found = Objects.find(id);
    if (found == Objects.end())
    {
        return false;
    }
    GameObject& object = *found->second;
    std::vector<GameObject*>& others = ByType[size_t(object.GetType())];
    const auto place = std::ranges::find(others, &object);
    if (place == others.end())
    {
        return false; // a listener of this very removal asks for it, too
    }
    // The removal counts as a walk itself, so the object outlives the calls below, and EndWalk
    // frees it at once if no other walk is under way.
    ++Walks;
    *place = nullptr;
    Listeners.Notify([&](IGameObjectManagerEvent& listener) { listener.OnObjectRemoved(object); });
    // Looked up again by id, because listeners may have added objects, and a rehash would have
    // made the iterator invalid.
    auto node = Objects.extract(id);
    object.OnRemove();
    Left.push_back(std::move(node.mapped()));
    EndWalk();
    return true;
}

void GameObjectManager::EndWalk()
{
    // Only the outermost walk tidies up. Erasing earlier would shift the entries under the index
    // of a ForEach that is still running.
    if (--Walks != 0 || Left.empty())
    {
        return;
    }
    for (std::vector<GameObject*>& objects : ByType)
    {
        std::erase(objects, nullptr);
    }
    Left.clear();
}

void GameObjectManager::ClearAll()
{
    ++Walks; // one at the end for all
    using enum GameObjectType;
    for (GameObjectType type : {Pet, ProxyPet, Artifact, ProxyPlayer, Monster, Boss, NPC, DropObject})
    {
        ForEach(type, [this](GameObject& object) { RemoveObject(object.GetId()); });
    }
    EndWalk();
}

void GameObjectManager::OnLeft(const ObjectsLeft& left)
{
    for (uint32_t id : left.Ids)
    {
        RemoveObject(id);
    }
}

void GameObjectManager::OnWorldEntry(const WorldEntry& entry)
{
    MainPlayer.EnterMap(entry);
    MainPlayer.ShowModel();
    CameraManager::Instance().ApplyPreset();
}

template <typename Kind, typename Arrival>
void GameObjectManager::Arrive(const Arrival& arrival, GameObjectType type)
{
    // An arrival that describes the player himself is ignored.
    if (arrival.Id != MainPlayer.GetId())
    {
        Kind& object = Obtain<Kind>(arrival.Id, type);
        // Obtain may return an object that was already here, with lines left from its earlier
        // movement.
        object.ClearMoveSteps();
        object.Arrive(arrival);
        Add(object);
    }
}

void GameObjectManager::OnPlayer(const PlayerArrival& arrival)
{
    Arrive<ProxyPlayer>(arrival);
}

void GameObjectManager::OnNPC(const NPCArrival& arrival)
{
    Arrive<NPC>(arrival);
}

void GameObjectManager::OnMonster(const MonsterArrival& arrival)
{
    Arrive<Monster>(arrival, arrival.IsBoss ? GameObjectType::Boss : GameObjectType::Monster);
}

void GameObjectManager::OnOwner(const OwnerNotice& owner)
{
    GameObject* object = FindObject(owner.Id);
    // The cast gives null for an unknown id as well as for an object that is no Inhabitant, so one
    // test covers both.
    if (auto* inhabitant = dynamic_cast<Inhabitant*>(object))
    {
        inhabitant->SetOwner(owner);
    }
}
