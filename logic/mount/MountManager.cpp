#include "logic/mount/MountManager.h"

#include "core/script/LuaSystem.h"
#include "logic/mount/MountGridManager.h"
#include "logic/skill/SkillMgr.h"

void MountManager::SetUp()
{
    MountConfig::Instance(); // read now, and not when somebody gets on
    LuaSystem::Instance().Bind("Mount.CallMount", [] { Instance().CallMount(); });
}

void MountManager::CallMount()
{
    constexpr uint16_t ridingSkill = 10000;
    constexpr uint8_t noneReady = 60;
    if (MountGridManager::Instance().GetEquippedGrid())
    {
        SkillMgr::Instance().UseSkill(ridingSkill, {.IsTold = true});
    }
    else
    {
        MountGridManager::ShowPrompt(noneReady);
    }
}
