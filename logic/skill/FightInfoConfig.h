#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/skill/SkillHit.h"

class GameObject;

// How a hit is written over the head of whom it meets.
class FightInfoConfig final : public GameManager, public Singleton<FightInfoConfig>
{
public:
    // The attacker may have left already.
    void ShowHit(const GameObject* /*attacker*/, const GameObject& /*target*/, const SkillHit& /*hit*/) const {}
};
