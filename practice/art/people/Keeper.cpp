/*
 * Builds one figure: a dress with an apron, a head, hair under a cloth, hands and shoes, and a
 * long key to hold. As solids are joined, each brings its tone, and the Paint functions then draw
 * trims, pockets and dots by testing the position of a point. Where a pattern is also raised,
 * Relief and Paint use the same bounds, so a change to one needs the same change in the other.
 * MakeKeeper makes the Body that the dress, the hands and the key take their joints from.
 */
#include "practice/art/people/Head.h"
#include "practice/art/people/VillagerFigures.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Mustard(0.88f, 0.62f, 0.24f), Plum(0.46f, 0.22f, 0.34f), Linen(0.96f, 0.91f, 0.80f),
    Brown(0.34f, 0.20f, 0.14f), Skin(0.95f, 0.74f, 0.60f), Brass(0.92f, 0.72f, 0.36f);
const Tone Dress{Mustard, 0.02f, 0.8f}, Trim{Plum, 0.05f, 0.7f}, White{Linen, 0, 0.6f}, Metal{Brass, 0.5f, 0.3f, 0.25f},
    Shoe{Brown, 0.15f, 0.8f};

// The apron widens downwards: half its width is 0.125 at height 1.36 and 0.125 + 1.02 * 0.11,
// about 0.237, at its hem. Relief and Paint of the robe both ask here, so the raised cloth and its
// colour share one outline.
bool IsApron(const glm::vec3& point)
{
    return point.z < 0 && std::abs(point.x) < 0.125f + (1.36f - point.y) * 0.11f && point.y > 0.34f;
}

Part MakeDress(const Body& body)
{
    Sculpt trunk, sleeve, robe;
    AddTorso(trunk, body, Dress, 0.088f);
    trunk.Add(MakeDrum({0, 1.385f, 0.0f}, {0.192f, 0.045f, 0.168f}, 0.02f), Trim, 0.004f);
    trunk.Relief = Crease;
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // The neckline is a V: across is negative inside it and grows outwards. Half its width is
        // 0.105 at height 1.87 and reaches zero 0.25 further down, at 1.62. From the inside out
        // come skin, a white edge and a trim 0.020 wide.
        float down = 1.87f - point.y, across = std::abs(point.x) - (0.105f - down * 0.42f);
        if (point.z < 0.06f && point.y > 1.45f)
        {
            tone = across < -0.034f && down < 0.20f ? MakeSkin(Skin)
                   : across < 0.0f                  ? White
                   : across < 0.020f                ? Trim
                                                    : tone;
        }
    };
    // Sleeves that are rolled up, over strong arms.
    glm::vec3 shoulder = body.Get(Bone::ArmL), elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL),
              way = glm::normalize(wrist - shoulder);
    // The cloth ends just before the elbow, the white roll wraps around it, and the bare arm goes
    // on from there, thinner than both so that the sleeve looks open.
    sleeve.Add(MakeLimb(shoulder, elbow - way * 0.05f, 0.092f, 0.105f), Dress);
    sleeve.Add(MakeLimb(elbow - way * 0.04f, elbow + way * 0.01f, 0.100f, 0.096f), White, 0.006f);
    sleeve.Add(MakeLimb(elbow, wrist, 0.066f, 0.048f), MakeSkin(Skin), 0.008f);
    // The dot product is negative above the elbow, so only the cloth gets creases and the skin
    // below stays smooth.
    sleeve.Relief = [=](const glm::vec3& point) { return glm::dot(point - elbow, way) < 0 ? Crease(point) * 1.5f : 0; };

    robe.Add(MakeLimb({0, 1.37f, 0.0f}, {0, 0.16f, 0.02f}, 0.180f, 0.350f, {1.05f, 1, 0.97f}), Dress);
    // The apron has shallower folds than the dress, 0.010 against 0.028, and is lifted by 0.014 to
    // lie on top of it.
    robe.Relief = [](const glm::vec3& point)
    { return Fold(point, 1.36f, 0.1f, IsApron(point) ? 0.010f : 0.028f) + (IsApron(point) ? 0.014f : 0); };
    robe.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        if (IsApron(point))
        {
            // Distance to the nearest side or to the hem, positive inside. The trim runs between
            // 0.022 and 0.034 from the edge, which leaves a white margin outside it.
            float edge = std::min(0.125f + (1.36f - point.y) * 0.11f - std::abs(point.x), point.y - 0.34f);
            // Negative inside a pocket, zero on its outline. The absolute x makes two pockets out
            // of one, from 0.033 to 0.157 on either side, and the trim is drawn where the value is
            // near zero.
            float pocket = std::max(std::abs(std::abs(point.x) - 0.095f) - 0.062f, std::abs(point.y - 0.98f) - 0.075f);
            // A wavy line around height 0.415, which swings by 0.010 and repeats about every 0.10.
            float flower = std::sin(point.x * 62) * 0.010f;
            bool isTrim = std::abs(pocket) < 0.006f || (edge > 0.022f && edge < 0.034f) ||
                          std::abs(point.y - 0.415f - flower) < 0.009f;
            tone = isTrim ? Trim : White;
        }
        else if (point.y < 0.245f)
        {
            // The border of the dress itself: white from 0.222 to 0.245, trim below. The apron
            // ends at 0.34, so it doesn't interrupt this.
            tone = point.y > 0.222f ? White : Trim;
        }
    };
    return {"KeeperDress",
            512,
            512,
            {{trunk, body.CoverTrunk(0.18f)},
             {sleeve, body.CoverArm(0.1f), true},
             {robe, body.CoverSkirt(1.36f, 0.17f, 0.28f)}}};
}

Part MakeHandsAndShoes(const Body& body)
{
    Sculpt shin;
    shin.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), 0.09f, 0.07f), White);
    return {"KeeperHands",
            128,
            128,
            {MakeFist(body, MakeSkin(Skin)), MakeFoot(body, Shoe), {shin, body.CoverShaft(0.45f, 0.08f), true}}};
}

// Hair in a knot, with a cloth around it that is tied above the forehead.
Part MakeScarf()
{
    Part part = MakeHair("KeeperHair", {Brown, 0.020f, 0.090f});
    glm::vec3 middle = Body::HeadMiddle;
    for (float side : {-1.0f, 1.0f})
    {
        AddLock(part, Brown, {side * 0.02f, 0.20f, -0.15f}, {side * 0.165f, 0.015f, -0.165f}, 0.045f, 0.014f);
    }
    // The cap of hair that MakeHair has made. The reference must not be used once lumps are pushed
    // below, since the list may move its elements then.
    Sculpt& cap = part.Lumps[0].Body;
    cap.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        glm::vec3 at = point - middle;
        // The tilt follows z: the band's lower edge is at 0.155 + 0.084 = 0.239 above the middle
        // at z = -0.2, and at 0.071 at z = 0.2. Relief repeats this formula and has to stay equal
        // to it.
        float band = at.y - 0.120f + at.z * 0.42f; // up in front
        if (band > 0.035f && band < 0.150f)
        {
            // Cuts the band into cells around the head and up its height; with the cell's middle
            // moved to zero, a radius of 0.25 leaves a round dot in each.
            glm::vec2 dot(std::atan2(at.x, at.z) * 7, band * 24);
            dot -= glm::floor(dot) + 0.5f;
            tone = glm::length(dot) < 0.25f ? White : Trim;
        }
    };
    cap.Relief = [=](const glm::vec3& point)
    {
        glm::vec3 at = point - middle;
        float band = at.y - 0.120f + at.z * 0.42f;
        return band > 0.035f && band < 0.150f ? 0.014f : Strand(point);
    };
    Sculpt knot, bow;
    glm::vec3 crown = middle + glm::vec3(0, 0.270f, 0.125f), tie = middle + glm::vec3(0, 0.275f, -0.135f);
    knot.Add(MakeBall(crown, {0.122f, 0.105f, 0.118f}), {Brown, 0.45f, 0.8f});
    knot.Relief = [=](const glm::vec3& point) { return 0.007f * Coil(point - crown); };
    bow.Add(MakeBall(tie, {0.036f, 0.034f, 0.034f}), Trim);
    bow.AddPair(MakeLimb(tie, tie + glm::vec3(0.115f, 0.080f, 0.01f), 0.022f, 0.046f, {1, 1, 0.6f}), Trim, 0.012f);
    const Holds hold = HangFrom(Bone::Head);
    part.Lumps.push_back({knot, {crown - glm::vec3(0, 0.02f, 0), crown + glm::vec3(0, 0.02f, 0), 0.11f, 9, 14, hold}});
    // The signs put both ends of the cover at the same height, 0.065 above the tie and 0.10 to
    // either side, so that it follows the two raised loops.
    part.Lumps.push_back(
        {bow, {tie - glm::vec3(0.10f, -0.065f, -0.01f), tie + glm::vec3(0.10f, 0.065f, 0.01f), 0.04f, 14, 9, hold}});
    return part;
}

// The key to the storehouse, as long as her arm.
Part MakeKey(const Body& body)
{
    glm::vec3 grip = body.GetGrip(-1);
    auto at = [&](float forward, float side = 0) { return grip + glm::vec3(side, 0, -forward); };
    Sculpt key;
    key.Add(MakeLimb(at(-0.16f), at(0.62f), 0.028f, 0.028f), Metal);
    for (float ring : {-0.10f, 0.12f, 0.36f, 0.64f})
    {
        key.Add(MakeBall(at(ring), {0.042f, 0.042f, 0.020f}), Metal, 0.008f);
    }
    key.Add(MakeBall(at(-0.31f), {0.062f, 0.028f, 0.072f}), Metal, 0.01f); // three leaves
    key.Add(MakeBall(at(-0.205f, 0.092f), {0.072f, 0.028f, 0.060f}), Metal, 0.01f);
    key.Add(MakeBall(at(-0.205f, -0.092f), {0.072f, 0.028f, 0.060f}), Metal, 0.01f);
    // Both bits of the key point to the same side, and reach from the shaft outwards. The first is
    // the longer one.
    key.Add(MakeBox(at(0.435f, -0.095f), {0.095f, 0.022f, 0.032f}, 0.008f), Metal, 0.006f);
    key.Add(MakeBox(at(0.560f, -0.080f), {0.080f, 0.022f, 0.032f}, 0.008f), Metal, 0.006f);
    return {"Key", 128, 256, {{key, CoverLying(at(-0.28f), at(0.60f), 0.070f, 40, 12, HangFrom(Bone::HandR))}}};
}
}

// MakeScarf takes no Body, because the middle of the head is a constant that doesn't depend on the
// build.
Figure MakeKeeper()
{
    const Build shape{0.255f, 0.13f, 1, {0.235f, 0.165f, 0.098f}};
    Body body(shape);
    Face face{Skin, {0.38f, 0.26f, 0.16f}, Brown, {0.80f, 0.36f, 0.34f}, true, -0.06f};
    return {shape,
            {MakeDress(body), MakeHead("KeeperHead", face), MakeScarf(), MakeHandsAndShoes(body)},
            {MakeKey(body)},
            {Carry::Bows, {0.36f, -0.60f, 0.46f}, {0.30f, -0.74f, 0.24f}, {0.10f, 0.95f, 0.25f}, {}, 0.3f, 0.8f},
            Grounds::Leaf,
            {2, -26, 5}};
}
