#include "practice/Scripts.h"

#include "practice/Content.h"

namespace
{
// Run in this order when the game starts.
constexpr std::string_view List = R"xml(<?xml version="1.0" encoding="UTF-8"?>
<Scripts>
    <Script path="Lua/Colors.lua"/>
</Scripts>
)xml";

// What layouts may name as a font colour.
constexpr std::string_view Colors = R"lua(White = { r = 255, g = 255, b = 255, a = 255 }
Gold = { r = 230, g = 204, b = 77, a = 255 }
)lua";
}

void WriteScripts(const std::filesystem::path& localization)
{
    WriteContent(localization / "Lua/Lua.xml", List);
    WriteContent(localization / "Lua/Colors.lua", Colors);
}
