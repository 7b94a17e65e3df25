/*
 * Paints lights from formulas over the place alone; each has a single frame, so the painters
 * ignore the time. They work out a brightness and leave it to Shine to make a colour of it.
 * GetLights gives a view of a constant table, which stays valid as long as the program runs.
 */
#include "practice/art/effects/Drawing.h"
#include "practice/art/effects/Pictures.h"
#include "practice/art/Noise.h"

namespace
{
vec4 PaintGlow(const vec2& place, float)
{
    float near = std::max(1 - glm::length(place), 0.0f);
    return Shine(near * near * (1.6f - 0.6f * near));
}

vec4 PaintSpark(const vec2& place, float)
{
    // On an axis the star reaches the edge of the picture, but on a diagonal it ends where both
    // coordinates are 0.25, which makes four thin points.
    float star = 1 - std::sqrt(std::abs(place.x)) - std::sqrt(std::abs(place.y));
    float near = std::max(1 - glm::length(place) * 1.5f, 0.0f);
    return Shine(std::max(star * 3, 0.0f) + near * near);
}

// Of a streak: bright where it flies, on the left.
vec4 PaintRay(const vec2& place, float)
{
    float across = 1 - std::abs(place.y), behind = (place.x + 1) / 2;
    // The last factor rises over the first twelfth, so that the bright end is not cut off hard.
    return Shine(1.6f * across * across * (1 - behind) * std::min(behind * 12, 1.0f));
}

// Stands on its foot.
vec4 PaintBeam(const vec2& place, float)
{
    float across = std::max(1 - std::abs(place.x), 0.0f), height = (1 - place.y) / 2;
    return Shine((across * across * 0.6f + std::pow(across, 8.0f) * 0.7f) * (1 - height) *
                 glm::smoothstep(0.0f, 0.06f, height));
}

// Of a band around something: rays of different heights, which rise from its lower edge.
vec4 PaintRays(const vec2& place, float)
{
    float height = (1 - place.y) / 2;
    float ray = 0.5f + 0.5f * Noise({(place.x + 1) * 6, 0.5f}, {12, 1}, 3);
    float top = 0.35f + 0.65f * ray;
    return Shine(std::max(1 - height / top, 0.0f) * (0.35f + 0.65f * ray) * glm::smoothstep(0.0f, 0.05f, height));
}

constexpr EffectPicture Pictures[] = {
    {"Glow", 1, 64, PaintGlow, true}, {"Spark", 1, 64, PaintSpark, true}, {"Ray", 1, 64, PaintRay, true},
    {"Beam", 1, 64, PaintBeam, true}, {"Rays", 1, 128, PaintRays, true},
};
}

std::span<const EffectPicture> GetLights()
{
    return Pictures;
}
