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
constexpr std::string_view Colors = R"lua(White = { r = 1, g = 1, b = 1, a = 1 }
Gold = { r = 0.9, g = 0.8, b = 0.3, a = 1 }
)lua";
}

void WriteScripts(const std::filesystem::path& localization)
{
    WriteContent(localization / "Lua/Lua.xml", List);
    WriteContent(localization / "Lua/Colors.lua", Colors);
}
