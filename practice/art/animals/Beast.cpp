#include "practice/art/animals/Beast.h"

#include "practice/art/Angles.h"
#include "practice/art/Random.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr float PosesPerSecond = 15;

template <typename SetPose>
Action Record(const Creature& beast, float seconds, SetPose setPose)
{
    Action action{seconds, {}};
    int count = std::max(int(seconds * PosesPerSecond + 0.5f), 8);
    for (int i = 0; i <= count; ++i)
    {
        Puppet puppet(beast.Joints);
        setPose(puppet, float(i) / float(count));
        action.Poses.push_back(puppet);
    }
    return action;
}

// A foot, counted from its place at rest: up and forwards. In the air it folds back.
void Place(Puppet& puppet, const Beast::Plan& plan, uint32_t upper, const glm::vec2& step, float fold)
{
    glm::vec3 rest = puppet.GetJoints()[upper + 2].Place;
    glm::vec3 bend(0, 0, upper < Beast::ThighR ? plan.FrontBend : plan.HindBend);
    puppet.Reach({upper, upper + 1, upper + 2, bend}, rest + glm::vec3(0, step.x, -step.y), bend);
    puppet.SetTurn(upper + 2, MakeTurn({fold, 0, 0}));
}
constexpr uint32_t Legs[] = {Beast::UpperR, Beast::UpperL, Beast::ThighR, Beast::ThighL};
}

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

Holds Beast::HangOn(uint32_t bone)
{
    return [bone](const glm::vec3&) { return std::vector<Hold>{{bone, 1}}; };
}

Action Beast::Move(const Creature& beast, const Plan& plan, const Gait& gait, float tail)
{
    auto pose = [&](Puppet& puppet, float phase)
    {
        float turn = phase * TwoPi, rock = gait.Rock * std::cos(turn);
        float beats = gait.Rock > 0 ? 1 : 2; // a trot heaves twice, a gallop once
        puppet.Move({0, gait.Heave * std::cos(turn * beats) - gait.Heave, 0});
        puppet.Turn(Rump, MakeTurn({rock, 0, 0}));
        puppet.Turn(Back, MakeTurn({-rock * 0.8f, gait.Sway * std::sin(turn), 0}));
        puppet.Turn(Neck, MakeTurn({gait.Neck - rock * 0.5f + gait.Nod * std::cos(turn * beats + 0.6f),
                                    -gait.Sway * 0.6f * std::sin(turn), 0}));
        puppet.Turn(Skull, MakeTurn({-gait.Neck * 0.8f - gait.Nod * 0.6f * std::cos(turn * beats + 0.2f), 0, 0}));
        puppet.Turn(Tail, MakeTurn({-tail * 1.2f - 5 * std::cos(turn * beats), tail * std::sin(turn), 0}));
        puppet.Turn(Brush,
                    MakeTurn({-tail * 0.5f - 8 * std::cos(turn * beats - 0.9f), tail * std::sin(turn - 0.9f), 0}));
        for (size_t i = 0; i < 4; ++i)
        {
            float own = phase + gait.Delays[i] - std::floor(phase + gait.Delays[i]);
            float air = std::max((own - gait.Ground) / (1 - gait.Ground), 0.0f), up = std::sin(air * TwoPi / 2);
            float place = air > 0 ? air * air * (3 - 2 * air) - 0.5f : 0.5f - own / gait.Ground;
            float fold = std::sin(std::sqrt(air) * TwoPi / 2); // most of it soon after the foot has left the ground
            Place(puppet, plan, Legs[i], {gait.Lift * up, gait.Stride * place}, 70 * fold);
        }
    };
    return Record(beast, gait.Seconds, pose);
}

Action Beast::Stand(const Creature& beast, const Plan& plan, const Rest& rest)
{
    auto pose = [&](Puppet& puppet, float phase)
    {
        float breath = std::sin(phase * TwoPi), slow = std::sin(phase * TwoPi - 0.7f);
        puppet.Move({0, plan.Rump.y * (0.006f * breath - 0.022f), 0});
        puppet.Turn(Neck, MakeTurn({rest.Neck + 2 * breath, rest.Look * 0.4f, 0}));
        puppet.Turn(Skull, MakeTurn({-rest.Neck * 0.7f - 2 * slow, rest.Look * 0.6f, rest.Look * 0.3f}));
        puppet.Turn(Tail, MakeTurn({0, rest.Tail * breath, 0}));
        puppet.Turn(Brush, MakeTurn({0, rest.Tail * 1.3f * slow, 0}));
        for (uint32_t upper : Legs)
        {
            float step = upper == UpperR ? 0.06f : upper == ThighL ? -0.09f : 0;
            Place(puppet, plan, upper, {0, step * plan.Rump.y}, 0);
        }
    };
    return Record(beast, 2.4f, pose);
}

Action Beast::Bite(const Creature& beast, const Plan& plan, float leap)
{
    const float size = plan.Rump.y;
    auto pose = [&](Puppet& puppet, float phase)
    {
        float crouch = std::sin(glm::smoothstep(0.0f, 0.45f, phase) * TwoPi / 2),
              thrust = std::sin(glm::smoothstep(0.3f, 0.9f, phase) * TwoPi / 2), rise = thrust * leap;
        puppet.Move(glm::vec3(0, -0.16f * crouch + 0.16f * rise - 0.03f, 0.14f * crouch - 0.42f * thrust) * size);
        puppet.Turn(Rump, MakeTurn({8 * crouch - 24 * rise, 0, 0}));
        puppet.Turn(Neck, MakeTurn({14 * crouch + 16 * rise - 30 * (thrust - rise), 0, 0}));
        puppet.Turn(Skull, MakeTurn({-16 * crouch - 6 * thrust, 0, 12 * (thrust - rise)}));
        puppet.Turn(Tail, MakeTurn({-45 * thrust, 0, 0}));
        for (uint32_t upper : Legs)
        {
            glm::vec2 step = upper < ThighR ? glm::vec2(0.62f * rise, 0.30f * thrust + 0.32f * rise) : glm::vec2(0);
            Place(puppet, plan, upper, step * size, 100 * step.x);
        }
    };
    return Record(beast, 0.8f, pose);
}

Action Beast::Hurt(const Creature& beast, const Plan& plan)
{
    auto pose = [&](Puppet& puppet, float phase)
    {
        float back = std::sin(phase * TwoPi / 2);
        puppet.Move(glm::vec3(0, -0.03f - 0.04f * back, 0.10f * back) * plan.Rump.y);
        puppet.Turn(Breast, MakeTurn({-10 * back, 16 * back, 0}));
        puppet.Turn(Neck, MakeTurn({-14 * back, 22 * back, 0}));
        for (uint32_t upper : Legs)
        {
            Place(puppet, plan, upper, {0, 0}, 0);
        }
    };
    return Record(beast, 0.45f, pose);
}

Action Beast::Die(const Creature& beast, const Plan& plan)
{
    float drop = plan.Rump.y - 1.65f * plan.Hind[0].x; // to half its width above the ground
    auto pose = [&](Puppet& puppet, float phase)
    {
        float fall = phase * phase * (3 - 2 * phase);
        puppet.Move(glm::vec3(0.30f * plan.Rump.y, -drop, 0) * fall);
        puppet.Turn(Rump, MakeTurn({0, 0, 88 * fall}));
        puppet.Turn(Neck, MakeTurn({20 * fall, 0, 14 * fall}));
        for (uint32_t upper : Legs)
        {
            float side = upper == UpperL || upper == ThighL ? 1 : 0.5f; // slack
            bool isFront = upper < ThighR;
            puppet.Turn(upper, MakeTurn({(isFront ? -24 : 20) * side * fall, 0, 0}));
            puppet.Turn(upper + 1, MakeTurn({(isFront ? 30 * plan.FrontBend : -24 * plan.HindBend) * fall, 0, 0}));
        }
    };
    return Record(beast, 0.8f, pose);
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
