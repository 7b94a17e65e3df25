/*
 * Builds the mage's outfit from the body's measures: two sets of clothes, gloves, shoes and a
 * staff. A sculpt first gets its tinted shapes, then in the clothes also Relief for its bumps and
 * Paint to change the tone by place, and a part joins sculpts with their covers. The plain and the
 * fine clothes take the same path and differ only in their Stuff. The lambdas that use it copy
 * what they capture, since the sculpts outlive the functions that make them.
 */
#include "practice/art/people/Outfit.h"
#include "practice/land/Angles.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Indigo(0.27f, 0.25f, 0.50f), Violet(0.47f, 0.34f, 0.62f), Pale(0.83f, 0.79f, 0.92f),
    Silver(0.74f, 0.75f, 0.84f), Light(0.62f, 0.96f, 0.98f);
const Tone White{Pale, 0.06f, 0.5f}, Metal{Silver, 0.8f, 0.2f};

// The cloth of one set; Paint picks among these tones by place.
struct Stuff
{
    const char* Name;
    uint32_t Texels; // across
    Tone Silk, Lining, Under, Trim;
    // Adds the lobed collar, raises the band at the hem from about 0.215 to 0.36 and turns on
    // waves and blossoms.
    bool IsEmbroidered = false;
};
const Stuff Plain{"MageClothes", 512, {Indigo, 0.12f, 0.7f}, {Violet, 0.10f, 0.7f}, White, Metal},
    Fine{"MageFinery",
         1024,
         {{0.93f, 0.89f, 0.80f}, 0.20f, 0.4f},
         {{0.66f, 0.17f, 0.16f}, 0.15f, 0.5f},
         {{0.13f, 0.42f, 0.45f}, 0.15f, 0.5f},
         {{0.95f, 0.72f, 0.32f}, 0.8f, 0.2f, 0.1f},
         true};

// How far from each other the embroidery repeats: twelve times around the hem, or its ends would not meet.
constexpr float Stitch = 0.20f, FlatRadius = 12 * Stitch / TwoPi;

// Waves that cover each other like scales, the lower ones first; `place` is flat. True on their lines.
bool IsWave(const glm::vec2& place)
{
    constexpr float size = Stitch / 2, lift = 0.05f;
    const int row = int(std::floor(place.y / lift));
    // Two rows are enough, because a circle of radius 0.1 whose centre lies two rows down can't
    // reach the place. The lower row comes first and a hit returns at once, so it covers the one
    // above. At (0, 0.06) the row is 1, circle 0 is met at distance 0.6, and that is on its inner
    // line.
    for (int i = row - 1; i <= row; ++i)
    {
        const float across = place.x / (2 * size) + (i % 2 != 0 ? 0.5f : 0);
        const glm::vec2 fromMiddle((across - std::round(across)) * 2 * size, place.y - float(i) * lift);
        if (const float distance = glm::length(fromMiddle) / size; distance < 1)
        {
            return distance > 0.86f || std::abs(distance - 0.56f) < 0.08f;
        }
    }
    return false;
}

// Blossoms that somebody has strewn: 1 for petals, 2 for what is in them.
int FindBlossom(const glm::vec2& place)
{
    const float row = std::floor(place.y / Stitch);
    glm::vec2 at = place / Stitch;
    // Moves odd rows by half a stitch; with floor this works below zero, too.
    at.x += 0.5f * (row - 2 * std::floor(row / 2));
    at = (glm::fract(at) - 0.5f) * Stitch;
    // Five petals, from 0.022 to 0.046 long and turned from row to row. They must stay under 0.1,
    // half a stitch, or the edge of their cell would cut them.
    const float far = glm::length(at), petals = 0.034f + 0.012f * std::cos(5 * std::atan2(at.y, at.x) + row);
    return far < 0.012f ? 2 : far < petals ? 1 : 0;
}

Sculpt MakeBodice(const Body& body, const Stuff& stuff)
{
    const float waist = body.GetGirth().Waist;
    Sculpt trunk;
    AddTorso(trunk, body, stuff.Silk, 0.078f);
    trunk.Add(MakeDrum({0, 1.385f, 0.0f}, {waist + 0.020f, 0.070f, waist + 0.002f}, 0.02f), stuff.Lining, 0.004f);
    // Stands out 0.005 from the sash below it, or it would be hidden inside.
    trunk.Add(MakeDrum({0, 1.385f, 0.0f}, {waist + 0.025f, 0.012f, waist + 0.007f}, 0.006f), stuff.Trim, 0.002f);
    // A collar with lobes lies over the shoulders of the fine one.
    const auto getCollar = [=](const glm::vec3& point)
    {
        const float turn = std::atan2(point.x, point.z);
        const float reach = 0.215f + 0.045f * std::abs(std::cos(2 * turn)) + 0.10f * std::max(point.y - 1.80f, 0.0f);
        // How far inside the collar's edge a point is; -1 means no collar and is low enough that
        // Relief raises nothing.
        return stuff.IsEmbroidered && point.y > 1.62f ? reach - std::hypot(point.x, point.z) - 0.9f * (1.87f - point.y)
                                                      : -1.0f;
    };
    trunk.Relief = [=](const glm::vec3& point)
    { return Crease(point) + 0.014f * glm::smoothstep(-0.004f, 0.004f, getCollar(point)); };
    trunk.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Two edges that cross in front, over a lining.
        float down = 1.87f - point.y, across = std::abs(point.x) - (0.095f - down * 0.33f);
        // The opening reaches 0.095 to either side at height 1.87 and narrows by 0.33 per unit, so
        // it closes near 1.58. It is tested before the collar, which therefore can't cover it.
        if (point.z < 0.04f && point.y > 1.47f && across < 0.012f)
        {
            tone = across < -0.028f && down < 0.26f ? stuff.Lining : across < 0.0f ? stuff.Under : stuff.Trim;
        }
        else if (const float inside = getCollar(point); inside > 0)
        {
            tone = inside < 0.016f || std::abs(inside - 0.034f) < 0.005f ? stuff.Trim : stuff.Lining;
        }
    };
    return trunk;
}

Sculpt MakeRobe(const Body& body, const Stuff& stuff)
{
    Sculpt robe;
    robe.Add(MakeLimb({0, 1.36f, 0.0f}, {0, 0.06f, 0.03f}, body.GetGirth().Waist + 0.005f, 0.37f, {1.03f, 1, 0.95f}),
             stuff.Silk);
    robe.Relief = [](const glm::vec3& point) { return Fold(point, 1.36f, 0.1f, 0.030f); };
    robe.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Zero in front, so that the jump from pi to -pi is at the back. Patterns must fit a whole
        // number of times around to meet there: 14 waves in the band, 12 stitches in `flat`.
        const float turn = std::atan2(point.x, -point.z);
        const float wave = (stuff.IsEmbroidered ? 0.36f : 0.215f) + 0.022f * std::sin(turn * 14);
        // Half the opening grows from 0.05 at the waist to 0.155 one unit lower.
        float across = std::abs(point.x) - 0.05f - (1.36f - point.y) * 0.105f;
        bool isFront = point.z < 0;
        const glm::vec2 flat(turn * FlatRadius, point.y);
        // Trim comes first, so that it wins over the cloth on both sides of it.
        if (point.y < 0.10f || std::abs(point.y - wave) < 0.009f || (isFront && std::abs(across) < 0.009f))
        {
            tone = stuff.Trim;
        }
        else if (point.y < wave || (isFront && across < 0))
        {
            tone = isFront && across < 0 ? stuff.Under : stuff.Lining;
            tone = stuff.IsEmbroidered && IsWave(flat) ? stuff.Trim : tone;
        }
        else if (const int blossom = stuff.IsEmbroidered ? FindBlossom(flat) : 0)
        {
            tone = blossom == 1 ? stuff.Lining : stuff.Trim;
        }
    };
    return robe;
}

Part MakeClothes(const Body& body, const Stuff& stuff)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL), way = glm::normalize(wrist - elbow),
              end = wrist + way * 0.05f;
    Sculpt sleeve;
    sleeve.Add(MakeLimb(body.Get(Bone::ArmL), elbow, 0.076f, 0.074f), stuff.Silk);
    sleeve.Add(MakeLimb(elbow, end, 0.074f, 0.165f, {1, 1, 0.85f}), stuff.Silk, 0.05f);
    sleeve.Relief = [](const glm::vec3& point) { return Crease(point) * 1.6f; };
    sleeve.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Distance back from the sleeve's end along the forearm. The bands end at 0.028, 0.100 and
        // 0.112; beyond them the silk stays.
        float before = glm::dot(end - point, way);
        tone = before < 0.028f ? stuff.Trim : before < 0.100f ? stuff.Under : before < 0.112f ? stuff.Trim : tone;
    };
    return {stuff.Name,
            stuff.Texels,
            stuff.Texels,
            {{MakeBodice(body, stuff), body.CoverTrunk(0.16f)},
             {sleeve, body.CoverSleeve(end), true},
             {MakeRobe(body, stuff), body.CoverSkirt(1.36f, 0.07f, 0.27f)}}};
}

Part MakeStaff()
{
    auto at = [](float forward, float up = 0, float side = 0) { return glm::vec3(side, up, -forward); };
    Sculpt shaft, orb;
    shaft.Add(MakeLimb(at(-0.85f), at(0.86f), 0.021f, 0.024f), {{0.52f, 0.40f, 0.38f}, 0.15f, 0.9f});
    shaft.Add(MakeBall(at(-0.86f), glm::vec3(0.034f)), Metal, 0.01f);
    shaft.Add(MakeBall(at(0.84f), {0.045f, 0.045f, 0.05f}), Metal, 0.02f);
    for (int i = 0; i < 5; ++i) // a cup of leaves
    {
        // A fifth of a turn. The leaves bulge to 0.115 and close to 0.085, which leaves room for
        // the orb with its radius of 0.078.
        float turn = float(i) * 1.2566f, side = std::cos(turn), up = std::sin(turn);
        glm::vec3 bend = at(1.00f, up * 0.115f, side * 0.115f);
        shaft.Add(MakeLimb(at(0.86f, up * 0.03f, side * 0.03f), bend, 0.030f, 0.026f), Metal, 0.02f);
        shaft.Add(MakeLimb(bend, at(1.14f, up * 0.085f, side * 0.085f), 0.026f, 0.006f), Metal, 0.02f);
    }
    orb.Add(MakeBall(at(1.05f), glm::vec3(0.078f)), {Light, 0.9f, 0, 0.40f});
    return {"Staff",
            128,
            256,
            {{shaft, CoverLying(at(-0.86f), at(1.06f), 0.035f, 26, 10, HangFrom(0))},
             {orb, CoverLying(at(1.04f), at(1.06f), 0.078f, 7, 10, HangFrom(0))}}};
}
}

Outfit DressMage(const Body& body)
{
    Sculpt leg;
    leg.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), 0.085f, 0.062f), White);
    // Both sets of clothes go with the same gloves and shoes; the shoes take their colour from the
    // plain set.
    return {
        .Clothes = MakeClothes(body, Plain),
        .Gloves = {"MageGloves", 128, 128, {MakeFist(body, BareHands)}},
        .Shoes = {"MageShoes", 128, 128, {MakeFoot(body, Plain.Lining), {leg, body.CoverShaft(0.60f, 0.08f), true}}},
        .Weapon = MakeStaff(),
        .Finery = MakeClothes(body, Fine)};
}
