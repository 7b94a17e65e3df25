#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/skill/AttackRepetition.h"
#include "logic/skill/LearnedSkills.h"
#include "logic/skill/SkillDescription.h"
#include "logic/skill/SkillLessons.h"
#include "logic/skill/SkillUse.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "records/SkillRecords.h"

class ISkillEvent : public virtual ListenerBase
{
public:
    // The player has it at that level now; with 0, no longer.
    virtual void OnSkillLearned(uint16_t /*skill*/, uint8_t /*level*/) {}
    // Somebody's skill has met its targets.
    virtual void OnSkillCast(GameObject& /*caster*/, uint16_t /*skill*/, std::span<const uint32_t> /*targets*/) {}

protected:
    ~ISkillEvent() = default;
};

// May forbid the player a skill: peaceful maps, an open stall.
class ISkillPrechecker : public virtual ListenerBase
{
public:
    virtual bool IsForbidden(uint16_t skill, uint8_t level) const = 0;

protected:
    ~ISkillPrechecker() = default;
};

// How the player uses the skills that he has, and what is seen of those that others use around him. LearnedSkills knows
// which he has, and SkillLessons how he gets to their next levels.
class SkillMgr final : public GameManager,
                       public RecordReceiver,
                       public TargetGameObjectEvent,
                       public Singleton<SkillMgr>
{
public:
    void SetUp() override;
    void Step() override;

    void AddListener(ISkillEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(ISkillEvent* listener) { Listeners.Remove(listener); }
    void AddPrechecker(ISkillPrechecker* checker) { Precheckers.Add(checker); }

    // The tables. A level that a skill does not have gives nothing.
    std::optional<SkillConfig> GetSkillConfig(uint16_t skill, uint8_t level) const { return Skills.Get(skill, level); }
    std::optional<SkillConfig> GetLearnedSkillConfig(uint16_t skill) const
    {
        return Skills.Get(skill, GetSkillLevel(skill));
    }
    const SpecialSkill* FindSpecialSkill(uint16_t skill) const; // only of those that the player has
    // Of either kind.
    const VirtualSkill* FindSkillConfig(uint16_t skill, uint8_t level) const;
    const std::u16string& GetSkillName(uint16_t skill) const { return Descriptions.Find(skill).Name; }
    std::u16string FormatSkillDescription(uint16_t skill, uint8_t level) const;

    // Those of the player's calling, learned or not, in the order in which he sees them.
    const std::vector<uint16_t>& GetClassSkills() const;
    // The plain attack of the player, and whether a skill is that of any calling.
    uint16_t GetAttackSkillId() const;
    bool IsClassAttackSkill(uint16_t skill) const { return Skills.IsAttackSkill(skill); }

    // 0 for one that he does not have. Special ones are at level 1.
    uint8_t GetSkillLevel(uint16_t skill) const { return Learned.GetLevel(skill); }
    const std::set<uint16_t>& GetSpecialSkillIds() const { return Learned.GetSpecial(); }

    // The source has to stay until it has taken its skills back. False for a skill that the player has from another
    // one.
    bool AddLearnedSkill(uint16_t skill, uint8_t level, const ISkillSource& source)
    {
        return Learned.Add(skill, level, source);
    }
    void RemoveSkillsOfSource(const ISkillSource& source) { Learned.RemoveSource(source); }
    void AddSpecialSkill(uint16_t skill) { Learned.AddSpecial(skill); }
    // By himself.
    bool Learn(uint16_t skill, uint8_t level) { return Learned.Learn(skill, level); }

    // While another activity holds a key in it, the player cannot use the skill.
    BehaviorMutexList& GetSkillBlockList(uint16_t skill) { return BlockLists[skill]; }
    // How much is left until he can use it again: from 1, which is all, to 0.
    float GetSkillCDFraction(uint16_t skill, uint8_t level) const;

    // Asks the server. A second one within 200 ms is left out.
    SkillUse UseSkill(uint16_t skill, const SkillAim& aim);

    SkillLevelUp CanLevelUp(uint16_t skill) const { return Lessons.Check(skill); }
    SkillLevelUp RequestLevelUp(uint16_t skill, bool isTold) { return Lessons.Request(skill, isTold); }

private:
    void OnTargetClickedAgain() override;

    void OnSkillUpdate(const SkillUpdate& update) { Learn(update.Player, update.Skills); }
    void OnSkillList(const SkillList& list);
    void OnLevelGained(const SkillLevelGained& gained) { Lessons.Take(gained.Skill); }
    void OnStart(const SkillStart& start);
    void OnCast(const SkillCast& cast);
    void OnHitReport(const HitReport& report);

    void Learn(uint32_t player, std::span<const KnownSkill> skills);

    SkillUse TryToUse(uint16_t skill, const SkillAim& aim);
    SkillUse UseSpecialSkill(const SpecialSkill& skill);
    SkillUse Check(const SkillAim& aim, SkillRequest& request);
    SkillUse CheckWorn(SkillRequest& request) const;
    SkillUse CheckTime(const SkillRequest& request) const;
    void Send(const SkillRequest& request);

    SkillTable Skills;
    SkillDescriptionTable Descriptions;
    LearnedSkills Learned{[this](uint16_t skill, uint8_t level)
                          { Listeners.Notify([=](ISkillEvent& listener) { listener.OnSkillLearned(skill, level); }); }};
    SkillLessons Lessons;
    std::map<uint16_t, BehaviorMutexList> BlockLists;
    CMSTimer RequestPause;
    AttackRepetition Attack;

    Register<ISkillEvent> Listeners;
    Register<ISkillPrechecker> Precheckers;
};
