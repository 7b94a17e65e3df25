#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/map/IMapEvent.h"

class NPC;

// The NPC that the player has selected turns to him while he is near, and greets him when he clicks it again. Others
// may have a word for him when he comes by.
class NPCDeportmentMgr final : public GameManager,
                               public IMapEvent,
                               public TargetGameObjectEvent,
                               public Singleton<NPCDeportmentMgr>
{
public:
    void SetUp() override;

private:
    void OnMainPlayerStep() override;
    void OnTargetChanged() override { Attend(); }
    void OnTargetClickedAgain() override;

    // Null when no NPC is selected, or it is too far away.
    NPC* Attend();

    ObjectRef Attentive; // the NPC that looks at the player
};
