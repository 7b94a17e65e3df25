#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/GameObjectPropertyManager.h"

// The skills that every player has from a level on, and their way from the scripts to the server.
class SkillSpecialSkill final : public GameManager, public IGameObjectPropertyEvent, public Singleton<SkillSpecialSkill>
{
public:
    void SetUp() override;

private:
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;
};
