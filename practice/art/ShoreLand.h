#pragma once

#include "practice/art/Land.h"

// The lake's other side: a beach below dunes, between a headland in the west and a wood in the east. A path leads up to
// the headland's end, from which one sees the meadow's tower. Positions are x and z.
namespace ShoreLand
{
constexpr glm::vec2 PierLow(5.5f, 10), PierHigh(8.5f, 19); // corners of its deck
constexpr glm::vec2 FarTower(-20, 61.5f); // of the meadow, which looks the further away for being small

float GetHeight(const glm::vec2& position);
float GetFloor(const glm::vec2& position);
float GetWaterHeight(const glm::vec2& position);
float GetShore(const glm::vec2& position);
float GetPath(const glm::vec2& position);
float GetPaving(const glm::vec2& position); // there is none

// From the dunes down to the pier.
constexpr float PathLength = 20;
glm::vec2 GetPointOfPath(float along);

constexpr Land Shape{GetHeight, GetFloor, GetWaterHeight, GetShore, GetPath, GetPaving};
}
