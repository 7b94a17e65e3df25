#pragma once

#include "gui/draw/GUIRect.h"

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

class XMLBase;

// The values that all skills have.
struct VirtualSkill
{
    uint16_t Id = 0;
    std::string IconFile;
    std::array<uint16_t, 2> IconPos{}, IconSize{}; // in it
    UI::GUIRect GetIconRect() const
    {
        return UI::GUIRect::FromEdges(IconPos[0], IconPos[1], float(IconPos[0] + IconSize[0]),
                                      float(IconPos[1] + IconSize[1]));
    }
    // Cool-downs that it shares with others; 0 for none.
    uint16_t PublicCDType = 0;
    uint16_t HomogeneousCDType = 0;
};

// The targets of a skill: a sum of these.
enum SkillTarget : uint8_t
{
    OneselfTarget = 1,
    FoeTarget = 2, // whom the player may fight
    FriendTarget = 4,
    MonsterTarget = 8,
    FallenPlayerTarget = 16,
    AnyTarget = 32, // also nobody
    OwnerTarget = 64
};

// A skill at one level.
struct SkillConfig : VirtualSkill
{
    bool MeetsArea() const { return Range > 0; } // else a target
    bool MeetsAreaAroundUser() const { return MeetsArea() && Distance == 0 && Angle < 0; }

    uint8_t MaxLevels = 0;
    uint8_t LowerLevel = 0; // the levels that an entry of the table is about
    uint8_t UpperLevel = 0;

    // Using it
    uint8_t Target = 0; // SkillTarget
    uint8_t UseLevel = 0;
    uint16_t MP = 0;
    uint16_t SP = 0;
    uint32_t CDTime = 0;                    // seconds
    uint32_t Intonate = 0;                  // a chant of Intonate.xml
    uint8_t IntonateTime = 0;               // seconds
    uint8_t Distance = 0;                   // how far it reaches
    float Angle = -1;                       // from 0 on it reaches everywhere
    int8_t Range = 0;                       // above 0 it meets all who are so near to a place
    bool Style = false;                     // it helps
    bool Auto = true;                       // helpers may use it for the player
    bool Passive = false;                   // it works by itself
    bool EquipFlag = false;                 // comes with something that he wears, without being learned
    int8_t EquipRequest = 0;                // above 0 it needs a weapon
    uint8_t ArtifactLevel = 0;              // it needs an artifact of that level
    std::array<uint32_t, 10> ManifestIds{}; // how it looks: series of SkillManifest.xml, up to the first 0

    // Learning this level
    uint8_t PrefixRank = 0;                   // the player's level
    uint8_t Class = 0, Race = 0, SexBind = 0; // a bit for each that may
    int32_t PrefixId = -1;                    // a skill that has to be as high; -1 for none
    uint32_t UpgradeExp = 0;
    uint32_t UpgradeSilver = 0;
    int32_t UpgradeRes = -1; // a thing that he has to have in his bag; -1 for none

    // Its power, as its description has it
    std::array<float, 10> Power1{}; // parts of the whole
    std::array<uint16_t, 10> Power2{};
    std::array<uint16_t, 10> Power3{};

    // The gain of each level above the lowest one
    std::array<float, 10> Increase1{};
    std::array<uint16_t, 10> Increase2{};
    std::array<uint16_t, 10> Increase3{};
    uint16_t MPIncrease = 0;
    uint32_t ExpIncrease = 0;
    uint32_t SilverIncrease = 0;
};

// One that a script performs.
struct SpecialSkill : VirtualSkill
{
    bool CanBeDrag = true; // or used at all
    uint32_t Sequence = 0; // its place among them
    uint16_t SharedCD = 0; // the skill whose own cool-down is also its own
    std::string ClientScript;
};

// The skills of the content, of players, monsters and pets.
class SkillTable
{
public:
    void LoadSkills(const XMLBase& file);
    void LoadSpecialSkills(const std::string& path);

    // Its entry for that level, with the numbers of the lowest one. Null without one, and for level 0.
    const SkillConfig* FindEntry(uint16_t skill, uint8_t level) const;
    // With the numbers of that level.
    std::optional<SkillConfig> Get(uint16_t skill, uint8_t level) const;
    const SpecialSkill* FindSpecial(uint16_t skill) const;

    // The skills of a calling, the plain attack among them, in the order of the table.
    const std::vector<uint16_t>& GetClassSkills(uint8_t job) const;
    // The plain attack of a calling; 0 without one.
    uint16_t GetAttackSkill(uint8_t job) const;
    bool IsAttackSkill(uint16_t skill) const;

private:
    std::map<uint16_t, std::vector<SkillConfig>> Skills;
    std::map<uint16_t, SpecialSkill> SpecialSkills;
    std::map<uint8_t, std::vector<uint16_t>> ClassSkills; // by job
    std::map<uint8_t, uint16_t> AttackSkills;             // by job
};
