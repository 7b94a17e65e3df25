#pragma once

#include <cstddef>
#include <cstdint>

// What the server has for the game. All but maps and objects are one pack, without a name.
enum class PackKind : uint8_t
{
    Role, // what people look like
    Sound,
    Map,   // by the names of scenes
    Object // by their .idx files
};
constexpr size_t PackKindCount = 4;

// How much somebody waits for what is on its way.
enum class Haste : uint8_t
{
    None,
    Seen, // the player sees that it is missing
    Held  // he can't go on without it
};
