/*
 * Writes the settings and the patch version that the game starts with. The part of "config.ini"
 * above the server is kept between starts, while the server part is written anew with the current
 * port.
 */
#include "practice/folder/Settings.h"

#include "core/config/ClientConfig.h"
#include "practice/folder/Content.h"

#include <algorithm>
#include <fstream>

namespace
{
// Ends without a line break because the port is appended right behind it.
constexpr char Server[] = "[SERVER]\n"
                          "IP=127.0.0.1\n"
                          "PORT=";

// What somebody has changed above the server stays, as long as it is under this line.
constexpr std::string_view Heading = "; Yours to change, but for the server. SCREENWIDTH and SCREENHEIGHT are the "
                                     "size of the window; without them it fills the desktop.\n";
constexpr char Settings[] = "[SYSTEM]\n"
                            "SOUND=1\n"
                            "WINDOW=1\n"
                            "SHADOW=1\n"
                            "FOG=1\n"
                            "ANTIALIASED=2\n"
                            "Locals=zh_cn\n"
                            "\n";

std::string ReadOwnSettings(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(stream), {});
    // Without a server part, find gives npos and the whole text stays. A missing file gives an
    // empty text, which lacks the heading and so becomes the defaults.
    text.resize(std::min(text.find("[SERVER]"), text.size()));
    return text.starts_with(Heading) ? text : std::string(Heading).append(Settings);
}

constexpr char PatchVersion[] = "100";
}

void WriteSettings(const std::filesystem::path& folder, uint16_t serverPort)
{
    const std::filesystem::path settings = folder / "config.ini";
    WriteContent(settings, ReadOwnSettings(settings).append(Server).append(std::to_string(serverPort)));

    constexpr std::string_view key = ClientConfig::DefaultPatchKey;
    std::string version = PatchVersion;
    for (size_t i = 0; i < version.size(); ++i)
    {
        // Adds to each character the key's character at the same position; a key shorter than the
        // version starts over.
        version[i] = char(version[i] + key[i % key.size()]);
    }
    WriteContent(folder / "patch.vn", version);
}
