/*
 * Describes the land by functions of x and z, with no stored grid. GetLand measures how far a
 * position is inside the coast; GetHeight turns that into beach, dunes, hills and headland and
 * levels the ways last, while GetShore rescales it. GetFloor differs from GetHeight just on the
 * pier.
 */
#include "practice/art/ShoreLand.h"

#include "practice/art/Noise.h"
#include "practice/art/Ways.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

namespace
{
constexpr float WaterHeight = 0, PierHeight = 0.62f;

// x, height and z, unlike FarLand. The last point lies at the near end of the pier, slightly below
// its deck.
constexpr glm::vec3 BeachWay[] = {{-1, 7, -108},   {-1, 6.7f, -56}, {-1, 5, -45},  {-1, 3.6f, -37},
                                  {-1, 3.2f, -16}, {-1, 3.0f, -11}, {3, 1.7f, -3}, {7, 0.55f, 10}};
constexpr glm::vec3 WoodWay[] = {{-1, 3.0f, -12}, {11, 2.8f, -15}, {25, 3.0f, -14}};
constexpr glm::vec3 HeadlandWay[] = {
    {-1, 3.1f, -13}, {-14, 3.5f, -13}, {-24, 5.2f, -5}, {-28, 6.8f, 5}, {-28, 7.2f, 17}};
constexpr Way Ways[] = {{BeachWay, 1.4f}, {WoodWay, 0.9f}, {HeadlandWay, 0.9f}};

// x, z and the radius: the banks of the meadow.
constexpr glm::vec3 FarLand[] = {{-18, 72, 16}, {14, 82, 21}, {-52, 84, 19}, {46, 92, 24}, {84, 84, 22}};

// In units, roughly; below 0 in the water.
float GetLand(const glm::vec2& position)
{
    // The z where the water begins for this x: about 11 in the middle, up to 15 more in the west
    // and 9 more in the east, plus waves.
    const float coast = 11 + 15 * Rise(-position.x, 17, 27) + 9 * Rise(position.x, 22, 37) +
                        1.4f * std::sin(position.x * 0.23f + 0.6f) + 1.1f * Noise(position * 0.2f, Endless, 21);
    float land = coast - position.y;
    for (const glm::vec3& far : FarLand)
    {
        land =
            std::max(land, far.z + 2 * Noise(position * 0.2f, Endless, 22) - glm::distance(position, {far.x, far.y}));
    }
    return land;
}
}

float ShoreLand::GetHeight(const glm::vec2& position)
{
    const float land = GetLand(position), x = position.x, z = position.y;
    // One can wade far out on this side. Above the beach lie the dunes.
    const float slope = glm::mix(0.13f, 0.4f, Rise(z, 20, 36));
    // Far enough inland this gives 0.09 * 11 = 0.99, and the dunes add 2, which makes about 3.
    float height = land < 0 ? std::max(slope * land, -2.5f) : 0.09f * std::min(land, 11.0f);
    height += 2.0f * Rise(land, 10, 19);
    const float wobble = 1.1f * Noise(position * 0.23f, Endless, 23);
    float hills = 0.55f * Noise(position * 0.12f, Endless, 24) + 0.25f * Noise(position * 0.3f, Endless, 25);
    hills += 4 * Rise(-z + wobble, 34, 52) + 4 * Rise(x + wobble, 37, 54);
    height += hills * Rise(land, 6, 14);
    height += 1.6f * Rise(11 - glm::distance(position, FarTower), 0, 7);

    // Apart from the wobble, the smallest of the four is positive just where all four borders are
    // kept. Within 2.2 units the land then climbs to the plateau, which makes the cliff. This
    // comes after the hills, which it replaces, and before the ways, which have to cut through it.
    const float inHeadland = std::min({-20.5f - x, land - 1.2f, z + 16 - 0.4f * (x + 20), 40 - z}) + 1.4f * wobble;
    height = glm::mix(height, 6.0f + 1.2f * wobble, Rise(inHeadland, 0, 2.2f));
    for (const Way& way : Ways)
    {
        height = Level(way, position, height);
    }
    return height;
}

float ShoreLand::GetFloor(const glm::vec2& position)
{
    const bool onPier = glm::clamp(position, PierLow, PierHigh) == position;
    return onPier ? PierHeight : GetHeight(position);
}

float ShoreLand::GetWaterHeight(const glm::vec2&)
{
    return WaterHeight;
}

// The sand reaches far up.
float ShoreLand::GetShore(const glm::vec2& position)
{
    const float land = GetLand(position);
    // A limit of 4 is thus reached 21 units inland on this side, but after 4 beyond z = 40.
    return land < 0 || position.y > 40 ? land : 0.19f * land;
}

float ShoreLand::GetPath(const glm::vec2& position)
{
    return GetPathOf(Ways, position);
}

float ShoreLand::GetPaving(const glm::vec2&)
{
    return -1e9f;
}

glm::vec2 ShoreLand::GetPointOfPath(float along)
{
    // The legs are 4, 8.9 and 13.6 long. PathLength ends 7.1 along the last one, near (5.1, 3.7),
    // and a larger value goes straight on.
    const glm::vec2 from(-1, -15), bend(-1, -11), to(3, -3), end(7, 10);
    const float first = glm::distance(from, bend), second = glm::distance(bend, to);
    return along < first            ? from + along * glm::normalize(bend - from)
           : along < first + second ? bend + (along - first) * glm::normalize(to - bend)
                                    : to + (along - first - second) * glm::normalize(end - to);
}
