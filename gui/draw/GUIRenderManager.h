#pragma once

#include "gui/draw/GUITexture.h"
#include "Lib_Base/Inc/Singleton.h"

#include <string_view>

namespace UI
{
class GUIFont;

// Textures and fonts, each once under its name, whatever its letter case.
class GUIRenderManager : public Singleton<GUIRenderManager>
{
public:
    // A picture file. One that is missing or broken shows "Error.dds".
    GUITexture& LoadTexture(std::string_view path);
    // Something that others draw into, as previews of models do.
    GUITexture& CreateTexture(std::string_view name, uint32_t width, uint32_t height);

    // Size in points; fonts that differ in their flag only are different fonts with the same letters. One that cannot
    // be read draws nothing and has no width; the log says so once.
    GUIFont& CreateFont(std::string_view path, int32_t size, int32_t flag = 0);
    // Null when nobody has made it yet.
    GUIFont* FindFont(std::string_view path, int32_t size, int32_t flag = 0);
};
}
