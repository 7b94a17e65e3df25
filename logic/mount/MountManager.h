#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/GameObjectDeadHandler.h"

// The player gets on and off his mount by a skill. Scripts ask for it as Mount.CallMount().
class MountManager final : public GameManager, public IDeathEvent, public Singleton<MountManager>
{
public:
    void SetUp() override;

    void CallMount();

private:
    // A player who dies in the saddle rides no more.
    void OnObjectDead(const GameObject& object) override;
};
