/*
 * Paints charms for effects, each by a function that gives the colour and alpha at a place in a
 * square from -1 to 1, with y downwards. Most measure a depth, above zero inside the shape, and
 * let Fill choose the colour by it. The table joins names, sizes and painters, and GetCharms hands
 * it out. Only petal and bubble use the time, and they alone have 4 in the table instead of 1.
 */
#include "practice/art/effects/Drawing.h"
#include "practice/art/effects/Pictures.h"
#include "practice/land/Angles.h"

namespace
{
// Of crystals: bright edges between the sides.
vec4 PaintIce(const vec2& place, float)
{
    float edge = std::min(1 - std::abs(place.x), 1.0f), height = (1 - place.y) / 2;
    vec3 colour = glm::mix(vec3(0.24f, 0.52f, 0.80f), vec3(0.70f, 0.90f, 1.0f), height);
    float gleam = std::abs(place.x * 0.5f + place.y - 0.1f) < 0.10f ? 0.35f : 0.0f;
    return vec4(edge < 0.10f ? White : glm::mix(colour, White, gleam), 0.95f);
}

vec4 PaintSplinter(const vec2& place, float)
{
    // A diamond, 0.9 high and 0.375 wide to each side of its middle.
    float depth = 0.9f - std::abs(place.x) * 2.4f - std::abs(place.y);
    return Fill(depth, {{0, vec3(0.20f, 0.46f, 0.76f)}, {0.18f, place.x < 0 ? White : vec3(0.62f, 0.86f, 1.0f)}});
}

// Four petals, which are a cross from afar.
vec4 PaintBlossom(const vec2& place, float)
{
    vec2 size = glm::abs(place);
    // Folds the four petals into one, which lies around 0.50 on the longer axis.
    float along = std::max(size.x, size.y), across = std::min(size.x, size.y);
    float depth = 0.36f - glm::length(vec2((along - 0.50f) * 0.85f, across * 1.25f));
    float heart = 0.20f - glm::length(place);
    return heart > 0
               ? vec4(Ivory, 1)
               : Fill(std::max(depth, heart + 0.05f), {{0, Moss}, {0.09f, Leaf}, {0.22f, vec3(0.82f, 0.96f, 0.50f)}});
}

// It turns and tumbles.
vec4 PaintPetal(const vec2& place, float time)
{
    vec2 along = GetDirection(time * TwoPi), across(-along.y, along.x);
    float open = 0.25f + 0.45f * std::abs(std::cos(time * TwoPi * 1.5f));
    // Dividing by open makes the petal narrower across, as if it were seen from the side. Its
    // width is the same at time 0 and 1, so the tumbling can repeat.
    vec2 inside(glm::dot(place, along), glm::dot(place, across) / open);
    float depth = 0.82f - glm::length(inside) - 0.12f * inside.x;
    return Fill(depth, {{0, vec3(0.80f, 0.36f, 0.48f)}, {0.14f, Rose}, {0.50f, vec3(1.0f, 0.90f, 0.92f)}});
}

// It swells, and bursts at the end.
vec4 PaintBubble(const vec2& place, float time)
{
    constexpr vec3 plum(0.30f, 0.12f, 0.36f), violet(0.62f, 0.34f, 0.70f), lilac(0.84f, 0.62f, 0.88f);
    float radius = 0.45f + 0.45f * std::min(time * 1.3f, 1.0f), far = glm::length(place);
    if (time > 0.80f)
    {
        // Six arcs are left of the rim, each 0.44 of its sixth.
        float gap = std::abs(glm::fract(std::atan2(place.y, place.x) / TwoPi * 6 + 0.5f) - 0.5f);
        return vec4(plum, std::abs(far - radius) < 0.07f && gap < 0.22f ? 1.0f : 0.0f);
    }
    if (glm::length(place - vec2(-0.32f, -0.36f) * radius) < 0.20f * radius)
    {
        return vec4(Ivory, 1);
    }
    return Fill(radius - far, {{0, plum}, {0.13f, violet, 0.85f}, {0.36f, lilac, 0.70f}});
}

// A round shield with a roof's colours.
vec4 PaintShield(const vec2& place, float)
{
    float far = glm::length(place), turn = std::atan2(place.y, place.x) / TwoPi;
    vec3 field = std::abs(glm::fract(turn * 4 + 0.125f) - 0.5f) < 0.20f ? Tile * 1.55f : Tile * 1.05f;
    field *= 1.12f - 0.30f * place.y;
    // Depth counts from the rim at 0.94, so the gold runs from radius 0.88 to 0.75, the field from
    // 0.71 to 0.32, and the boss fills the last 0.28.
    return Fill(0.94f - far, {{0, Night},
                              {0.06f, Gold},
                              {0.19f, Amber},
                              {0.23f, field},
                              {0.62f, Amber},
                              {0.66f, place.y < 0 ? Ivory : Gold}});
}

// Stands on its foot.
vec4 PaintLotus(const vec2& place, float)
{
    // Widest at height 0.4, with 0.91 to each side. The place must stay within the square, since
    // std::pow gives no number for a negative base with such exponents.
    float height = (1 - place.y) / 2, width = 2.5f * std::pow(height, 0.6f) * std::pow(1 - height, 0.9f);
    vec3 colour = glm::mix(vec3(1.0f, 0.93f, 0.80f), vec3(0.98f, 0.52f, 0.62f), height * height);
    return Fill(width - std::abs(place.x),
                {{0, vec3(0.70f, 0.24f, 0.34f)}, {0.07f, colour}, {width - 0.03f, glm::mix(colour, White, 0.5f)}});
}

constexpr EffectPicture Pictures[] = {
    {"Ice", 1, 64, PaintIce},      {"Splinter", 1, 32, PaintSplinter}, {"Blossom", 1, 64, PaintBlossom},
    {"Petal", 4, 32, PaintPetal},  {"Bubble", 4, 64, PaintBubble},     {"Shield", 1, 128, PaintShield},
    {"Lotus", 1, 128, PaintLotus},
};
}

std::span<const EffectPicture> GetCharms()
{
    // A view of a constant table, so it stays valid for the whole run.
    return Pictures;
}
