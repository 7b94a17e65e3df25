#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/GameObjectPropertyManager.h"

// What comes with a level: the special skills, which every player has from one on, with their way from the scripts to
// the server, and new skills of his calling.
class SkillSpecialSkill final : public GameManager, public IGameObjectPropertyEvent, public Singleton<SkillSpecialSkill>
{
public:
    void SetUp() override;

private:
    static void BeginLessons();
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;
};
