/*
 * Builds a long flying creature: its joints, its two textured parts and its actions. MakeDragon
 * lays out the joints first, because legs, whiskers and the binding of the skin take their places
 * from them. The thickness of the body is one function of z, which the body, its scales, the belly
 * and the fins share, so they stay fitted to each other. For the actions, Fly samples a few timed
 * postures and Float turns each sample into a pose, with waves that run along the spine. The head
 * is at negative z and the left side at positive x.
 */
#include "practice/art/animals/Beast.h"
#include "practice/art/people/Keys.h"
#include "practice/land/Angles.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace
{
// The game seats the hero on bone 21, always 3.22 above the ground, so the dragon's back is that high: it flies.
enum Joints : uint32_t
{
    Trunk,
    Chest,
    Neck,
    Nape,
    Head,
    Tail, // nine, the last one carries the fin
    // The tail takes the numbers 5 to 13, so this is 14. A lower limb must directly follow its
    // upper one, since the code finds it by adding 1. Whisker and tip on the right can't be
    // neighbours, as Seat lies between them, and so the tips are always named.
    ArmR = Tail + 9,
    ForearmR,
    ArmL,
    ForearmL,
    LegR,
    ShinR,
    WhiskerR,
    Seat,
    TipR,
    LegL,
    ShinL,
    WhiskerL,
    TipL,
    Jaw,
    Count
};
// A joint added before Seat would shift it and stops the build here; new ones belong behind it.
static_assert(Seat == 21);

// Each joint with a left and a right one has to be in this list. Those on the middle line, such as
// the spine and the jaw, are not.
uint32_t Mirror(uint32_t joint)
{
    constexpr std::pair<uint32_t, uint32_t> pairs[] = {{ArmL, ArmR},   {ForearmL, ForearmR}, {LegL, LegR},
                                                       {ShinL, ShinR}, {WhiskerL, WhiskerR}, {TipL, TipR}};
    return FindTwin(joint, pairs);
}

constexpr float Axis = 3.84f; // height of the body's middle
// The joint of the jaw, the gap cut into the head, the palate and the lower jaw itself all use
// this one mouth, so a change here moves them together.
constexpr Beast::Mouth Jaws{{0, Axis - 0.08f, -2.24f}, {0, Axis - 0.13f, -2.72f}, 0.175f, 0.075f};
constexpr glm::vec3 Jade(0.20f, 0.60f, 0.54f), Deep(0.13f, 0.38f, 0.46f), Cream(0.98f, 0.90f, 0.70f),
    Coral(0.96f, 0.47f, 0.28f), Gold(0.95f, 0.76f, 0.38f), Wood(0.86f, 0.72f, 0.52f), Crimson(0.70f, 0.17f, 0.16f);

std::vector<Joint> MakeJoints()
{
    // The list is filled by index, so the order of the calls doesn't matter, but each joint below
    // Count needs one.
    std::vector<Joint> joints(Count);
    // Places are measured in the whole model, not from the parent.
    auto set = [&](uint32_t joint, uint32_t parent, const glm::vec3& place) { joints[joint] = {parent, place}; };
    set(Trunk, PracticeMesh::Bone::NoParent, {0, Axis, 0});
    set(Chest, Trunk, {0, Axis, -0.50f});
    set(Neck, Chest, {0, Axis, -0.95f});
    set(Nape, Neck, {0, Axis, -1.40f});
    set(Head, Nape, {0, Axis, -1.85f});
    // The first hangs from the trunk and each other one from the joint before it. They lie at z
    // 0.50, 1.07 and so on to 5.06.
    for (uint32_t i = 0; i < 9; ++i)
    {
        set(Tail + i, i == 0 ? uint32_t(Trunk) : Tail + i - 1, {0, Axis, 0.50f + 0.57f * float(i)});
    }
    set(Seat, Trunk, {0, Axis, 0});
    set(Jaw, Head, Jaws.Hinge);
    for (float side : {-1.0f, 1.0f})
    {
        // The hind legs hang from the second joint of the tail, so they swing with its waves.
        uint32_t arm = side > 0 ? ArmL : ArmR, leg = side > 0 ? LegL : LegR, whisker = side > 0 ? WhiskerL : WhiskerR;
        set(arm, Chest, {side * 0.24f, Axis - 0.18f, -0.68f});
        set(arm + 1, arm, {side * 0.42f, Axis - 0.48f, -0.58f});
        set(leg, Tail + 1, {side * 0.22f, Axis - 0.17f, 1.42f});
        set(leg + 1, leg, {side * 0.40f, Axis - 0.47f, 1.54f});
        set(whisker, Head, {side * 0.20f, Axis - 0.02f, -2.66f});
        set(side > 0 ? TipL : TipR, whisker, {side * 0.46f, Axis - 0.10f, -2.20f});
    }
    return joints;
}

// How thick the body is.
float GetRadius(float z)
{
    // The tail grows thin from 0.9 on and is thinnest at 5.4, a little behind the end of the body.
    float tail = glm::smoothstep(0.9f, 5.4f, z);
    // The radius is 0.25 at the head, 0.36 from z -0.6 to 0.9, about 0.21 at 3.15 and 0.05 at 5.4.
    return glm::mix(0.25f, 0.36f, glm::smoothstep(-2.0f, -0.6f, z)) * (1 - 0.86f * tail);
}

// Where on a scale a point is: 0 at its root, 1 at its round end.
float GetScale(const glm::vec3& point)
{
    // There are 16 scales around the body and a row every 0.150 along it. The 16 has to be a whole
    // number, or the scales would not meet where the angle jumps from one end to the other.
    float turn = std::atan2(point.x, point.y - Axis) / TwoPi * 16, along = point.z / 0.150f, best = 0;
    for (int i = 0; i < 2; ++i) // rows lie over each other
    {
        // Every other row is shifted by half a scale, like tiles on a roof.
        float row = std::floor(along) - float(i), across = turn + 0.5f * std::fmod(std::abs(row), 2.0f);
        // Across a scale this goes from -1 to 1. The end is round: 1.70 rows from the root in the
        // middle, but only 0.75 at the sides.
        float side = (across - std::floor(across) - 0.5f) * 2,
              end = 0.75f + 0.95f * std::sqrt(std::max(1 - side * side, 0.0f));
        float down = along - row;
        if (down < end)
        {
            // Half a row down, at the side of a scale, its own value is 0.5 / 0.75 = 0.67, but the
            // middle of the scale before has 1.5 / 1.70 = 0.88 and wins. Where neither reaches,
            // the result stays 0 and makes a groove.
            best = std::max(best, down / end); // the row before ends over this one
        }
    }
    return best;
}

// Relief and paint both ask this, so the scales end exactly where the pale belly begins. At the
// thickest part that is 0.15 below the axis.
bool IsBelly(const glm::vec3& point)
{
    return point.y < Axis - GetRadius(point.z) * 0.42f;
}

void PaintScales(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    if (IsBelly(point))
    {
        float plate = point.z / 0.13f;
        // Taking off the floor gives 0 to 1 for negative z too, so the plates go on evenly through
        // the middle of the body.
        plate -= std::floor(plate);
        tone = {Cream * (0.78f + 0.22f * glm::smoothstep(0.0f, 0.25f, plate)), 0.15f, 0.5f, 0.45f};
        return;
    }
    float scale = GetScale(point), back = glm::smoothstep(0.35f, 0.95f, normal.y);
    // The distance from the border of the belly. Points below it have already returned, so the
    // golden line lies just above it.
    float edge = std::abs(point.y - Axis + GetRadius(point.z) * 0.42f);
    // Each scale goes from 0.70 of the colour at its root to 1.18 at its end, which sets it off
    // from the next.
    tone.Colour = glm::mix(Jade, Deep, back) * (0.70f + 0.48f * scale);
    tone = {edge < 0.022f ? Gold : tone.Colour, 0.35f, 0.5f};
}

// Lists the spine from the end of the tail to the head. Each joint comes with the end of its
// stretch that is nearer the tail.
Holds HangOnSpine(const std::vector<Joint>& joints)
{
    std::vector<ChainLink> links{{Tail + 8, joints[Tail + 8].Place + glm::vec3(0, 0, 0.6f)}};
    // A tail joint turns about its front end, so its stretch ends at the place of the next joint.
    // The index is unsigned; counting down to 1 and using one less avoids going below 0.
    for (uint32_t i = 8; i > 0; --i)
    {
        links.push_back({Tail + i - 1, joints[Tail + i].Place});
    }
    links.push_back({Trunk, joints[Tail].Place});
    // In front of the trunk a joint turns about the end nearer the tail, so here it is paired with
    // its own place.
    for (uint32_t joint : {Chest, Neck, Nape, Head})
    {
        links.push_back({joint, joints[joint].Place});
    }
    return HangOnChain(links, 0.24f);
}

constexpr glm::vec3 Up(0, 1, 0);

// A row of fins on the back, which end in points.
Lump MakeFins(float from, float to, int count, float tall, const Holds& spine)
{
    Sculpt fins;
    // Heights are counted from the top of the body at that z, so the row follows the body as it
    // grows thin.
    auto at = [](float z, float up) { return glm::vec3(0, Axis + GetRadius(z) + up, z); };
    // Makes one fin more than count, with both ends included; count must not be 0, as it divides
    // below.
    for (int i = 0; i <= count; ++i)
    {
        // Fins shrink with the body: full height at radius 0.36, and less than half of it at the
        // thin end of the tail.
        float z = glm::mix(from, to, float(i) / float(count)), size = tall * (0.35f + 0.65f * GetRadius(z) / 0.36f);
        fins.Add(MakeLimb(at(z, -0.05f), at(z + size * 0.85f, size), size * 0.50f, 0.010f, {0.28f, 1, 1}),
                 {Coral, 0.1f, 0.5f, 0.35f}, 0.01f);
    }
    fins.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float high = point.y - Axis - GetRadius(point.z);
        // The 0.85 is the same lean that the fins have above, so the stripes run along them.
        // Change both together.
        float ray = std::sin((point.z - high * 0.85f) * 75);
        tone.Colour = glm::mix(Coral * glm::vec3(0.86f, 0.72f, 0.72f), Gold, glm::smoothstep(0.02f, 0.20f, high)) *
                      (0.95f + 0.07f * ray);
    };
    return {fins, CoverLying(at(from, 0), at(to, 0), 0.12f, uint32_t(count * 4 + 6), 8, spine)};
}

Part MakeBody(const std::vector<Joint>& joints)
{
    const Tone scales{Jade, 0.35f, 0.5f};
    Sculpt body;
    // The pieces begin at -2, -1.55 and so on to 4.75, and the last one is cut short at 5.14.
    // Neighbours share the radius where they meet, so the body has no steps.
    for (float z = -2.0f; z < 5.1f; z += 0.45f)
    {
        float next = std::min(z + 0.45f, 5.14f);
        body.Add(MakeLimb({0, Axis, z}, {0, Axis, next}, GetRadius(z), GetRadius(next)), scales, z > -2 ? 0.04f : 0);
    }
    // Only the left limbs are named; AddPair puts the swelling on both sides.
    for (uint32_t upper : {ArmL, LegL}) // swells where the legs begin
    {
        body.AddPair(
            MakeLimb(joints[upper].Place, glm::mix(joints[upper].Place, joints[upper + 1].Place, 0.5f), 0.145f, 0.110f),
            scales, 0.14f);
    }
    body.Relief = [](const glm::vec3& point) { return IsBelly(point) ? 0 : 0.012f * GetScale(point); };
    body.Paint = PaintScales;
    // In two strips, to make good use of the texture.
    Holds spine = HangOnSpine(joints);
    // The strips are 3.45 and 3.55 long and get 25 and 26 columns, so the net is about equally
    // fine on both. They share the middle point, where they have to meet.
    glm::vec3 start(0, Axis, -1.9f), middle(0, Axis, 1.55f), end(0, Axis, 5.1f);
    return {"DragonBody",
            512,
            512,
            {{body, {middle, start, 0.34f, 25, 16, spine, true, false, Up}},
             {body, {middle, end, 0.34f, 26, 16, spine, true, false, Up}}}};
}

const Tone Skin{Jade, 0.25f, 0.4f}, Fin{Coral, 0.1f, 0.5f, 0.35f}, Brass{Gold, 0.5f, 0.3f},
    Cushion{Crimson, 0.05f, 0.8f};
const glm::vec3 Middle(0, Axis + 0.10f, -2.08f), Nose = Middle + glm::vec3(0, -0.08f, -0.62f); // of the head

// Replaces the tone it is given. The palate has to come last, so that it covers the skin inside
// the mouth.
void PaintHead(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    const glm::vec3 at = point - Middle;
    tone = {glm::mix(Jade * 1.08f, Deep, glm::smoothstep(0.45f, 0.95f, normal.y) * 0.7f), 0.25f, 0.4f};
    // Measured only along z and y, so both cheeks blush. In the middle 0.55 of the coral is mixed
    // in, and 0.085 away about 0.17.
    float blush = glm::length(glm::vec2(at.z + 0.16f, at.y + 0.055f)) / 0.085f;
    tone.Colour = glm::mix(tone.Colour, Coral, 0.55f * std::exp(-blush * blush * 1.2f));
    if (at.z < -0.70f && glm::length(glm::vec2(std::abs(at.x) - 0.085f, at.y + 0.005f)) < 0.026f)
    {
        tone = {Deep * 0.5f, 0, 0};
    }
    Beast::PaintPalate(Jaws, point, normal, tone);
}

std::vector<Lump> MakeHead()
{
    auto at = [](float x, float y, float z) { return Middle + glm::vec3(x, y, z); };
    Sculpt head, ball, horn;
    head.Add(MakeBall(Middle, {0.320f, 0.290f, 0.330f}), Skin);
    head.AddPair(MakeBall(at(0.17f, -0.10f, -0.12f), {0.170f, 0.140f, 0.200f}), Skin, 0.08f);
    head.Add(MakeLimb(at(0, -0.06f, -0.20f), Nose, 0.235f, 0.175f, {1.05f, 0.92f, 1}), Skin, 0.10f);
    head.Add(MakeBall(Nose + glm::vec3(0, 0.01f, -0.04f), {0.205f, 0.145f, 0.150f}), Skin, 0.06f);
    head.AddPair(MakeBall(Nose + glm::vec3(0.095f, 0.095f, -0.06f), {0.070f, 0.055f, 0.070f}), Skin, 0.05f);
    // Half sizes: the gap reaches from 0.04 above the chin downwards, and in z from -2.28 to
    // beyond the nose. It is tied to the chin in height only; its z has to be changed by hand.
    head.Cut(MakeBox({0, Jaws.Chin.y - 0.22f, -2.80f}, {0.5f, 0.26f, 0.52f}, 0.02f), 0.03f); // the lower jaw lies there
    const glm::vec3 eye = at(0.200f, 0.085f, -0.275f), look = glm::normalize(glm::vec3(0.74f, 0.06f, -0.67f));
    head.AddPair(MakeBall(eye + glm::vec3(-0.03f, 0.035f, 0.035f), {0.125f, 0.118f, 0.125f}), Skin, 0.05f); // lids
    head.Paint = PaintHead;
    ball.Add(MakeBall(eye, glm::vec3(0.118f)), {{0.99f, 0.97f, 0.92f}, 0.2f, 0.1f, 0.3f});
    // The eye's place and direction are locals and must be copied, since the paint is used after
    // this function has returned.
    ball.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // The cross product is a level direction across the eye, which looks outwards as well as
        // ahead. The last value is far above those of the wolf and the fox, because here the lids
        // are a shape of the head.
        Beast::PaintEye({glm::dot(point - eye, glm::cross(look, Up)), point.y - eye.y}, 0.082f, {0.96f, 0.62f, 0.22f},
                        tone, 9);
    };

    // Antlers like driftwood.
    const Tone wood{Wood, 0.1f, 0.9f};
    const glm::vec3 root = at(0.130f, 0.235f, 0.04f), fork = at(0.215f, 0.50f, 0.20f), tip = at(0.245f, 0.80f, 0.46f);
    horn.Add(MakeLimb(root, fork, 0.058f, 0.046f), wood);
    horn.Add(MakeLimb(fork, tip, 0.046f, 0.018f), wood, 0.03f);
    // The side branch starts inside the stem, three quarters of the way to the fork, so no gap
    // shows.
    horn.Add(MakeLimb(glm::mix(root, fork, 0.75f), at(0.320f, 0.66f, 0.06f), 0.040f, 0.016f), wood, 0.03f);
    horn.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    { tone.Colour = glm::mix(Wood * 0.72f, Wood * 1.12f, glm::smoothstep(root.y, tip.y, point.y)); };

    auto paintJaw = [](const glm::vec3&, const glm::vec3&, Tone& tone) { tone = {Cream, 0.25f, 0.4f}; };
    Lump jaw = Beast::MakeJaw(Jaws, Jaw, paintJaw);
    // Has to follow MakeJaw, which sets up the cover.
    jaw.Cover.Columns = 16;
    const Holds holds = HangFrom(Head);
    return {{head, CoverLying(Middle + glm::vec3(0, -0.02f, 0.02f), Nose, 0.25f, 20, 24, holds, 1.5f)},
            jaw,
            {ball, CoverLying(eye - look * 0.01f, eye + look * 0.01f, 0.11f, 8, 12, holds, 1.8f), true},
            {horn, {root, glm::mix(fork, tip, 0.9f), 0.06f, 15, 9, holds}, true}};
}

// Rays that spread from a point, in a net across them, so that each has columns of its own.
Lump MakeFan(Sculpt rays, const glm::vec3& root, const glm::vec3& across, const glm::vec3& front, float radius,
             const Holds& holds)
{
    // Root and front may be temporaries of the caller, so they are copied into the paint. It takes
    // the rays by value for the same reason that it changes them: each fan gets a paint of its
    // own.
    rays.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // The distance is counted in radii of the fan. The gold begins at 0.8, which is 0.16 for
        // the cheeks and 0.27 for the tail, so one rule serves both sizes.
        float far = glm::distance(point, root) / radius,
              ray = std::atan2(point.y - root.y, glm::dot(point - root, front));
        tone.Colour =
            glm::mix(Coral * 0.86f, Gold, glm::smoothstep(0.8f, 2.3f, far)) * (0.95f + 0.08f * std::sin(ray * 32));
    };
    return {rays,
            {root - across * 0.004f, root + across * 0.004f, radius, 6, 21, holds, false, false, front, 0.8f, 0.6f}};
}

std::vector<Lump> MakeFinery(const std::vector<Joint>& joints)
{
    Sculpt cheek, whisker, fan;
    const glm::vec3 gill = Middle + glm::vec3(0.25f, -0.03f, 0.06f), back = glm::normalize(glm::vec3(0.62f, 0, 0.78f));
    for (int i = 0; i < 4; ++i) // behind the cheeks
    {
        // The rays stand at -0.62, -0.17, 0.28 and 0.73 radians and are 0.42, 0.47, 0.48 and 0.43
        // long, which gives the fan a round edge.
        float turn = -0.62f + 0.45f * float(i), length = 0.50f - 0.05f * std::abs(float(i) - 1.6f);
        cheek.Add(MakeLimb(gill, gill + (back * std::cos(turn) + Up * std::sin(turn)) * length, 0.052f, 0.010f), Fin,
                  0.07f);
    }
    // The whisker goes on beyond its second joint, to 2.1 times the distance between the two, and
    // that joint carries the rest of it.
    const glm::vec3 feeler = joints[WhiskerL].Place, end = feeler + (joints[TipL].Place - feeler) * 2.1f;
    whisker.Add(MakeLimb(feeler - glm::vec3(0.04f, 0, 0), end, 0.030f, 0.009f), Brass);

    const glm::vec3 stem(0, Axis, 5.0f); // a tail like that of a carp
    fan.Add(MakeLimb(stem, stem + glm::vec3(0, 0.10f, 0.35f), 0.070f, 0.13f, {0.4f, 1, 1}), Fin);
    for (int i = 0; i < 5; ++i)
    {
        // The outer rays are 1.12 long and the middle one 0.78, which makes the fork of the tail.
        float turn = -0.95f + 0.475f * float(i), length = 0.78f + 0.36f * std::abs(turn);
        fan.Add(MakeLimb(stem + glm::vec3(0, 0, 0.10f), stem + glm::vec3(0, std::sin(turn), std::cos(turn)) * length,
                         0.105f, 0.012f, {0.35f, 1, 1}),
                Fin, 0.03f);
    }
    const Holds spine = HangOnSpine(joints);
    Lump fins = MakeFan(cheek, gill, glm::cross(back, Up), back, 0.20f, HangFrom(Head));
    // MakeFan leaves this unset, because the tail's fan lies in the middle and needs no twin.
    fins.Pair = true;
    // The two rows of fins leave the back free between z -0.62 and 0.72, where the saddle lies.
    return {fins,
            {whisker, CoverLying(feeler, end, 0.03f, 12, 5, Beast::Hang(joints, {WhiskerL, TipL}, 0.18f)), true},
            MakeFan(fan, stem + glm::vec3(0, 0, 0.08f), {1, 0, 0}, {0, 0, 1}, 0.34f, spine),
            MakeFins(-1.55f, -0.62f, 5, 0.30f, spine),
            MakeFins(0.72f, 4.75f, 15, 0.26f, spine)};
}

// A cushion with a handle on a blanket.
std::vector<Lump> MakeSaddle()
{
    // The body's radius is 0.36 here, so this is the top of its back.
    const float top = Axis + 0.36f;
    Sculpt seat, blanket;
    seat.Add(MakeBall({0, top - 0.035f, 0.02f}, {0.265f, 0.100f, 0.33f}), Cushion);
    seat.Add(MakeBall({0, top + 0.070f, 0.335f}, {0.205f, 0.135f, 0.060f}, {18, 0, 0}), Cushion, 0.04f);
    seat.Add(MakeLimb({0, top, -0.30f}, {0, top + 0.16f, -0.36f}, 0.045f, 0.036f), Brass, 0.02f);
    seat.Add(MakeBall({0, top + 0.185f, -0.37f}, {0.066f, 0.060f, 0.060f}), Brass, 0.01f);
    seat.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone) {
        tone = point.z > 0.28f && point.y > top + 0.155f ? Tone{Gold, 0.8f, 0.3f} : tone;
    };
    // A solid roll 0.035 thicker than the body. Only its outside shows, and the boxes below cut it
    // to size.
    blanket.Add(MakeLimb({0, Axis, -1}, {0, Axis, 1}, 0.395f, 0.395f), Cushion);
    for (float side : {-1.0f, 1.0f})
    {
        // The boxes leave the blanket from z -0.39 to 0.45, which is 0.42 to each side of 0.03.
        blanket.Cut(MakeBox({0, Axis, 0.03f + side * 0.92f}, {1, 1, 0.50f}, 0.01f), 0.02f);
    }
    blanket.Cut(MakeBox({0, Axis - 0.57f, 0}, {1, 0.50f, 1}, 0.01f), 0.02f);
    blanket.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // The distance to the nearest border. The 0.42 and 0.07 repeat where the boxes cut, so the
        // golden seams follow only if both are changed together.
        float edge = std::min(0.42f - std::abs(point.z - 0.03f), point.y - Axis + 0.07f);
        // Golden rings of radius 0.065 around two points on each side of the blanket.
        float wave = glm::length(glm::vec2(std::abs(point.z - 0.03f) - 0.11f, point.y - Axis - 0.10f));
        if (edge < 0.030f || (edge > 0.050f && edge < 0.062f) || std::abs(wave - 0.065f) < 0.010f)
        {
            tone = {Gold, 0.4f, 0.4f};
        }
    };
    // Seat is a child of the trunk too, and Float never turns it against its parent, so saddle and
    // rider move as one.
    const Holds holds = HangFrom(Trunk);
    return {{seat, CoverLying({0, top - 0.09f, 0.24f}, {0, top - 0.09f, -0.24f}, 0.20f, 16, 18, holds)},
            {blanket, CoverLying({0, Axis, 0.30f}, {0, Axis, -0.24f}, 0.40f, 10, 20, holds)}};
}

std::vector<Lump> MakeLegs(const std::vector<Joint>& joints)
{
    std::vector<Lump> legs;
    for (uint32_t upper : {ArmL, LegL})
    {
        Sculpt leg;
        // The foot has no joint of its own and moves stiffly with the lower limb.
        const glm::vec3 hip = joints[upper].Place, knee = joints[upper + 1].Place,
                        foot = knee + glm::vec3(0.02f, -0.30f, -0.10f);
        leg.Add(MakeLimb(hip, knee, 0.150f, 0.088f), Skin);
        leg.Add(MakeLimb(knee, foot, 0.088f, 0.062f), Skin, 0.04f);
        for (float side : {-1.0f, 0.0f, 1.0f})
        {
            // The middle toe reaches 0.03 further forward than the other two.
            glm::vec3 toe = foot + glm::vec3(side * 0.075f, -0.045f, -0.13f + 0.03f * std::abs(side));
            leg.Add(MakeLimb(foot, toe, 0.056f, 0.046f), Skin, 0.02f);
            leg.Add(MakeLimb(toe, toe + glm::vec3(side * 0.015f, -0.055f, -0.065f), 0.034f, 0.006f),
                    {Cream, 0.4f, 0.3f}, 0.006f);
        }
        legs.push_back(
            {leg,
             {hip, foot - glm::vec3(0, 0.02f, 0.06f), 0.09f, 15, 12, Beast::Hang(joints, {upper, upper + 1}, 0.07f)},
             true});
    }
    return legs;
}

// How it hangs in the air.
struct Flight
{
    // Everything starts at 0, so a posture names only what it needs.
    float Wave = 0;  // degrees of the waves along its body
    float Rise = 0;  // degrees of the neck
    float Heave = 0; // how far it goes up and down
    float Legs = 0;  // degrees back
    float Jaw = 0;   // degrees that it is open
    float Sink = 0;  // units down
    float Roll = 0;  // degrees onto its side
};
struct Moment
{
    // Counted from the start of the action. The last moment also sets how long the action is.
    float At; // seconds
    Flight Posture;
};

// `phase` is that of the waves, which run from the head to the tail and are smaller where the rider sits.
Puppet Float(const std::vector<Joint>& joints, const Flight& flight, float phase)
{
    Puppet puppet(joints);
    puppet.Move({0, flight.Heave * std::sin(phase) - flight.Sink, 0});
    auto bend = [&](uint32_t joint, float rise)
    {
        // The waves have full strength from 2.2 units off the middle; the chest, at 0.5, gets
        // 0.225 of it, or 5.4 degrees of 24. As phase grows, the same wave is found at a larger z,
        // so it runs towards the tail.
        float z = joints[joint].Place.z, much = std::min(std::abs(z) * 0.45f, 1.0f) * flight.Wave,
              wave = phase - z * 1.20f;
        float lift = 0.55f * std::cos(glm::radians(flight.Roll)); // on its side it lies flat
        puppet.SetTurn(joint, MakeTurn({rise + lift * much * std::cos(wave), much * std::sin(wave),
                                        flight.Roll + 0.35f * much * std::sin(wave)}));
    };
    puppet.Turn(Trunk, MakeTurn({2 * std::cos(phase), 0, flight.Roll + 2 * std::sin(phase)}));
    // The neck rises in three shares. With a Rise of 42 the chest gets 19 degrees, the neck 42 and
    // the nape 40, each besides its wave.
    bend(Chest, -0.45f * flight.Rise);
    bend(Neck, -flight.Rise);
    bend(Nape, -0.95f * flight.Rise);
    // The head doesn't take part in Rise and so keeps looking ahead. An open jaw tips it back, by
    // 13.6 degrees for 34.
    puppet.SetTurn(Head, MakeTurn({4 + 3 * std::cos(phase) - 0.4f * flight.Jaw, 4 * std::sin(phase + 1), flight.Roll}));
    puppet.Turn(Jaw, MakeTurn({flight.Jaw, 0, 0}));
    for (uint32_t joint = Tail; joint < Tail + 9; ++joint)
    {
        bend(joint, 0);
    }
    for (float side : {-1.0f, 1.0f})
    {
        uint32_t arm = side > 0 ? ArmL : ArmR, leg = side > 0 ? LegL : LegR, whisker = side > 0 ? WhiskerL : WhiskerR;
        // Left and right are two radians apart, so they never paddle in step. The hind legs take
        // the opposite sign and swing against the arms.
        float paddle = 12 * std::sin(phase + side);
        puppet.Turn(arm, MakeTurn({flight.Legs + paddle, 0, 0}));
        puppet.Turn(arm + 1, MakeTurn({flight.Legs * 0.5f + paddle, 0, 0}));
        puppet.Turn(leg, MakeTurn({flight.Legs - paddle, 0, 0}));
        puppet.Turn(leg + 1, MakeTurn({flight.Legs * 0.6f - paddle, 0, 0}));
        puppet.Turn(whisker, MakeTurn({10 * std::sin(phase), -side * 8, 0}));
        // Lags one radian behind the whisker's root, so that it trails like a whip.
        puppet.Turn(side > 0 ? TipL : TipR, MakeTurn({22 * std::sin(phase - 1), side * 22, 0}));
    }
    return puppet;
}

// The waves go around so often meanwhile.
Action Fly(const std::vector<Joint>& joints, const std::vector<Moment>& moments, float rounds)
{
    // Takes its length from the last moment, so the list must not be empty.
    Action action{moments.back().At, {}};
    // There are 15 steps a second, rounded, and one pose more than steps: 3.2 seconds give 48
    // steps and 49 poses. An action too short for a single step would divide by 0 below.
    int count = int(action.Seconds * 15 + 0.5f);
    for (int i = 0; i <= count; ++i)
    {
        float share = float(i) / float(count);
        // With whole rounds the last wave is where the first was, so an action with equal ends
        // repeats without a jump.
        action.Poses.push_back(Float(joints, Sample(moments, share * action.Seconds), share * rounds * TwoPi));
    }
    return action;
}
}

Creature MakeDragon()
{
    Creature dragon{.Joints = MakeJoints(), .Mirror = Mirror};
    // Refers to the dragon's own joints, so what is built below agrees with what is returned.
    const std::vector<Joint>& joints = dragon.Joints;
    dragon.Parts = {
        MakeBody(joints),
        Beast::Assemble("DragonHead", 512, {MakeHead(), MakeFinery(joints), MakeSaddle(), MakeLegs(joints)})};

    constexpr Flight hover{.Wave = 24, .Rise = 42, .Heave = 0.06f};
    constexpr Flight rush{.Wave = 32, .Rise = 22, .Heave = 0.05f, .Legs = 48};
    constexpr Flight threat{.Wave = 26, .Rise = 54, .Heave = 0.04f, .Legs = -10, .Jaw = 9};
    constexpr Flight roar{.Wave = 14, .Rise = 66, .Heave = 0.06f, .Legs = -14, .Jaw = 34};
    constexpr Flight drop{.Wave = 30, .Rise = 10, .Legs = 40, .Jaw = 24, .Sink = 2.2f, .Roll = 40};
    constexpr Flight dead{.Wave = 16, .Legs = 30, .Jaw = 14, .Sink = 3.5f, .Roll = 84};
    // Has to come before the entries are set by index. Those not set below stay as they are made
    // here.
    dragon.Actions.resize(Acting::Count);
    dragon.Actions[Acting::Idle] = Fly(joints, {{0, hover}, {3.2f, hover}}, 1);
    dragon.Actions[Acting::Run] = Fly(joints, {{0, rush}, {1.4f, rush}}, 1);
    dragon.Actions[Acting::Ready] = Fly(joints, {{0, threat}, {1.8f, threat}}, 1);
    // With 0 rounds the waves stand still, so the blow begins and ends in exactly the first pose
    // of Idle.
    dragon.Actions[Acting::Hit] = Fly(joints, {{0, hover}, {0.12f, roar}, {0.35f, roar}, {0.8f, hover}}, 0);
    // Sinking by 3.5 brings the axis from 3.84 down to 0.34. The last posture is named twice, so
    // it stays down from 1.2 seconds on while the waves run out.
    dragon.Actions[Acting::Die] =
        Fly(joints, {{0, hover}, {0.25f, roar}, {0.85f, drop}, {1.2f, dead}, {1.6f, dead}}, 0.4f);
    return dragon;
}
