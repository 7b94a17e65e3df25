#pragma once

#include "practice/art/Land.h"

// The land around the login scene's camera: a terrace with a mosaic at the origin, from which a path leads through a
// gate down to a lake. Positions are x and z.
namespace Landscape
{
constexpr float WaterHeight = -2.6f;
constexpr glm::vec2 Gate(0.6f, 14.7f);
constexpr float RingInside = 3.14f, RingOutside = 3.68f; // radii of the stone ring that ends the terrace

float GetHeight(const glm::vec2& position);

// How far inside something a position lies; below 0 outside. In units, roughly.
float GetPaving(const glm::vec2& position);
float GetPath(const glm::vec2& position);
float GetLand(const glm::vec2& position); // the lake's shore is at 0

// From the hills down to the lake. The path's bends are round there.
constexpr float PathLength = 100;
glm::vec2 GetPointOfPath(float along);

constexpr Land Shape{GetHeight, GetHeight, [](const glm::vec2&) { return WaterHeight; }, GetLand, GetPath, GetPaving};
}
