#pragma once

#include "practice/art/people/Acting.h"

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

// Whatever has other bones.
struct Animal
{
    std::vector<Joint> Joints;
    std::vector<Part> Parts;
    uint32_t (*Mirror)(uint32_t joint);
    std::vector<Action> Actions;
    uint32_t Seat = 0;          // the bone that a rider follows; 0 for none
    glm::vec3 SeatOffset{0.0f}; // as the game adds it
};
Animal MakeWolf();
Animal MakeFox();
Animal MakeHorse();
Animal MakeBoar();
Animal MakeDragon();
