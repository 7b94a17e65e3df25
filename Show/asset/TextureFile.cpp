/*
 * Loads a file and parses it as DDS. The bytes move into their shared buffer before parsing,
 * because the picture refers to them there; damaged files keep their bytes but have no picture.
 */
#include "Show/asset/TextureFile.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"

TextureFile ReadTextureFile(const std::string& path)
{
    std::optional<std::vector<std::byte>> bytes = Files::Read(path);
    if (!bytes)
    {
        LogSys("no texture file %s", path.c_str());
        return {};
    }
    TextureFile file{std::make_shared<const std::vector<std::byte>>(std::move(*bytes)), {}};
    file.Picture = DdsFile::Read(*file.Bytes);
    if (!file.Picture)
    {
        LogSys("%s is damaged or no DDS file", path.c_str());
    }
    return file;
}
