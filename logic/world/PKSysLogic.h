#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>

class GameObject;

// The rules of fights between players.
class PKSysLogic final : public GameManager, public Singleton<PKSysLogic>
{
public:
    // The one rule for all who ask whom the player may fight: cursor, target, ring, cycling and skills.
    bool CanAttack(const GameObject& object) const { return !IsFriendly(object); }
    bool IsFriendly(const GameObject& object) const;

    // Of a player's or pet's name, with alpha; 0 for others.
    uint32_t GetNameColor(const GameObject& object) const;
};
