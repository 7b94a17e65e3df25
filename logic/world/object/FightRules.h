#pragma once

class GameObject;

// Tells friend from foe. PKSysLogic does so, from the modes, teams and guilds of the players.
class IFightRules
{
public:
    virtual bool IsFriendly(const GameObject& object) const = 0; // also the dead

protected:
    ~IFightRules() = default;
};
// Null: they have ended, and nobody fights.
void SetFightRules(const IFightRules* rules);

bool IsFriendly(const GameObject& object);
// The one rule for all who ask whom the player may fight: cursor, target, ring, cycling and skills. Nobody fights the
// dead.
bool CanAttack(const GameObject& object);
