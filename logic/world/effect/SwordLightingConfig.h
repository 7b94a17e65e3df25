#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/deportment/ObjectAction.h"

#include <array>
#include <map>
#include <string>

class GameObject;

// The light that a player's weapon leaves with some of his actions.
class SwordLightingConfig final : public GameManager, public Singleton<SwordLightingConfig>
{
public:
    void SetUp() override;
    void Release() override { Effects.clear(); }

    // Others than players leave none.
    void Play(const GameObject& player, ObjectAction action) const;

private:
    using Key = std::array<uint32_t, 4>; // job, race, sex, action
    std::map<Key, std::string> Effects;
};
