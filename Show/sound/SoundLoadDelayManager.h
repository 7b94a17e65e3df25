#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Show/sound/BGMPlayer.h"

// Nobody hears a sound before the first map, so their list can wait until then.
class SoundLoadDelayManager final : public GameManager, public Singleton<SoundLoadDelayManager>
{
public:
    void SetUp() override { BGMPlayer::Instance().LoadSoundList(); }
};
