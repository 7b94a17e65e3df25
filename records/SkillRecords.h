#pragma once

#include "records/WorldRecords.h"

#include <vector>

enum class HitKind : uint8_t
{
    Critical,
    Normal,
    Missed,
    Immune
};

// A blow or spell has met somebody.
struct HitRecord
{
    void Pass(auto& fields) { fields(Manifest, Target, What, Unused{1}, DamageType, Value, Dies); }

    uint8_t Manifest = 0; // which of the skill's ways to look shows it
    uint32_t Target = 0;
    HitKind What{};
    uint8_t DamageType = 0;
    int32_t Value = 0; // lost; below 0 it is gained
    bool Dies = false; // of it
};

// Somebody begins to chant for a skill, or uses one at once.
struct SkillStart
{
    static constexpr uint16_t Identifier = 21000;
    void Pass(auto& fields) { fields(Caster, Target, Skill, Level, TakesEffect, Unused{8}, As::Ground{Place}); }

    uint32_t Caster = 0, Target = 0;
    uint16_t Skill = 0;
    uint8_t Level = 0;
    bool TakesEffect = false;
    glm::vec2 Place{}; // that it is for
};

// A skill takes effect.
struct SkillCast
{
    static constexpr uint16_t Identifier = 21006;
    static constexpr size_t MostTargets = 5;
    void Pass(auto& fields)
    {
        fields(Caster, As::Count<uint8_t>(Targets, MostTargets));
        const size_t count = Targets.size();
        Targets.resize(MostTargets); // all have their places
        fields(Targets);
        Targets.resize(count);
        fields(Skill, Level, As::Ground{Place}, As::Count<uint8_t>(Hits), Hits);
    }

    uint32_t Caster = 0;
    std::vector<uint32_t> Targets{};
    uint16_t Skill = 0;
    uint8_t Level = 0;
    glm::vec2 Place{}; // that it is for
    std::vector<HitRecord> Hits{};
};

// Hits without a skill that is seen.
struct HitReport
{
    static constexpr uint16_t Identifier = 21007;
    void Pass(auto& fields) { fields(Attacker, Skill, As::Count<uint8_t>(Hits), Hits); }

    uint32_t Attacker = 0;
    uint16_t Skill = 0;
    std::vector<HitRecord> Hits{};
};

// Skills of the player.
struct KnownSkill
{
    void Pass(auto& fields) { fields(Skill, Level, CoolDown); }

    uint16_t Skill = 0;
    uint8_t Level = 0;
    uint16_t CoolDown = 0; // seconds that are left of it
};
template <uint16_t Number>
struct SkillNotice
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Player, As::Count<uint16_t>(Skills), Skills); }

    uint32_t Player = 0;
    std::vector<KnownSkill> Skills{};
};
using SkillUpdate = SkillNotice<21001>; // some of them
using SkillList = SkillNotice<21003>;   // all

// The player has learned one more level of a skill.
struct SkillLevelGained
{
    static constexpr uint16_t Identifier = 21014;
    void Pass(auto& fields) { fields(Skill); }

    uint16_t Skill = 0;
};

// Somebody's chant is broken off.
using ChantBreak = ObjectNotice<21009>;

// Requests of the player.
struct UseSkillRequest
{
    static constexpr uint16_t Identifier = 21000;
    static constexpr uint32_t Nobody = UINT32_MAX;
    void Pass(auto& fields)
    {
        fields(As::OwnObject(Player), As::Object(Target, {Nobody}), As::Skill(Skill), As::Between(Level, 1, 100),
               Unused{1}, As::Ground{Place}, As::Ground{Aim});
    }

    uint32_t Player = 0, Target = Nobody;
    uint16_t Skill = 0;
    uint8_t Level = 0;
    glm::vec2 Place{}, Aim{}; // where he is, and what it is for
};

struct BreakChantRequest
{
    static constexpr uint16_t Identifier = 21009;
    void Pass(auto& fields) { fields(As::OwnObject(Player)); }

    uint32_t Player = 0;
};

struct LearnSkillRequest
{
    static constexpr uint16_t Identifier = 21014;
    void Pass(auto& fields) { fields(As::Skill(Skill)); }

    uint16_t Skill = 0;
};

// One of those that the server alone performs, such as the way home.
struct SpecialSkillRequest
{
    static constexpr uint16_t Identifier = 21015;
    void Pass(auto& fields) { fields(As::Between(Skill, 5000, 5004), Unused{6}); }

    uint16_t Skill = 0;
};
