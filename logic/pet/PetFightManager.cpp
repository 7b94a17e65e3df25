/*
 * Gives the main pet a target and lets it use its skills on it in turn. Attack() sets a target
 * only while none is found, the player's own skills replace it in the mode Attacks, and SlowTick()
 * does the fighting. The target is kept as a reference and looked up at each use, as it may vanish
 * in between.
 */
#include "logic/pet/PetFightManager.h"

#include "logic/pet/PetSkillManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/world/object/GameObjectManager.h"

void PetFightManager::SetUp()
{
    SkillMgr::Instance().AddListener(this);
}

void PetFightManager::SetPetMode(PetMode mode)
{
    Mode = mode;
    Target = {};
}

void PetFightManager::Attack(const GameObject& target)
{
    if (!Target.Find())
    {
        Target = ObjectRef(&target);
    }
}

uint32_t PetFightManager::GetTargetObjectId() const
{
    const GameObject* target = Target.Find();
    return target ? target->GetId() : 0;
}

// A target that is only healed is no enemy.
void PetFightManager::OnSkillCast(GameObject& caster, uint16_t skill, std::span<const uint32_t> targets)
{
    const std::optional<SkillConfig> config = SkillMgr::Instance().GetSkillConfig(skill, 1);
    const bool leads = caster.GetType() == GameObjectType::Player && Mode == PetMode::Attacks;
    if (!leads || !config || config->Style || targets.empty())
    {
        return;
    }
    const GameObject* target = GameObjectManager::Instance().FindObject(targets.front());
    if (target && target != &caster && target->GetType() != GameObjectType::Pet)
    {
        Target = ObjectRef(target);
    }
}

void PetFightManager::SlowTick()
{
    constexpr int32_t interval = 200;
    GameObject* target = Target.Find();
    const PetData* pet = PetSysManager::Instance().GetMainPet();
    // Comes before the pause, so a dead target is let go at the next tick even while the pet
    // waits.
    if (!target || !pet || target->GetHP() == 0)
    {
        Target = {};
        return;
    }
    if (!Pause.IsTimeUp())
    {
        return;
    }
    Pause.Start(interval);
    for (size_t i = 0; i < pet->Skills.size(); ++i)
    {
        // Next outlives the call, so the turn goes on where it stopped: with 4 skills and Next at
        // 6, slots 2, 3, 0 and 1 are tried.
        const size_t index = Next++ % pet->Skills.size();
        const PetSkill& skill = pet->Skills[index];
        const std::optional<SkillConfig> config = SkillMgr::Instance().GetSkillConfig(skill.Id, skill.Level);
        if (skill.IsFilled && !skill.IsOnlyOnDemand && config && config->Auto)
        {
            PetSkillManager::Instance().UseSkill(index, target, false);
            return;
        }
    }
}
