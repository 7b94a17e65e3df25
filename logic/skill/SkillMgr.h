#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <glm/vec2.hpp>
#include <optional>
#include <span>

class GameObject;

// How a use of a skill ends. The numbers are those of the texts "Skill_2", "Skill_3" …
enum class SkillUse : uint8_t
{
    Sent = 0,
    WalksCloser = 1, // the player goes there, and uses it then
    NotEnoughMP = 2,
    Chants = 3,
    CoolsDown = 4,
    TooFar = 5,
    NeedsTarget = 6,
    Dead = 7,
    WrongTarget = 8,
    CannotUseSkills = 9, // a status forbids it
    NotEnoughSP = 10,
    Vetoed = 11,
    LevelTooLow = 12,
    Blocked = 13, // by what he is doing
    Unknown = 255
};

// What a skill is meant for.
struct SkillAim
{
    GameObject* Target = nullptr;        // null: the selected one
    std::optional<glm::vec2> Place = {}; // of one that meets an area [the ground under the cursor]
    bool IsAtTarget = false;             // the area is where the target is
    bool WalksCloser = false;            // when it is out of reach
    bool IsTold = false;                 // the player reads why not
};

class ISkillEvent : public virtual ListenerBase
{
public:
    virtual void OnSkillLearned(uint16_t /*skill*/, uint8_t /*level*/) {} // at a new level, too
    virtual void OnSkillRemoved(uint16_t /*skill*/) {}
    virtual void OnLevelUpResult(uint32_t /*result*/, uint16_t /*skill*/) {}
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

// What the player has learned, and all skills that are used around him.
class SkillMgr final : public GameManager, public RecordReceiver, public Singleton<SkillMgr>
{
public:
    void AddListener(ISkillEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(ISkillEvent* listener) { Listeners.Remove(listener); }
    void AddPrechecker(ISkillPrechecker* checker) { Precheckers.Add(checker); }

    SkillUse UseSkill(uint16_t /*skill*/, const SkillAim& /*aim*/) { return SkillUse::Unknown; }

private:
    Register<ISkillEvent> Listeners;
    Register<ISkillPrechecker> Precheckers;
};
