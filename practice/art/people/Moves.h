#pragma once

#include "practice/art/people/Acting.h"

#include <functional>

// How the posture changes during an action.
struct Move
{
    float Seconds;
    std::function<Pose(float time)> At;
    float PosesPerSecond = 15;
};
Move GetMove(const Carry& carry, uint32_t action);
