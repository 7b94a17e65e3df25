#pragma once

#include "practice/art/people/Person.h"

// Where the game hangs things on heroes: on bones whose numbers depend on the model and the work, at fixed offsets.
// Models and works count from 1.
struct Slot
{
    enum Purpose
    {
        Back,
        ShoulderL,
        ShoulderR,
        Weapon,
        Shield
    };
    Purpose Use;
    uint32_t Bone;
    glm::vec3 Offset;
};
std::vector<Slot> GetSlots(uint32_t model, uint32_t work);
