#pragma once

#include "practice/art/people/Creature.h"

Creature MakeWolf();
Creature MakeFox();
Creature MakeBoar();
Creature MakeHorse();
Creature MakeDragon(); // of the river
Creature MakeSack();
Creature MakeDrop(); // what lies on the ground after a fight

// Animals, mounts and things of the practice world: their meshes, textures and actions.
void WriteAnimals(const std::filesystem::path& folder);
