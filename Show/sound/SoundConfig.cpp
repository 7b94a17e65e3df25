/*
 * Reads at set-up which music belongs to the login and to each map, then answers from memory.
 */
#include "Show/sound/SoundConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

void SoundConfig::SetUp()
{
    // Emptied first, so that a repeated set-up keeps no names of the last one.
    LoginMusic.clear();
    MapMusic.clear();
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "Sound/BGM.xml");
    for (XMLRow login : table.GetRows("Login"))
    {
        login.Read("Music", LoginMusic);
    }
    for (XMLRow maps : table.GetRows("Main"))
    {
        for (XMLRow row : maps.GetRows())
        {
            int32_t map;
            // A row without a readable id is passed over.
            if (row.Read("ID", map))
            {
                row.Read("Music", MapMusic[map]);
            }
        }
    }
}

std::string SoundConfig::GetMapMusic(int32_t map) const
{
    const std::string* music = FindMapValue(MapMusic, map);
    return music ? *music : "";
}
