/*
 * Models the outfit of a warrior from simple solids and hands it over as five separate parts.
 * DressWarrior calls one maker for each; clothes, gloves and shoes take measures from the body,
 * while sword and shoulder are built around an origin of their own and hang on bone 0. A maker
 * joins solids and their tones in sculpts, gives some of them Relief and Paint functions, and puts
 * each sculpt with its net into a lump. Those functions compare points with fixed heights, so they
 * must move together with the solids they decorate.
 */
#include "practice/art/people/Outfit.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace
{
constexpr glm::vec3 Red(0.63f, 0.19f, 0.14f), Gold(0.84f, 0.64f, 0.33f), Cloth(0.19f, 0.27f, 0.33f),
    Leather(0.40f, 0.26f, 0.18f), Steel(0.76f, 0.79f, 0.83f);
const Tone Lacquer{Red, 0.35f, 0.6f}, Trim{Gold, 0.8f, 0.3f}, Brown{Leather, 0.1f, 0.9f}, Wool{Cloth, 0, 0.9f};

// Rows of small plates that overlap downwards.
float LayPlates(float around, float down, float width, float height)
{
    // y runs from 0 at the top of a row to 1 at its lower edge, where the relief falls back to 0
    // and makes the step. With a height of 0.068, 0.1 down is row 1 and y 0.47, so 0.0047 in the
    // middle of a plate. Odd rows shift by half a plate; the sixth power keeps a plate flat until
    // close to its sides.
    float row = std::floor(down / height), y = down / height - row;
    float x = around / width + (int(row) % 2 == 0 ? 0.0f : 0.5f);
    x = std::abs(x - std::floor(x) - 0.5f) * 2;
    return 0.010f * y * (1 - std::pow(x, 6.0f));
}

Sculpt MakeCuirass(const Body& body)
{
    Sculpt trunk;
    AddTorso(trunk, body, Lacquer, 0.09f);
    const float waist = body.GetGirth().Waist;
    trunk.Add(MakeDrum({0, 1.875f, 0.02f}, {0.125f, 0.055f, 0.118f}, 0.02f), Trim, 0.01f);
    trunk.Add(MakeDrum({0, 1.335f, 0.0f}, {waist + 0.047f, 0.045f, waist + 0.022f}, 0.015f), Brown, 0.004f);
    trunk.Add(MakeBox({0, 1.335f, -waist - 0.028f}, {0.058f, 0.050f, 0.018f}, 0.012f), Trim, 0.003f);
    trunk.Add(MakeBall({0, 1.335f, -waist - 0.046f}, {0.026f, 0.026f, 0.014f}), {{0.25f, 0.62f, 0.60f}, 0.9f, 0},
              0.003f);
    // The angle is 0 in front and jumps at the back; times 0.2 it becomes a length around the
    // trunk. Rows are counted down from 1.80, where the painted trim band begins, so both numbers
    // belong together.
    trunk.Relief = [](const glm::vec3& point)
    {
        return point.y > 1.385f && point.y < 1.80f
                   ? LayPlates(std::atan2(point.x, -point.z) * 0.2f, 1.80f - point.y, 0.075f, 0.068f)
                   : 0;
    };
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        if (point.y > 1.80f && point.y < 1.825f)
        {
            tone = Trim;
        }
    };
    return trunk;
}

// Plates over the hips with a long cloth between them.
Sculpt MakeTassets(const Body& body)
{
    Sculpt skirt;
    skirt.Add(MakeLimb({0, 1.30f, 0}, {0, 0.74f, 0.01f}, body.GetGirth().Waist + 0.03f, 0.275f, {1.14f, 1, 1}),
              Lacquer);
    auto isCloth = [](const glm::vec3& point) { return std::abs(point.x) < 0.095f; };
    // The cloth has a relief between -0.018 and -0.006, the plates from 0 to 0.014, so a step
    // parts them. isCloth looks at x alone: there is a cloth behind as well as in front. It is
    // captured by value because the functions leave with the sculpt.
    skirt.Relief = [=](const glm::vec3& point)
    {
        float turn = std::atan2(point.x, -point.z);
        return isCloth(point) ? -0.012f + 0.006f * std::sin(point.x * 60)
                              : LayPlates(turn * 0.22f, 1.28f - point.y, 0.09f, 0.105f) * 1.4f;
    };
    skirt.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Hems of cloth and plates begin at slightly different heights, and the cloth also has
        // trim from 0.075 to its sides at 0.095.
        bool isTrim = point.y < (isCloth(point) ? 0.80f : 0.79f) || (isCloth(point) && std::abs(point.x) > 0.075f);
        tone = isTrim ? Trim : isCloth(point) ? Tone{Cloth * 1.25f, 0.1f, 0.7f} : tone;
    };
    return skirt;
}

Part MakeClothes(const Body& body)
{
    Sculpt sleeve, leg;
    AddArm(sleeve, body, Wool, 0.096f);
    AddLeg(leg, body, Wool, 0.108f);
    sleeve.Relief = leg.Relief = Crease;
    // Sleeve and leg are made for the left only; the last true marks them as pairs.
    return {"WarriorClothes",
            512,
            512,
            {{MakeCuirass(body), body.CoverTrunk(0.2f)},
             {sleeve, body.CoverArm(0.09f), true},
             {leg, body.CoverLeg(0.1f, 0.96f), true},
             {MakeTassets(body), body.CoverSkirt(1.30f, 0.76f, 0.23f)}}};
}

// Three plates that lie over each other like roof tiles.
Part MakePauldron()
{
    constexpr float turn = 30;
    // `down` leads from plate to plate and `out` is at a right angle to it. `way` is the slope of
    // each plate, (0.5, -0.87, 0); it has no z, so a net along it can keep its usual front.
    const glm::vec3 down(0.70f, -0.714f, 0), out(0.714f, 0.70f, 0),
        way(std::sin(glm::radians(turn)), -std::cos(glm::radians(turn)), 0);
    Part part{"WarriorShoulder", 256, 128, {}};
    for (float i : {2.0f, 1.0f, 0.0f})
    {
        // Each stands off a little more, so that the outline has steps.
        const float size = 0.200f - 0.016f * i;
        const glm::vec3 middle = down * 0.078f * i + out * 0.012f;
        Sculpt plate;
        plate.Add(MakeBall(middle, {size * 0.80f, 0.120f, size}, {0, 0, turn}), Lacquer);
        plate.Cut(MakeBox(middle + way * 0.245f, {0.3f, 0.2f, 0.3f}, 0.01f, {0, 0, turn}), 0.01f);
        // Measured along `way` from the middle of the plate: the rim rises by 0.007 between 0.010
        // and 0.016, and trim starts within that rise at 0.014. Two rivets sit just above it, at z
        // of 0.09 and -0.09.
        plate.Relief = [=](const glm::vec3& point)
        { return 0.007f * glm::smoothstep(0.010f, 0.016f, glm::dot(point - middle, way)); };
        plate.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
        {
            float edge = glm::dot(point - middle, way);
            bool isRivet = std::abs(std::abs(point.z) - 0.09f) < 0.011f && std::abs(edge + 0.008f) < 0.011f;
            tone = edge > 0.014f || isRivet ? Trim : tone;
        };
        part.Lumps.push_back({plate, {middle - way * 0.05f, middle + way * 0.02f, size, 8, 14, HangFrom(0)}});
    }
    return part;
}

Part MakeGauntlets(const Body& body)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL);
    glm::vec3 high = glm::mix(elbow, wrist, 0.34f), way = glm::normalize(wrist - elbow);
    Sculpt bracer;
    bracer.Add(MakeLimb(high, wrist, 0.092f, 0.070f), Lacquer);
    bracer.Add(MakeLimb(high, high + way * 0.02f, 0.098f, 0.098f), Trim, 0.002f);
    bracer.Add(MakeLimb(wrist - way * 0.03f, wrist - way * 0.02f, 0.079f, 0.079f), Trim, 0.002f);
    return {"WarriorGloves", 256, 256, {{bracer, body.CoverForearm(0.085f), true}, MakeFist(body, Brown)}};
}

Part MakeGreaves(const Body& body)
{
    glm::vec3 ankle = body.Get(Bone::FootL), top = glm::mix(ankle, body.Get(Bone::ShinL), 0.86f);
    Sculpt shaft;
    shaft.Add(MakeLimb(top, ankle, 0.112f, 0.078f), Brown);
    // The plate is thinner than the leather but stands forward: at the top it reaches 0.098 +
    // 0.030 = 0.128 in front against 0.112, and only 0.068 behind, where the leather stays
    // visible.
    shaft.Add(MakeLimb(top + glm::vec3(0, 0.0f, -0.030f), ankle + glm::vec3(0, 0.06f, -0.022f), 0.098f, 0.068f),
              Lacquer, 0.004f);
    shaft.Add(MakeBall(top + glm::vec3(0, 0.0f, -0.10f), {0.062f, 0.070f, 0.045f}), Trim, 0.004f);
    shaft.Add(MakeDrum(top, {0.120f, 0.018f, 0.120f}, 0.01f), Trim, 0.002f);
    Lump foot = MakeFoot(body, Brown);
    foot.Body.Add(MakeBall({ankle.x * 1.10f, 0.062f, ankle.z - 0.20f}, {0.070f, 0.058f, 0.085f}), Lacquer, 0.004f);
    return {"WarriorShoes", 256, 256, {{shaft, body.CoverShaft(0.56f, 0.1f), true}, foot}};
}

Part MakeSword()
{
    auto at = [](float forward) { return glm::vec3(0, 0, -forward); };
    const Tone blade{Steel, 1, 0.2f};
    Sculpt sword;
    sword.Add(MakeLimb(at(-0.13f), at(0.12f), 0.022f, 0.022f), Brown);
    sword.Add(MakeBall(at(-0.15f), glm::vec3(0.034f)), Trim, 0.004f);
    sword.Add(MakeBox(at(0.13f), {0.034f, 0.13f, 0.026f}, 0.018f), Trim, 0.01f);
    sword.Add(MakeLimb(at(0.14f), at(1.06f), 0.075f, 0.060f, {0.24f, 1, 1}), blade, 0.003f);
    // The point begins at 1.04, before the blade ends at 1.06, so that no gap opens between them.
    sword.Add(MakeLimb(at(1.04f), at(1.24f), 0.062f, 0.004f, {0.24f, 1, 1}), blade, 0.003f);
    sword.Add(MakeLimb(at(0.14f), at(0.95f), 0.022f, 0.014f, {0.9f, 1, 1}), {Steel * 0.55f, 0.6f, 0.2f}, 0.004f);
    // The net's line stops at 1.14, short of the point at 1.24. Its cap still finds the point,
    // since rays start three radii out, here 0.18.
    return {"Sword", 256, 128, {{sword, CoverLying(at(-0.15f), at(1.14f), 0.06f, 24, 10, HangFrom(0))}}};
}
}

Outfit DressWarrior(const Body& body)
{
    return {.Clothes = MakeClothes(body),
            .Gloves = MakeGauntlets(body),
            .Shoes = MakeGreaves(body),
            .Weapon = MakeSword(),
            .Shoulder = MakePauldron()};
}
