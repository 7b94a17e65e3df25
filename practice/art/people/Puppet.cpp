/*
 * Poses a tree of joints and turns finished poses into bones with key tracks. A joint stores its
 * turn relative to its parent, and its turn and place in the figure are found by walking up to the
 * root. Parents therefore have to be posed before SetTurn or Reach fixes a child in the figure.
 * MakeBones then samples GetMatrix of every joint in every pose.
 */
#include "practice/art/people/Puppet.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_relational.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vector_relational.hpp>

// A joint in none of the pairs is its own twin: with the pair {3, 7}, 3 gives 7, 7 gives 3 and 5
// gives 5.
uint32_t FindTwin(uint32_t joint, std::span<const std::pair<uint32_t, uint32_t>> pairs)
{
    for (const auto& [left, right] : pairs)
    {
        if (joint == left || joint == right)
        {
            return joint == left ? right : left;
        }
    }
    return joint;
}

// Turns takes its size from the member, as the parameter has been moved from by then; Joints must
// be declared before Turns in the class. Identity turns mean the rest pose.
Puppet::Puppet(std::vector<Joint> joints) : Joints(std::move(joints)), Turns(Joints.size(), glm::quat(1, 0, 0, 0)) {}

glm::quat MakeTurn(const glm::vec3& degrees)
{
    glm::vec3 turn = -glm::radians(degrees);
    // A vector is turned about z first, then x, then y. Because of the minus sign, 90 degrees
    // about y take (1, 0, 0) to (0, 0, 1).
    return glm::angleAxis(turn.y, glm::vec3(0, 1, 0)) * glm::angleAxis(turn.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(turn.z, glm::vec3(0, 0, 1));
}

glm::quat Between(const glm::vec3& from, const glm::vec3& to)
{
    glm::vec3 a = glm::normalize(from), b = glm::normalize(to);
    // Adding 1 to the cosine gives the half angle once normalized, without trigonometry. For
    // opposite vectors all four numbers vanish and no axis is left, so a half turn about y is
    // returned. Neither vector may have zero length.
    glm::quat turn(1 + glm::dot(a, b), glm::cross(a, b));
    return glm::length(turn) < 1e-3f ? glm::quat(0, 0, 1, 0) : glm::normalize(turn);
}

void Puppet::Turn(uint32_t joint, const glm::quat& turn)
{
    // The new turn is applied after the earlier ones, about the parent's axes rather than the
    // joint's own.
    Turns[joint] = turn * Turns[joint];
}

glm::quat Puppet::GetTurn(uint32_t joint) const
{
    uint32_t parent = Joints[joint].Parent;
    return parent == PracticeMesh::Bone::NoParent ? Turns[joint] : GetTurn(parent) * Turns[joint];
}

void Puppet::SetTurn(uint32_t joint, const glm::quat& turnInFigure)
{
    uint32_t parent = Joints[joint].Parent;
    // Takes the parents' turns out, so that GetTurn gives turnInFigure back until a parent is
    // turned again.
    Turns[joint] = parent == PracticeMesh::Bone::NoParent ? turnInFigure : glm::inverse(GetTurn(parent)) * turnInFigure;
}

glm::vec3 Puppet::GetPlace(uint32_t joint) const
{
    const Joint& own = Joints[joint];
    // Place is the rest position in the figure, so the difference of two is the bone at rest,
    // which the parent's turn swings round. The root's Size is left out here, though GetMatrix
    // applies it: places are in the measures before the root scales the whole.
    return own.Parent == PracticeMesh::Bone::NoParent
               ? own.Place + Offset
               : GetPlace(own.Parent) +
                     GetTurn(own.Parent) * (own.Place - Joints[own.Parent].Place) *
                         (Joints[own.Parent].Parent == PracticeMesh::Bone::NoParent ? 1 : Joints[own.Parent].Size);
}

glm::mat4 Puppet::GetMatrix(uint32_t joint) const
{
    const Joint& own = Joints[joint];
    glm::vec3 place = own.Parent == PracticeMesh::Bone::NoParent ? (own.Place + Offset) * own.Size
                                                                 : own.Place - Joints[own.Parent].Place;
    // Scales first, then turns, then moves, all relative to the parent.
    return glm::scale(glm::translate(glm::mat4(1), place) * glm::mat4_cast(Turns[joint]), own.Size * own.Stretch);
}

static glm::mat3 MakeFrame(const glm::vec3& along, const glm::vec3& bend)
{
    // The columns are at right angles and of unit length if along is; MakeFrame doesn't normalize
    // it. bend needn't be square to along but must not be parallel to it.
    glm::vec3 hinge = glm::normalize(glm::cross(along, bend));
    return {along, hinge, glm::cross(along, hinge)};
}

void Puppet::Reach(const Arm& arm, const glm::vec3& target, const glm::vec3& bend)
{
    glm::vec3 upper = Joints[arm.Lower].Place - Joints[arm.Upper].Place;
    glm::vec3 lower = Joints[arm.End].Place - Joints[arm.Lower].Place;
    float first = glm::length(upper), second = glm::length(lower);
    glm::vec3 start = GetPlace(arm.Upper), way = target - start;
    // Keeps the two bones able to form a triangle with a slight bend left. Lengths of 0.3 and 0.25
    // allow 0.07 to 0.5489; a target beyond that is only pointed at.
    float distance = std::clamp(glm::length(way), std::abs(first - second) + 0.02f, (first + second) * 0.998f);
    way = glm::normalize(way);
    glm::vec3 out = glm::normalize(bend - way * glm::dot(bend, way));
    // The law of cosines gives the cosine of the angle at the shoulder. With both bones and the
    // distance at 0.3 it is 0.5, so the elbow lies 0.15 along the way and about 0.26 out.
    float share = (first * first + distance * distance - second * second) / (2 * first * distance);
    glm::vec3 elbow = (way * share + out * std::sqrt(std::max(1 - share * share, 0.0f))) * first;
    glm::vec3 end = way * distance - elbow;
    auto turn = [&](const glm::vec3& from, const glm::vec3& to)
    {
        glm::mat3 rest = MakeFrame(glm::normalize(from), arm.RestBend);
        // The hinge stays the same for both bones.
        glm::vec3 along = glm::normalize(to), hinge = glm::normalize(glm::cross(way, out));
        // The transposed rest frame undoes the rest direction, then the new frame sets the wanted
        // one.
        return glm::quat_cast(glm::mat3(along, hinge, glm::cross(along, hinge)) * glm::transpose(rest));
    };
    // The upper bone goes first, because SetTurn for the lower one takes out the turns of its
    // parents as they are now.
    SetTurn(arm.Upper, turn(upper, elbow));
    SetTurn(arm.Lower, turn(lower, end));
}

static bool IsStill(const std::vector<glm::mat4>& keys)
{
    // Comparing with the first key, not the previous one, also catches a slow drift.
    return std::ranges::all_of(keys,
                               [&](const glm::mat4& key) { return glm::all(glm::equal(key, keys.front(), 1e-4f)); });
}

std::vector<PracticeMesh::Bone> MakeBones(const std::vector<Joint>& joints, const std::vector<Action>& actions)
{
    std::vector<PracticeMesh::Bone> bones(joints.size());
    for (uint32_t i = 0; i < bones.size(); ++i)
    {
        PracticeMesh::Bone& bone = bones[i];
        bone.Parent = joints[i].Parent;
        bone.Bind = glm::translate(glm::mat4(1), -joints[i].Place); // from the figure into the bone
        for (const Action& action : actions)
        {
            if (action.Poses.empty())
            {
                bone.Tracks.emplace_back(); // see below
                continue;
            }
            // The bone keeps the keys of all its actions in one list, so a track starts where the
            // list ends now. Empty actions have to be skipped before this, or last would wrap
            // round.
            const uint32_t first = uint32_t(bone.KeyTimes.size()), last = uint32_t(action.Poses.size()) - 1;
            std::vector<glm::mat4> keys;
            for (const Puppet& pose : action.Poses)
            {
                keys.push_back(pose.GetMatrix(i));
            }
            // A joint that is still through 9 poses has last = 8 and step = 8, which leaves keys 0
            // and 8.
            const uint32_t step = IsStill(keys) ? std::max(last, 1u) : 1; // its ends are enough then
            for (uint32_t pose = 0; pose <= last; pose += step)
            {
                // Spreads the poses evenly from 0 to Seconds: of five poses in 2 seconds, the
                // second falls at 0.5. A single pose gets time 0.
                bone.KeyTimes.push_back(
                    uint32_t(action.Seconds * PracticeMesh::TicksPerSecond * float(pose) / float(std::max(last, 1u))));
                bone.KeyMatrices.push_back(keys[pose]);
            }
            bone.Tracks.push_back({first, uint32_t(bone.KeyTimes.size()) - 1});
        }
        // A second pass, since Idle may come after an empty action. That action borrows Idle's
        // first two keys, so Idle needs at least two poses.
        for (size_t action = 0; action < actions.size(); ++action)
        {
            if (actions[action].Poses.empty())
            {
                uint32_t first = bone.Tracks[Acting::Idle].FirstKey;
                bone.Tracks[action] = {first, first + 1};
            }
        }
    }
    return bones;
}
