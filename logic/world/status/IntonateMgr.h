#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/deportment/ObjectAction.h"
#include "logic/world/effect/EffectManager.h"
#include "records/SkillRecords.h"

// A chant as it is seen: an action and a chain of effects.
struct Chant
{
    std::optional<ObjectAction> Action;
    std::vector<Effect> Effects;
};

// Knows all chants. Who chants, and how long, GameObject::GetIntonate() tells.
class IntonateMgr final : public GameManager, public RecordReceiver, public Singleton<IntonateMgr>
{
public:
    void SetUp() override;

    // Null for an unknown one.
    const Chant* Find(uint32_t id) const;

private:
    void OnBreak(const ChantBreak& notice);

    std::map<uint32_t, Chant> Chants;
};
