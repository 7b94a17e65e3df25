#pragma once

#include "logic/skill/SkillConfig.h"

#include <glm/vec2.hpp>

class GameObject;
class Pet;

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
    Dead = 7, // the player or his target
    WrongTarget = 8,
    CannotUseSkills = 9, // a status forbids it
    NotEnoughSP = 10,
    Vetoed = 11,
    LevelTooLow = 12,
    Blocked = 13, // by what he is doing
    Unknown = 255
};

// The target of a skill, as the player means it.
struct SkillAim
{
    GameObject* Target = nullptr;        // null: the selected one
    std::optional<glm::vec2> Place = {}; // of one that meets an area, while nobody is selected [below the cursor]
    bool IsAtTarget = false;             // without a selected one, the area is where the player is
    bool WalksCloser = false;            // when it is out of reach
    bool IsTold = false;                 // the player reads why not
};

// A use of a skill that the server is asked for.
struct SkillRequest
{
    uint16_t Skill;
    uint8_t Level = 0;
    GameObject* Target = nullptr;
    glm::vec2 Place{};
};

// Reasons against a use: of several the first, and Sent for none. The target and its place stand in the
// request then.

// Whether the player and his target are fit for it. One that is not for the target may be for himself.
SkillUse CheckPlayer(const SkillConfig& skill, SkillRequest& request);
// Whether it reaches so far, or he can walk closer.
SkillUse CheckReach(const SkillConfig& skill, const SkillAim& aim, SkillRequest& request);

// Both for the player's pet. Without a target, the selected one is meant.
SkillUse CheckPet(const SkillConfig& skill, Pet& pet, SkillRequest& request);

// Where an object is for skills.
glm::vec2 GetSkillPlace(const GameObject& object);
