#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "Show/sound/BGMPlayer.h"
#include "Show/sound/SystemSoundManager.h"

// Nobody hears a sound before the first map, so their list can wait until then. Some may come only later.
class SoundLoadDelayManager final : public GameManager,
                                    public IResourceLoadProgressEvent,
                                    public Singleton<SoundLoadDelayManager>
{
public:
    void SetUp() override
    {
        BGMPlayer::Instance().LoadSoundList();
        ResourceDownloadManager::Instance().AwaitSounds(*this);
    }

private:
    void OnFinished(bool) override
    {
        BGMPlayer::Instance().LoadSoundList();
        SystemSoundManager::Instance().PlayMissedMusic();
    }
};
