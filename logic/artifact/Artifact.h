#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/object/ObjectRef.h"
#include "logic/world/object/PlayerObject.h"

// The main soul of a player's artifact floats beside him, wherever he goes.
class Artifact final : public GameObject, public PoolBase<Artifact, 20>
{
public:
    static constexpr GameObjectType ClassType = GameObjectType::Artifact;
    using GameObject::GameObject;

    void Accompany(const PlayerObject& owner, uint32_t soul, uint32_t level);
    const PlayerObject* GetOwner() const { return static_cast<const PlayerObject*>(Owner.Find()); }

    float GetSpeed() const override;
    // Nobody can hurt it.
    uint32_t Get(ObjectProperty property) const override;

private:
    std::optional<HVObjectDesc> DescribeModel() const override;
    void OnSlowTick() override;
    glm::vec2 GetPlaceBeside(const PlayerObject& owner) const;

    ObjectRef Owner;
    uint32_t Soul = 0, Level = 0;
    float Height = 0; // above the ground
};
