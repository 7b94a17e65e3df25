#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Show/sound/SystemSoundManager.h"

// Begins with the login and plays on until a map brings other music.
class LoginMusic final : public GameManager, public Singleton<LoginMusic>
{
public:
    void SetUp() override
    {
        SystemSoundManager& sound = SystemSoundManager::BeginAnew(); // it ends with the game world
        sound.Load();
        sound.PlayLoginMusic();
    }
};
