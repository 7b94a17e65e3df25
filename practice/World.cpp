#include "practice/World.h"

#include "practice/Settings.h"

void WriteWorld(const std::filesystem::path& folder, uint16_t serverPort)
{
    // The game writes there only when they exist.
    std::filesystem::create_directories(folder / "Log");
    std::filesystem::create_directories(folder / "Dump");

    // One source for each kind of content.
    WriteSettings(folder, serverPort);
}
