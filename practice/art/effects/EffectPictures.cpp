/*
 * Paints the pictures of effects by calculation and lays their frames out in sheets.
 * PaintEffectPicture goes through the texels of a sheet, and PaintTexel asks the picture's painter
 * several times for each. A painter knows only a place between -1 and 1, with y downwards, and a
 * time from 0 to below 1, and it keeps no state. There are two kinds: light, whose strength is
 * both colour and alpha, and paint, which mostly measures a depth and gets its colours from Fill
 * or Draw. The table at the end ties names, frames, sizes and painters together.
 */
#include "practice/art/effects/EffectPictures.h"

#include "practice/art/Angles.h"
#include "practice/art/Random.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <stdexcept>
#include <string>

using glm::vec2, glm::vec3, glm::vec4;

namespace
{
constexpr vec3 White(1), Ivory(1.0f, 0.96f, 0.80f), Gold(1.0f, 0.78f, 0.28f), Orange(0.98f, 0.48f, 0.12f),
    Lacquer(0.72f, 0.20f, 0.11f), Amber(0.48f, 0.24f, 0.05f), Night(0.20f, 0.09f, 0.05f), Tile(0.27f, 0.50f, 0.50f),
    Rose(1.0f, 0.74f, 0.80f), Leaf(0.56f, 0.80f, 0.26f), Moss(0.20f, 0.38f, 0.10f);

// ---- Light: white, so that its user chooses the colour.

vec4 Shine(float strength)
{
    // The painters of light may go beyond 1 on purpose, which gives them a full white core.
    strength = glm::clamp(strength, 0.0f, 1.0f);
    return vec4(vec3(strength), strength);
}

vec4 PaintGlow(const vec2& place, float)
{
    float near = std::max(1 - glm::length(place), 0.0f);
    // The brackets lift the middle tones: halfway out the strength is 0.325 instead of 0.25. It is
    // 1 in the middle and 0 at radius 1, before the picture ends.
    return Shine(near * near * (1.6f - 0.6f * near));
}

vec4 PaintSpark(const vec2& place, float)
{
    // The roots pull the shape in between the axes, which leaves four thin arms. At (0.25, 0) the
    // star alone is already full, while at (0.25, 0.25) it is 0 and only the round glow is left.
    float star = 1 - std::sqrt(std::abs(place.x)) - std::sqrt(std::abs(place.y));
    float near = std::max(1 - glm::length(place) * 1.5f, 0.0f);
    return Shine(std::max(star * 3, 0.0f) + near * near);
}

// Of a streak: bright where it flies, on the left.
vec4 PaintRay(const vec2& place, float)
{
    float across = 1 - std::abs(place.y), behind = (place.x + 1) / 2;
    // The front rises within a twelfth of the length. Along the middle, the 1.6 then keeps it at
    // full strength until 0.375 of the way.
    return Shine(1.6f * across * across * (1 - behind) * std::min(behind * 12, 1.0f));
}

// Stands on its foot.
vec4 PaintBeam(const vec2& place, float)
{
    float across = std::max(1 - std::abs(place.x), 0.0f), height = (1 - place.y) / 2;
    // A broad soft beam with a narrow core. The smoothstep takes away the hard line that would
    // show at the foot, where the beam is strongest.
    return Shine((across * across * 0.6f + std::pow(across, 8.0f) * 0.7f) * (1 - height) *
                 glm::smoothstep(0.0f, 0.06f, height));
}

// Of a band around something: rays of different heights, which rise from its lower edge.
vec4 PaintRays(const vec2& place, float)
{
    float height = (1 - place.y) / 2;
    // The noise reads x alone, so each ray is the same all the way up. 12 is the width in steps as
    // well as the period, which lets the band close without a seam.
    float ray = 0.5f + 0.5f * Noise({(place.x + 1) * 6, 0.5f}, {12, 1}, 3);
    float top = 0.35f + 0.65f * ray;
    return Shine(std::max(1 - height / top, 0.0f) * (0.35f + 0.65f * ray) * glm::smoothstep(0.0f, 0.05f, height));
}

// ---- Paint.

// The colours from the edge inwards, each from that depth on. Above the edge nothing is seen.
struct Layer
{
    float Depth;
    vec3 Colour;
    float Alpha = 1;
};
// The last layer below the depth wins, so layers have to be given from the edge inwards, and there
// has to be at least one. Outside, the first colour stays with alpha 0, so smoothing at the rim
// finds the rim's own colour there.
vec4 Fill(float depth, std::initializer_list<Layer> layers)
{
    vec4 seen(layers.begin()->Colour, 0);
    for (const Layer& layer : layers)
    {
        if (depth > layer.Depth)
        {
            seen = vec4(layer.Colour, layer.Alpha);
        }
    }
    return seen;
}

float ToLine(const vec2& place, const vec2& from, const vec2& to)
{
    vec2 way = to - from;
    // The nearest place on the line, held between its two ends, which makes round caps. The ends
    // must differ, or this divides 0 by 0.
    return glm::distance(place, from + way * glm::clamp(glm::dot(place - from, way) / glm::dot(way, way), 0.0f, 1.0f));
}

// A line of light on a soft ground of its own, so that it shows on bright stone and on grass.
vec4 Draw(float distance, float width)
{
    if (distance < width)
    {
        return vec4(glm::mix(Ivory, Gold, glm::smoothstep(0.4f, 1.0f, distance / width)), 1);
    }
    // The soft ground starts at the edge of the line with 0.62 and ends at 4.2 times the width
    // from the middle.
    float near = std::max(1 - (distance - width) / (width * 3.2f), 0.0f);
    return vec4(Amber, 0.62f * near * near);
}

constexpr std::initializer_list<Layer> Fire = {{0, Lacquer, 0.75f}, {0.05f, Orange}, {0.22f, Gold}, {0.40f, Ivory}};

// A tongue of fire that burns out.
vec4 PaintFlame(const vec2& place, float time)
{
    // The bend is 0 at the foot and grows with height, so the flame sways but stays where it
    // stands.
    float height = (1 - place.y) / 2, bend = 0.26f * height * std::sin(height * 5 - time * 7 + 1);
    float width = 1.9f * std::pow(height, 0.45f) * std::pow(1 - height, 1.2f);
    // The flame shrinks with the square of the time. Its greatest depth is about 0.58 at first,
    // enough for the ivory core, but 0.095 in the last of its 16 frames, where only lacquer and
    // orange are left.
    return Fill((width - std::abs(place.x - bend)) * 0.8f - 0.55f * time * time, Fire);
}

// Of something that flies to the left.
vec4 PaintTail(const vec2& place, float time)
{
    float behind = (place.x + 1) / 2;
    float width = 0.78f * std::sqrt(std::min(behind * 4, 1.0f)) * std::pow(1 - behind, 0.7f);
    // The noise moves by 2 over the whole time, which is its period along the tail, so the frames
    // can repeat without a jump.
    float ragged = Noise({behind * 4 - time * 2, place.y * 1.8f + 4}, {2, 4096}, 6);
    // The ragged part is 0 at both ends and strongest in the middle, which keeps the head round.
    float depth = width + 0.65f * ragged * std::min(behind, 1 - behind) - std::abs(place.y);
    // Depth counts for less towards the end, 1.15 in front and 0.60 behind, so the hot colours
    // stay near the head.
    return Fill(depth * (1.15f - 0.55f * behind), Fire);
}

// White: its user gives it a colour.
vec4 PaintPuff(const vec2& place, float time)
{
    float lumps = Noise(place * 1.8f + vec2(7, 2), Endless, 9), holes = Noise(place * 2.6f + vec2(1, 8), Endless, 5);
    // Holes make some places vanish sooner than others, so the puff breaks up instead of only
    // shrinking.
    float depth = 0.74f - glm::length(place) + 0.30f * lumps - time * time * (0.5f + 0.8f * holes);
    // Lit from above and a little from the left; the border between white and grey is hard.
    float light = depth * 0.9f - place.y * 0.55f - place.x * 0.3f;
    return Fill(depth,
                {{0, vec3(0.70f, 0.66f, 0.64f), 0.8f}, {0.05f, light > 0.28f ? White : vec3(0.84f, 0.81f, 0.78f)}});
}

vec4 PaintBurst(const vec2& place, float)
{
    float turn = std::atan2(place.y, place.x) / TwoPi + 0.5f, point = std::abs(glm::fract(turn * 9) * 2 - 1);
    // Nine points. Between them the edge is at 0.34; at a point it is at 0.76, more or less by the
    // noise, which has 9 as its period so that the points match where the circle closes.
    float reach = 0.34f + (0.42f + 0.22f * Noise({turn * 9 + 0.5f, 0.5f}, {9, 1}, 2)) * point * point;
    return Fill(reach - glm::length(place), {{0, Lacquer}, {0.05f, Orange}, {0.12f, Gold}, {0.22f, Ivory}});
}

vec4 PaintCut(const vec2& place, float)
{
    float width = 0.13f * (1 - place.x * place.x);
    // The cut hangs down a little in its middle and runs out to nothing at both ends. White shows
    // only where it is wide enough, up to about 0.78 from the middle.
    return Fill(width - std::abs(place.y + 0.12f * (place.x * place.x - 0.5f)),
                {{0, Lacquer}, {0.025f, Gold}, {0.05f, White}});
}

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
    float depth = 0.9f - std::abs(place.x) * 2.4f - std::abs(place.y);
    return Fill(depth, {{0, vec3(0.20f, 0.46f, 0.76f)}, {0.18f, place.x < 0 ? White : vec3(0.62f, 0.86f, 1.0f)}});
}

// Four petals, which are a cross from afar.
vec4 PaintBlossom(const vec2& place, float)
{
    vec2 size = glm::abs(place);
    float along = std::max(size.x, size.y), across = std::min(size.x, size.y);
    // A petal reaches from 0.08 to 0.92 along its axis and 0.29 to each side.
    float depth = 0.36f - glm::length(vec2((along - 0.50f) * 0.85f, across * 1.25f));
    float heart = 0.20f - glm::length(place);
    // Adding 0.05 to the heart draws a dark rim around it, also in the gaps between the petals.
    return heart > 0
               ? vec4(Ivory, 1)
               : Fill(std::max(depth, heart + 0.05f), {{0, Moss}, {0.09f, Leaf}, {0.22f, vec3(0.82f, 0.96f, 0.50f)}});
}

// It turns and tumbles.
vec4 PaintPetal(const vec2& place, float time)
{
    vec2 along = GetDirection(time * TwoPi), across(-along.y, along.x);
    float open = 0.25f + 0.45f * std::abs(std::cos(time * TwoPi * 1.5f));
    vec2 inside(glm::dot(place, along), glm::dot(place, across) / open);
    // The last term makes one end longer: the petal reaches 0.93 one way and 0.73 the other.
    float depth = 0.82f - glm::length(inside) - 0.12f * inside.x;
    return Fill(depth, {{0, vec3(0.80f, 0.36f, 0.48f)}, {0.14f, Rose}, {0.50f, vec3(1.0f, 0.90f, 0.92f)}});
}

// It swells, and bursts at the end.
vec4 PaintBubble(const vec2& place, float time)
{
    constexpr vec3 plum(0.30f, 0.12f, 0.36f), violet(0.62f, 0.34f, 0.70f), lilac(0.84f, 0.62f, 0.88f);
    float radius = 0.45f + 0.45f * std::min(time * 1.3f, 1.0f), far = glm::length(place);
    // With eight frames, only the last, at 0.875, shows the burst. The radius has been at its full
    // 0.90 since time 0.77.
    if (time > 0.80f)
    {
        float gap = std::abs(glm::fract(std::atan2(place.y, place.x) / TwoPi * 6 + 0.5f) - 0.5f);
        return vec4(plum, std::abs(far - radius) < 0.07f && gap < 0.22f ? 1.0f : 0.0f);
    }
    if (glm::length(place - vec2(-0.32f, -0.36f) * radius) < 0.20f * radius)
    {
        return vec4(Ivory, 1);
    }
    return Fill(radius - far, {{0, plum}, {0.13f, violet, 0.85f}, {0.36f, lilac, 0.70f}});
}

vec4 PaintRing(const vec2& place, float)
{
    // The soft ground of this line ends at radius 0.989. A wider one would be cut off by the edge
    // of the picture.
    return Draw(std::abs(glm::length(place) - 0.80f), 0.045f);
}

// The outer part of the chanting circle: petals between two rings.
vec4 PaintChantRing(const vec2& place, float)
{
    constexpr float count = 12;
    float far = glm::length(place), turn = std::atan2(place.y, place.x) / TwoPi;
    float side = std::abs(glm::fract(turn * count) - 0.5f) * TwoPi / count * far, height = (far - 0.66f) / 0.26f;
    // The height is tested first, since std::pow gives no number for a negative base here. 1 means
    // far from a petal's outline, so the rings decide there.
    float petal = height > 0 && height < 1 ? std::abs(side - 0.30f * std::pow(height, 0.6f) * (1 - height)) : 1.0f;
    vec4 drawn = Draw(std::min({std::abs(far - 0.94f), std::abs(far - 0.64f), petal}), 0.014f);
    constexpr float shade = 0.30f; // on which the circle is seen
    // Inside the outer ring, the dark ground takes over wherever the line's own is fainter than
    // it.
    return drawn.a < shade && far < 0.94f ? vec4(Night, shade) : drawn;
}

// And the inner one: two squares and a ring.
vec4 PaintChantStar(const vec2& place, float)
{
    auto square = [&](const vec2& inside)
    { return std::abs(std::max(std::abs(inside.x), std::abs(inside.y)) - 0.62f); };
    // The same place turned by 45 degrees. The corners of both squares are 0.877 from the middle,
    // just inside the ring at 0.90.
    vec2 turned = vec2(place.x + place.y, place.x - place.y) * 0.70710678f;
    float far = glm::length(place);
    return Draw(std::min({square(place), square(turned), std::abs(far - 0.36f), std::abs(far - 0.90f)}), 0.022f);
}

// Of a weapon: new on the left, the tip above.
vec4 PaintTrail(const vec2& place, float)
{
    float age = (place.x + 1) / 2, inwards = (place.y + 1) / 2;
    float shown = glm::smoothstep(1.0f, 0.5f, age + 0.5f * inwards) * glm::smoothstep(0.0f, 0.02f, inwards);
    // Falls to 0.41 a tenth of the way inwards, so only a narrow band along the path of the tip is
    // nearly white and solid.
    float edge = std::exp(-inwards * 9);
    return vec4(glm::mix(Ivory, White, edge), shown * (0.45f * (1 - inwards) + 0.55f * edge));
}

// A round shield with a roof's colours.
vec4 PaintShield(const vec2& place, float)
{
    float far = glm::length(place), turn = std::atan2(place.y, place.x) / TwoPi;
    vec3 field = std::abs(glm::fract(turn * 4 + 0.125f) - 0.5f) < 0.20f ? Tile * 1.55f : Tile * 1.05f;
    field *= 1.12f - 0.30f * place.y;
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
    float height = (1 - place.y) / 2, width = 2.5f * std::pow(height, 0.6f) * std::pow(1 - height, 0.9f);
    vec3 colour = glm::mix(vec3(1.0f, 0.93f, 0.80f), vec3(0.98f, 0.52f, 0.62f), height * height);
    return Fill(width - std::abs(place.x),
                {{0, vec3(0.70f, 0.24f, 0.34f)}, {0.07f, colour}, {width - 0.03f, glm::mix(colour, White, 0.5f)}});
}

// A drop that shows where to go.
vec4 PaintPointer(const vec2& place, float)
{
    float height = (1 - place.y) / 2; // the tip is below
    // Below 0.62 a cone, above it half an ellipse. Both are 0.589 wide where they meet, since
    // 0.1444 is 0.38 squared and 0.38 * 1.55 = 0.62 * 0.95, so a change to one needs a change to
    // the other.
    float width = height < 0.62f ? height * 0.95f
                                 : std::sqrt(std::max(0.1444f - (height - 0.62f) * (height - 0.62f), 0.0f)) * 1.55f;
    return Fill(width - std::abs(place.x),
                {{0, Night}, {0.10f, Lacquer}, {0.22f, place.x < 0.06f ? Orange : Lacquer * 1.2f}});
}

// ---- The marks over heads. Their lines are as thick as letters for children.

vec4 Mould(float depth, float height, const vec3& colour)
{
    // Height goes from 0 below to 1 above and lightens the colour upwards, so the mark looks
    // round.
    return Fill(depth, {{0, Night},
                        {0.085f, glm::mix(colour * 0.72f, colour, height)},
                        {0.17f, glm::mix(colour, White, 0.55f * height)}});
}

vec4 PaintNews(const vec2& place, float)
{
    float share = glm::clamp((place.y + 0.72f) / 0.95f, 0.0f, 1.0f);
    // The bar gets thinner downwards, from 0.27 to 0.17. The greater depth of bar and dot joins
    // them into one shape.
    float bar = 0.27f - 0.10f * share - ToLine(place, {0, -0.64f}, {0, 0.16f});
    return Mould(std::max(bar, 0.23f - glm::distance(place, {0, 0.68f})), 0.5f - place.y * 0.5f, Gold);
}

vec4 MouldQuestion(const vec2& place, const vec3& colour)
{
    vec2 inside = place - vec2(0, -0.40f);
    // Three quarters of a ring, which goes on downwards.
    bool isOpen = inside.x < 0 && inside.y > -0.05f;
    // In the open quarter the distance goes to the two ends of the ring, which rounds them. The
    // lower end, at (0, 0.34) from the ring's middle, is the place where the stem begins.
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

// Name, columns, rows, size of a frame, whether it is light, and painter. Just the painters that
// use the time have more than one frame. Names should differ, as the search takes the first that
// fits.
constexpr EffectPicture Pictures[] = {
    {"Glow", 1, 1, 64, true, PaintGlow},
    {"Spark", 1, 1, 64, true, PaintSpark},
    {"Ray", 1, 1, 64, true, PaintRay},
    {"Beam", 1, 1, 64, true, PaintBeam},
    {"Rays", 1, 1, 128, true, PaintRays},
    {"Flame", 4, 4, 64, false, PaintFlame},
    {"Tail", 2, 2, 128, false, PaintTail},
    {"Trail", 1, 1, 128, false, PaintTrail},
    {"Puff", 4, 4, 64, false, PaintPuff},
    {"Burst", 1, 1, 128, false, PaintBurst},
    {"Cut", 1, 1, 128, false, PaintCut},
    {"Ice", 1, 1, 64, false, PaintIce},
    {"Splinter", 1, 1, 32, false, PaintSplinter},
    {"Blossom", 1, 1, 64, false, PaintBlossom},
    {"Petal", 4, 4, 32, false, PaintPetal},
    {"Bubble", 4, 2, 64, false, PaintBubble},
    {"Ring", 1, 1, 128, false, PaintRing},
    {"ChantRing", 1, 1, 256, false, PaintChantRing},
    {"ChantStar", 1, 1, 128, false, PaintChantStar},
    {"Shield", 1, 1, 128, false, PaintShield},
    {"Lotus", 1, 1, 128, false, PaintLotus},
    {"Pointer", 1, 1, 64, false, PaintPointer},
    {"News", 1, 1, 128, false, PaintNews},
    {"Answer", 1, 1, 128, false, PaintAnswer},
    {"Waiting", 1, 1, 128, false, PaintWaiting},
};

// Several looks at each texel make smooth edges.
vec4 PaintTexel(const EffectPicture& picture, const vec2& corner, float time)
{
    constexpr int looks = 4;
    vec3 colour(0), hidden(0);
    float alpha = 0;
    for (int i = 0; i < looks * looks; ++i)
    {
        vec2 inside = (vec2(i % looks, i / looks) + 0.5f) / float(looks);
        // Each look is in the middle of its sixteenth of a texel, so no place is exactly -1 or 1.
        // The painters' powers of a height or a length rely on that range.
        vec4 seen = picture.Paint((corner + inside) * (2.0f / float(picture.Size)) - 1.0f, time);
        colour += vec3(seen) * seen.a;
        hidden += vec3(seen);
        alpha += seen.a;
    }
    constexpr float all = looks * looks;
    if (picture.IsLight)
    {
        // Light keeps its plain average, so it gets darker as it gets fainter.
        return vec4(hidden / all, alpha / all);
    }
    // Paint is weighted by alpha, so a half-covered texel has the full colour of what is seen.
    // Where nothing is seen, the plain average avoids a division by 0 and still keeps the rim's
    // colour.
    return vec4(alpha > 0 ? colour / alpha : hidden / all, alpha / all);
}
}

std::span<const EffectPicture> GetEffectPictures()
{
    return Pictures;
}

const EffectPicture& FindEffectPicture(std::string_view name)
{
    for (const EffectPicture& picture : Pictures)
    {
        if (picture.Name == name)
        {
            return picture;
        }
    }
    // An unknown name ends here, so the reference returned above is always to an entry of the
    // constant table.
    throw std::runtime_error("no picture " + std::string(name));
}

PracticeImage PaintEffectPicture(const EffectPicture& picture)
{
    PracticeImage sheet(picture.Columns * picture.Size, picture.Rows * picture.Size);
    for (uint32_t y = 0; y < sheet.Height; ++y)
    {
        for (uint32_t x = 0; x < sheet.Width; ++x)
        {
            // Frames go from left to right and then down. In the sheet of the flame, the texel
            // (130, 70) is in column 2 of row 1: frame 6 of 16, with time 0.375. Time 1 is never
            // reached, so a movement that repeats doesn't show its first frame twice.
            uint32_t frame = y / picture.Size * picture.Columns + x / picture.Size;
            sheet.At(x, y) = PaintTexel(picture, {x % picture.Size, y % picture.Size},
                                        float(frame) / float(picture.Columns * picture.Rows));
        }
    }
    return sheet;
}
