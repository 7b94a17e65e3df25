#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "records/Places.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

// A place in the world: x, height, z. A record with one that is off every map counts as damaged.
inline glm::vec3 ReadPlace(ByteReader& reader)
{
    constexpr float highest = 10'000;
    const auto x = reader.Read<float>(), height = reader.Read<float>(), z = reader.Read<float>();
    const glm::vec3 place(x, height, z);
    if (!IsOnMap(place.x, place.z) || !(std::fabs(place.y) <= highest))
    {
        reader.Reject();
    }
    return place;
}

// The same without its height: x and z.
inline glm::vec2 ReadGroundPlace(ByteReader& reader)
{
    const auto x = reader.Read<float>(), z = reader.Read<float>();
    const glm::vec2 place(x, z);
    if (!IsOnMap(place.x, place.y))
    {
        reader.Reject();
    }
    return place;
}

// In units for each step of 20 ms.
inline float ReadSpeed(ByteReader& reader)
{
    const auto speed = reader.Read<float>();
    if (!(speed >= 0 && speed <= MapReach))
    {
        reader.Reject();
    }
    return speed;
}

// In radians.
inline float ReadDirection(ByteReader& reader)
{
    const auto direction = reader.Read<float>();
    if (!std::isfinite(direction))
    {
        reader.Reject();
    }
    return direction;
}
