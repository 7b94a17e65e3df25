/*
 * Paints the pictures of fire, smoke, blows and missiles, point by point. A painter gets a place,
 * from -1 to 1 with y pointing down, and a time. Many of them work out how deep the place lies
 * inside an outline, below zero being outside, and let Fill choose the colour from layers that go
 * from the rim inwards. GetFlames hands out the table that joins names to painters.
 */
#include "practice/art/effects/Drawing.h"
#include "practice/art/effects/Pictures.h"
#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

namespace
{
constexpr std::initializer_list<Layer> Fire = {{0, Lacquer, 0.75f}, {0.05f, Orange}, {0.22f, Gold}, {0.40f, Ivory}};

constexpr std::initializer_list<Layer> Spirit = {
    {0, Tile * 0.75f, 0.75f}, {0.05f, vec3(0.36f, 0.70f, 0.72f)}, {0.20f, vec3(0.66f, 0.92f, 0.86f)}, {0.38f, Ivory}};

// How deep a place lies in a tongue that burns out.
float GetFlameDepth(const vec2& place, float time)
{
    // Height is 0 at the foot and 1 at the tip. The bend grows with it, so the foot stays put
    // while the tip sways.
    float height = (1 - place.y) / 2, bend = 0.26f * height * std::sin(height * 5 - time * 7 + 1);
    // Both powers need a height within 0 to 1, as a negative base gives no number. The tongue is
    // widest at a height of about 0.27; there the depth falls from 0.58 at time 0 to 0.03 at time
    // 1, so only a dark remnant is left.
    float width = 1.9f * std::pow(height, 0.45f) * std::pow(1 - height, 1.2f);
    return (width - std::abs(place.x - bend)) * 0.8f - 0.55f * time * time;
}

vec4 PaintFlame(const vec2& place, float time)
{
    return Fill(GetFlameDepth(place, time), Fire);
}

// Shares its outline with PaintFlame, so a change to GetFlameDepth alters both.
vec4 PaintSoul(const vec2& place, float time)
{
    return Fill(GetFlameDepth(place, time), Spirit);
}

// Of something that flies to the left.
vec4 PaintTail(const vec2& place, float time)
{
    float behind = (place.x + 1) / 2;
    // Swells over the first quarter to a round head, then tapers to nothing at the right.
    float width = 0.78f * std::sqrt(std::min(behind * 4, 1.0f)) * std::pow(1 - behind, 0.7f);
    float ragged = Noise({behind * 4 - time * 2, place.y * 1.8f + 4}, {2, 4096}, 6);
    // The noise counts most halfway along and not at all at either end, so the head stays smooth.
    // The factor below drops from 1.15 to 0.60 towards the end, which keeps the hot colours near
    // the head.
    float depth = width + 0.65f * ragged * std::min(behind, 1 - behind) - std::abs(place.y);
    return Fill(depth * (1.15f - 0.55f * behind), Fire);
}

// A cloud of five balls that shrink.
struct Lump
{
    float Depth = -1, Light = 0; // 0 in the middle of a ball, 1 on its upper left
};
Lump FindLump(const vec2& place, float time)
{
    constexpr vec3 balls[] = {{0, -0.26f, 0.50f},
                              {-0.44f, 0.10f, 0.40f},
                              {0.42f, 0.04f, 0.44f},
                              {-0.12f, 0.36f, 0.40f},
                              {0.26f, 0.42f, 0.34f}};
    Lump found;
    for (const vec3& ball : balls)
    {
        // The balls move outwards from 0.8 to 1 times their offsets while their radii shrink from
        // 1.05 to 0.30 times: the first goes from 0.525 to 0.15. So the cloud breaks up.
        const vec2 inside = place - vec2(ball) * (0.8f + 0.2f * time);
        const float depth = ball.z * (1.05f - 0.75f * time * time) - glm::length(inside);
        // The ball in which the place lies deepest wins, and the light comes from that same ball,
        // measured against its size.
        found = depth > found.Depth ? Lump{depth, -(inside.x * 0.5f + inside.y) / ball.z} : found;
    }
    return found;
}

// White: its user gives it a colour.
vec4 PaintPuff(const vec2& place, float time)
{
    const Lump lump = FindLump(place, time);
    const bool isLit = lump.Depth + 0.17f * lump.Light > 0.08f; // the shade is a crescent
    return Fill(lump.Depth, {{0, vec3(0.70f, 0.66f, 0.64f), 0.8f}, {0.05f, isLit ? White : vec3(0.86f, 0.83f, 0.80f)}});
}

// Fire that turns into smoke.
vec4 PaintBlaze(const vec2& place, float time)
{
    const Lump lump = FindLump(place, time);
    // In the middle of the first ball the heat is about 0.93 at time 0 and -0.3 at time 1, so it
    // has turned to smoke by then. The upper left of each ball stays hot a little longer.
    const float heat = lump.Depth * 1.3f + 0.12f * lump.Light + 0.25f - 0.75f * time;
    const vec4 smoke(0.36f, 0.20f, 0.15f, 0.9f - 0.5f * time);
    // Inside, cold places are smoke and the others fire; outside, alpha is 0.
    return lump.Depth > 0 && heat < 0 ? smoke : lump.Depth > 0 ? Fill(heat, Fire) : vec4(Lacquer, 0);
}

vec4 PaintBurst(const vec2& place, float)
{
    // `point` is 1 along nine rays and 0 midway between them. Squaring it below makes the rays
    // slender; between them the reach is 0.34.
    float turn = std::atan2(place.y, place.x) / TwoPi + 0.5f, point = std::abs(glm::fract(turn * 9) * 2 - 1);
    float reach = 0.34f + (0.42f + 0.22f * Noise({turn * 9 + 0.5f, 0.5f}, {9, 1}, 2)) * point * point;
    return Fill(reach - glm::length(place), {{0, Lacquer}, {0.05f, Orange}, {0.12f, Gold}, {0.22f, Ivory}});
}

vec4 PaintCut(const vec2& place, float)
{
    // Thickest in the middle and zero at both ends, around a line that curves from y = 0.06 in the
    // middle to -0.06 at the ends.
    float width = 0.13f * (1 - place.x * place.x);
    return Fill(width - std::abs(place.y + 0.12f * (place.x * place.x - 0.5f)),
                {{0, Lacquer}, {0.025f, Gold}, {0.05f, White}});
}

// Of a streak that is seen by day: it flies to the left.
vec4 PaintDash(const vec2& place, float)
{
    const float behind = (place.x + 1) / 2;
    return Fill(std::min(behind * 8, 1.0f - behind) * 0.9f - std::abs(place.y),
                {{0, Orange}, {0.18f, Gold}, {0.40f, Ivory}});
}

// It flies to the left.
vec4 PaintArrow(const vec2& place, float)
{
    float side = std::abs(place.y), behind = (place.x + 1) / 2;
    // Past 0.19 the factor makes the width 0, so the head ends in a straight edge. The feathers
    // begin at 0.76 and close again before the right end.
    float head = std::min(behind * 1.5f, 0.24f) * (behind < 0.19f ? 1.0f : 0.0f) - side;
    float feather =
        (behind > 0.76f ? std::min((behind - 0.76f) * 4, 0.30f) : -1.0f) - side - std::max(behind - 0.94f, 0.0f) * 6;
    // Head and feathers are tested first because they cover the ends of the shaft.
    if (head > 0 || feather > 0)
    {
        return Fill(std::max(head, feather),
                    {{0, Night}, {0.05f, head > 0 ? vec3(0.86f, 0.90f, 0.92f) : Lacquer * 1.25f}});
    }
    return Fill(behind > 0.1f && behind < 0.96f ? 0.085f - side : -1, {{0, Night}, {0.035f, Gold * 0.9f}});
}

// Of a weapon: new on the left, the tip above.
vec4 PaintTrail(const vec2& place, float)
{
    float age = (place.x + 1) / 2, inwards = (place.y + 1) / 2;
    // Fades out between 0.5 and 1. As `inwards` adds to the age, the trail vanishes from the inner
    // side first and lasts longest along the tip. The second factor softens the outermost rim.
    float shown = glm::smoothstep(1.0f, 0.5f, age + 0.5f * inwards) * glm::smoothstep(0.0f, 0.02f, inwards);
    float edge = std::exp(-inwards * 9);
    return vec4(glm::mix(Ivory, White, edge), shown * std::min(0.75f * (1 - inwards) + 0.5f * edge, 1.0f));
}

// The painters that use the time have a first number above 1; those that ignore it have 1.
constexpr EffectPicture Pictures[] = {
    {"Flame", 4, 64, PaintFlame},  {"Soul", 4, 64, PaintSoul},   {"Tail", 2, 128, PaintTail},
    {"Puff", 4, 64, PaintPuff},    {"Blaze", 4, 64, PaintBlaze}, {"Burst", 1, 128, PaintBurst},
    {"Cut", 1, 128, PaintCut},     {"Dash", 1, 64, PaintDash},   {"Arrow", 1, 128, PaintArrow},
    {"Trail", 1, 128, PaintTrail},
};
}

std::span<const EffectPicture> GetFlames()
{
    return Pictures;
}
