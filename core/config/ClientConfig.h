#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>

namespace sbase
{
class CIni;
}

// What the player has set in "config.ini", and the size of the picture, which stays as the window was at the start.
struct DisplaySettings
{
    int32_t ScreenWidth = 1024;
    int32_t ScreenHeight = 768;
    int32_t Sound = 1;
    int32_t Window = 1; // 0: full screen
    int32_t Shadow = 1; // quality, 0 to 3
    int32_t Fog = 1;
    int32_t Antialiased = 2;
    int32_t ObjectLoad = 1; // 2: files of figures are read ahead on a thread of their own
};

// Where the localised content lies, what the host has handed over, and what the configuration files say. Written
// before the game's threads start, but for the size of the picture.
class ClientConfig : public Singleton<ClientConfig>
{
public:
    // Used unless "config.ini" has a PATCHKEY. "patch.vn" holds the decimal version, each byte raised by the letter of
    // the key whose turn it is.
    static constexpr std::string_view DefaultPatchKey = "Ver";

    // Reads from "config.ini" what stays for good: the language, the key of account names (ACCOUNTKEY), and the code
    // page of the content's texts (CODEPAGE).
    ClientConfig();

    // Reads the rest, and "patch.vn".
    void Reload();

    // Start-up parameters of the host. The first value given for a name is kept; false for a later one. Of the password
    // ("key") only the digest is kept.
    bool SetParameter(std::u16string_view name, std::u16string_view value);

    // Empty when the host gave none.
    std::u16string GetParameter(std::u16string_view name) const;

    // Folders end with a slash. The game looks for its own files there; what a file of the content names lies in the
    // game folder, as written.
    const std::string& GetLocalizationPath() const { return LocalizationPath; }
    std::string GetSysSettingsPath() const { return LocalizationPath + "Settings/Sys/"; }
    std::string GetUserSettingsPath() const { return LocalizationPath + "Settings/User/"; }
    std::string GetSceneMapFile() const { return LocalizationPath + "Scene/SceneMap.xml"; }
    std::string GetMiniMapPath() const { return LocalizationPath + "Scene/MiniMap/"; }
    std::string GetUITexturePath() const { return LocalizationPath + "UI/Texture/"; }
    std::string GetImageTextPath() const { return LocalizationPath + "ImageText/"; }
    std::string GetPublicModPath() const { return "./Mod/Public/"; }

    const std::string& GetServerIP() const { return ServerIP; }
    uint16_t GetServerPort() const { return ServerPort; }
    int32_t GetPatchVersion() const { return PatchVersion; }
    // Shifts the account names in login requests; the login server has the same. Never empty.
    const std::u16string& GetAccountKey() const { return AccountKey; }

    const DisplaySettings& GetDisplay() const { return Display; }
    int32_t GetScreenWidth() const { return Display.ScreenWidth; }
    int32_t GetScreenHeight() const { return Display.ScreenHeight; }
    void SetScreenSize(int32_t width, int32_t height);

private:
    void ReadSettings(const sbase::CIni& ini);
    void ReadPatchVersion(std::string_view key);

    std::string LocalizationPath;
    std::string ServerIP;
    std::u16string AccountKey;
    uint16_t ServerPort = 0;
    int32_t PatchVersion = 0;
    DisplaySettings Display;
    std::map<std::u16string, std::u16string, std::less<>> Parameters;
};

// A file of the player's settings, as a whole. When that fails the old one stays, and the log says so.
void WriteSettings(const std::string& path, std::span<const std::byte> content);
