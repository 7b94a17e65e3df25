#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/IMapEvent.h"
#include "logic/world/TargetGameObjectManager.h"

class NPC;

// The NPC that the player has selected turns to him while he is near, and greets him when he clicks it again.
class NPCDeportmentMgr final : public GameManager,
                               public IMapEvent,
                               public TargetGameObjectEvent,
                               public Singleton<NPCDeportmentMgr>
{
public:
    void SetUp() override;

private:
    void OnMainPlayerStep() override;
    void OnTargetSelected(GameObject& target) override { Attend(&target); }
    void OnTargetClickedAgain(GameObject& target) override;
    void OnTargetCleared() override { Attend(nullptr); }

    // Null when no NPC is meant, or it is too far away.
    NPC* Attend(GameObject* target);

    uint32_t Attentive = 0; // the NPC that looks at the player
};
