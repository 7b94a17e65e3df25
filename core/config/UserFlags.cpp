#include "core/config/UserFlags.h"

#include "core/config/ClientConfig.h"
#include "platform/Files.h"

#include <algorithm>

static std::string GetPath(const std::string& file)
{
    return ClientConfig::Instance().GetUserSettingsPath() + file;
}

void ReadUserFlags(const std::string& file, std::span<bool> flags)
{
    const auto content = Files::Read(GetPath(file));
    if (content && content->size() == flags.size())
    {
        std::ranges::transform(*content, flags.begin(), [](std::byte flag) { return flag != std::byte(); });
    }
}

void WriteUserFlags(const std::string& file, std::span<const bool> flags)
{
    WriteSettings(GetPath(file), std::as_bytes(flags));
}
