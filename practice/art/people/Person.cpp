/*
 * Places a person's joints from a few measures, then derives from them the nets and lumps for skin
 * and clothes, and offers reliefs for cloth and hair. Left is +x, up is +y and the front is -z.
 * The constructor of Body sets the joints; the Cover methods and the Add and Make functions read
 * them back, so limbs follow a change of build. Limbs are worked out on the left side. Heights of
 * trunk, skirt and head are partly plain numbers, which must be kept in step with the joints.
 */
#include "practice/art/people/Person.h"

#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

#include <cmath>
#include <glm/geometric.hpp>

// The spine stands at fixed places; the build moves shoulders and hips sideways and stretches the
// arms. The list has its full size from the start, so the order of parents is free, but the grips
// and slots read the hands and must come after the limbs.
Body::Body(const Build& build) : Trunk(build.Trunk), Joints(Bone::Count)
{
    SetJoint(Bone::Hips, PracticeMesh::Bone::NoParent, {0, 1.20f, 0});
    SetJoint(Bone::Waist, Bone::Hips, {0, 1.36f, 0});
    SetJoint(Bone::Chest, Bone::Waist, {0, 1.54f, 0.01f});
    SetJoint(Bone::Head, Bone::Chest, {0, 1.98f, 0.02f});
    // SetJoint replaces the whole joint, so a size must be set after it.
    Joints[Bone::Head].Size = 1.08f;
    for (float side : {-1.0f, 1.0f})
    {
        bool left = side > 0;
        uint32_t arm = left ? Bone::ArmL : Bone::ArmR, thigh = left ? Bone::ThighL : Bone::ThighR;
        uint32_t shin = left ? Bone::ShinL : Bone::ShinR, foot = left ? Bone::FootL : Bone::FootR;
        // The direction has a length of almost 1, so 0.36 and 0.69 are distances from the
        // shoulder: without stretch, the upper arm measures 0.36 and the forearm 0.33.
        glm::vec3 shoulder(side * build.Shoulders, 1.83f, 0.01f), down(side * 0.70f, -0.714f, 0);
        SetJoint(arm, Bone::Chest, shoulder);
        // Relies on arm, forearm and hand following each other in the enum. Legs can't be counted
        // through like this, as slots lie between shin and foot.
        SetJoint(arm + 1, arm, shoulder + down * 0.36f * build.Stretch);
        SetJoint(arm + 2, arm + 1, shoulder + down * 0.69f * build.Stretch);
        SetJoint(thigh, Bone::Hips, {side * build.Hips, 1.14f, 0});
        SetJoint(shin, thigh, {side * (build.Hips + 0.01f), 0.63f, -0.01f});
        SetJoint(foot, shin, {side * (build.Hips + 0.02f), 0.12f, 0.03f});
    }
    // Corners count as in the enum: front right, front left, back right, back left. Odd ones are
    // left, those from 2 on are at the back. CoverSkirt relies on the same order.
    for (uint32_t corner = 0; corner < 4; ++corner)
    {
        const float side = corner % 2 == 0 ? -1.0f : 1.0f, back = corner < 2 ? -1.0f : 1.0f;
        SetJoint(Bone::SkirtFrontR + corner, Bone::Hips, {side * 0.12f, 1.22f, back * 0.08f});
        SetJoint(Bone::HemFrontR + corner, Bone::SkirtFrontR + corner, {side * 0.12f, 0.68f, back * 0.20f});
    }
    SetJoint(Bone::Tail, Bone::Head, {0, 2.18f, 0.20f});
    SetJoint(Bone::TailEnd, Bone::Tail, {0, 1.80f, 0.24f});
    SetJoint(Bone::BowTips, Bone::HandL, GetGrip());
    SetJoint(Bone::Nock, Bone::HandR, GetGrip(-1));
    for (uint32_t slot : {Bone::SlotA, Bone::SlotB, Bone::SlotC, Bone::SlotD, Bone::SlotE, Bone::SlotF})
    {
        SetJoint(slot, Bone::HandR, Get(Bone::HandR));
    }
}

// Pairs the limbs only. Skirt and hem bones are not among them; CoverSkirt gives holds to both
// sides itself.
uint32_t MirrorBone(uint32_t bone)
{
    using namespace Bone;
    constexpr std::pair<uint32_t, uint32_t> pairs[] = {{ArmL, ArmR},     {ForearmL, ForearmR}, {HandL, HandR},
                                                       {ThighL, ThighR}, {ShinL, ShinR},       {FootL, FootR}};
    return FindTwin(bone, pairs);
}

// Goes on from the left wrist by 0.09 along the forearm. A side of -1 negates x, which gives the
// right grip because both arms are laid out alike.
glm::vec3 Body::GetGrip(float side) const
{
    glm::vec3 grip = Get(Bone::HandL) + glm::normalize(Get(Bone::HandL) - Get(Bone::ForearmL)) * 0.09f;
    return grip * glm::vec3(side, 1, 1);
}

// The hand is not in the chain, so a sleeve stays with the forearm when the wrist bends. The arm's
// point lies 6 % of the way before the shoulder joint, about 0.04 without stretch.
Net Body::CoverArm(float radius) const
{
    glm::vec3 start = Get(Bone::ArmL), end = Get(Bone::HandL), way = end - start;
    return {start,
            end,
            radius,
            12,
            10,
            HangOnChain({{Bone::Chest, start - way * 0.4f},
                         {Bone::ArmL, start - way * 0.06f},
                         {Bone::ForearmL, Get(Bone::ForearmL)}},
                        0.06f)};
}

Net Body::CoverSleeve(const glm::vec3& end) const
{
    Net net = CoverArm(0.1f);
    // Only the net is moved to the new end; the holds still come from the wrist and elbow.
    net.End = end;
    net.OpenEnd = true;
    return net;
}

Net Body::CoverForearm(float radius, float from) const
{
    glm::vec3 elbow = Get(Bone::ForearmL), wrist = Get(Bone::HandL);
    return {glm::mix(elbow, wrist, from),
            wrist + glm::normalize(wrist - elbow) * 0.035f, // over the sleeve's end
            radius,
            6,
            12,
            HangOnChain({{Bone::ForearmL, elbow}, {Bone::HandL, wrist}}, 0.04f),
            true,
            true};
}

Net Body::CoverLeg(float radius, float start) const
{
    glm::vec3 hip = Get(Bone::ThighL);
    return {{hip.x, start, hip.z},
            Get(Bone::FootL) + glm::vec3(0, 0.12f, 0),
            radius,
            12,
            12,
            HangOnChain({{Bone::Hips, hip + glm::vec3(0, 0.3f, 0)},
                         {Bone::ThighL, hip + glm::vec3(0, 0.02f, 0)},
                         {Bone::ShinL, Get(Bone::ShinL)}},
                        0.08f),
            true};
}

Net Body::CoverShaft(float top, float radius) const
{
    glm::vec3 ankle = Get(Bone::FootL), knee = Get(Bone::ShinL);
    glm::vec3 start = glm::mix(ankle, knee, (top - ankle.y) / (knee.y - ankle.y));
    return {start,  ankle - glm::vec3(0, 0.03f, 0),
            radius, 9,
            12,     HangOnChain({{Bone::ShinL, start + glm::vec3(0, 0.1f, 0)}, {Bone::FootL, ankle}}, 0.05f),
            false,  true};
}

Net Body::CoverTrunk(float radius) const
{
    return {
        {0, 1.20f, 0},
        {0, 1.76f, 0.01f},
        radius,
        18,
        20,
        HangOnChain({{Bone::Hips, Get(Bone::Hips)}, {Bone::Waist, {0, 1.34f, 0}}, {Bone::Chest, {0, 1.50f, 0}}}, 0.09f),
        false,
        false,
        {0, 0, -1},
        1.3f,
        0.25f};
}

Net Body::CoverSkirt(float top, float hem, float radius) const
{
    // Shares each point among the hips and two rows of four corner bones. The hips let go between
    // 0.02 and 0.22 below the top, and the hem takes over between 0.78 and 0.56. The shares add up
    // to 1: in the middle of the front at a height of 0.67, well below the top, both front skirt
    // bones and both front hem bones get a quarter each.
    auto holds = [=](const glm::vec3& point)
    {
        float down = glm::smoothstep(top - 0.02f, top - 0.22f, point.y), low = glm::smoothstep(0.78f, 0.56f, point.y);
        float left = glm::smoothstep(-0.07f, 0.07f, point.x), back = glm::smoothstep(-0.07f, 0.07f, point.z);
        std::vector<Hold> holds{{Bone::Hips, 1 - down}};
        for (uint32_t corner = 0; corner < 4; ++corner)
        {
            float share = down * (corner % 2 == 0 ? 1 - left : left) * (corner < 2 ? 1 - back : back);
            holds.push_back({Bone::SkirtFrontR + corner, share * (1 - low)});
            holds.push_back({Bone::HemFrontR + corner, share * low});
        }
        return holds;
    };
    // Longer skirts get more rows: from 1.36 down to 0.21 it is 3 + 10.35, cut to 13.
    return {{0, top, 0}, {0, hem, 0.01f}, radius, uint32_t(3 + (top - hem) * 9), 24, holds, true, true};
}

Net CoverHead()
{
    const Holds hold = HangFrom(Bone::Head);
    return {Body::HeadMiddle - glm::vec3(0, 0.06f, 0.03f),
            Body::HeadMiddle + glm::vec3(0, 0.05f, 0.0f),
            0.2f,
            18,
            22,
            hold,
            false,
            false,
            {0, 0, -1},
            1,
            0.45f};
}

void AddShoulders(Sculpt& trunk, const Body& body, const Tone& tone, float thick)
{
    glm::vec3 arm = body.Get(Bone::ArmL);
    trunk.AddPair(MakeLimb({0.05f, 1.845f, 0.02f}, arm + glm::vec3(-0.005f, -0.012f, 0), thick * 0.85f, thick), tone,
                  0.05f);
}

void AddTorso(Sculpt& trunk, const Body& body, const Tone& tone, float shoulder)
{
    // Unpacks by position, so the order of the fields in Girth matters.
    const auto [chest, waist, bust] = body.GetGirth();
    trunk.Add(MakeBall({0, 1.18f, 0.01f}, {waist + 0.05f, 0.16f, waist + 0.015f}), tone);
    trunk.Add(MakeLimb({0, 1.24f, 0}, {0, 1.60f, 0}, waist, chest * 0.68f, {1.12f, 1, 0.92f}), tone, 0.05f);
    trunk.Add(MakeBall({0, 1.68f, -0.005f}, {chest, 0.178f, chest * 0.69f}), tone, 0.05f);
    if (bust > 0)
    {
        trunk.AddPair(MakeBall({bust * 0.92f, 1.640f, -chest * 0.40f}, {bust, bust * 1.02f, bust * 0.90f}), tone,
                      0.05f);
    }
    AddShoulders(trunk, body, tone, shoulder);
}

// Both limbs have the same radius at the elbow, so no step shows there: 0.10 at the shoulder gives
// 0.09 at the elbow and 0.06 at the wrist.
void AddArm(Sculpt& sleeve, const Body& body, const Tone& tone, float radius)
{
    sleeve.Add(MakeLimb(body.Get(Bone::ArmL), body.Get(Bone::ForearmL), radius, radius * 0.90f), tone);
    sleeve.Add(MakeLimb(body.Get(Bone::ForearmL), body.Get(Bone::HandL), radius * 0.90f, radius * 0.60f), tone, 0.02f);
}

void AddLeg(Sculpt& leg, const Body& body, const Tone& tone, float radius)
{
    leg.Add(MakeLimb(body.Get(Bone::ThighL), body.Get(Bone::ShinL), radius, radius * 0.85f), tone);
    leg.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), radius * 0.86f, radius * 0.56f), tone, 0.02f);
}

// Closes around something that runs through the grip from front to back. The vector out is the
// forearm's direction turned by a quarter, towards the back of the hand; it has length 1 because
// the forearm has no slope in z.
Lump MakeFist(const Body& body, const Tone& tone)
{
    glm::vec3 wrist = body.Get(Bone::HandL), grip = body.GetGrip(), way = glm::normalize(grip - wrist),
              out(-way.y, way.x, 0);
    Sculpt fist;
    fist.Add(MakeBall(grip - way * 0.018f + out * 0.008f, {0.046f, 0.070f, 0.070f}, {0, 0, 45}), tone);
    for (float place : {-0.051f, -0.017f, 0.017f, 0.051f}) // four fingers
    {
        // Fingers lie side by side along z and bend from the back of the hand to the palm. The
        // second from the front reaches furthest, 0.039 beyond the grip, the last one 0.031.
        glm::vec3 finger = grip + way * (0.040f - std::abs(place + 0.01f) * 0.15f) + glm::vec3(0, 0, place);
        fist.Add(MakeLimb(finger + out * 0.026f, finger + way * 0.010f - out * 0.030f, 0.0225f, 0.0205f), tone, 0.008f);
    }
    // The thumb, on the front side of the fingers.
    fist.Add(MakeLimb(wrist + way * 0.02f + glm::vec3(0, 0, -0.050f),
                      grip + way * 0.01f - out * 0.030f + glm::vec3(0, 0, -0.072f), 0.026f, 0.021f),
             tone, 0.012f);
    Net net{glm::mix(wrist, grip, 0.5f),
            glm::mix(wrist, grip, 1.2f),
            0.06f,
            10,
            14,
            HangOnChain({{Bone::ForearmL, body.Get(Bone::ForearmL)}, {Bone::HandL, wrist}}, 0.04f)};
    net.Detail = 1.5f;
    return {fist, net, true};
}

Lump MakeFoot(const Body& body, const Tone& tone)
{
    const glm::vec3 ankle = body.Get(Bone::FootL), sole(ankle.x, 0.055f, ankle.z);
    Sculpt foot;
    foot.Add(MakeLimb({ankle.x, 0.066f, ankle.z + 0.01f}, {ankle.x * 1.10f, 0.052f, ankle.z - 0.20f}, 0.080f, 0.066f,
                      {1.0f, 0.92f, 1}),
             tone);
    // The limb is thicker than its ends are high, 0.080 against 0.066 at the heel, so it reaches
    // below the ground before this.
    foot.CutGround();
    return {
        foot,
        CoverLying(sole + glm::vec3(0, 0, 0.02f), sole - glm::vec3(0, 0, 0.15f), 0.07f, 10, 12, HangFrom(Bone::FootL)),
        true};
}

float Crease(const glm::vec3& point)
{
    // Adding x and z lets the creases change along the front as well as along the sides.
    return 0.006f * Noise(glm::vec2((point.x + point.z) * 6.0f, point.y * 10.0f), Endless, 8);
}

// Noise around a figure, with so many waves, that closes behind it.
static float NoiseAround(float turn, int waves, float along, uint32_t seed)
{
    // Turns from -pi to pi become 0 to waves, and the noise repeats after just as many, so both
    // ends meet without a seam.
    return Noise({(turn / TwoPi + 0.5f) * float(waves), along}, {waves, Endless.y}, seed);
}

// Grows from nothing at the top to full depth at the hem; the two must differ, as their distance
// is a divisor. Folds cut in more than they stand out: at the hem a wave of 1 gives 0.2 of the
// depth outwards, a wave of -1 gives 1.2 inwards.
float Fold(const glm::vec3& point, float top, float hem, float deep)
{
    float down = std::clamp((top - point.y) / (top - hem), 0.0f, 1.0f), turn = std::atan2(point.x, -point.z);
    float wave = std::sin(turn * 11 + 1.6f * NoiseAround(turn, 12, down * 2, 5));
    return deep * down * (wave * 0.7f - 0.5f * std::abs(wave));
}

// Five ridges wind upwards, as height shifts the wave. The factor of the angle must stay whole, or
// the ridges would break where the angle jumps.
float Coil(const glm::vec3& fromMiddle)
{
    return std::sin(5 * std::atan2(fromMiddle.x, fromMiddle.z) + fromMiddle.y * 45);
}

// Strands come from noise that is narrow around the head and long downwards: the coarse layer has
// a wave every 8 degrees, but only one for each third of a unit in height. The finer layer adds
// half as much.
float Strand(const glm::vec3& point)
{
    glm::vec3 at = point - Body::HeadMiddle - glm::vec3(0, 0.10f, 0.03f);
    float turn = std::atan2(at.x, -at.z);
    return 0.006f * NoiseAround(turn, 44, at.y * 3, 3) + 0.003f * NoiseAround(turn, 106, at.y * 4, 4);
}
