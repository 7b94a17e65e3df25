#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"

#include <map>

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

// The next levels of the player's skills: what they cost him, and what he has asked for.
class SkillLessons
{
public:
    SkillLevelUp Check(uint16_t skill) const;
    // Asks the server when it is allowed; else the player may read why not.
    SkillLevelUp Request(uint16_t skill, bool isTold);
    // The server has granted it. He pays with experience, and reads what he has learned.
    void Take(uint16_t skill);

private:
    struct Wish
    {
        uint8_t Level = 0;
        CMSTimer Pause;
    };
    std::map<uint16_t, Wish> Wishes; // for the next levels of skills, without an answer so far
};
