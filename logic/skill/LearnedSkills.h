#pragma once

#include "logic/skill/SkillUse.h"

#include <functional>
#include <map>
#include <set>

// Where the player has skills from. It says whether he can use one of them now, and takes its own back.
class ISkillSource
{
public:
    virtual SkillUse CheckUse(uint16_t skill) const = 0; // Sent: he can

protected:
    ~ISkillSource() = default;
};

// The source of those that he has learned himself.
class LearnSkillSource final : public ISkillSource
{
    SkillUse CheckUse(uint16_t skill) const override;
};

// The skills that the player has: those from sources, each from one, and the special ones, which come with his level.
class LearnedSkills
{
public:
    // Is told of each that is at another level now; with 0, he no longer has it.
    using Notice = std::function<void(uint16_t skill, uint8_t level)>;
    explicit LearnedSkills(Notice changed) : Changed(std::move(changed)) {}

    // 0 for one that he does not have. Special ones are at level 1.
    uint8_t GetLevel(uint16_t skill) const;
    // As the source of a skill that he has says.
    SkillUse CheckUse(uint16_t skill) const { return Skills.at(skill).Source->CheckUse(skill); }
    const std::set<uint16_t>& GetSpecial() const { return Special; }

    // False for a skill that he has from another source.
    bool Add(uint16_t skill, uint8_t level, const ISkillSource& source);
    bool Learn(uint16_t skill, uint8_t level) { return Add(skill, level, Lessons); }
    void AddSpecial(uint16_t skill);
    void RemoveSource(const ISkillSource& source) { Forget(source, {}); }
    // He has learned no others.
    void KeepLearned(const std::set<uint16_t>& skills) { Forget(Lessons, skills); }

private:
    struct Skill
    {
        uint8_t Level;
        const ISkillSource* Source;
    };
    // All of the source but these.
    void Forget(const ISkillSource& source, const std::set<uint16_t>& kept);

    const Notice Changed;
    const LearnSkillSource Lessons;
    std::map<uint16_t, Skill> Skills;
    std::set<uint16_t> Special;
};
