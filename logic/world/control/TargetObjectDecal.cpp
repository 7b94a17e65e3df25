/*
 * Keeps a two-part ring under the selected object. SetUp makes one pair of decals for targets that
 * can be attacked and one for the rest. Update asks for the target and CanAttack each time, so the
 * colour changes as soon as either does.
 */
#include "logic/world/control/TargetObjectDecal.h"

#include "engine/math/Transform.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/FightRules.h"
#include "platform/Clock.h"
#include "Show/decal/HVDecalSystem.h"
#include "Show/object/HVObject.h"

#include <cmath>

void TargetObjectDecal::SetUp()
{
    auto make = [](const char* picture)
    { return HVDecalSystem::Instance().CreateDecal(picture, QZ3D::gfxBlend::One, QZ3D::gfxBlend::One); };
    OfFoe = {make("targetobject_1_1.DDS"), make("targetobject_1_2.DDS")};
    OfFriend = {make("targetobject_2_1.DDS"), make("targetobject_2_2.DDS")};
}

// Turns and breathes with the time, and not with the frames.
void TargetObjectDecal::Update()
{
    constexpr uint32_t turn = 3000, breath = 2000; // milliseconds
    constexpr float least = 0.8f, most = 1.2f, around = 1.1f;
    const GameObject* target = TargetGameObjectManager::Instance().GetTargetObject();
    const HVObject* model = target ? target->GetModel() : nullptr;
    if (!model || target->GetType() == GameObjectType::Player)
    {
        return;
    }
    const Ring& ring = CanAttack(*target) ? OfFoe : OfFriend;
    const uint64_t now = Clock::Milliseconds();
    // The remainder is taken in whole milliseconds before the cast, since a float would round a
    // large clock value and make the turning jerk.
    ring.Turning->Angle = QZ3D::TwoPi * float(now % turn) / turn;
    ring.Still->Size = model->GetLength() * around;
    // The factor runs evenly from 1.2 down to 0.8 and back: 1.2 at 0 ms, 1.0 at 500, 0.8 at 1000,
    // 1.0 at 1500.
    ring.Turning->Size = ring.Still->Size * (least + (most - least) * std::fabs(2 * float(now % breath) / breath - 1));
    for (CHVDecal* part : {ring.Still.get(), ring.Turning.get()})
    {
        part->Position = model->GetPosition();
        part->Update();
    }
}
