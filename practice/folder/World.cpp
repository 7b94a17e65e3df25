#include "practice/folder/World.h"

#include "practice/folder/Localization.h"
#include "practice/folder/Packs.h"
#include "practice/folder/Scenes.h"
#include "practice/folder/Settings.h"
#include "practice/folder/Shaders.h"
#include "practice/folder/VillagerRows.h"

namespace
{
// What the game and its server make in the folder and find again at their next start.
constexpr const char* Lasting[] = {
    "Heroes",                                         // of the server
    "config.ini", "Localization/zh_cn/Settings/User", // what the player has set
    "Log",        "Dump",                             // what went wrong
};

// One source for each kind of content.
ContentPaths CopyWorld(const std::filesystem::path& folder)
{
    ContentPaths content = WriteShaders(folder);
    content.merge(WriteScenes(folder));
    content.merge(WriteLocalization(folder));
    content.merge(WriteVillagers(folder)); // their rows take the place of tables without them
    return content;
}

// What is new with each start.
void PrepareStart(const std::filesystem::path& folder, uint16_t serverPort)
{
    for (const char* reports : {"Log", "Dump"}) // the game writes there only when they exist
    {
        std::filesystem::create_directories(folder / reports);
    }
    WriteSettings(folder, serverPort);
    WritePackVersion(folder);
}
}

void WriteWorld(const std::filesystem::path& folder, uint16_t serverPort)
{
    CopyWorld(folder);
    PrepareStart(folder, serverPort);
}

void RenewWorld(const std::filesystem::path& folder, uint16_t serverPort)
{
    ContentPaths lasting = CopyWorld(folder);
    for (const char* place : Lasting)
    {
        lasting.insert(folder / place);
    }
    RemoveOthers(folder, lasting);
    PrepareStart(folder, serverPort);
}
