/*
 * Lets a thing lie on the ground or fly there. Arrive gives it data and place, TossTo works out an
 * arc, and Walk follows it step by step until StepsLeft is 0. SetHighlight marks what the player
 * may pick up; together with StepsLeft it decides on IsLanded and thereby on the colour of the
 * name.
 */
#include "logic/drop/DropObject.h"

#include "Lib_Base/Inc/RandomGen.h"
#include "logic/drop/DropConfig.h"
#include "logic/drop/DropMode.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/effect/EffectManager.h"
#include "Show/object/HVObject.h"

#include <algorithm>
#include <cmath>

namespace
{
// It does nothing, and nobody makes it do anything else.
class LyingDeportment final : public DeportmentState
{
    uint32_t GetType() const override { return 0; }
    bool AcceptsMoveSteps() const override { return false; }
};

glm::vec3 PutOnGround(glm::vec3 place)
{
    // A y of 2 over terrain at 10 becomes 12.
    place.y += GraphicsManager::Instance().GetTerrainHeight(place.x, place.z);
    return place;
}
}

DropObject::DropObject(GameObjectType type, uint32_t id) : GameObject(type, id)
{
    Set(ObjectProperty::MaxHP, 1);
    Set(ObjectProperty::HP, 1);
    SetDeportment(Ref<DeportmentState>(new LyingDeportment));
}

DropObject::~DropObject()
{
    if (EffectManager::Exists())
    {
        EffectManager::Instance().StopEffect(Light); // it would follow the next thing with that id
    }
}

void DropObject::Arrive(const DroppedThing& thing)
{
    Thing = thing;
    StepsLeft = 0;
    SetName(ThingAttributeManager::Instance().GetThingName(thing.Thing));
    SetPosition(thing.Position);
    SetDirection(nsTool::RandomGen::RandomFloat(QZ3D::TwoPi));
}

const ObjectLook* DropObject::FindLook() const
{
    const ThingAttribute* thing = ThingAttributeManager::Instance().FindThingAttribute(Thing.Thing);
    return DropMode::Instance().GetPrefix(thing ? thing->DropMode : 0, Thing.Look);
}

std::optional<HVObjectDesc> DropObject::DescribeModel() const
{
    const ObjectLook* look = FindLook();
    return look ? std::optional(look->Model) : std::nullopt;
}

void DropObject::PrepareModel(HVObject& model) const
{
    FindLook()->Prepare(model);
    model.SetGroundSnap(true); // until it is tossed
}

uint32_t DropObject::GetNameColor() const
{
    const DropConfig& config = DropConfig::Instance();
    return IsLanded() ? config.GetQualityColor(Thing.Look) : config.GetCanNotPickColor();
}

void DropObject::SetHighlight(bool on)
{
    EffectManager& effects = EffectManager::Instance();
    IsHighlighted = on;
    if (!on)
    {
        // Back to 0, or a later highlight would take the stopped effect for a running one and
        // create none.
        effects.StopEffect(std::exchange(Light, 0));
    }
    else if (Light == 0)
    {
        Light = effects.CreateEffect(
            {DropConfig::Instance().GetCanPickEffectFile(), EffectKind::Follow, Effect::Endless}, {GetId()});
    }
}

void DropObject::TossTo(const glm::vec3& from, const glm::vec3& to)
{
    constexpr float mostSteps = 1000;
    Flight = PutOnGround(from);
    End = PutOnGround(to);
    const glm::vec3 way = End - Flight;
    const float rise = DropConfig::Instance().GetHSpeed(), gravity = DropConfig::Instance().GetGravity();
    const float reach = std::max(rise * rise + 2 * gravity * way.y, 0.0f); // it may not come so high
    // Solves rise * t + gravity * t * t / 2 = way.y for the later time, when it comes down. With
    // rise 1, gravity -0.5 and way.y 0 that is -(1 + 1) / -0.5 = 4 steps, and StepsLeft becomes 5.
    const float steps = -(rise + std::sqrt(reach)) / gravity;
    StepsLeft = steps >= 1 ? uint32_t(std::min(steps, mostSteps)) + 1 : 1; // also when it is no number
    // When steps is below 1 these may be infinite or no number, but then StepsLeft is 1 and Walk
    // goes to End without using them.
    Velocity = {way.x / steps, rise, way.z / steps};
    if (HVObject* model = GetModel())
    {
        model->SetGroundSnap(false);
    }
    SetPosition(Flight);
    SetDirection(GetFacing({way.x, way.z}));
}

bool DropObject::Walk()
{
    if (StepsLeft == 0)
    {
        return false;
    }
    if (--StepsLeft == 0)
    {
        // The last step lands exactly on End, whatever the sum of the steps came to.
        MoveTo(End, GetDirection());
        return true;
    }
    Flight += Velocity;
    Velocity.y += DropConfig::Instance().GetGravity();
    const float ground = GraphicsManager::Instance().GetTerrainHeight(Flight.x, Flight.z);
    // Only the shown place is lifted over the terrain; Flight keeps the true arc, so that a hill
    // does not bend it.
    MoveTo(glm::vec3(Flight.x, std::max(Flight.y, ground), Flight.z), GetDirection());
    return true;
}
