#include "practice/art/animals/Beast.h"

#include "practice/art/Angles.h"
#include "practice/art/Random.h"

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
    return isLeft ? joint - 3 : isRight ? joint + 3 : joint;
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

bool Beast::IsPalate(const glm::vec3& point, const glm::vec3& normal, const glm::vec3& hinge, const glm::vec3& chin)
{
    return normal.y < -0.8f && point.z < hinge.z && point.z > chin.z - 0.02f;
}

Lump Beast::MakeJaw(const glm::vec3& hinge, const glm::vec3& chin, float radius, float fang, const Painter& paint)
{
    const Tone ivory{{0.97f, 0.93f, 0.82f}, 0.3f, 0.2f};
    Sculpt jaw;
    jaw.Add(MakeLimb(hinge, chin, radius, radius * 0.55f, {1, 0.75f, 1}), {});
    if (fang > 0)
    {
        glm::vec3 root = glm::mix(hinge, chin, 0.92f) + glm::vec3(radius * 0.45f, radius * 0.2f, 0);
        jaw.AddPair(MakeLimb(root, root + glm::vec3(0.004f, fang, 0), fang * 0.28f, fang * 0.05f), ivory, 0.004f);
    }
    jaw.Paint = [=](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        bool isTooth = tone.Colour == ivory.Colour;
        paint(point, normal, tone);
        if (isTooth || normal.y > 0.6f)
        {
            tone = isTooth                              ? ivory
                   : std::abs(point.x) < radius * 0.45f ? Tone{{0.90f, 0.45f, 0.44f}, 0.3f, 0.2f}
                                                        : Gums;
        }
    };
    return {jaw, {hinge, chin, radius, 10, 10, HangFrom(Jaw), false, false, {0, 1, 0}, 1.2f}};
}

float Beast::Shag(const glm::vec3& point, float axis)
{
    constexpr int waves = 18;
    float around = std::atan2(point.x, point.y - axis) / TwoPi + 0.5f;
    return 0.009f * Noise({around * waves, (point.z - point.y * 0.6f) * 4}, {waves, Endless.y}, 4);
}

float Beast::Tuft(const glm::vec3& point, float length)
{
    float along = (point.z - point.y * 0.5f) / length + 0.8f * Noise({point.z * 6, point.y * 6}, Endless, 9);
    return along - std::floor(along);
}

void Beast::PaintEye(const glm::vec2& at, float size, const glm::vec3& iris, Tone& tone, float lid)
{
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
