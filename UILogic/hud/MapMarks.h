#pragma once

#include <glm/vec2.hpp>
#include <string>

struct MiniMapObject;
class UITemplate;

// The marks for somebody or something on all maps.
enum class MapMark
{
    // By the type of who stands there
    Player,
    OtherPlayer,
    Monster,
    Boss,
    NPC,
    // Somebody who has a quest for the player, one who awaits him, and the place of that one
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

// Where he looks: his figure turns little by little.
float GetHeroDirection();
