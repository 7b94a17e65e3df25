#include "core/config/ClientConfig.h"

#include "core/config/Password.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Ini.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <charconv>

namespace
{
constexpr char SettingsFile[] = "config.ini";
constexpr char PatchVersionFile[] = "patch.vn";
constexpr size_t LongestPatchVersion = 16;
constexpr char DefaultLanguage[] = "zh_cn";
constexpr char DefaultAccountKey[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// A missing key is like one without a value. The blanks in front of a comment do not belong to the value.
std::string GetText(const sbase::CIni& ini, const char* section, const char* key, std::string_view otherwise = "")
{
    std::string value = ini.GetString(section, key);
    value.resize(value.find_last_not_of(' ') + 1);
    return value.empty() || value == "NULL" ? std::string(otherwise) : value;
}
}

ClientConfig::ClientConfig()
{
    sbase::CIni ini(SettingsFile, false);
    LocalizationPath = "./Localization/" + GetText(ini, "SYSTEM", "Locals", DefaultLanguage) + "/";
    AccountKey = Utf8ToWide(GetText(ini, "SERVER", "ACCOUNTKEY", DefaultAccountKey));
    std::string codePage = GetText(ini, "SYSTEM", "CODEPAGE");
    if (!codePage.empty() && !SetSystemCodePage(codePage))
    {
        LogSys("%s names an unknown code page %s", SettingsFile, codePage.c_str());
    }
}

void ClientConfig::Reload()
{
    sbase::CIni ini(SettingsFile, false);
    ReadSettings(ini);
    ReadPatchVersion(GetText(ini, "SYSTEM", "PATCHKEY", DefaultPatchKey));
}

void ClientConfig::ReadSettings(const sbase::CIni& ini)
{
    ServerIP = GetText(ini, "SERVER", "IP");
    ServerPort = uint16_t(ini.GetInt("SERVER", "PORT"));
    if (ServerIP.empty())
    {
        LogSys("%s is missing or names no server", SettingsFile);
    }

    constexpr std::pair<const char*, int32_t DisplaySettings::*> keys[] = {
        {"SOUND", &DisplaySettings::Sound},
        {"WINDOW", &DisplaySettings::Window},
        {"SHADOW", &DisplaySettings::Shadow},
        {"FOG", &DisplaySettings::Fog},
        {"ANTIALIASED", &DisplaySettings::Antialiased},
        {"OBJECTLOAD", &DisplaySettings::ObjectLoad},
    };
    for (auto [key, setting] : keys)
    {
        Display.*setting = ini.GetInt("SYSTEM", key);
    }
}

void ClientConfig::ReadPatchVersion(std::string_view key)
{
    std::string text = Files::ReadText(PatchVersionFile).value_or("");
    text.resize(std::min(text.find('\0'), std::min(text.size(), LongestPatchVersion)));
    for (size_t i = 0; i < text.size(); ++i)
    {
        text[i] = char(text[i] - key[i % key.size()]);
    }
    if (std::from_chars(text.data(), text.data() + text.size(), PatchVersion).ec != std::errc())
    {
        LogSys("%s is missing or damaged; the version stays %d", PatchVersionFile, PatchVersion);
    }
}

bool ClientConfig::SetParameter(std::u16string_view name, std::u16string_view value)
{
    if (name == u"key")
    {
        return Parameters.try_emplace(std::u16string(name), Utf8ToWide(DigestPassword(value))).second;
    }
    return Parameters.try_emplace(std::u16string(name), value).second;
}

std::u16string ClientConfig::GetParameter(std::u16string_view name) const
{
    const std::u16string* value = FindMapValue(Parameters, name);
    return value ? *value : u"";
}

void ClientConfig::SetScreenSize(int32_t width, int32_t height)
{
    Display.ScreenWidth = width;
    Display.ScreenHeight = height;
}

void WriteSettings(const std::string& path, std::span<const std::byte> content)
{
    if (!Files::Write(path, content))
    {
        LogSys("%s cannot be written", path.c_str());
    }
}
