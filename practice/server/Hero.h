#pragma once

#include "logic/world/object/ReviveConfig.h"
#include "practice/server/Figures.h"
#include "practice/server/Quests.h"
#include "practice/server/things/Belongings.h"

struct ThingAttribute;

// The player as one of his roles.
struct PracticeHero
{
    explicit PracticeHero(const RoleRecord& role = {});
    void Pass(auto& fields)
    {
        fields(Look.Sex, Look.Race, Look.Job, Look.Face, Body, Belongings, Quests, Map, HasArrived, Place.x, Place.y,
               Strength, Exp, Skills, Revivals, Fights);
    }
    static PracticeStrength GetBareStrength(uint8_t level);
    // Whether it is made for his calling, his people and his level.
    bool IsMeant(const ThingAttribute& thing) const;
    uint32_t GetNextExp() const { return 100u * Strength.Level; } // for the next level
    uint32_t GetMostExp() const { return 5 * GetNextExp(); }      // what he gains above it is lost

    RoleLook Look;
    AvatarParts Body, Parts; // without what he wears, and with it
    PracticeBelongings Belongings;
    std::map<uint32_t, PracticeQuest> Quests; // that he has to do with

    uint16_t Map = 1;
    bool HasArrived = true; // his game shows that map
    glm::vec2 Place;
    PracticeStrength Strength;
    uint32_t Exp;
    std::map<uint16_t, uint8_t> Skills;               // and levels
    uint32_t Chant = 0;                               // its number
    std::array<uint32_t, ReviveModeCount> Revivals{}; // by how he chose
    uint32_t Fights = 0;                              // that he has won
};
