/*
 * Watches the player's properties and gives him skills as his level rises: a change of level
 * requests the class skills that he lacks, and from level 10 on five special skills are added
 * directly, while scripts can ask the server for a special skill through a bound function.
 */
#include "logic/skill/SkillSpecialSkill.h"

#include "core/message/SendRecord.h"
#include "core/script/LuaSystem.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/object/GameObjectManager.h"

void SkillSpecialSkill::SetUp()
{
    GameObjectPropertyManager::Instance().AddListener(this);
    LuaSystem::Instance().Bind("SpecialSkill.doSpecialSkill",
                               [](uint16_t skill)
                               {
                                   // An id that has no level 1 in either kind of table is dropped
                                   // here and not sent.
                                   if (SkillMgr::Instance().FindSkillConfig(skill, 1))
                                   {
                                       SendRecord(SpecialSkillRequest{skill});
                                   }
                               });
}

// He learns the first level of all that he is fit for now.
void SkillSpecialSkill::BeginLessons()
{
    SkillMgr& skills = SkillMgr::Instance();
    for (uint16_t skill : skills.GetClassSkills())
    {
        if (skills.GetSkillLevel(skill) == 0)
        {
            skills.RequestLevelUp(skill, false);
        }
    }
}

void SkillSpecialSkill::OnPropertyChanged(uint32_t object, ObjectProperty property)
{
    constexpr uint32_t fromLevel = 10;
    constexpr uint16_t skills[] = {5000, 5001, 5002, 5003, 5004};
    const Player& player = GetMainPlayer();
    if (object != player.GetId())
    {
        return;
    }
    if (property == ObjectProperty::Level)
    {
        BeginLessons();
    }
    if (player.GetLevel() >= fromLevel) // whatever has changed: no record tells the level that he enters the world with
    {
        // At level 12 a change of another property comes through here too, so AddSpecialSkill has
        // to bear skills that he already has.
        for (uint16_t skill : skills)
        {
            SkillMgr::Instance().AddSpecialSkill(skill);
        }
    }
}
