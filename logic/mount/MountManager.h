#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

class GameObject;

// The player gets on and off his mount by a skill. Scripts ask for it as Mount.CallMount().
class MountManager final : public GameManager, public Singleton<MountManager>
{
public:
    void SetUp() override;

    void CallMount();
    // Whoever dies in the saddle rides no more.
    static void OnObjectDead(const GameObject& object);
};
