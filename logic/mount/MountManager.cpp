/*
 * Offers the riding skill to scripts and ends riding when its rider dies. CallMount only makes
 * sure that a mount is ready; the same skill is used whether the player sits in the saddle or not.
 */
#include "logic/mount/MountManager.h"

#include "core/script/LuaSystem.h"
#include "logic/mount/MountGridManager.h"
#include "logic/skill/SkillMgr.h"
#include "logic/skill/StatusLogicManager.h"
#include "logic/world/object/GameObject.h"
#include "logic/world/status/StatusConfig.h"

void MountManager::SetUp()
{
    MountConfig::Instance(); // read now, and not when somebody gets on
    GameObjectDeadHandler::Instance().AddListener(this);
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

void MountManager::OnObjectDead(const GameObject& object)
{
    const uint32_t id = object.GetId(); // the object may end with one of them
    // A copy, because ending a status may change the object's own list while this loop is still
    // going through it.
    const std::vector<Status> statuses = object.GetStatusManager().GetStatuses();
    for (const Status& status : statuses)
    {
        // Any object that dies is handled here, not just the main player.
        if (status.Record->SpecialFlag == StatusRecord::Riding)
        {
            StatusLogicManager::Instance().EndStatus(id, status.Record->Id);
        }
    }
}
