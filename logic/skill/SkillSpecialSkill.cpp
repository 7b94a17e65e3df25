#include "logic/skill/SkillSpecialSkill.h"

#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "core/script/LuaSystem.h"
#include "logic/object/GameObjectManager.h"
#include "logic/skill/SkillMgr.h"

void SkillSpecialSkill::SetUp()
{
    GameObjectPropertyManager::Instance().AddListener(this);
    LuaSystem::Instance().Bind("SpecialSkill.doSpecialSkill",
                               [](uint16_t skill)
                               {
                                   if (SkillMgr::Instance().FindSkillConfig(skill, 1))
                                   {
                                       MessageRecord request(21015);
                                       request.Write(skill);
                                       NetClient::Instance().Send(request.Finish());
                                   }
                               });
}

// Of any number: no record tells the level that he enters the world with.
void SkillSpecialSkill::OnPropertyChanged(uint32_t object, ObjectProperty)
{
    constexpr uint32_t fromLevel = 10;
    constexpr uint16_t skills[] = {5000, 5001, 5002, 5003, 5004};
    const Player& player = GameObjectManager::Instance().GetMainPlayer();
    if (object == player.GetId() && player.GetLevel() >= fromLevel)
    {
        for (uint16_t skill : skills)
        {
            SkillMgr::Instance().AddSpecialSkill(skill);
        }
    }
}
