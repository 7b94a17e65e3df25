#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <map>
#include <set>
#include <vector>

class XMLBase;

// What work on gems costs and needs. Members are named as in the table; what it does not have is 0.
class BijouBesetInfo : public Singleton<BijouBesetInfo>
{
public:
    struct BijouLevel
    {
        uint32_t BesetItemID = 0, BesetItemNum = 0; // what sets the gem
        float BesetMoneyCoefficient = 0;
        uint32_t PryItemID = 0, PryItemNum = 0; // what takes it out
        float PryMoneyCoefficient = 0;
    };
    struct Aperture // a hole
    {
        uint32_t DrillItemID = 0, DrillItemNum = 0, DrillColorRandomID = 0;
        float DrillMoneyCoefficient = 0;
        uint32_t DrillProbability = 0; // of a hundred
    };

    // In place of what was there. False when a part is missing; the others are there.
    bool Read(const XMLBase& file);
    bool Load();

    const BijouLevel& GetBijouLevel(uint32_t level) const;
    // The one after so many that are open.
    const Aperture& GetAperture(size_t open) const;

    // The level of a thing is that from which it can be worn.
    uint32_t GetDrillMoney(size_t open, uint32_t thingLevel) const;
    uint32_t GetBesetMoney(uint32_t gemLevel, uint32_t thingLevel) const;
    uint32_t GetPryMoney(uint32_t gemLevel, uint32_t thingLevel) const;

    float GetHolySoulAddition() const { return HolySoulAddition; }

private:
    struct ThingLevel
    {
        uint32_t BesetBaseMoney = 0, PryBaseMoney = 0, DrillBaseMoney = 0;
    };
    // These two are the server's: which colour a new hole has, and what wakes in the last one.
    struct ColorChance
    {
        uint8_t None = 0, Red = 0, Blue = 0, Yellow = 0;
    };
    struct HolySoul
    {
        uint32_t ID = 0, AppendAttributeID = 0, ColorRandomID = 0, Probability = 0;
        std::vector<int32_t> Matching;
    };

    std::map<uint32_t, ThingLevel> ThingLevels;
    std::map<uint32_t, BijouLevel> BijouLevels;
    std::map<uint32_t, Aperture> Apertures;
    std::map<uint16_t, ColorChance> ColorChances;
    std::map<uint32_t, std::vector<HolySoul>> HolySouls;
    float MatchingAddition = 0, HolySoulAddition = 0;
};
