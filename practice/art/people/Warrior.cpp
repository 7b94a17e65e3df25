#include "practice/art/people/Head.h"
#include "practice/art/people/Roles.h"
#include "practice/art/Random.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace
{
constexpr glm::vec3 Red(0.63f, 0.19f, 0.14f), Gold(0.84f, 0.64f, 0.33f), Cloth(0.19f, 0.27f, 0.33f),
    Leather(0.40f, 0.26f, 0.18f), Steel(0.66f, 0.69f, 0.72f), Dark(0.17f, 0.12f, 0.11f);

// Rows of small plates that overlap downwards.
float LayPlates(float around, float down, float width, float height)
{
    float row = std::floor(down / height), y = down / height - row;
    float x = around / width + (int(row) % 2 == 0 ? 0.0f : 0.5f);
    x = std::abs(x - std::floor(x) - 0.5f) * 2;
    return 0.010f * y * (1 - std::pow(x, 6.0f));
}

const Tone Lacquer{Red, 0.35f, 0.6f}, Trim{Gold, 0.8f, 0.3f}, Brown{Leather, 0.1f, 0.9f}, Wool{Cloth, 0, 0.9f};

Part MakeWarriorBody(const Body& body)
{
    Sculpt trunk, sleeve, leg;
    trunk.Add(MakeBall({0, 1.20f, 0.01f}, {0.205f, 0.17f, 0.165f}), Wool);
    trunk.Add(MakeLimb({0, 1.24f, 0}, {0, 1.60f, 0}, 0.150f, 0.19f, {1.12f, 1, 0.92f}), Lacquer, 0.05f);
    trunk.Add(MakeBall({0, 1.665f, -0.012f}, {0.285f, 0.200f, 0.198f}), Lacquer, 0.05f);
    AddShoulders(trunk, body, Lacquer, 0.09f);
    trunk.Add(MakeDrum({0, 1.875f, 0.02f}, {0.125f, 0.055f, 0.118f}, 0.02f), Trim, 0.01f);
    trunk.Add(MakeDrum({0, 1.335f, 0.0f}, {0.197f, 0.045f, 0.172f}, 0.015f), Brown, 0.004f);
    trunk.Add(MakeBox({0, 1.335f, -0.178f}, {0.058f, 0.050f, 0.018f}, 0.012f), Trim, 0.003f);
    trunk.Add(MakeBall({0, 1.335f, -0.196f}, {0.026f, 0.026f, 0.014f}), {{0.25f, 0.62f, 0.60f}, 0.9f, 0}, 0.003f);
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
    sleeve.Add(MakeLimb(body.Get(Bone::ArmL), body.Get(Bone::ForearmL), 0.098f, 0.086f), Wool);
    sleeve.Add(MakeLimb(body.Get(Bone::ForearmL), body.Get(Bone::HandL), 0.086f, 0.058f), Wool, 0.02f);
    leg.Add(MakeLimb(body.Get(Bone::ThighL), body.Get(Bone::ShinL), 0.108f, 0.092f), Wool);
    leg.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), 0.094f, 0.06f), Wool, 0.02f);
    sleeve.Relief = leg.Relief = Crease;
    return {"WarriorBody",
            512,
            512,
            {{trunk, body.CoverTrunk(0.2f)},
             {sleeve, body.CoverArm(0.09f), true},
             {leg, body.CoverLeg(0.1f, 0.96f), true}}};
}

// Plates over the hips with a long cloth between them.
Part MakeTassets(const Body& body)
{
    Sculpt skirt;
    skirt.Add(MakeLimb({0, 1.30f, 0}, {0, 0.74f, 0.01f}, 0.180f, 0.275f, {1.14f, 1, 1}), Lacquer);
    auto isCloth = [](const glm::vec3& point) { return std::abs(point.x) < 0.095f; };
    skirt.Relief = [=](const glm::vec3& point)
    {
        float turn = std::atan2(point.x, -point.z);
        return isCloth(point) ? -0.012f + 0.006f * std::sin(point.x * 60)
                              : LayPlates(turn * 0.22f, 1.28f - point.y, 0.09f, 0.105f) * 1.4f;
    };
    skirt.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float x = std::abs(point.x);
        if (isCloth(point))
        {
            tone = x > 0.075f || point.y < 0.80f ? Trim : Tone{Cloth * 1.25f, 0.1f, 0.7f};
        }
        else if (point.y < 0.79f)
        {
            tone = Trim;
        }
    };
    return {"WarriorSkirt", 512, 256, {{skirt, body.CoverSkirt(1.30f, 0.76f, 0.23f)}}};
}

// Three plates that lie over each other like roof tiles.
Part MakePauldrons(const Body& body)
{
    glm::vec3 shoulder = body.Get(Bone::ArmL), down = glm::normalize(body.Get(Bone::ForearmL) - shoulder),
              out(down.y * -1, down.x, 0);
    Part part{"WarriorShoulders", 256, 256, {}};
    for (int i = 2; i >= 0; --i)
    {
        // Each stands off a little more, so that the outline has steps.
        float size = 0.200f - 0.016f * float(i), edge = 0.050f + 0.078f * float(i), turn = 30;
        glm::vec3 way(std::sin(glm::radians(turn)), -std::cos(glm::radians(turn)), 0);
        glm::vec3 middle = shoulder + down * (edge - 0.05f) + out * 0.012f;
        Sculpt plate;
        plate.Add(MakeBall(middle, {size * 0.80f, 0.120f, size}, {0, 0, turn}), Lacquer);
        plate.Cut(MakeBox(middle + way * 0.245f, {0.3f, 0.2f, 0.3f}, 0.01f, {0, 0, turn}), 0.01f);
        plate.Relief = [=](const glm::vec3& point)
        { return 0.007f * glm::smoothstep(0.010f, 0.016f, glm::dot(point - middle, way)); };
        plate.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
        {
            bool isRivet = std::abs(std::abs(point.z - middle.z) - 0.09f) < 0.011f &&
                           std::abs(glm::dot(point - middle, way) + 0.008f) < 0.011f;
            tone = glm::dot(point - middle, way) > 0.014f || isRivet ? Trim : tone;
        };
        part.Lumps.push_back(
            {plate,
             {middle - way * 0.05f, middle + way * 0.02f, size, 8, 14,
              HangOnChain({{Bone::Chest, shoulder - down}, {Bone::ArmL, shoulder + down * 0.04f}}, 0.20f)},
             true});
    }
    return part;
}

Part MakeBracers(const Body& body)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL);
    glm::vec3 high = glm::mix(elbow, wrist, 0.34f), way = glm::normalize(wrist - elbow);
    Sculpt bracer, fist;
    bracer.Add(MakeLimb(high, wrist, 0.092f, 0.070f), Lacquer);
    bracer.Add(MakeLimb(high, high + way * 0.02f, 0.098f, 0.098f), Trim, 0.002f);
    bracer.Add(MakeLimb(wrist - way * 0.03f, wrist - way * 0.02f, 0.079f, 0.079f), Trim, 0.002f);
    AddFist(fist, body, Brown);
    return {"WarriorGloves", 256, 256, {{bracer, body.CoverForearm(0.085f), true}, {fist, body.CoverFist(), true}}};
}

Part MakeGreaves(const Body& body)
{
    glm::vec3 ankle = body.Get(Bone::FootL), top = glm::mix(ankle, body.Get(Bone::ShinL), 0.86f);
    Sculpt shaft, foot;
    shaft.Add(MakeLimb(top, ankle, 0.112f, 0.078f), Brown);
    shaft.Add(MakeLimb(top + glm::vec3(0, 0.0f, -0.030f), ankle + glm::vec3(0, 0.06f, -0.022f), 0.098f, 0.068f),
              Lacquer, 0.004f);
    shaft.Add(MakeBall(top + glm::vec3(0, 0.0f, -0.10f), {0.062f, 0.070f, 0.045f}), Trim, 0.004f);
    shaft.Add(MakeDrum(top, {0.120f, 0.018f, 0.120f}, 0.01f), Trim, 0.002f);
    AddFoot(foot, body, Brown);
    foot.Add(MakeBall({ankle.x * 1.10f, 0.062f, ankle.z - 0.20f}, {0.070f, 0.058f, 0.085f}), Lacquer, 0.004f);
    return {"WarriorBoots", 256, 256, {{shaft, body.CoverShaft(0.56f, 0.1f), true}, {foot, body.CoverFoot(), true}}};
}

Part MakeSword(const Body& body)
{
    glm::vec3 grip = body.GetGrip(-1);
    auto at = [&](float forward) { return grip + glm::vec3(0, 0, -forward); };
    Sculpt sword;
    sword.Add(MakeLimb(at(-0.13f), at(0.12f), 0.022f, 0.022f), {Leather, 0.1f, 0.6f});
    sword.Add(MakeBall(at(-0.15f), glm::vec3(0.034f)), Trim, 0.004f);
    sword.Add(MakeBox(at(0.13f), {0.034f, 0.13f, 0.026f}, 0.018f), Trim, 0.01f);
    sword.Add(MakeLimb(at(0.14f), at(1.06f), 0.075f, 0.060f, {0.24f, 1, 1}), {Steel * 1.15f, 1, 0.2f}, 0.003f);
    sword.Add(MakeLimb(at(1.04f), at(1.24f), 0.062f, 0.004f, {0.24f, 1, 1}), {Steel * 1.15f, 1, 0.2f}, 0.003f);
    sword.Add(MakeLimb(at(0.14f), at(0.95f), 0.022f, 0.014f, {0.9f, 1, 1}), {Steel * 0.6f, 0.6f, 0.2f}, 0.004f);
    return {"Sword", 256, 128, {{sword, {at(-0.15f), at(1.14f), 0.06f, 24, 10, HoldInRight, false, false, {0, 1, 0}}}}};
}
}

Figure MakeWarrior()
{
    Build shape{0.310f, 0.135f, 1.03f};
    Body body(shape);
    Face face;
    face.BrowTilt = 0.32f;
    face.Skin = {0.88f, 0.65f, 0.50f};
    Part hair = MakeHair("WarriorHair", body, {Dark, 0.020f, 0.110f, true});
    // Combed back into a knot; a band with two ends that fly behind him.
    for (float x : {-0.14f, -0.07f, 0.0f, 0.07f, 0.14f})
    {
        AddLock(hair, Dark, {x, 0.175f, -0.150f}, {x * 0.5f, 0.285f, 0.06f}, 0.040f, 0.050f);
    }
    AddLock(hair, Dark, {0.0f, 0.27f, 0.10f}, {0, 0.36f, 0.13f}, 0.075f, 0.060f);
    AddLock(hair, Dark, {0.0f, 0.38f, 0.14f}, {0, 0.40f, 0.26f}, 0.060f, 0.015f);
    AddLock(hair, Dark, {0.07f, 0.19f, -0.17f}, {0.13f, 0.06f, -0.195f}, 0.028f, 0.006f);
    hair.Lumps[0].Cover.End.y += 0.12f;
    hair.Lumps[0].Cover.Rows = 24;
    Tone band{Red * 1.15f, 0.05f, 0.8f};
    glm::vec3 brow = Body::HeadMiddle + glm::vec3(0, 0.105f, 0.018f);
    Sculpt ring;
    ring.Add(MakeDrum(brow, {0.221f, 0.026f, 0.234f}, 0.012f, {-9, 0, 0}), band);
    hair.Lumps.push_back({ring,
                          {brow - glm::vec3(0, 0.016f, -0.002f),
                           brow + glm::vec3(0, 0.016f, -0.002f),
                           0.24f,
                           2,
                           20,
                           [](const glm::vec3&) {
                               return std::vector<Hold>{{Bone::Head, 1}};
                           },
                           true,
                           true,
                           {0, 0, -1},
                           0.5f}});
    Sculpt ribbon;
    glm::vec3 knot = body.Get(Bone::Tail) + glm::vec3(0, 0.10f, 0.03f);
    ribbon.Add(
        MakeLimb(knot + glm::vec3(0.01f, 0, 0), knot + glm::vec3(0.05f, -0.62f, 0.03f), 0.030f, 0.045f, {1, 1, 0.22f}),
        band);
    hair.Lumps.push_back({ribbon,
                          {knot + glm::vec3(0.01f, 0, 0), knot + glm::vec3(0.05f, -0.62f, 0.03f), 0.04f, 8, 6,
                           HangOnChain({{Bone::Tail, knot}, {Bone::TailEnd, body.Get(Bone::TailEnd)}}, 0.1f)},
                          true});
    Figure figure{shape, {}, {}, {}};
    figure.Parts = {MakeWarriorBody(body),
                    MakeHead("WarriorHead", body, face),
                    hair,
                    MakeTassets(body),
                    MakePauldrons(body),
                    MakeBracers(body),
                    MakeGreaves(body)};
    figure.Held = {MakeSword(body)};
    figure.Stance = {{0.34f, -0.86f, 0.16f}, {0.30f, -0.86f, 0.12f}, {0.30f, -0.42f, 0.85f}, {}, 0.5f, 1};
    return figure;
}
