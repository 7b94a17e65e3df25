#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/effect/FloatText.h"
#include "logic/world/effect/SkillHit.h"
#include "logic/world/object/GameObjectType.h"

#include <map>

// How a hit is written over the head of whom it meets.
class FightInfoConfig final : public GameManager, public Singleton<FightInfoConfig>
{
public:
    void SetUp() override;
    void Release() override { Entries.clear(); }

    // The attacker may have left already.
    void ShowHit(const GameObject* attacker, const GameObject& target, const SkillHit& hit) const;

private:
    // Attackers and those who are met are sets of types, a bit for each.
    struct Key
    {
        auto operator<=>(const Key&) const = default;

        uint32_t Attackers = 0;
        uint32_t Skills = 0; // 1: all but plain attacks
        uint32_t Targets = 0;
        uint8_t Hit = 0, DamageType = 0, IsHelpful = 0;
    };
    struct Entry
    {
        FloatTextLane Lane = FloatTextLane::Rising;
        bool ShowsWord = false, ShowsValue = false, ShowsSign = false;
        uint32_t WordColor = 0, ValueColor = 0; // 0xAARRGGBB
    };

    const Entry* Find(GameObjectType attacker, GameObjectType target, const SkillHit& hit) const;

    std::map<Key, Entry, std::greater<>> Entries; // the first that fits holds
};
