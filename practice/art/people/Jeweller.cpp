/*
 * Builds one figure from sculpted parts: a coat, a head, a cap with hair, hands and shoes, and
 * tongs to hold. The makers fill Sculpt objects with solids in the body's space, where the front
 * is at negative z. Where needed they set Relief for bumps and Paint for patterns, then pair each
 * Sculpt with a cover that ties it to bones. MakeJeweller creates one Body and passes it on, so
 * that coat, hands and tongs agree on where the joints are.
 */
#include "practice/art/people/Head.h"
#include "practice/art/people/VillagerFigures.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Emerald(0.10f, 0.42f, 0.34f), Black(0.17f, 0.15f, 0.20f), Gold(0.95f, 0.75f, 0.36f),
    Silver(0.84f, 0.83f, 0.84f), Skin(0.93f, 0.74f, 0.60f), Rose(0.98f, 0.28f, 0.42f);
const Tone Coat{Emerald, 0.15f, 0.6f}, Dark{Black, 0.10f, 0.7f}, Metal{Gold, 0.8f, 0.3f};

Part MakeCoat(const Body& body)
{
    Sculpt trunk, sleeve, skirt;
    AddTorso(trunk, body, Coat, 0.084f);
    trunk.Add(MakeDrum({0, 1.885f, 0.015f}, {0.105f, 0.040f, 0.105f}, 0.018f), Metal, 0.006f); // a stiff collar
    trunk.Add(MakeDrum({0, 1.392f, -0.005f}, {0.186f, 0.040f, 0.170f}, 0.018f), Dark, 0.004f);
    trunk.Add(MakeBall({0, 1.392f, -0.185f}, {0.034f, 0.034f, 0.020f}), {Rose, 0.9f, 0, 0.35f}, 0.003f);
    trunk.Relief = Crease;
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // The front closes from the neck to the right, with buttons.
        float seam = std::abs(point.x + 0.055f - (1.86f - point.y) * 0.16f);
        // Seam and buttons lean by the same 0.16 per unit of height. Folding the height about 1.62
        // and taking off 0.085 gives two buttons from one formula, at 1.535 and 1.705; the upper
        // one lies at x = -0.020 + 0.155 * 0.16, about 0.005.
        float button = std::hypot(point.x + 0.020f - (1.86f - point.y) * 0.16f, std::abs(point.y - 1.62f) - 0.085f);
        // Only the front is repainted, and only where the surface still has the coat's own green.
        if (point.z < 0 && point.y > 1.44f && point.y < 1.85f && tone.Colour == Emerald)
        {
            tone = seam < 0.014f || button < 0.016f ? Metal : tone;
        }
    };
    glm::vec3 elbow = body.Get(Bone::ForearmL), way = glm::normalize(body.Get(Bone::HandL) - elbow),
              end = body.Get(Bone::HandL) + way * 0.01f;
    sleeve.Add(MakeLimb(body.Get(Bone::ArmL), elbow, 0.084f, 0.080f), Coat);
    sleeve.Add(MakeLimb(elbow, end, 0.080f, 0.078f), Coat, 0.05f);
    // The cuff is wider than the sleeve, 0.094 to 0.102 against about 0.08, so it stands out
    // around the last 0.10 of the arm.
    sleeve.Add(MakeLimb(end - way * 0.10f, end, 0.094f, 0.102f), Dark, 0.006f);
    sleeve.Relief = [](const glm::vec3& point) { return Crease(point) * 1.4f; };
    // Captured by value, because Paint leaves this function inside the returned part.
    sleeve.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Distance back from the cuff's end along the arm. The rings lie at 0.021 to 0.039 and at
        // 0.097 to 0.113, so the second one covers the cuff's upper edge at 0.10.
        float before = glm::dot(end - point, way);
        tone = std::abs(before - 0.030f) < 0.009f || std::abs(before - 0.105f) < 0.008f ? Metal : tone;
    };
    skirt.Add(MakeLimb({0, 1.36f, 0}, {0, 0.30f, 0.02f}, 0.175f, 0.290f, {1.05f, 1, 0.97f}), Coat);
    skirt.Relief = [](const glm::vec3& point) { return Fold(point, 1.36f, 0.3f, 0.020f); };
    skirt.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float turn = std::atan2(point.x, -point.z), down = point.y - 0.42f;
        // The turn is zero in front and runs to pi either way, so gem.x runs from -10 to 10, which
        // makes twenty diamonds around the hem.
        glm::vec2 gem(turn * 5.0f / 3.14159f * 2, down / 0.055f); // a border of diamonds
        // Puts the middle of each cell at zero: 3.7 becomes 3.7 - 3.5 = 0.2.
        gem.x -= std::floor(gem.x) + 0.5f;
        bool isGem = std::abs(gem.x) * 2.2f + std::abs(gem.y) < 0.75f;
        bool isLine = std::abs(std::abs(down) - 0.062f) < 0.008f;
        // Diamonds and lines are tested first, or the dark ground between the lines would cover
        // them.
        tone = isGem || isLine ? Metal : std::abs(down) < 0.062f ? Dark : tone;
    };
    return {"JewellerCoat",
            512,
            512,
            {{trunk, body.CoverTrunk(0.18f)},
             {sleeve, body.CoverSleeve(end), true},
             {skirt, body.CoverSkirt(1.36f, 0.31f, 0.25f)}}};
}

Part MakeHandsAndShoes(const Body& body)
{
    Sculpt leg;
    leg.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), 0.10f, 0.078f), Dark);
    return {"JewellerHands",
            128,
            128,
            {MakeFist(body, MakeSkin(Skin)), MakeFoot(body, Dark), {leg, body.CoverShaft(0.52f, 0.09f), true}}};
}

// A flat cap with a stone, and a magnifying glass pushed up on the forehead.
Part MakeCap()
{
    glm::vec3 middle = Body::HeadMiddle;
    Part part = MakeHair("JewellerCap", {Silver, 0.010f, 0.120f, true});
    Sculpt cap, glass;
    cap.Add(MakeDrum(middle + glm::vec3(0, 0.185f, 0.025f), {0.222f, 0.060f, 0.232f}, 0.02f), Coat);
    cap.Add(MakeBall(middle + glm::vec3(0, 0.235f, 0.025f), {0.208f, 0.085f, 0.218f}), Coat, 0.02f);
    cap.Add(MakeBall(middle + glm::vec3(0, 0.340f, 0.025f), {0.042f, 0.042f, 0.042f}), {Rose, 0.9f, 0, 0.35f}, 0.004f);
    cap.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float up = point.y - middle.y;
        // Tested in this order, dark is left with 0.150 to 0.205, between two bands of gold. The
        // stone around 0.340 is above them all and keeps its tone.
        tone = up < 0.150f || (up > 0.205f && up < 0.222f) ? Metal : up < 0.205f ? Dark : tone;
    };
    glm::vec3 eye = middle + glm::vec3(0.085f, 0.135f, -0.225f);
    glass.Add(MakeLimb(eye + glm::vec3(0, -0.012f, 0.03f), eye + glm::vec3(0, 0.016f, -0.055f), 0.048f, 0.040f), Metal);
    glass.Add(MakeBall(eye + glm::vec3(0, 0.030f, -0.088f), {0.034f, 0.034f, 0.014f}),
              {{0.62f, 0.90f, 0.98f}, 0.9f, 0, 0.5f}, 0.002f);
    const Holds hold = HangFrom(Bone::Head);
    part.Lumps.push_back(
        {cap, {middle + glm::vec3(0, 0.175f, 0.025f), middle + glm::vec3(0, 0.25f, 0.025f), 0.17f, 14, 20, hold}});
    part.Lumps.push_back({glass, CoverLying(eye, eye + glm::vec3(0, 0.02f, -0.07f), 0.04f, 8, 10, hold)});
    return part;
}

// Long tongs with a cut stone that shines.
Part MakeTongs(const Body& body)
{
    glm::vec3 grip = body.GetGrip(-1);
    // Forward means towards negative z. The reference to grip is fine here since the helper is
    // used only within this function; the Relief below takes a copy.
    auto at = [&](float forward, float up = 0) { return grip + glm::vec3(0, up, -forward); };
    Sculpt tongs, stone;
    tongs.Add(MakeLimb(at(-0.18f), at(0.22f), 0.022f, 0.026f), Dark);
    tongs.Add(MakeBall(at(0.20f), {0.036f, 0.036f, 0.026f}), Metal, 0.004f);
    // The jaws spread to 0.085 above and below the shaft and close again to 0.070. The stone
    // starts at 0.41 with a radius of 0.082, so its wide end reaches into them.
    for (float side : {-1.0f, 1.0f})
    {
        tongs.Add(MakeLimb(at(0.20f), at(0.33f, side * 0.085f), 0.020f, 0.018f), Metal, 0.01f);
        tongs.Add(MakeLimb(at(0.33f, side * 0.085f), at(0.46f, side * 0.070f), 0.018f, 0.010f), Metal, 0.01f);
    }
    stone.Add(MakeLimb(at(0.41f), at(0.55f), 0.082f, 0.006f), {Rose, 0.9f, 0, 0.25f});
    // The sine of three times the angle is zero six times around, so six edges keep their height
    // while the faces between them sink by up to 0.016.
    stone.Relief = [=](const glm::vec3& point) // facets
    { return -0.016f * std::abs(std::sin(3 * std::atan2(point.x - grip.x, point.y - grip.y))); };
    return {"Tongs",
            128,
            128,
            {{tongs, CoverLying(at(-0.18f), at(0.42f), 0.05f, 20, 12, HangFrom(Bone::HandR))},
             {stone, CoverLying(at(0.41f), at(0.51f), 0.07f, 10, 12, HangFrom(Bone::HandR), 1.8f)}}};
}
}

// The same Build shapes the Body and goes into the Figure, so the parts fit the proportions that
// are returned with them.
Figure MakeJeweller()
{
    const Build shape{0.235f, 0.12f, 1, {0.220f, 0.155f}};
    Body body(shape);
    Face face{Skin, {0.20f, 0.42f, 0.36f}, Silver * 0.62f, {0.74f, 0.36f, 0.34f}, true, -0.12f};
    return {shape,
            {MakeCoat(body), MakeHead("JewellerHead", face), MakeCap(), MakeHandsAndShoes(body)},
            {MakeTongs(body)},
            {Carry::Bows, {0.26f, -0.34f, 0.62f}, {0.20f, -0.66f, 0.42f}, {0.10f, 0.9f, 0.35f}, {}, 0.15f, 0.7f},
            Grounds::Night,
            {6, -20, -3}};
}
