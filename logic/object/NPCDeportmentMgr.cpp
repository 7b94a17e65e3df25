/*
 * Keeps at most one NPC turned to the player. Selection, a second click, clearing and the player's
 * steps go through Attend(), which compares the NPC meant now with the one before.
 */
#include "logic/object/NPCDeportmentMgr.h"

#include "logic/object/GameObjectManager.h"
#include "logic/world/MapManager.h"

void NPCDeportmentMgr::SetUp()
{
    MapManager::Instance().AddListener(this);
    TargetGameObjectManager::Instance().AddListener(this);
}

void NPCDeportmentMgr::OnMainPlayerStep()
{
    Attend(TargetGameObjectManager::Instance().GetTargetObject());
}

void NPCDeportmentMgr::OnTargetClickedAgain(GameObject& target)
{
    if (NPC* npc = Attend(&target))
    {
        npc->Greet();
    }
}

NPC* NPCDeportmentMgr::Attend(GameObject* target)
{
    constexpr float near = 10;
    GameObjectManager& objects = GameObjectManager::Instance();
    const Player& player = objects.GetMainPlayer();
    NPC* npc = dynamic_cast<NPC*>(target);
    if (npc && GetGroundDistance(*npc, player) > near)
    {
        npc = nullptr;
    }
    // Kept by id, since the NPC may be gone by now. Out of range stores 0, and a step back into
    // range turns it again.
    NPC* before = objects.FindNPC(std::exchange(Attentive, npc ? npc->GetId() : 0));
    if (before && before != npc)
    {
        before->LookAhead();
    }
    if (npc)
    {
        npc->LookAt(player);
    }
    return npc;
}
