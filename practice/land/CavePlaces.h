#pragma once

#include <cstdint>
#include <glm/vec2.hpp>

// Where things are in the wolves' cave, as MeadowPlaces.h has it for the meadow.
namespace CavePlaces
{
constexpr uint16_t Map = 3;

constexpr glm::vec2 ReachLow(-23, -23), ReachHigh(23, 23);

constexpr glm::vec2 WayOut(-17.5f, -3);  // who gets there is outside
constexpr glm::vec2 Arrival(-11.5f, -3); // in the daylight
constexpr glm::vec2 Wolves[] = {{5, -3}, {4.5f, 6.5f}, {11, 3.5f}};
}
