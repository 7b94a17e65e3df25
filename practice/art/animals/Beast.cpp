/*
 * Gives four-legged animals a common skeleton, nets for their legs, a lower jaw, and the paint of
 * fur, mouths and eyes. A plan lists only the left legs, at positive x, and the right ones are
 * derived from them. The code leans on the order of the enum, where each leg is a run of three
 * bones and the right one stands three before the left. An animal makes its joints first, since
 * nets and bone chains read their places.
 */
#include "practice/art/animals/Beast.h"

#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

#include <cmath>
#include <glm/geometric.hpp>

std::vector<Joint> Beast::MakeJoints(const Plan& plan)
{
    std::vector<Joint> joints(Count);
    joints[Rump] = {PracticeMesh::Bone::NoParent, plan.Rump, plan.Size};
    joints[Back] = {Rump, plan.Back};
    joints[Breast] = {Back, plan.Breast};
    joints[Neck] = {Breast, plan.Neck};
    joints[Skull] = {Neck, plan.Skull, plan.Head};
    joints[Jaw] = {Skull, plan.Jaw};
    joints[Tail] = {Rump, plan.Tail};
    joints[Brush] = {Tail, plan.Brush};
    joints[Seat] = {Back, plan.Back};
    for (float side : {-1.0f, 1.0f})
    {
        uint32_t upper = side > 0 ? UpperL : UpperR, thigh = side > 0 ? ThighL : ThighR;
        for (uint32_t i = 0; i < 3; ++i)
        {
            // The first bone of a leg hangs on the trunk, the others on the bone before them:
            // joint 10, LowerL, gets parent 9, UpperL.
            joints[upper + i] = {i == 0 ? uint32_t(Breast) : upper + i - 1, plan.Front[i] * glm::vec3(side, 1, 1)};
            joints[thigh + i] = {i == 0 ? uint32_t(Rump) : thigh + i - 1, plan.Hind[i] * glm::vec3(side, 1, 1)};
        }
    }
    return joints;
}

uint32_t Beast::Mirror(uint32_t joint)
{
    bool isLeft = (joint >= UpperL && joint <= PawL) || (joint >= ThighL && joint <= FootL);
    bool isRight = (joint >= UpperR && joint <= PawR) || (joint >= ThighR && joint <= FootR);
    // LowerL is 10 and gives 7, LowerR gives 10 again; bones in the middle, such as Skull, stay
    // themselves.
    return isLeft ? joint - 3 : isRight ? joint + 3 : joint;
}

Part Beast::Assemble(const char* name, uint32_t width, const std::vector<std::vector<Lump>>& groups)
{
    Part part{name, width, 512, {}};
    for (const std::vector<Lump>& lumps : groups)
    {
        part.Lumps.insert(part.Lumps.end(), lumps.begin(), lumps.end());
    }
    return part;
}

Holds Beast::Hang(const std::vector<Joint>& joints, std::vector<uint32_t> bones, float soft)
{
    std::vector<ChainLink> links;
    for (uint32_t bone : bones)
    {
        links.push_back({bone, joints[bone].Place});
    }
    return HangOnChain(links, soft);
}

Net Beast::CoverLeg(const std::vector<Joint>& joints, uint32_t upper, float radius, uint32_t rows, uint32_t columns)
{
    const glm::vec3 sole = joints[upper + 2].Place * glm::vec3(1, 0.65f, 1) - glm::vec3(0, 0, 0.01f);
    return {
        joints[upper].Place, sole, radius, rows, columns, Hang(joints, {upper, upper + 1, upper + 2}, radius * 0.6f)};
}

static constexpr Tone Gums{{0.36f, 0.11f, 0.13f}, 0.2f, 0.3f}, Tongue{{0.90f, 0.45f, 0.44f}, 0.3f, 0.2f};

// Out of the lower jaw into the muzzle.
static glm::vec3 GetRise(const Beast::Mouth& mouth)
{
    return glm::normalize(glm::cross(glm::vec3(1, 0, 0), mouth.Chin - mouth.Hinge));
}

Lump Beast::MakeJaw(const Mouth& mouth, uint32_t bone, const Painter& paint)
{
    const Tone ivory{{0.97f, 0.93f, 0.82f}, 0.3f, 0.2f};
    const glm::vec3 rise = GetRise(mouth);
    const float thick = mouth.Radius;
    Sculpt jaw;
    jaw.Add(MakeLimb(mouth.Hinge, mouth.Chin, thick, thick * 0.55f, {1, 0.75f, 1}), {});
    if (mouth.Fang > 0)
    {
        glm::vec3 root =
            glm::mix(mouth.Hinge, mouth.Chin, 0.92f) + glm::vec3(thick * 0.45f, 0, 0) + rise * thick * 0.2f;
        jaw.AddPair(MakeLimb(root, root + rise * mouth.Fang, mouth.Fang * 0.28f, mouth.Fang * 0.05f), ivory, 0.004f);
    }
    jaw.Paint = [=](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        // The teeth are known by their exact colour, so this test must come before anything
        // changes the tone.
        if (tone.Colour == ivory.Colour)
        {
            return;
        }
        paint(point, normal, tone);
        if (glm::dot(normal, rise) > 0.6f)
        {
            tone = std::abs(point.x) < thick * 0.45f ? Tongue : Gums;
        }
    };
    return {jaw, CoverLying(mouth.Hinge, mouth.Chin, thick, 10, 10, HangFrom(bone), 1.2f)};
}

void Beast::PaintPalate(const Mouth& mouth, const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    const glm::vec3 way = mouth.Chin - mouth.Hinge;
    // 0 at the hinge and 1 at the chin; the paint goes on to 1.08, a little past the tip of the
    // jaw.
    float along = glm::dot(point - mouth.Hinge, way) / glm::dot(way, way);
    if (glm::dot(normal, GetRise(mouth)) < -0.8f && along > 0 && along < 1.08f)
    {
        tone = Gums;
    }
}

float Beast::Shag(const glm::vec3& point, float axis)
{
    constexpr int waves = 18;
    // Runs from 0 to 1 around the axis. The same whole number of waves scales it and is passed on
    // as the period, so that the pattern closes where 1 meets 0.
    float around = std::atan2(point.x, point.y - axis) / TwoPi + 0.5f;
    return 0.009f * Noise({around * waves, (point.z - point.y * 0.6f) * 4}, {waves, Endless.y}, 4);
}

float Beast::Tuft(const glm::vec3& point, float length)
{
    float along = (point.z - point.y * 0.5f) / length + 0.8f * Noise({point.z * 6, point.y * 6}, Endless, 9);
    // Keeps the fraction, also below 0: 1.3 gives 0.3 and -0.2 gives 0.8. So each tooth climbs
    // slowly and drops at once.
    return along - std::floor(along);
}

void Beast::PaintEye(const glm::vec2& at, float size, const glm::vec3& iris, Tone& tone, float lid)
{
    // In sizes of the eye, far is 1 at its rim. Beyond 1.18 the fur stays; from 1 to 1.18 lies the
    // dark outline, from 0.58 to 1 the iris, and inside it the pupil. above counts from the
    // slanted lid, whose dark line is 0.15 thick.
    float far = glm::length(at * glm::vec2(1, 0.86f)) / size, above = (at.y + at.x * 0.15f) / size - lid;
    if (far > 1.18f || above > 0.15f)
    {
        return;
    }
    glm::vec2 glint = (at - glm::vec2(-0.28f, 0.42f) * size) / size;
    tone = {{0.08f, 0.06f, 0.07f}, 0, 0, 0.6f};
    if (glm::length(glint) < 0.27f)
    {
        tone.Colour = glm::vec3(1);
    }
    else if (far < 1 && far > 0.58f && above < 0)
    {
        tone.Colour = glm::min(iris * (0.80f - 0.62f * at.y / size), 1.0f);
    }
}
