#pragma once

#include <glm/vec2.hpp>
#include <string>

struct MiniMapObject;
class UITemplate;

// What stands for somebody or something on all maps.
enum class MapMark
{
    // By the type of who stands there
    Player,
    OtherPlayer,
    Monster,
    Boss,
    NPC,
    // Who has a quest for the player, who awaits him, and where that one is
    Offer,
    Answer,
    Arrow,
    // Of the player's team
    Mate,
    Leader,

    Camera,
    Place,
    Goal, // of the player's way
    Count
};

const UITemplate& GetMarkLook(MapMark mark);
MapMark FindMark(const MiniMapObject& object);

// As players tell each other where they are.
std::u16string WriteCoordinates(const glm::vec2& place);
