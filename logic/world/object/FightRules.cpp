/*
 * Keeps the rules in force and answers from them; without rules everybody is friendly, so nobody
 * can be attacked.
 */
#include "logic/world/object/FightRules.h"

#include "logic/world/object/GameObject.h"

namespace
{
const IFightRules* Current = nullptr;
}

void SetFightRules(const IFightRules* rules)
{
    // Not owned: the rules must stay alive until others or null replace them.
    Current = rules;
}

bool IsFriendly(const GameObject& object)
{
    return !Current || Current->IsFriendly(object);
}

bool CanAttack(const GameObject& object)
{
    return object.GetHP() != 0 && !IsFriendly(object);
}
