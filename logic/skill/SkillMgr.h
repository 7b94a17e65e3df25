#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/skill/SkillDescription.h"
#include "logic/skill/SkillRecords.h"
#include "logic/skill/SkillUse.h"
#include "logic/world/control/TargetGameObjectManager.h"

#include <set>

// Whether the player can learn a skill, or its next level. The numbers are those of the texts "Learn_1", "Learn_2" …
enum class SkillLevelUp : uint8_t
{
    Allowed = 0,
    LevelTooLow = 1,
    NeedsOtherSkill = 2,
    NotEnoughMoney = 3,
    NotEnoughExp = 4,
    NeedsThing = 5,
    NoMoreLevels = 6,
    PlainAttack = 7,
    NotAllowed = 8
};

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

// Where the player has skills from. It says whether he can use one of them now, and takes its own back.
class ISkillSource
{
public:
    virtual SkillUse CheckUse(uint16_t skill) const = 0; // Sent: he can

protected:
    ~ISkillSource() = default;
};

// What he has learned himself.
class LearnSkillSource final : public ISkillSource
{
    SkillUse CheckUse(uint16_t skill) const override;
};

// The skills that the player has, and how he uses them. It also tells of those that others use around him.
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
    uint8_t GetSkillLevel(uint16_t skill) const;
    const std::set<uint16_t>& GetSpecialSkillIds() const { return SpecialSkills; }

    // The source has to stay until it has taken its skills back. False for a skill that the player has from another
    // one.
    bool AddLearnedSkill(uint16_t skill, uint8_t level, const ISkillSource& source);
    void RemoveSkillsOfSource(const ISkillSource& source);
    void AddSpecialSkill(uint16_t skill);

    // While another activity holds a key in it, the player cannot use the skill.
    BehaviorMutexList& GetSkillBlockList(uint16_t skill) { return BlockLists[skill]; }
    // How much is left until he can use it again: from 1, which is all, to 0.
    float GetSkillCDFraction(uint16_t skill, uint8_t level) const;

    // Asks the server. A second one within 200 ms is left out.
    SkillUse UseSkill(uint16_t skill, const SkillAim& aim);

    SkillLevelUp CanLevelUp(uint16_t skill) const;
    // Asks the server when it is allowed; else the player may read why not. Until the server has answered, or for some
    // seconds, another wish for the same skill is left out: it would cost him one more level.
    SkillLevelUp RequestLevelUp(uint16_t skill, bool isTold);

private:
    struct LearnedSkill
    {
        uint8_t Level;
        const ISkillSource* Source;
    };

    void OnTargetClickedAgain() override;

    void OnSkillUpdate(const SkillUpdate& update) { Learn(update); }
    void OnSkillList(const SkillList& list);
    void OnLevelGained(const SkillLevelGained& gained);
    void OnCastNotice(const SkillCastNotice& notice);
    void OnEffectNotice(const SkillEffectNotice& notice) { TakeEffect(notice); }
    void OnHitReport(const HitReport& report);

    void Learn(const SkillNotice& notice);
    template <typename Condition>
    void Forget(Condition condition);

    SkillUse TryToUse(uint16_t skill, const SkillAim& aim);
    SkillUse UseSpecialSkill(const SpecialSkill& skill);
    SkillUse Check(const SkillAim& aim, SkillRequest& request);
    SkillUse CheckWorn(SkillRequest& request) const;
    SkillUse CheckTime(const SkillRequest& request) const;
    void Send(const SkillRequest& request);

    void TakeEffect(const SkillCast& cast);

    SkillTable Skills;
    SkillDescriptionTable Descriptions;
    LearnSkillSource Lessons;
    std::map<uint16_t, LearnedSkill> Learned;
    std::set<uint16_t> SpecialSkills; // that he has
    std::map<uint16_t, BehaviorMutexList> BlockLists;
    struct Wish
    {
        uint8_t Level = 0;
        CMSTimer Pause;
    };
    std::map<uint16_t, Wish> Wishes; // for the next levels of skills, without an answer so far

    CMSTimer RequestPause;
    // The plain attack goes on by itself.
    bool AttackPending = false;
    CMSTimer AttackPause;
    ObjectRef AttackTarget;

    Register<ISkillEvent> Listeners;
    Register<ISkillPrechecker> Precheckers;
};
