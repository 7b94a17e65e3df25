#pragma once

#include "logic/world/effect/SkillHit.h"
#include "records/ReadPlace.h"

#include <vector>

// A hit as the server tells it.
struct ReceivedHit : SkillHit
{
    uint8_t Manifest; // which of the skill's ways to look shows it
};

// Somebody uses a skill.
struct SkillCast
{
    uint32_t Caster;
    std::vector<uint32_t> Targets;
    uint16_t Skill;
    uint8_t Level;
    glm::vec2 Place;
    std::vector<ReceivedHit> Hits;
};

struct SkillCastNotice : SkillCast
{
    static constexpr uint16_t Identifier = 21000;
    explicit SkillCastNotice(ByteReader& reader);
    bool TakesEffect; // else it begins
};

struct SkillEffectNotice : SkillCast
{
    static constexpr uint16_t Identifier = 21006;
    explicit SkillEffectNotice(ByteReader& reader);
};

// Hits without a skill that is seen.
struct HitReport
{
    static constexpr uint16_t Identifier = 21007;
    explicit HitReport(ByteReader& reader);
    uint32_t Attacker;
    uint16_t Skill;
    std::vector<ReceivedHit> Hits;
};

// Skills of the player.
struct SkillNotice
{
    struct Entry
    {
        uint16_t Skill;
        uint8_t Level;
        uint16_t CoolDown; // seconds that are left of it
    };
    explicit SkillNotice(ByteReader& reader);
    uint32_t Player;
    std::vector<Entry> Skills;
};
struct SkillUpdate : SkillNotice // some of them
{
    static constexpr uint16_t Identifier = 21001;
    using SkillNotice::SkillNotice;
};
struct SkillList : SkillNotice // all
{
    static constexpr uint16_t Identifier = 21003;
    using SkillNotice::SkillNotice;
};

// The player has learned one more level of a skill. His own request has the same number.
struct SkillLevelGained
{
    static constexpr uint16_t Identifier = 21014;
    explicit SkillLevelGained(ByteReader& reader)
    {
        reader.Skip(4);
        Skill = reader.Read<uint16_t>();
    }
    uint16_t Skill;
};
