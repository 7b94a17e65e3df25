#pragma once

#include "practice/art/people/Acting.h"
#include "practice/art/people/Creature.h"

// Who lives in the village, and across the lake. Each is a figure of its own.
struct Figure
{
    Build Shape;
    std::vector<Part> Parts; // worn
    std::vector<Part> Held;
    Carry Stance;
};

Figure MakeSmith();
Figure MakeKeeper(); // of the storehouse
Figure MakeJeweller();
Figure MakeTrainer();  // of animals
Figure MakeFerryman(); // at the shore
