#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/ObjectAction.h"

class GameObject;

// The light that a player's weapon leaves with some of his actions.
class SwordLightingConfig final : public GameManager, public Singleton<SwordLightingConfig>
{
public:
    void Play(const GameObject& /*player*/, ObjectAction /*action*/) const {}
};
