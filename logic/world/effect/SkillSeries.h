#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

class XMLBase;
class XMLRow;

// How the tables say that a skill is played: groups of steps, one group after the other.

// Values that differ from one time to the next. An empty one stands for the one before it.
template <typename Value>
using Variants = std::array<Value, 3>;

template <typename Value>
const Value& Choose(const Variants<Value>& variants, uint32_t variant)
{
    size_t i = std::min<size_t>(variant, variants.size() - 1);
    while (i > 0 && variants[i] == Value())
    {
        --i;
    }
    return variants[i];
}

struct SkillStep
{
    enum class Kind : uint8_t
    {
        Action, // of the caster
        Effect, // with its sound
        Damage, // the numbers
        Hit     // how those who are met take it
    };

    Kind What = Kind::Action;
    uint32_t Delay = 0;             // milliseconds, after its group has begun
    bool EndsGroup = false;         // its end begins the next group
    bool ChangesByCritical = false; // a critical hit has an effect of its own

    // Actions by number: on the way, standing, and the same with a weapon in hand.
    std::array<Variants<uint16_t>, 4> Actions{};

    Variants<std::string> Files{};
    Variants<uint8_t> EffectKinds{};
    Variants<int8_t> Cycles{}; // as Effect has them
    Variants<float> GiantScales{1.0f};
    // Of human men and women, giants and elves.
    std::array<Variants<uint32_t>, 4> Sounds{};
};

struct SkillGroup
{
    uint32_t Variants = 1;
    std::vector<SkillStep> Steps;
};
using SkillSeries = std::vector<SkillGroup>;

// Of SkillManifest.xml, by their numbers.
std::map<uint32_t, SkillSeries> ReadSkillSeries(const XMLBase& file);
SkillStep ReadSkillStep(const XMLRow& row);
