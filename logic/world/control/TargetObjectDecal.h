#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Show/decal/CHVDecal.h"

#include <memory>

// The ring on the ground around whom the player has selected: one colour for those whom he may fight, another one for
// the rest.
class TargetObjectDecal final : public GameManager, public Singleton<TargetObjectDecal>
{
public:
    void SetUp() override;
    void Update() override;

private:
    struct Ring
    {
        std::unique_ptr<CHVDecal> Still, Turning;
    };
    Ring OfFoe, OfFriend;
};
