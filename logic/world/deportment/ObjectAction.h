#pragma once

#include <cstdint>
#include <optional>

// The actions of figures, by the numbers of their animations.
enum class ObjectAction : uint32_t
{
    Walk,
    Idle,
    Idle2, // now and then while standing
    Dead,
    Relive,
    PreAttack, // stands ready to fight
    Attack,
    Attack3,
    Attack2,
    Attack4,
    Stall,
    LevelUp,
    Intonate,
    PetMoveSit,
    PetIdleSit,
    EHWalk,
    EHIdle,
    EHPreAttack,
    WalkAttack,
    WalkAttack2,
    WalkAttack3,
    Collect,
    Passive, // is hit
    Spell,
    Spell2,
    StatusSpell,
    StatusSpell2,
    Jump,
    WalkJump = 30
};

// For numbers from tables and records; nothing for one that is no action.
inline std::optional<ObjectAction> FindAction(uint32_t number)
{
    const bool exists = number <= uint32_t(ObjectAction::Jump) || number == uint32_t(ObjectAction::WalkJump);
    return exists ? std::optional(ObjectAction(number)) : std::nullopt;
}
