#pragma once

#include "practice/art/people/Acting.h"
#include "practice/art/people/Creature.h"

struct Figure
{
    Build Shape;
    std::vector<Part> Parts; // worn
    std::vector<Part> Held;
    Carry Stance;
};

Figure MakeWarrior();
Figure MakeMage();
Figure MakeArcher();
Figure MakePoet();
Figure MakeSmith();
Figure MakeKeeper(); // of the storehouse
Figure MakeJeweller();
Figure MakeTrainer(); // of animals

