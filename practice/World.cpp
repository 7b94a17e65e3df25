#include "practice/World.h"

#include "practice/Downloads.h"
#include "practice/Lines.h"
#include "practice/Localization.h"
#include "practice/Roles.h"
#include "practice/Scenes.h"
#include "practice/Settings.h"
#include "practice/Shaders.h"

void WriteWorld(const std::filesystem::path& folder, uint16_t serverPort)
{
    // The game writes there only when they exist.
    std::filesystem::create_directories(folder / "Log");
    std::filesystem::create_directories(folder / "Dump");

    // One source for each kind of content.
    WriteSettings(folder, serverPort);
    WriteShaders(folder);
    WriteScenes(folder);
    WriteLocalization(folder);
    TakeOutServed(folder, PRACTICE_SERVED);
}

std::shared_ptr<PracticeField> ServeWorld(PracticeServer& server, LoginAnswers answers)
{
    // One source for each area of the game.
    auto group = std::make_shared<uint8_t>(); // where the player is, or was last
    ServeLogin(server, answers, group);
    auto field = ServeField(server);
    ServeRoles(server, field);
    ServeLines(server, group);
    return field;
}
