#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/GameObjectPropertyManager.h"

// Skills that come with a level: new ones of the player's calling, and the special ones, which go from the scripts to
// the server.
class SkillSpecialSkill final : public GameManager, public IGameObjectPropertyEvent, public Singleton<SkillSpecialSkill>
{
public:
    void SetUp() override;

private:
    static void BeginLessons();
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;
};
