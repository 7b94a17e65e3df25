#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>
#include <string>

// Which music plays where: "BGM.xml" of the language folder. The names are those of files.
class SoundConfig final : public GameManager, public Singleton<SoundConfig>
{
public:
    void SetUp() override;

    // Both are empty where there is none.
    const std::string& GetLoginMusic() const { return LoginMusic; }
    std::string GetMapMusic(int32_t map) const;

private:
    std::string LoginMusic;
    std::map<int32_t, std::string> MapMusic;
};
