/*
 * Ties the player to one NPC for as long as he can talk to him. Begin takes the NPC and starts
 * listening; OnObjectRemoved and Check end the visit through Break, which calls End, whereas a
 * plain Finish does not.
 */
#include "logic/quest/NpcVisit.h"

#include "logic/object/GameObjectManager.h"
#include "logic/world/MapManager.h"

static bool CanStayWith(const GameObject* npc)
{
    return npc && IsInTalkReach(*npc) && GetMainPlayer().CanAct();
}

bool IsInTalkReach(const GameObject& npc)
{
    return GetGroundDistance(npc, GetMainPlayer()) <= NpcVisit::Reach;
}

bool NpcVisit::Begin(uint32_t npc)
{
    // A visit still under way is dropped without a call of End, even if the new one then fails.
    Finish();
    const NPC* found = GameObjectManager::Instance().FindNPC(npc);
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
    // Comes before the call, so that a visit which the callback begins is not wiped out again.
    Finish();
    end();
}
