#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/bag/BagManage.h"
#include "logic/drop/CDropManager.h"
#include "logic/world/object/ObjectRef.h"

#include <vector>

// Picks up what lies near the player: when he asks for it, and by itself while he fights automatically and wants it.
class AutoPickLogic final : public GameManager, public IDropEvent, public IBagEvent, public Singleton<AutoPickLogic>
{
public:
    static constexpr uint8_t KindCount = 8; // of things, from 1 on

    void SetUp() override;
    void SlowTick() override;

    // The player's settings, kept for the next time.
    bool IsPickEnabled() const { return Enabled; }
    void SetPickEnabled(bool enabled);
    // Those of that kind stay where they lie.
    bool IsKindExcluded(uint8_t kind) const;
    void SetKindExcluded(uint8_t kind, bool excluded);

    // Nothing is picked up now, and nothing lies there that should be.
    bool IsIdle() const { return Idle; }
    // The nearest one that he can reach with a few steps, whatever he has excluded. What has no room comes last.
    void PickNearby();

private:
    bool MayPick() const;
    void Pick(const DropObject* drop);
    const DropObject* FindNearest(const auto& isWanted) const;
    bool IsGivenUp(const DropObject& drop) const;

    void OnPickResult(PickResult result, uint32_t receiver) override;
    void OnAmountChanged(uint32_t) override;
    void Save() const;

    bool Enabled = false, Idle = true;
    uint16_t ExcludedKinds = 0; // a bit for each
    CMSTimer Pause;             // between two of them
    bool IsToldFull = false;    // he knows that something has no room

    // The things that he has gone for, once for each time: somebody else may have one, or it lies where he cannot go.
    std::vector<ObjectRef> Tried;
};
