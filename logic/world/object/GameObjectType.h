#pragma once

#include <cstddef>
#include <cstdint>

// What stands in the world, in the order in which the game goes through it.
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
