/*
 * Decides which NPC looks at the player. Steps, a changed target and a second click all lead to
 * Attend, which compares the NPC it has remembered with the one selected now.
 */
#include "logic/world/object/NPCDeportmentMgr.h"

#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"

void NPCDeportmentMgr::SetUp()
{
    MapManager::Instance().AddListener(this);
    TargetGameObjectManager::Instance().AddListener(this);
}

void NPCDeportmentMgr::OnMainPlayerStep()
{
    Attend();
    GameObjectManager::Instance().ForEach(GameObjectType::NPC,
                                          [](GameObject& npc) { static_cast<NPC&>(npc).Notice(GetMainPlayer()); });
}

void NPCDeportmentMgr::OnTargetClickedAgain()
{
    if (NPC* npc = Attend())
    {
        npc->Greet();
    }
}

NPC* NPCDeportmentMgr::Attend()
{
    constexpr float near = 10;
    const Player& player = GetMainPlayer();
    // Null for no target and for one that is not an NPC.
    NPC* npc = dynamic_cast<NPC*>(TargetGameObjectManager::Instance().GetTargetObject());
    if (npc && GetGroundDistance(*npc, player) > near)
    {
        npc = nullptr;
    }
    // Only NPCs are ever stored here, which is what allows the static cast. Find gives null if the
    // last one has left meanwhile.
    auto* before = static_cast<NPC*>(std::exchange(Attentive, ObjectRef(npc)).Find());
    // An NPC that stays selected must not be turned away first.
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
