#include "practice/art/people/Acting.h"

#include "practice/art/Angles.h"
#include "practice/art/people/Keys.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr float PosesPerSecond = 15;

// A foot on its way: back along the ground, then forwards through the air.
struct Step
{
    float Forward, Up, Toe;
};
Step TakeStep(float phase, float stride, float lift, float ground)
{
    phase -= std::floor(phase);
    if (phase < ground)
    {
        float share = phase / ground;
        return {stride * (0.5f - share), 0.06f * std::pow(share, 4.0f),
                38 * std::pow(share, 4.0f) - 12 * std::pow(1 - share, 6.0f)};
    }
    float share = (phase - ground) / (1 - ground);
    float smooth = share * share * (3 - 2 * share);
    return {stride * (smooth - 0.5f), 0.06f * (1 - share) + lift * std::sin(share * TwoPi / 2) * (1.25f - 0.5f * share),
            38 * std::pow(1 - share, 2.0f) - 12 * share};
}

Pose TakeStride(const Carry& carry, float phase, bool run)
{
    float stride = run ? 1.25f : 0.92f, lift = run ? 0.42f : 0.16f, ground = run ? 0.42f : 0.60f;
    Step right = TakeStep(phase, stride, lift, ground), left = TakeStep(phase + 0.5f, stride, lift, ground);
    float swing = std::cos(phase * TwoPi);                       // 1 while the right foot is in front
    float twice = std::cos((phase - ground * 0.5f) * 2 * TwoPi); // -1 in the middle of each flight
    Pose pose;
    pose.Hips = {-0.03f * std::sin(phase * TwoPi), (run ? -0.10f : -0.035f) - (run ? 0.06f : 0.025f) * twice,
                 run ? 0.06f : 0.02f};
    pose.HipTurn = {run ? 10.0f : 3.0f, swing * (run ? 12 : 8), 3 * std::sin(phase * TwoPi)};
    pose.Spine = {run ? 8.0f : 2.0f, -swing * (run ? 22 : 14), -3 * std::sin(phase * TwoPi)};
    pose.Look = {run ? 4.0f : 0.0f, 0, 0};
    float reach = run ? 0.52f : 0.34f;
    pose.HandR = carry.HandR + glm::vec3(0, std::abs(swing) * 0.08f, -swing * reach) * carry.SwingR;
    pose.HandL = carry.HandL + glm::vec3(0, std::abs(swing) * 0.08f, swing * reach) * carry.SwingL;
    if (run) // with bent elbows
    {
        pose.HandR += glm::vec3(0, 0.26f, 0.18f) * carry.SwingR;
        pose.HandL += glm::vec3(0, 0.26f, 0.18f) * carry.SwingL;
    }
    pose.AimR = carry.AimR;
    pose.AimL = carry.AimL;
    pose.FootR = {-0.05f, right.Up, right.Forward};
    pose.FootL = {-0.05f, left.Up, left.Forward};
    pose.Toes = {right.Toe, left.Toe};
    return pose;
}

// Weight on one leg, and a slow breath.
Pose Stand(const Carry& carry, float breath)
{
    Pose pose;
    pose.Hips = {0.045f, -0.022f - 0.006f * breath, 0};
    pose.HipTurn = {0, -6, -3.5f};
    pose.Spine = {-2 - 2.0f * breath, 4, 5};
    pose.Look = {3 + breath, 4, -2};
    pose.HandR = carry.HandR + glm::vec3(0.012f, 0.012f, 0) * breath;
    pose.HandL = carry.HandL + glm::vec3(0.012f, 0.012f, 0) * breath;
    pose.AimR = carry.AimR;
    pose.AimL = carry.AimL;
    pose.FootR = {0.10f, 0, 0.10f};
    pose.FootL = {0.01f, 0, -0.03f};
    return pose;
}

// Looks around and changes legs.
std::vector<Key> MakeFidget(const Carry& carry)
{
    Pose stand = Stand(carry, 0), left = stand, right = stand;
    left.Spine.y = 14;
    left.Look = {2, 42, 4};
    right.Hips = {-0.05f, -0.025f, 0};
    right.HipTurn = {0, 5, 3.5f};
    right.Spine = {-6, -12, -5};
    right.Look = {-4, -40, -3};
    right.HandL += glm::vec3(0.10f, 0.14f, 0.10f);
    return {{0, stand}, {0.6f, left}, {1.2f, left}, {2.0f, right}, {2.7f, right}, {3.4f, stand}};
}

Pose GetReady(const Carry& carry)
{
    Pose pose = Stand(carry, 0);
    pose.Hips = {0, -0.13f, 0.02f};
    pose.HipTurn = {6, -22, 0};
    pose.Spine = {8, 4, 0};
    pose.Look = {0, 0, 0};
    pose.HandR = {0.30f, -0.50f, 0.48f};
    pose.AimR = {0.25f, 0.75f, 0.65f};
    pose.HandL = {0.20f, -0.55f, 0.50f};
    pose.FootR = {0.12f, 0, -0.24f};
    pose.FootL = {0.08f, 0, 0.26f};
    return pose;
}

// Far back, down through the target, and on until the weight has caught up.
std::vector<Key> MakeStrike(const Carry& carry)
{
    Pose ready = GetReady(carry), back = ready, hit = ready, through = ready;
    back.Hips = {0, -0.10f, -0.10f};
    back.HipTurn = {-2, -38, 0};
    back.Spine = {-12, -34, -8};
    back.HandR = {0.42f, 0.62f, -0.18f};
    back.AimR = {0.25f, 0.55f, -0.80f};
    back.HandL = {0.10f, -0.20f, 0.75f};
    back.Elbows = {1.2f, 0.3f};
    back.FootL = {0.06f, 0.05f, 0.20f};
    hit.Hips = {0.02f, -0.20f, 0.26f};
    hit.HipTurn = {10, 14, 0};
    hit.Spine = {20, 26, 6};
    hit.HandR = {-0.05f, -0.20f, 0.88f};
    hit.AimR = {-0.15f, 0.05f, 1};
    hit.HandL = {0.45f, -0.55f, -0.30f};
    hit.FootL = {0.08f, 0, 0.52f};
    hit.Toes = {28, 0};
    hit.FootR = {0.12f, 0.03f, -0.30f};
    through = hit;
    through.Hips = {0.03f, -0.26f, 0.28f};
    through.Spine = {28, 40, 8};
    through.HandR = {-0.45f, -0.62f, 0.50f};
    through.AimR = {-0.75f, -0.45f, 0.35f};
    return {{0, ready}, {0.26f, back}, {0.34f, back}, {0.46f, hit}, {0.56f, through}, {0.70f, through}, {1.0f, ready}};
}

std::vector<Key> MakeShot(const Carry& carry)
{
    Pose ready = Stand(carry, 0), draw = ready, loose = ready;
    draw.Hips = {0, -0.05f, -0.03f};
    draw.HipTurn = {0, -62, 0};
    draw.Spine = {0, -14, 0};
    draw.Look = {0, 0, 0};
    draw.HandL = {0.92f, 0.06f, 0.28f};
    draw.AimL = {0, 1, 0.02f};
    draw.HandR = {-0.12f, 0.10f, 0.34f};
    draw.Elbows = {2.5f, 0.2f};
    draw.FootL = {0.22f, 0, 0.20f};
    draw.FootR = {0.20f, 0, -0.20f};
    loose = draw;
    loose.HandR = {0.50f, 0.16f, 0.10f};
    return {{0, ready}, {0.35f, draw}, {0.65f, draw}, {0.72f, loose}, {0.9f, loose}, {1.2f, ready}};
}

// Arms that rise and sink around a light.
std::vector<Key> MakeChant(const Carry& carry)
{
    Pose low = Stand(carry, 0);
    low.Hips = {0, -0.02f, 0};
    low.HipTurn = {};
    low.Spine = {-4, 0, 0};
    low.Look = {6, 0, 0};
    low.HandR = {0.42f, -0.02f, 0.62f};
    low.AimR = {0.10f, 1, 0.10f};
    low.HandL = {0.30f, -0.10f, 0.72f};
    low.Elbows = {0.9f, 0.9f};
    Pose high = low;
    high.Hips.y = 0.02f;
    high.Spine = {-12, 0, 0};
    high.Look = {-12, 0, 0};
    high.HandR = {0.45f, 0.35f, 0.55f};
    high.HandL = {0.42f, 0.42f, 0.58f};
    high.Toes = {10, 10};
    return {{0, low}, {0.7f, high}, {1.4f, low}};
}

std::vector<Key> MakeGreeting(const Carry& carry)
{
    Pose stand = Stand(carry, 0), greet = stand, again = stand;
    if (carry.Greeting == Carry::Bows)
    {
        greet.Hips = {0, -0.05f, -0.07f};
        greet.HipTurn = {16, 0, 0};
        greet.Spine = {26, 0, 0};
        greet.Look = {12, 0, 0};
        greet.HandL = {-0.22f, -0.52f, 0.40f}; // on the heart
        greet.HandR = carry.HandR + glm::vec3(0.08f, 0, -0.10f);
        greet.FootR = {0.04f, 0, -0.06f};
        return {{0, stand}, {0.5f, greet}, {0.95f, greet}, {1.5f, stand}};
    }
    greet.Hips = {0.03f, 0, 0};
    greet.Spine = {-6, 6, -6};
    greet.Look = {-3, 6, 8};
    greet.HandL = {0.40f, 0.70f, 0.30f};
    greet.Elbows = {0.3f, 1.6f};
    again = greet;
    again.HandL = {0.78f, 0.56f, 0.26f};
    again.Look = {-3, 2, -4};
    return {{0, stand}, {0.35f, greet}, {0.6f, again}, {0.85f, greet}, {1.1f, again}, {1.6f, stand}};
}

std::vector<Key> MakeHit(const Carry& carry)
{
    Pose ready = GetReady(carry), hurt = ready;
    hurt.Hips = {-0.04f, -0.14f, -0.20f};
    hurt.Spine = {-22, -24, -10};
    hurt.Look = {-14, 20, 8};
    hurt.HandR = {0.65f, -0.45f, 0.20f};
    hurt.HandL = {0.60f, -0.20f, 0.45f};
    return {{0, ready}, {0.10f, hurt}, {0.20f, hurt}, {0.55f, ready}};
}

std::vector<Key> MakeDeath(const Carry& carry)
{
    Pose ready = GetReady(carry), knees = ready, down = ready;
    knees.Hips = {0, -0.62f, -0.05f};
    knees.HipTurn = {4, 0, 0};
    knees.Spine = {24, 10, 4};
    knees.Look = {40, 0, 10};
    knees.HandR = {0.35f, -0.80f, 0.25f};
    knees.HandL = {0.30f, -0.80f, 0.30f};
    knees.AimR = {0.6f, -0.2f, 0.8f};
    knees.FootR = {0.05f, 0.03f, -0.52f};
    knees.FootL = {0.05f, 0.03f, -0.45f};
    knees.Toes = {75, 75};
    down = knees;
    down.Hips = {0, -1.02f, 0.15f};
    down.HipTurn = {84, 0, 0};
    down.Spine = {4, 6, 0};
    down.Look = {60, 50, 0};
    down.HandR = {0.75f, 0.40f, 0.05f};
    down.HandL = {0.55f, -0.55f, 0.05f};
    down.AimR = {0.9f, 0.0f, 0.5f};
    down.FootR = {0.10f, 0.02f, -1.05f};
    down.FootL = {0.06f, 0.02f, -1.00f};
    down.Toes = {85, 85};
    return {{0, ready}, {0.45f, knees}, {0.65f, knees}, {1.05f, down}, {1.15f, down}};
}

Pose Sit(const Carry& carry, bool astride)
{
    Pose pose = Stand(carry, 0);
    pose.Hips = {0, astride ? -0.05f : -0.86f, 0};
    pose.HipTurn = {};
    pose.Spine = {4, 0, 0};
    pose.Look = {2, 0, 0};
    pose.HandR = {0.05f, -0.68f, 0.48f};
    pose.HandL = {astride ? -0.33f : 0.05f, -0.68f, 0.48f}; // with the reins
    if (astride && glm::length(pose.AimR) < 0.1f)
    {
        pose.AimR = {0.55f, 0.60f, 0.60f}; // a blade stays away from the mount
    }
    pose.FootR = astride ? glm::vec3(0.32f, 0.42f, 0.16f) : glm::vec3(-0.25f, 0.02f, 0.42f);
    pose.FootL = astride ? glm::vec3(0.32f, 0.42f, 0.16f) : glm::vec3(-0.20f, 0.02f, 0.30f);
    return pose;
}

template <typename GetPose>
Action Record(const Body& body, float seconds, GetPose getPose)
{
    Action action{seconds, {}};
    int count = int(std::ceil(seconds * PosesPerSecond));
    for (int i = 0; i <= count; ++i)
    {
        action.Poses.push_back(Acting::Apply(body, getPose(seconds * float(i) / float(count))));
    }
    return action;
}

// A weight on two strings that lags behind what carries it. Twice around, so that a loop closes.
void LetHang(const Body& body, Action& action, float speed)
{
    const float time = action.Seconds / float(action.Poses.size() - 1);
    const glm::vec3 root = body.Get(Bone::Tail), middle = body.Get(Bone::TailEnd);
    const glm::vec3 end = middle + (middle - root) * 0.9f;
    std::array<glm::vec3, 2> places{middle, end}, moves{};
    for (size_t i = 0; i < 3 * action.Poses.size(); ++i)
    {
        Puppet& puppet = action.Poses[i % action.Poses.size()];
        puppet.SetTurn(Bone::Tail, puppet.GetTurn(Bone::Head));
        std::array anchors{puppet.GetPlace(Bone::Tail), glm::vec3(0)};
        std::array lengths{glm::distance(root, middle), glm::distance(middle, end)};
        glm::vec3 carried = puppet.GetTurn(Bone::Chest) * glm::vec3(0, 0, 1);
        for (size_t part = 0; part < 2; ++part)
        {
            glm::vec3 anchor = part == 0 ? anchors[0] : places[0];
            moves[part] = moves[part] * 0.80f + (glm::vec3(0, -9, speed * 0.8f) + carried * 1.0f) * time * time * 2.0f;
            glm::vec3 moved = places[part] + moves[part];
            glm::vec3 held = anchor + glm::normalize(moved - anchor) * lengths[part];
            glm::vec3 back = puppet.GetPlace(Bone::Chest) + glm::vec3(0, 0.2f, 0); // it does not fall through the back
            glm::vec3 away = held - back;
            float behind = glm::dot(away, carried);
            held += carried * std::max(0.25f - behind, 0.0f);
            moves[part] = held - places[part];
            places[part] = held;
        }
        puppet.SetTurn(Bone::Tail, Between(middle - root, places[0] - anchors[0]));
        puppet.SetTurn(Bone::TailEnd, Between(end - middle, places[1] - places[0]));
    }
}
}

Puppet Acting::Apply(const Body& body, const Pose& pose)
{
    Puppet puppet(body.GetJoints());
    auto point = [](const glm::vec3& offset, float side) { return offset * glm::vec3(side, 1, -1); };
    puppet.Move(point(pose.Hips, 1));
    puppet.Turn(Bone::Hips, MakeTurn(pose.HipTurn));
    puppet.Turn(Bone::Waist, MakeTurn(pose.Spine * 0.5f));
    puppet.Turn(Bone::Chest, MakeTurn(pose.Spine * 0.5f));
    // The eyes stay on the way.
    puppet.SetTurn(Bone::Head,
                   MakeTurn(pose.Look) * glm::slerp(puppet.GetTurn(Bone::Chest), glm::quat(1, 0, 0, 0), 0.75f));
    glm::quat chest = puppet.GetTurn(Bone::Chest), hips = MakeTurn({0, pose.HipTurn.y * 0.6f, 0});
    for (float side : {-1.0f, 1.0f})
    {
        bool left = side > 0;
        uint32_t arm = left ? Bone::ArmL : Bone::ArmR, thigh = left ? Bone::ThighL : Bone::ThighR;
        uint32_t foot = left ? Bone::FootL : Bone::FootR;
        glm::vec3 step = body.Get(foot) + point(left ? pose.FootL : pose.FootR, side);
        puppet.Reach({thigh, thigh + 1, foot, {0, 0, -1}}, step, hips * glm::vec3(side * 0.22f, 0, -1));
        puppet.SetTurn(foot, hips * MakeTurn({left ? pose.Toes.y : pose.Toes.x, side * 8.0f, 0}));

        float length = glm::distance(body.Get(arm), body.Get(arm + 2));
        glm::vec3 hand = puppet.GetPlace(arm) + chest * point(left ? pose.HandL : pose.HandR, side) * length;
        float out = left ? pose.Elbows.y : pose.Elbows.x;
        puppet.Reach({arm, arm + 1, arm + 2, {0, 0, 1}}, hand, chest * glm::vec3(side * out, -0.35f, 1));
        glm::vec3 aim = point(left ? pose.AimL : pose.AimR, side);
        if (glm::length(aim) > 0.1f)
        {
            glm::quat turn = puppet.GetTurn(arm + 2);
            puppet.SetTurn(arm + 2, Between(turn * glm::vec3(0, 0, -1), aim) * turn);
        }
    }
    // Cloth lies on the legs, whichever is further out.
    glm::quat back = glm::inverse(puppet.GetTurn(Bone::Hips));
    glm::vec3 most(0), least(0);
    for (uint32_t thigh : {Bone::ThighR, Bone::ThighL})
    {
        uint32_t foot = thigh == Bone::ThighR ? Bone::FootR : Bone::FootL;
        for (uint32_t joint : {thigh + 1, foot})
        {
            glm::vec3 way =
                back * (puppet.GetPlace(joint) - puppet.GetPlace(thigh)) - (body.Get(joint) - body.Get(thigh));
            way *= joint == foot ? 0.40f : 1.0f;
            most = glm::max(most, way);
            least = glm::min(least, way);
        }
    }
    // In degrees, and a little more than the legs; short steps find room in it.
    auto swing = [](float way, float room = 0.02f)
    { return 84 * std::asin(std::clamp((way - room) / 0.50f, 0.0f, 1.0f)); };
    puppet.SetTurn(Bone::SkirtFront, puppet.GetTurn(Bone::Hips) * MakeTurn({-swing(-least.z), 0, 0}));
    puppet.SetTurn(Bone::SkirtBack, puppet.GetTurn(Bone::Hips) * MakeTurn({swing(most.z), 0, 0}));
    // Below the knees it hangs down in front, and trails behind.
    puppet.SetTurn(Bone::HemFront, glm::slerp(puppet.GetTurn(Bone::SkirtFront), glm::quat(1, 0, 0, 0), 0.65f));
    puppet.SetTurn(Bone::HemBack, glm::slerp(puppet.GetTurn(Bone::SkirtBack), glm::quat(1, 0, 0, 0), 0.25f));
    puppet.SetTurn(Bone::SkirtL, puppet.GetTurn(Bone::Hips) * MakeTurn({0, 0, -swing(most.x, 0)}));
    puppet.SetTurn(Bone::SkirtR, puppet.GetTurn(Bone::Hips) * MakeTurn({0, 0, swing(-least.x, 0)}));
    return puppet;
}

std::vector<Action> Acting::MakeActions(const Body& body, const Carry& carry)
{
    auto stand = [&](float time) { return Stand(carry, std::sin(time / 2.6f * TwoPi)); };
    auto ready = [&](float time)
    {
        Pose pose = GetReady(carry);
        pose.Hips.y += 0.015f * std::sin(time / 1.4f * TwoPi);
        return pose;
    };
    auto play = [&](const std::vector<Key>& keys)
    { return Record(body, keys.back().At, [&](float time) { return Sample(keys, time); }); };
    std::vector<Action> actions(Count);
    actions[Idle] = Record(body, 2.6f, stand);
    constexpr float runTime = 0.66f; // the feet stand still at 4.5 units a second
    actions[Run] = Record(body, runTime, [&](float time) { return TakeStride(carry, time / runTime, true); });
    actions[Walk] = Record(body, 1.05f, [&](float time) { return TakeStride(carry, time / 1.05f, false); });
    actions[Ready] = Record(body, 1.4f, ready);
    actions[Fidget] = play(MakeFidget(carry));
    actions[Die] = play(MakeDeath(carry));
    actions[Rise] = actions[Die];
    std::ranges::reverse(actions[Rise].Poses);
    actions[Strike] = play(carry.Greeting != Carry::Fights ? MakeGreeting(carry)
                           : carry.Shoots                  ? MakeShot(carry)
                                                           : MakeStrike(carry));
    actions[Shoot] = play(MakeShot(carry));
    actions[Chant] = play(MakeChant(carry));
    actions[Hit] = play(MakeHit(carry));
    actions[Sit] = Record(body, 1.0f, [&](float) { return ::Sit(carry, false); });
    auto ride = [&](float time)
    {
        Pose pose = ::Sit(carry, true);
        pose.Hips.y += 0.03f * std::sin(time / runTime * 2 * TwoPi);
        return pose;
    };
    actions[RideOn] = Record(body, runTime, ride);
    actions[Ride] = Record(body, 1.0f, [&](float) { return ::Sit(carry, true); });
    for (uint32_t i = 0; i < Count; ++i)
    {
        if (actions[i].Poses.empty())
        {
            continue;
        }
        LetHang(body, actions[i], i == Run ? 4.5f : i == Walk ? 1.8f : 0.0f);
    }
    return actions;
}
