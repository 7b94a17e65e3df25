#include "logic/quest/NpcVisit.h"

#include "logic/object/GameObjectManager.h"
#include "logic/world/MapManager.h"

#include <algorithm>

bool IsInTalkReach(const GameObject& npc)
{
    return GetGroundDistance(npc, GameObjectManager::Instance().GetMainPlayer()) <= NpcVisit::Reach;
}

bool NpcVisit::Begin(uint32_t npc)
{
    Finish();
    const NPC* found = GameObjectManager::Instance().FindNPC(npc);
    if (!found || !IsInTalkReach(*found))
    {
        return false;
    }
    Npc = ObjectRef(found);
    MapManager::Instance().AddListener(this);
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

void NpcVisit::OnMainPlayerStep()
{
    const GameObject* npc = Npc.Find();
    if (!npc || !IsInTalkReach(*npc))
    {
        Break();
    }
}

void NpcVisit::OnObjectSteps(std::span<const uint32_t> objects)
{
    const GameObject* npc = Npc.Find();
    if (!npc || std::ranges::find(objects, npc->GetId()) != objects.end())
    {
        OnMainPlayerStep();
    }
}

void NpcVisit::Break()
{
    const std::function<void()> end = End; // the visit may be over with the call
    Finish();
    end();
}
