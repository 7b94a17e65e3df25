/*
 * Paints signs and marks from distances. Each painter works out how far a place is from its lines,
 * or how deep it lies inside its outline, and Draw or Fill make a colour of that. Mould gives the
 * marks their raised look, and the two question marks differ only in the colour they hand to
 * MouldQuestion. Only the running frame has several pictures in its sheet and uses the time.
 */
#include "practice/art/effects/Drawing.h"
#include "practice/art/effects/Pictures.h"
#include "practice/land/Angles.h"

namespace
{
vec4 PaintRing(const vec2& place, float)
{
    return Draw(std::abs(glm::length(place) - 0.80f), 0.045f);
}

// The outer part of the chanting circle: petals between two rings.
vec4 PaintChantRing(const vec2& place, float)
{
    constexpr float count = 12;
    float far = glm::length(place), turn = std::atan2(place.y, place.x) / TwoPi;
    // How far the place is from the middle line of its petal, measured along the circle, and how
    // far up the petal it lies: 0 at a radius of 0.66, 1 at 0.92.
    float side = std::abs(glm::fract(turn * count) - 0.5f) * TwoPi / count * far, height = (far - 0.66f) / 0.26f;
    // Outside that range the petal counts as far away. The test also keeps negative heights from
    // the power, which would give no number.
    float petal = height > 0 && height < 1 ? std::abs(side - 0.30f * std::pow(height, 0.6f) * (1 - height)) : 1.0f;
    vec4 drawn = Draw(std::min({std::abs(far - 0.94f), std::abs(far - 0.64f), petal}), 0.014f);
    constexpr float shade = 0.30f; // on which the circle is seen
    return drawn.a < shade && far < 0.94f ? vec4(Night, shade) : drawn;
}

// And the inner one: two squares and a ring.
vec4 PaintChantStar(const vec2& place, float)
{
    auto square = [&](const vec2& inside)
    { return std::abs(std::max(std::abs(inside.x), std::abs(inside.y)) - 0.62f); };
    // The factor is one over the root of 2, so the turn by an eighth keeps all lengths and both
    // squares are equally large.
    vec2 turned = vec2(place.x + place.y, place.x - place.y) * 0.70710678f;
    float far = glm::length(place);
    return Draw(std::min({square(place), square(turned), std::abs(far - 0.36f), std::abs(far - 0.90f)}), 0.022f);
}

// Two lights run around a field, whose sides are as 8 to 3.
vec4 PaintFrame(const vec2& place, float time)
{
    // Stretched to the shape of the field first, so that the line is equally thick on all sides.
    // Then this is the distance to a rectangle with corners rounded by 0.25, negative inside.
    const vec2 outside = glm::abs(place * vec2(8.0f / 3, 1)) - vec2(8.0f / 3 - 0.55f, 0.45f);
    const float edge = glm::length(glm::max(outside, 0.0f)) + std::min(std::max(outside.x, outside.y), 0.0f) - 0.25f;
    // Twice the angle makes two lights on opposite sides. Over the whole time each runs half way
    // round, to where the other began, so the last frame leads back into the first.
    const float behind = glm::fract(time - std::atan2(place.y, place.x) / TwoPi * 2);
    vec4 line = Draw(std::abs(edge), 0.07f);
    line.a *= 0.3f + 0.7f * (1 - behind) * (1 - behind);
    return line;
}

// A drop that shows where to go.
vec4 PaintPointer(const vec2& place, float)
{
    float height = (1 - place.y) * 0.53f; // the tip is below
    // A cone up to 0.62, then an arc with a radius of 0.38. They meet without a step: 0.62 * 0.95
    // and 0.38 * 1.55 are both 0.589.
    float width = height < 0.62f ? height * 0.95f
                                 : std::sqrt(std::max(0.1444f - (height - 0.62f) * (height - 0.62f), 0.0f)) * 1.55f;
    return Fill(width - std::abs(place.x),
                {{0, Night}, {0.10f, Lacquer}, {0.22f, place.x < 0.06f ? Orange : Lacquer * 1.2f}});
}

vec4 Mould(float depth, float height, const vec3& colour)
{
    return Fill(depth, {{0, Night},
                        {0.085f, glm::mix(colour * 0.72f, colour, height)},
                        {0.17f, glm::mix(colour, White, 0.55f * height)}});
}

vec4 PaintNews(const vec2& place, float)
{
    float share = glm::clamp((place.y + 0.72f) / 0.95f, 0.0f, 1.0f);
    float bar = 0.27f - 0.10f * share - ToLine(place, {0, -0.64f}, {0, 0.16f});
    // The larger depth joins the bar and the dot below it into one shape.
    return Mould(std::max(bar, 0.23f - glm::distance(place, {0, 0.68f})), 0.5f - place.y * 0.5f, Gold);
}

vec4 MouldQuestion(const vec2& place, const vec3& colour)
{
    vec2 inside = place - vec2(0, -0.40f);
    // Three quarters of a ring, which goes on downwards.
    bool isOpen = inside.x < 0 && inside.y > -0.05f;
    // In the open quarter only the two ends of the ring count, which rounds them off. The lower
    // end, at -0.40 + 0.34 = -0.06, is where the stem begins.
    float hook = isOpen ? std::min(glm::distance(inside, {-0.34f, -0.05f}), glm::distance(inside, {0, 0.34f}))
                        : std::abs(glm::length(inside) - 0.34f);
    float depth = 0.19f - std::min(hook, ToLine(place, {0, -0.06f}, {0, 0.14f}));
    return Mould(std::max(depth, 0.22f - glm::distance(place, {0, 0.68f})), 0.5f - place.y * 0.5f, colour);
}

vec4 PaintAnswer(const vec2& place, float)
{
    return MouldQuestion(place, Gold);
}

vec4 PaintWaiting(const vec2& place, float)
{
    return MouldQuestion(place, {0.66f, 0.69f, 0.70f});
}

constexpr EffectPicture Pictures[] = {
    {"Ring", 1, 128, PaintRing},       {"ChantRing", 1, 256, PaintChantRing}, {"ChantStar", 1, 128, PaintChantStar},
    {"Pointer", 1, 64, PaintPointer},  {"News", 1, 128, PaintNews},           {"Answer", 1, 128, PaintAnswer},
    {"Waiting", 1, 128, PaintWaiting}, {"Frame", 4, 64, PaintFrame},
};
}

std::span<const EffectPicture> GetSigns()
{
    return Pictures;
}
