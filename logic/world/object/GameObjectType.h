#pragma once

#include <cstddef>
#include <cstdint>

// The kinds of objects in the world, in the order in which the game goes through them.
enum class GameObjectType : uint8_t
{
    Player, // the player himself
    ProxyPlayer,
    Monster,
    Boss,
    NPC,
    DropObject,
    Artifact,
    Pet, // the player's own
    ProxyPet
};
constexpr size_t GameObjectTypeCount = 9;
