#pragma once

#include <cstdint>
#include <glm/vec2.hpp>

// Where things are at the shore, as MeadowPlaces.h has it for the meadow.
namespace ShorePlaces
{
constexpr uint16_t Map = 2;

constexpr glm::vec2 ReachLow(-38, -28), ReachHigh(36, 34);

constexpr glm::vec2 Arrival(1, -4.5f); // above the beach: one looks north over it, and sees the ferryman
constexpr glm::vec2 Pier(7, 17), Headland(-28, 16);
constexpr glm::vec2 Boat(8, 15); // at the pier: it leads back
// At the edge of the wood. The old ones stay behind.
constexpr glm::vec2 Boars[] = {{20, -11}, {21, -20}}, OldBoars[] = {{28, -17.5f}, {30, -8.5f}};
}
