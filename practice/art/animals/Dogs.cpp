/*
 * Builds two four-legged animals from one set of functions, each fed by a constant table of joint
 * places, radii and colours. MakeDog makes the joints from the table first, because trunk, legs
 * and tail are bound to them, and then gathers the lumps into one textured part. Each lump joins a
 * sculpted shape, with functions that paint it, to a cover laid around it. MakeWolf and MakeFox
 * add the actions last, since these need the finished joints. The paint functions keep references
 * to the table, so a Breed must outlive the creature's making. The animals look towards negative
 * z.
 */
#include "practice/art/animals/Prowl.h"

#include <cmath>
#include <glm/geometric.hpp>

// The wolf and the fox are built alike.
namespace
{
using namespace Beast;

// All lengths share the space of the joint places in Bones. Shapes are placed from those points,
// so moving a joint moves the flesh around it as well.
struct Breed
{
    const char* Name;
    uint32_t TextureWidth;
    Plan Bones;
    float Chest, Neck, Snout; // radii
    glm::vec3 Ear;            // from its root to its tip
    float Mane;               // length of its tufts
    float Fang;
    float Brush; // radius of the tail
    glm::vec3 Fur, Back, Pale, Socks, Iris;
    // Measured in a straight line from Tail towards Brush, not along the bend. The fox's joints
    // are 0.32 apart, so its 0.50 lies 0.18 beyond Brush.
    float TailTip; // how far behind its root the tail changes its colour
    glm::vec3 Tip;
    float Eye, Lid; // how large the eyes are, and how far open
};

// Both breeds share this half width of the belly; only chest and neck come from the table.
constexpr float Waist = 0.150f;
constexpr glm::vec3 Muzzle(0, -0.045f, -0.39f); // from the middle of the head to the nose

// Front and Hind give one side only, at positive x, from the top joint down to the paw. MakeLegs
// unpacks them in that order, and the other side is its mirror image.
const Breed Fox{.Name = "Fox",
                .TextureWidth = 256,
                .Bones = {.Rump = {0, 0.62f, 0.28f},
                          .Back = {0, 0.64f, 0.08f},
                          .Breast = {0, 0.64f, -0.12f},
                          .Neck = {0, 0.74f, -0.27f},
                          .Skull = {0, 0.93f, -0.38f},
                          .Jaw = {0, 0.945f, -0.53f},
                          .Tail = {0, 0.66f, 0.42f},
                          .Brush = {0, 0.68f, 0.74f},
                          .Front = {{{0.095f, 0.56f, -0.20f}, {0.095f, 0.33f, -0.165f}, {0.095f, 0.07f, -0.205f}}},
                          .Hind = {{{0.095f, 0.58f, 0.26f}, {0.100f, 0.28f, 0.345f}, {0.100f, 0.07f, 0.295f}}},
                          .Size = 0.52f},
                .Chest = 0.175f,
                .Neck = 0.150f,
                .Snout = 0.078f,
                .Ear = {0.070f, 0.260f, 0.01f},
                .Mane = 0.13f,
                .Fang = 0,
                .Brush = 0.145f,
                .Fur = {0.93f, 0.47f, 0.17f},
                .Back = {0.78f, 0.36f, 0.12f},
                .Pale = {0.99f, 0.94f, 0.86f},
                .Socks = {0.27f, 0.16f, 0.14f},
                .Iris = {0.80f, 0.46f, 0.16f},
                .TailTip = 0.50f,
                .Tip = {0.99f, 0.94f, 0.86f},
                .Eye = 0.039f,
                .Lid = 0.88f};

// Here Brush lies lower than Tail, so the tail hangs, while the fox carries its own almost level.
const Breed Wolf{.Name = "Wolf",
                 .TextureWidth = 512,
                 .Bones = {.Rump = {0, 0.75f, 0.29f},
                           .Back = {0, 0.78f, 0.08f},
                           .Breast = {0, 0.80f, -0.15f},
                           .Neck = {0, 0.91f, -0.31f},
                           .Skull = {0, 1.05f, -0.49f},
                           .Jaw = {0, 1.065f, -0.64f},
                           .Tail = {0, 0.78f, 0.42f},
                           .Brush = {0, 0.56f, 0.56f},
                           .Front = {{{0.110f, 0.68f, -0.22f}, {0.110f, 0.38f, -0.180f}, {0.110f, 0.07f, -0.225f}}},
                           .Hind = {{{0.105f, 0.70f, 0.27f}, {0.112f, 0.34f, 0.38f}, {0.112f, 0.07f, 0.31f}}},
                           .Size = 1.14f,
                           .Head = 0.95f},
                 .Chest = 0.225f,
                 .Neck = 0.195f,
                 .Snout = 0.100f,
                 .Ear = {0.055f, 0.200f, 0.03f},
                 .Mane = 0.19f,
                 .Fang = 0.050f,
                 .Brush = 0.105f,
                 .Fur = {0.60f, 0.60f, 0.63f},
                 .Back = {0.33f, 0.33f, 0.39f},
                 .Pale = {0.90f, 0.88f, 0.84f},
                 .Socks = {0.80f, 0.78f, 0.76f},
                 .Iris = {0.98f, 0.72f, 0.20f},
                 .TailTip = 0.36f,
                 .Tip = {0.30f, 0.30f, 0.36f},
                 .Eye = 0.034f,
                 .Lid = 0.45f};

glm::vec3 GetHead(const Breed& breed) // its middle
{
    // For the fox this is (0, 1.02, -0.46), which puts the nose at (0, 0.975, -0.85). The plan's
    // Jaw is a place of its own and has to be moved along with Skull.
    return breed.Bones.Skull + glm::vec3(0, 0.09f, -0.08f);
}

// Changes only the colour and leaves the rest of the tone as it was. MakeLegs calls it too, with a
// shifted point.
void PaintFur(const Breed& breed, const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    const glm::vec3& breast = breed.Bones.Breast;
    // Grows with height and with how far the surface faces up. Without the tufts, a flank at
    // breast height gives 0.026 and keeps the fur colour; a belly facing down 0.15 below gives
    // -0.67 and turns pale; a back facing up 0.2 above gives 0.79 and takes the back colour.
    float high = normal.y * 0.50f + (point.y - breast.y + 0.02f) * 1.3f + 0.16f * Tuft(point, 0.085f);
    bool isBib = point.z < breast.z - 0.10f && point.y < breed.Bones.Skull.y;
    // The edges stand in falling order, so the value is the full 0.55 up to 0.05 from the middle
    // line and 0 from 0.20 outwards.
    float bib = isBib ? 0.55f * glm::smoothstep(0.20f, 0.05f, std::abs(point.x)) : 0;
    tone.Colour = glm::mix(breed.Pale, breed.Fur, glm::smoothstep(-0.34f, -0.29f, high - bib));
    // Uses the height without the bib, so the bib can't wipe out the dark back.
    tone.Colour = glm::mix(tone.Colour, breed.Back, glm::smoothstep(0.42f, 0.47f, high));
}

void PaintHead(const Breed& breed, const glm::vec3& point, Tone& tone)
{
    glm::vec3 at = point - GetHead(breed);
    // Folds both halves of the face onto one, so each mark below is described once and appears
    // left and right.
    float side = std::abs(at.x);
    // Pale cheeks, in a curve from the nose below the eyes to the sides.
    float mask =
        at.y + 0.035f - std::max(side - 0.06f, 0.0f) * 0.55f + 0.022f * Tuft(point, 0.06f) + (at.z + 0.16f) * 0.16f;
    // Leaving out the tufts, at z -0.16 and near the middle the pale part ends about 0.035 below
    // the head's middle. At 0.16 to the side the border has risen by 0.055, to 0.02 above it.
    tone.Colour = glm::mix(breed.Pale, breed.Fur, glm::smoothstep(-0.008f, 0.004f, mask));
    float crown = at.y - 0.050f + side * 0.25f + 0.03f * Tuft(point, 0.05f) + (at.z + 0.16f) * 0.25f;
    // Stops at three quarters, so some of the colour beneath still shows through the crown.
    tone.Colour = glm::mix(tone.Colour, breed.Back, 0.75f * glm::smoothstep(0.028f, 0.040f, crown));
    // The factor 1.2 flattens the spot: it reaches 0.023 to the side but only 0.019 up and down.
    // The limit on z keeps it off the back of the head.
    if (glm::length(glm::vec2(side - 0.072f, (at.y - 0.074f) * 1.2f)) < 0.023f && at.z < -0.07f)
    {
        tone.Colour = glm::mix(breed.Pale, breed.Fur, 0.35f); // brows
    }
    // The tip of the muzzle replaces the whole tone, not just the colour, and nothing is painted
    // over it here. The lower limit on y keeps the dark off what lies beneath the nose.
    if (at.z < Muzzle.z + 0.015f && at.y > -0.085f)
    {
        tone = {{0.11f, 0.08f, 0.09f}, 0.6f, 0};
        return;
    }
    // Without these limits the eyes would also show at the back of the head, where x and y can be
    // the same.
    if (at.z < -0.07f && at.z > -0.24f)
    {
        // The point is given from the eye's own middle. Taking off 0.35 of the sideways distance
        // slants the eye: 0.02 further out, its middle line is 0.007 higher.
        PaintEye({side - 0.098f, at.y - 0.012f - (side - 0.098f) * 0.35f}, breed.Eye, breed.Iris, tone, breed.Lid);
    }
}

std::vector<Lump> MakeHead(const Breed& breed)
{
    const Tone fur{breed.Fur, 0, 1.3f};
    const glm::vec3 middle = GetHead(breed), nose = middle + Muzzle;
    // For the fox the chin comes out 0.043 below the nose and 0.075 behind it. The same mouth goes
    // to the palate's paint and to MakeJaw, so that both halves fit.
    const Mouth mouth{breed.Bones.Jaw, nose + glm::vec3(0, -0.012f - breed.Snout * 0.40f, 0.075f), breed.Snout * 0.60f,
                      breed.Fang};
    Sculpt head, ear;
    head.Add(MakeBall(middle + glm::vec3(0, 0.01f, 0.01f), {0.178f, 0.150f, 0.160f}), fur);
    head.AddPair(MakeBall(middle + glm::vec3(0.105f, -0.050f, -0.01f), {0.085f, 0.075f, 0.095f}), fur, 0.05f);
    // The second tuft starts 0.05 lower and ends further in, 0.215 from the middle instead of
    // 0.265, so the two points stand apart.
    for (float down : {0.0f, 0.05f}) // cheeks end in tufts
    {
        head.AddPair(MakeLimb(middle + glm::vec3(0.130f, -0.035f - down, -0.01f),
                              middle + glm::vec3(0.265f - down, -0.075f - down * 1.3f, 0.075f), 0.058f, 0.006f),
                     fur, 0.03f);
    }
    head.Add(MakeLimb(middle + glm::vec3(0, -0.028f, -0.10f), nose + glm::vec3(0, -0.008f, 0.03f), breed.Snout,
                      breed.Snout * 0.4f),
             fur, 0.06f);
    head.Add(MakeBall(nose, {0.032f, 0.026f, 0.026f}), fur, 0.008f);
    // The mouth is a local and must be copied; the breed is a lasting table and can be referred
    // to. The palate comes after the fur, so that it paints over it.
    head.Paint = [&breed, mouth](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        PaintHead(breed, point, tone);
        PaintPalate(mouth, point, normal, tone);
    };

    const glm::vec3 root = middle + glm::vec3(0.105f, 0.100f, 0.02f), tip = root + breed.Ear;
    ear.Add(MakeLimb(root, tip, 0.098f, 0.010f, {1, 1, 0.50f}), fur);
    // The hollow lies in front of the ear and is thinner than it, 0.066 against 0.098 at the root,
    // which leaves a rim around it.
    ear.Cut(MakeLimb(root + glm::vec3(0.004f, 0.025f, -0.055f), tip + glm::vec3(-0.004f, -0.05f, -0.035f), 0.066f,
                     0.008f, {1, 1, 0.7f}),
            0.008f);
    ear.Paint = [&breed, root, tip](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        // Runs from 0 at the root to 1 at the tip, so the height of Ear must not be 0.
        float up = (point.y - root.y) / (tip.y - root.y);
        // A triangle that follows the lean of the ear: 0.062 to each side at the root, 0.031
        // halfway up and nothing at the tip.
        bool isInside = std::abs(point.x - glm::mix(root.x, tip.x, up)) < 0.062f * (1 - up);
        // The inside is tested first and so stays pale even near the tip. The minimum is taken for
        // each channel: the fox gets nearly its dark socks, (0.27, 0.16, 0.12), while the wolf,
        // whose socks are light, gets its back colour.
        tone.Colour = normal.z < -0.2f && isInside     ? breed.Pale * 0.92f
                      : up > 0.55f || normal.z > 0.35f ? glm::min(breed.Back, breed.Socks)
                                                       : breed.Fur;
    };
    auto paintJaw = [&breed](const glm::vec3&, const glm::vec3&, Tone& tone) { tone = {breed.Pale, 0, 1}; };
    // Head and ears each hang from a single joint, so no list of joints is needed here. The ear is
    // made at positive x and flagged to appear on both sides.
    return {{head, CoverLying(middle, nose + glm::vec3(0, -0.01f, 0.09f), 0.10f, 20, 22, HangFrom(Skull), 1.9f)},
            MakeJaw(mouth, Jaw, paintJaw),
            {ear, {root, tip - glm::vec3(0, 0.05f, 0), 0.06f, 8, 10, HangFrom(Skull)}, true}};
}

Lump MakeTrunk(const Breed& breed, const std::vector<Joint>& joints)
{
    const Tone fur{breed.Fur, 0, 1.3f};
    const Plan& plan = breed.Bones;
    Sculpt trunk;
    trunk.Add(MakeBall(plan.Rump + glm::vec3(0, -0.02f, -0.03f), {0.165f, 0.175f, 0.20f}), fur);
    trunk.Add(MakeBall(plan.Back + glm::vec3(0, -0.03f, -0.05f), {Waist, Waist * 1.07f, 0.27f}), fur, 0.10f);
    trunk.Add(MakeBall(plan.Breast + glm::vec3(0, -0.01f, -0.05f), {breed.Chest, breed.Chest * 1.17f, 0.20f}), fur,
              0.10f);
    trunk.Add(MakeLimb(plan.Neck + glm::vec3(0, -0.02f, 0.02f), plan.Skull, breed.Neck * 1.12f, breed.Neck * 0.92f),
              fur, 0.08f);
    // From first to last the tufts move down by 0.16 and towards the middle, from 0.5 to 0.17 of
    // the neck's radius, so they lie in rows like a V.
    for (int i = 0; i < 4; ++i) // the bib
    {
        float down = float(i) / 3;
        glm::vec3 root = plan.Neck + glm::vec3(breed.Neck * (0.5f - 0.33f * down), 0.04f - 0.16f * down,
                                               -0.6f * breed.Neck + 0.03f * down);
        trunk.AddPair(MakeLimb(root, root + glm::vec3(-0.01f, -breed.Mane, -0.035f), 0.060f, 0.008f), fur, 0.03f);
    }
    // Where the legs begin the trunk swells, so that they grow out of it.
    trunk.AddPair(MakeBall(plan.Hind[0] + glm::vec3(-0.005f, -0.05f, 0.01f), {0.080f, 0.135f, 0.125f}, {-12, 0, 0}),
                  fur, 0.08f);
    trunk.AddPair(MakeLimb(plan.Front[0] + glm::vec3(-0.010f, 0, 0.01f),
                           plan.Front[0] + glm::vec3(-0.003f, -0.10f, 0.02f), 0.090f, 0.070f, {0.80f, 1, 1}),
                  fur, 0.08f);
    // The plan is part of the lasting breed table; a local copy captured like this would be gone
    // when the relief is worked out. The shag fades to nothing towards the head, for the fox
    // between z -0.20 and -0.36.
    trunk.Relief = [&plan](const glm::vec3& point)
    { return Shag(point, plan.Rump.y) * 0.45f * glm::smoothstep(plan.Neck.z - 0.09f, plan.Neck.z + 0.07f, point.z); };
    trunk.Paint = [&breed](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    { PaintFur(breed, point, normal, tone); };
    // The joints are named from back to front, the way the cover runs.
    return {trunk, CoverLying(plan.Rump + glm::vec3(0, -0.01f, -0.02f), plan.Neck + glm::vec3(0, -0.02f, -0.01f), 0.18f,
                              20, 18, Hang(joints, {Rump, Back, Breast, Neck}, 0.09f))};
}

std::vector<Lump> MakeLegs(const Breed& breed, const std::vector<Joint>& joints)
{
    const Tone fur{breed.Fur, 0, 1.3f};
    Sculpt front, hind;
    // Finishes a leg: it adds the paw, cuts the shape at the ground and sets the paint of the
    // whole leg, not only of the paw.
    auto addPaw = [&](Sculpt& sculpt, const glm::vec3& paw)
    {
        // Both breeds have their paws at 0.07, so this ball reaches down to 0.001 above the
        // ground.
        sculpt.Add(MakeBall(paw + glm::vec3(0, -0.025f, -0.030f), {0.056f, 0.044f, 0.072f}), fur, 0.03f);
        sculpt.CutGround();
        sculpt.Paint = [&breed, paw](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
        {
            // The shifts add about 0.33 to the height that PaintFur works out, or else the lower
            // legs would count as belly. At 0.35 on the side of a fox's leg it gets -0.02 instead
            // of -0.35, which is fur and not pale.
            PaintFur(breed, point + glm::vec3(0, 0.12f, 0), normal + glm::vec3(0, 0.35f, 0), tone);
            float sock = glm::smoothstep(0.30f, 0.32f, point.y + 0.05f * Tuft(point, 0.05f));
            // Two thin dark lines, 0.016 to each side of the paw's middle, divide it into three
            // toes.
            bool isToe = std::abs(std::abs(point.x - paw.x) - 0.016f) < 0.004f && point.y < 0.07f && normal.z < 0;
            tone.Colour = glm::mix(breed.Socks, tone.Colour, sock) * (isToe ? 0.5f : 1.0f);
        };
    };
    const auto& [shoulder, elbow, hand] = breed.Bones.Front;
    const auto& [hip, hock, foot] = breed.Bones.Hind;
    front.Add(MakeLimb(shoulder, elbow, 0.095f, 0.056f, {0.75f, 1, 1}), fur);
    front.Add(MakeLimb(elbow, hand, 0.054f, 0.042f), fur, 0.04f);
    addPaw(front, hand);
    // MakeTrunk has a slightly smaller ball at nearly the same place and with the same tilt.
    // Change both together, so that they go on overlapping.
    hind.Add(MakeBall(hip + glm::vec3(0.005f, -0.05f, 0.01f), {0.085f, 0.150f, 0.135f}, {-12, 0, 0}), fur);
    hind.Add(MakeLimb(hip + glm::vec3(0, -0.12f, 0.02f), hock, 0.085f, 0.046f), fur, 0.05f);
    hind.Add(MakeLimb(hock, foot, 0.046f, 0.042f), fur, 0.03f);
    addPaw(hind, foot);
    return {{front, CoverLeg(joints, UpperL, 0.06f, 14, 10), true},
            {hind, CoverLeg(joints, ThighL, 0.07f, 14, 10), true}};
}

Lump MakeTail(const Breed& breed, const std::vector<Joint>& joints)
{
    const Tone fur{breed.Fur, 0, 1.3f};
    // Tail and Brush must not be the same point, since a direction of length 0 can't be
    // normalized.
    const glm::vec3 &root = breed.Bones.Tail, &bend = breed.Bones.Brush, way = glm::normalize(bend - root);
    // Beyond Brush the tail turns upwards a little. The wolf's falls at about 57 degrees before
    // the bend, and its end lies in a direction of about 40 degrees below level.
    const glm::vec3 swell = root + way * 0.12f, thick = bend + glm::normalize(way + glm::vec3(0, 0.35f, 0)) * 0.17f,
                    end = bend + glm::normalize(way + glm::vec3(0, 0.40f, 0)) * 0.41f;
    Sculpt tail;
    // Each piece starts with the radius at which the last one ended, so there is no step: for the
    // fox 0.050, 0.087, 0.145, 0.125 and 0.010.
    tail.Add(MakeLimb(root - way * 0.08f, swell, 0.050f, breed.Brush * 0.6f), fur);
    tail.Add(MakeLimb(swell, bend, breed.Brush * 0.6f, breed.Brush), fur, 0.06f);
    tail.Add(MakeLimb(bend, thick, breed.Brush, breed.Brush * 0.86f), fur, 0.06f);
    tail.Add(MakeLimb(thick, end, breed.Brush * 0.86f, 0.010f), fur, 0.06f);
    tail.Relief = [=](const glm::vec3& point) { return Shag(point, bend.y) * 1.1f; };
    tail.Paint = [&breed, root, way](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        // The tufts depend only on the angle around the tail, so the border becomes a ring of
        // teeth rather than loose spots.
        float along = glm::dot(point - root, way) + 0.07f * Tuft({0, 0, std::atan2(point.x, point.y - root.y)}, 0.7f);
        tone.Colour = glm::mix(breed.Fur, breed.Back, glm::smoothstep(0.3f, 0.5f, normal.y));
        tone.Colour = glm::mix(tone.Colour, breed.Tip, glm::smoothstep(breed.TailTip, breed.TailTip + 0.01f, along));
    };
    return {tail, CoverLying(root, end - way * 0.05f, 0.11f, 15, 14, Hang(joints, {Tail, Brush}, 0.12f))};
}

// Sets no actions; the callers add them, as gaits and postures differ between the breeds.
Creature MakeDog(const Breed& breed)
{
    Creature dog{.Joints = MakeJoints(breed.Bones), .Mirror = Mirror};
    dog.Parts = {Assemble(
        breed.Name, breed.TextureWidth,
        {MakeHead(breed), MakeLegs(breed, dog.Joints), {MakeTrunk(breed, dog.Joints), MakeTail(breed, dog.Joints)}})};
    return dog;
}
}

Creature MakeWolf()
{
    constexpr Manner manner{.Neck = 8, .Look = 16, .Tail = 8, .Thick = 0.22f};
    Creature wolf = MakeDog(Wolf);
    // The fast gait comes first, then the slow one. This fills the whole list, so the howl below
    // has to be set afterwards.
    wolf.Actions = MakeActions(wolf.Joints, manner,
                               {.Speed = 5.2f,
                                .Seconds = 0.50f,
                                .Ground = 0.34f,
                                .Lift = 0.26f,
                                .Heave = 0.05f,
                                .Rock = 8,
                                .Neck = 14,
                                .Nod = 4,
                                .Tail = 12},
                               {.Speed = 1.2f,
                                .Seconds = 0.95f,
                                .Ground = 0.58f,
                                .Lift = 0.13f,
                                .Heave = 0.012f,
                                .Sway = 4,
                                .Neck = 14,
                                .Nod = 3,
                                .Tail = 9});

    // Starting from the standing posture keeps every part that isn't changed below as it is when
    // standing.
    Posture stand = Stand(manner), howl = stand;
    howl.Hips = {0, -0.05f, -0.08f};
    howl.Neck = {-30, 0, 0};
    howl.Skull = {-52, 0, 0};
    howl.Jaw = 24;
    howl.Tail = {-10, 0, 0};
    // Copied only once the howl is complete. Just head and jaw differ, so going back and forth
    // between the two sways the head while the body keeps still.
    Posture on = howl;
    on.Skull = {-58, 6, 0};
    on.Jaw = 30;
    wolf.Actions[Acting::Chant] =
        Play(wolf.Joints, {{0, stand}, {0.45f, howl}, {0.9f, on}, {1.35f, howl}, {1.7f, on}, {2.2f, stand}});
    return wolf;
}

Creature MakeFox()
{
    constexpr Manner manner{.Neck = 4, .Look = 20, .Tail = 16, .Thick = 0.22f};
    Creature fox = MakeDog(Fox);
    fox.Actions = MakeActions(fox.Joints, manner,
                              {.Speed = 4.3f,
                               .Seconds = 0.38f,
                               .Ground = 0.28f,
                               .Lift = 0.28f,
                               .Heave = 0.06f,
                               .Rock = 9,
                               .Neck = 20,
                               .Nod = 3,
                               .Tail = 9},
                              {.Speed = 0.7f,
                               .Seconds = 0.60f,
                               .Ground = 0.55f,
                               .Lift = 0.15f,
                               .Heave = 0.014f,
                               .Sway = 4,
                               .Neck = 6,
                               .Nod = 2,
                               .Tail = 9});

    // It looks around, and sits down when nothing happens.
    Posture stand = Stand(manner), left = stand, sit = stand;
    // The copies of the standing posture are changed only in part; of the tail just y is set, and
    // its other angles stay.
    left.Neck = {2, 12, 0};
    left.Skull = {0, 24, 8};
    left.Tail.y = 12;
    sit.Hips = {0, -0.62f, 0.04f};
    sit.Rump = {-46, 0, 0};
    sit.Back = {6, 0, 0};
    sit.Neck = {20, 0, 0};
    sit.Tail = {34, 30, 0};
    sit.Brush = {0, 40, 0};
    // Within each pair the feet have opposite x, which keeps the seat even.
    sit.Feet = {{{0.03f, 0, -0.16f}, {-0.03f, 0, -0.16f}, {-0.10f, 0, 0.22f}, {0.10f, 0, 0.22f}}};
    // Both are copied after the last change to the sitting posture, so that only the head moves
    // while it sits.
    Posture tilt = sit, yawn = sit;
    tilt.Skull = {4, -16, -20};
    yawn.Skull = {-20, 0, 0};
    yawn.Jaw = 38;
    // A posture that stands twice in a row is held, as the look to the left is from 0.8 to 1.6
    // seconds. The first and last are the same, so it can start again without a jump.
    fox.Actions[Acting::Idle] = Play(fox.Joints, {{0, stand},
                                                  {0.8f, left},
                                                  {1.6f, left},
                                                  {2.4f, stand},
                                                  {3.0f, sit},
                                                  {4.0f, sit},
                                                  {4.5f, tilt},
                                                  {5.6f, tilt},
                                                  {6.2f, sit},
                                                  {6.8f, yawn},
                                                  {7.2f, yawn},
                                                  {7.6f, sit},
                                                  {8.6f, sit},
                                                  {9.2f, stand}});
    return fox;
}
