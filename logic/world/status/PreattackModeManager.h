#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/map/IMapEvent.h"
#include "logic/world/object/ObjectRef.h"

#include <map>

// After a fight, an object stands ready to fight on for six seconds, unless it has something else to do.
class PreattackModeManager final : public GameManager, public IMapEvent, public Singleton<PreattackModeManager>
{
public:
    void SetUp() override;
    void Step() override;
    void SlowTick() override;

    // From now on.
    void Begin(uint32_t object);
    // That behaviour, for whoever is done with something else; null for the usual one.
    Ref<DeportmentState> GetState(uint32_t object) const;

private:
    void OnMapUnloading() override { Stances.clear(); }

    struct Stance
    {
        ObjectRef Object;
        Ref<DeportmentState> State;
        uint64_t End = 0;
    };
    std::map<uint32_t, Stance> Stances;
};
