#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/service/WorkService.h"
#include "logic/skill/SkillUse.h"
#include "logic/world/object/PetData.h"
#include "records/PetRecords.h"

// The skills of the player's pets. A trainer teaches them from books, and protects one of each pet from being replaced.
class PetSkillManager final : public WorkService, public Singleton<PetSkillManager>
{
public:
    static constexpr int32_t Learning = 0, Locking = 1; // his windows, and the slot that each has

    PetSkillManager();

    void SetUp() override;

    // Null for an empty place and a pet that is not his. The first place holds what a pet is born with.
    const PetSkill* FindSkill(uint32_t pet, size_t index) const;

    const char* Check(const Thing& thing, int32_t slot) const override;
    // The player reads why not.
    void RequestLearn(uint32_t pet);
    void RequestLock(uint32_t pet, size_t index);

    // By the pet that is out. Without a target, the selected one is meant. An order of the player leads it into a
    // fight, and he reads why not.
    SkillUse UseSkill(size_t index, GameObject* target, bool isOrder);
    // How much is left until then: from 1, which is all, to 0.
    static float GetCoolDown(const PetSkill& skill);

private:
    const char* CheckLearn(const PetData* pet) const;
    const char* CheckLock(const PetData* pet, size_t index) const;
    void OnSkillChanged(const PetSkillChange& change);
    void OnSkillLocked(const PetSkillLocked& locked);

    CMSTimer RequestPause; // of what it does by itself
};
