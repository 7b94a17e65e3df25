#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/object/ObjectRef.h"

enum class PetMode : uint8_t
{
    Attacks = 1, // whom the player attacks
    Waits = 2    // for orders
};

// The pet that is out fights by itself: one after the other, it uses the skills that it may.
class PetFightManager final : public GameManager, public ISkillEvent, public Singleton<PetFightManager>
{
public:
    void SetUp() override;
    void SlowTick() override;

    PetMode GetPetMode() const { return Mode; }
    void SetPetMode(PetMode mode); // which also ends its fight
    // Until that one falls. It goes on with whom it fights already.
    void Attack(const GameObject& target);
    uint32_t GetTargetObjectId() const; // 0 while it does not fight

private:
    void OnSkillCast(GameObject& caster, uint16_t skill, std::span<const uint32_t> targets) override;

    PetMode Mode = PetMode::Attacks;
    ObjectRef Target;
    size_t Next = 0; // of its skills
    CMSTimer Pause;
};
