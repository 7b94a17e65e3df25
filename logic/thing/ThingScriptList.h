#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

// What scripts can ask about things, and do with their locks. They know a thing by its running number, 0 for none.
class ThingScriptList final : public GameManager, public Singleton<ThingScriptList>
{
public:
    void SetUp() override;
};
