#include "practice/art/people/Acting.h"

#include "practice/art/people/Moves.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
// Cloth lies on the legs.
void DrapeSkirt(const Body& body, float hem, Puppet& puppet)
{
    const glm::quat hips = puppet.GetTurn(Bone::Hips), back = glm::inverse(hips), down(1, 0, 0, 0);
    // How far each leg, right and left, lifts the cloth before it, behind it and beside it.
    std::array<glm::vec3, 2> lifts{};
    for (size_t left : {0, 1})
    {
        const uint32_t thigh = left ? Bone::ThighL : Bone::ThighR, foot = left ? Bone::FootL : Bone::FootR;
        for (uint32_t joint : {thigh + 1, foot})
        {
            glm::vec3 way =
                back * (puppet.GetPlace(joint) - puppet.GetPlace(thigh)) - (body.Get(joint) - body.Get(thigh));
            way *= joint == foot ? 0.40f : 1.0f;
            lifts[left] = glm::max(lifts[left], glm::vec3(-way.z, way.z, left ? way.x : -way.x));
        }
    }
    // In degrees, and a little more than the legs; short steps find room in it.
    auto swing = [](float way, float room = 0.02f)
    { return 84 * std::asin(std::clamp((way - room) / 0.50f, 0.0f, 1.0f)); };
    for (uint32_t corner = 0; corner < 4; ++corner)
    {
        const bool left = corner % 2 != 0, behind = corner >= 2;
        // The other leg pulls at it, too.
        const float bend = swing(std::max(lifts[left][behind], lifts[!left][behind] * 0.6f));
        const float lean = swing(lifts[left].z, 0) * (left ? -1.0f : 1.0f);
        const glm::quat turn = hips * MakeTurn({behind ? bend : -bend, 0, lean});
        const uint32_t skirt = Bone::SkirtFrontR + corner, low = Bone::HemFrontR + corner;
        puppet.SetTurn(skirt, turn);
        // Below the knees it hangs down in front, and trails behind.
        puppet.SetTurn(low, glm::slerp(turn, down, behind ? 0.25f : 0.65f));
        puppet.Stretch(low, {1, hem, 1});
    }
}

// String and arrow are there only while they are drawn: at other times the bow's own string is seen.
void DrawBow(bool draws, Puppet& puppet)
{
    const glm::vec3 size(draws ? 1.0f : 0.0f);
    puppet.Stretch(Bone::BowTips, size);
    puppet.Stretch(Bone::Nock, size);
    puppet.SetTurn(Bone::Nock, Between({0, 0, -1}, puppet.GetPlace(Bone::BowTips) - puppet.GetPlace(Bone::Nock)));
}

Puppet Apply(const Body& body, const Pose& pose)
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
    DrapeSkirt(body, pose.Hem, puppet);
    DrawBow(pose.Draw > 0.5f, puppet);
    return puppet;
}

Action Record(const Body& body, const Move& move)
{
    Action action{move.Seconds, {}};
    int count = int(std::ceil(move.Seconds * move.PosesPerSecond));
    for (int i = 0; i <= count; ++i)
    {
        action.Poses.push_back(Apply(body, move.At(move.Seconds * float(i) / float(count))));
    }
    return action;
}

// Hair is a weight on two strings that lags behind the head. What loops is played three times, so that it closes; at
// the beginning of anything else the weight has come to rest.
void LetHang(const Body& body, Action& action, float speed)
{
    const size_t count = action.Poses.size();
    const float time = action.Seconds / float(count - 1);
    const glm::vec3 root = body.Get(Bone::Tail), middle = body.Get(Bone::TailEnd);
    const glm::vec3 end = middle + (middle - root) * 0.9f;
    const std::array lengths{glm::distance(root, middle), glm::distance(middle, end)};
    const bool loops =
        glm::distance(action.Poses.front().GetPlace(Bone::Head), action.Poses.back().GetPlace(Bone::Head)) < 0.01f;
    std::array<glm::vec3, 2> places{middle, end}, moves{};
    for (size_t i = 0; i < 3 * count; ++i)
    {
        Puppet& puppet = action.Poses[loops || i >= 2 * count ? i % count : 0];
        const glm::vec3 chest = puppet.GetPlace(Bone::Chest), back = puppet.GetTurn(Bone::Chest) * glm::vec3(0, 0, 1),
                        up = puppet.GetTurn(Bone::Head) * glm::vec3(0, 1, 0), hook = puppet.GetPlace(Bone::Tail);
        glm::vec3 anchor = hook;
        for (size_t part = 0; part < 2; ++part)
        {
            glm::vec3 moved =
                places[part] + (moves[part] * 0.55f + (glm::vec3(0, -9, speed * 0.8f) + back) * time * time * 2.0f);
            moved -= up * std::max(glm::dot(moved - anchor, up), 0.0f); // it does not swing over the head
            glm::vec3 held = anchor + glm::normalize(moved - anchor) * lengths[part];
            held += back * std::max(0.25f - glm::dot(held - chest, back), 0.0f); // nor fall through the back
            moves[part] = held - places[part];
            anchor = places[part] = held;
        }
        puppet.SetTurn(Bone::Tail, Between(middle - root, places[0] - hook));
        puppet.SetTurn(Bone::TailEnd, Between(end - middle, places[1] - places[0]));
    }
}
}

std::vector<Action> MakeActions(const Body& body, const Carry& carry)
{
    std::vector<Action> actions(Acting::Count);
    for (uint32_t i = 0; i < Acting::Count; ++i)
    {
        if (carry.IsVillager() && i != Acting::Run && i != Acting::Idle && i != Acting::Fidget && i != Acting::Strike)
        {
            continue; // they do nothing else
        }
        actions[i] = Record(body, GetMove(carry, i));
        const bool runs = i == Acting::Run || (i >= Acting::RunStrike && i <= Acting::RunStrike3);
        LetHang(body, actions[i], runs ? 4.5f : i == Acting::Walk ? 1.5f : 0.0f);
    }
    return actions;
}
