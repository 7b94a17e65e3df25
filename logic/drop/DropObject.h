#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/object/GameObject.h"
#include "records/DropRecords.h"

struct ObjectLook;

// A thing on the ground, or on its way there.
class DropObject final : public GameObject, public PoolBase<DropObject, 50>
{
public:
    static constexpr GameObjectType ClassType = GameObjectType::DropObject;
    DropObject(GameObjectType type, uint32_t id);
    ~DropObject() override;

    void Arrive(const DroppedThing& thing);
    uint32_t GetThing() const { return Thing.Thing; }
    uint8_t GetKind() const { return Thing.Kind; }
    uint32_t GetNameColor() const;

    // In an arc from one place to the other, with heights above the ground there.
    void TossTo(const glm::vec3& from, const glm::vec3& to);

    // Whether the player may pick it up; he sees that by its light.
    void SetHighlight(bool on);
    // It lies there for him.
    bool IsLanded() const { return IsHighlighted && StepsLeft == 0; }

private:
    bool Walk() override;
    std::optional<HVObjectDesc> DescribeModel() const override;
    void PrepareModel(HVObject& model) const override;
    const ObjectLook* FindLook() const;

    DroppedThing Thing;
    bool IsHighlighted = false;
    uint32_t Light = 0; // an effect

    // Of its flight, which may lead through hills: the thing itself stays above them.
    uint32_t StepsLeft = 0;
    glm::vec3 Flight{0.0f}, Velocity{0.0f}, End{0.0f};
};
