#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/DeportmentState.h"

// Who has fought stands ready to fight on for six seconds, unless he has something else to do.
class PreattackModeManager final : public GameManager, public Singleton<PreattackModeManager>
{
public:
    // From now on.
    void Begin(uint32_t /*object*/) {}
    // That behaviour; null while it is not in force for him.
    Ref<DeportmentState> GetState(uint32_t /*object*/) { return {}; }
};
