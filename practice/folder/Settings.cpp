#include "practice/folder/Settings.h"

#include "core/config/ClientConfig.h"
#include "practice/folder/Content.h"

namespace
{
constexpr char Settings[] = "[SYSTEM]\n"
                            "SCREENWIDTH=1024\n"
                            "SCREENHEIGHT=768\n"
                            "SOUND=1\n"
                            "WINDOW=1\n"
                            "SHADOW=1\n"
                            "FOG=1\n"
                            "ANTIALIASED=2\n"
                            "Locals=zh_cn\n"
                            "\n"
                            "[SERVER]\n"
                            "IP=127.0.0.1\n"
                            "PORT=";

constexpr char PatchVersion[] = "100";
}

void WriteSettings(const std::filesystem::path& folder, uint16_t serverPort)
{
    WriteContent(folder / "config.ini", Settings + std::to_string(serverPort) + "\n");

    constexpr std::string_view key = ClientConfig::DefaultPatchKey;
    std::string version = PatchVersion;
    for (size_t i = 0; i < version.size(); ++i)
    {
        version[i] = char(version[i] + key[i % key.size()]);
    }
    WriteContent(folder / "patch.vn", version);
}
