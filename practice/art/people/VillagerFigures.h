#pragma once

#include "practice/art/people/Acting.h"
#include "practice/art/people/Creature.h"
#include "practice/art/people/Easel.h"

// A villager as he is drawn. Each is a figure of its own.
struct Figure
{
    Build Shape;
    std::vector<Part> Parts; // worn: clothes, head and hair come first
    std::vector<Part> Held;
    Carry Stance;
    Ground Behind;  // of his portrait
    glm::vec3 Pose; // of his head there, in degrees
};

Figure MakeSmith();
Figure MakeKeeper(); // of the storehouse
Figure MakeJeweller();
Figure MakeTrainer();  // of animals
Figure MakeFerryman(); // at the shore

// By the names of their files.
constexpr std::pair<const char*, Figure (*)()> VillagerFigures[] = {{"smith", MakeSmith},
                                                                    {"keeper", MakeKeeper},
                                                                    {"jeweller", MakeJeweller},
                                                                    {"trainer", MakeTrainer},
                                                                    {"ferryman", MakeFerryman}};
