/*
 * Describes the cave's land by formulas: whether a place is inside, how high the floor is, how it
 * lies to the way, and what light arrives. GetInside is above 0 in the open and below 0 in the
 * rock, and GetLight uses it to shut out light there.
 */
#include "practice/art/CaveLand.h"

#include "practice/art/Noise.h"
#include "practice/art/Ways.h"

#include <algorithm>

namespace
{
constexpr glm::vec3 MainWay[] = {{-22, 0, -3}, {-6, 0, -3}, {2, 0, 1}, {8, 0, 2}};
constexpr Way Ways[] = {{MainWay, 1.1f}};

constexpr glm::vec2 Size(17, 13.5f); // half of the hall's

struct Lamp
{
    glm::vec3 Colour;
    float Reach; // where half of it is left
};
constexpr Lamp Fire{{1.45f, 0.84f, 0.40f}, 3.6f}, JadeGlow{{0.20f, 0.80f, 0.58f}, 2.8f},
    Day{{1.5f, 1.52f, 1.42f}, 5.0f};
constexpr glm::vec3 Night(0.22f, 0.235f, 0.29f);

glm::vec3 GetLightOf(const Lamp& lamp, const glm::vec3& offset, const glm::vec3& normal)
{
    const float distance = std::max(glm::length(offset), 0.1f), share = distance / lamp.Reach;
    // A surface side-on to the lamp still gets a quarter; nothing is left once the dot product
    // falls to -1/3.
    const float towards = std::max(0.25f + 0.75f * glm::dot(offset / distance, normal), 0.0f);
    return lamp.Colour * towards / (1 + share * share);
}
}

// Round: so the wall between the eye and the hall turns away everywhere, and hides nobody.
float CaveLand::GetInside(const glm::vec2& position)
{
    // 13.5 at the middle and 0 on the oval, so that it reads roughly as a distance to the wall;
    // the noise makes the wall uneven.
    const float hall = (1 - glm::length(position / Size)) * Size.y + 0.5f * Noise(position * 0.14f, Endless, 91);
    // Above 0 within 2.2 of a line from x -18.4 to -12; taking the larger value joins it to the
    // hall.
    const float gallery = 2.2f - glm::distance(position, {std::clamp(position.x, Daylight.x, -12.0f), Daylight.y});
    return std::max(hall, gallery);
}

float CaveLand::GetHeight(const glm::vec2& position)
{
    return Level(Ways[0], position, 0.35f * Noise(position * 0.2f, Endless, 92) + 0.12f);
}

float CaveLand::GetPath(const glm::vec2& position)
{
    return GetPathOf(Ways, position);
}

// Nothing comes through the rock.
glm::vec3 CaveLand::GetLight(const glm::vec3& place, const glm::vec3& normal)
{
    glm::vec3 light = Night * (0.7f + 0.3f * normal.y);
    const auto add = [&](const Lamp& lamp, const glm::vec2& foot, float height)
    { light += GetLightOf(lamp, glm::vec3(foot.x, height, foot.y) - place, normal); };
    std::ranges::for_each(Fires, [&](const glm::vec2& foot) { add(Fire, foot, FireHeight + 0.6f); });
    std::ranges::for_each(Jade, [&](const glm::vec2& foot) { add(JadeGlow, foot, JadeHeight); });
    add(Day, Daylight, 3.5f);
    return light * Rise(GetInside({place.x, place.z}), -3.0f, 0.4f);
}
