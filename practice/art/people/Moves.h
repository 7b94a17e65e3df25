#pragma once

#include "practice/art/people/Acting.h"

#include <functional>

// How a person stands, in a way that fits people of every size: limbs reach for points, and bend as they must. Points
// are out to their own side, up, forwards; turns are degrees forwards, to the left, leant to the left.
struct Pose
{
    glm::vec3 Hips{0.0f}; // left, up, forwards
    glm::vec3 HipTurn{0.0f};
    glm::vec3 Spine{0.0f}; // shared by waist and chest
    glm::vec3 Look{0.0f};
    glm::vec3 HandR{0.16f, -0.95f, 0.10f}, HandL{0.16f, -0.95f, 0.10f}; // from the shoulder, in lengths of the arm
    glm::vec3 AimR{0.0f}, AimL{0.0f};   // where a held thing points; zero: as the arm has it
    glm::vec3 FootR{0.0f}, FootL{0.0f}; // from where it stands at rest
    glm::vec2 Toes{0.0f};               // right, left: degrees down
    glm::vec2 Elbows{0.3f};             // right, left: how far they point outwards
    float Hem = 1;                      // how much of a robe hangs below the knees
    float Draw = 0;                     // above a half: the right hand has an arrow on the string
};

// How the posture changes during an action.
struct Move
{
    float Seconds;
    std::function<Pose(float time)> At;
    float PosesPerSecond = 15;
};
Move GetMove(const Carry& carry, uint32_t action);
