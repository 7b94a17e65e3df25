/*
 * Lets something happen between the player and an NPC only while he is near. ApproachNpc acts at
 * once or hands the act to a walk that carries it out on arrival. NpcVisit then watches over the
 * stay: Begin registers it with the map and the object properties, and their events end it through
 * Break as soon as CanStayWith fails.
 */
#include "logic/talk/NpcVisit.h"

#include "logic/world/control/ObjectWalk.h"
#include "logic/world/deportment/WalkCloseState.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"

static bool IsNear(const GameObject& npc, float reach)
{
    return GetGroundDistance(npc, GetMainPlayer()) <= reach;
}

void ApproachNpc(const GameObject& npc, float reach, std::function<void()> act)
{
    Player& player = GetMainPlayer();
    if (!player.CanAct())
    {
        return;
    }
    if (IsNear(npc, reach))
    {
        ObjectWalk::Instance().StopWalk(player); // it would lead him away again
        act();
        return;
    }
    constexpr float distance = 5;
    // Holds an ObjectRef and measures again on arrival, for the NPC may have gone or moved during
    // the walk.
    const auto arrive = [npc = ObjectRef(&npc), reach, act = std::move(act)]
    {
        const GameObject* found = npc.Find();
        if (found && IsNear(*found, reach))
        {
            act();
        }
    };
    const Ref<WalkCloseState> walk(new WalkCloseState(npc.GetGroundPosition(), distance, arrive));
    if (player.MayTake(walk->GetType()))
    {
        player.SetDeportment(walk);
    }
}

bool NpcVisit::CanStayWith(const GameObject* npc) const
{
    return npc && npc->CanAct() && IsNear(*npc, Reach) && GetMainPlayer().CanAct();
}

bool NpcVisit::Begin(uint32_t npc)
{
    // First of all, so that a Begin that fails leaves no visit behind, not even the former one.
    Finish();
    const GameObject* found = GameObjectManager::Instance().FindObject(npc);
    if (!CanStayWith(found))
    {
        return false;
    }
    Npc = ObjectRef(found);
    MapManager::Instance().AddListener(this);
    GameObjectPropertyManager::Instance().AddListener(this);
    return true;
}

void NpcVisit::Finish()
{
    Npc = {};
    StopListening();
}

uint32_t NpcVisit::GetNpc() const
{
    const GameObject* npc = Npc.Find();
    return npc ? npc->GetId() : 0;
}

void NpcVisit::OnObjectRemoved(uint32_t object)
{
    const GameObject* npc = Npc.Find();
    // The visit also ends when the reference finds nothing any more, whichever object this notice
    // is about.
    if (!npc || npc->GetId() == object)
    {
        Break();
    }
}

void NpcVisit::Check()
{
    if (!CanStayWith(Npc.Find()))
    {
        Break();
    }
}

void NpcVisit::Break()
{
    const std::function<void()> end = End; // the visit may be over with the call
    // Comes before the call: if that begins another visit, a Finish after it would wipe out the
    // new one.
    Finish();
    end();
}
