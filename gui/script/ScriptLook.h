#pragma once

#include "Lib_Base/Inc/Color.h"

#include <optional>
#include <string>
#include <string_view>

namespace UI
{
class GUIFont;
}

// What the scripts of the layouts define under a name. Nothing, and no error of a script, when they don't.

// White = { r = 255, g = 255, b = 255, a = 255 }
std::optional<ColorRecord> FindScriptColor(std::string_view name);
// Normal = { name = "Normal", path = "./Fonts/MainFont.ttf", size = 10, flag = 0 }, with the size in points
const UI::GUIFont* FindScriptFont(std::string_view name);
std::optional<std::u16string> FindScriptText(std::string_view name);
