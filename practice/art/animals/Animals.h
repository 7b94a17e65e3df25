#pragma once

#include "practice/art/people/Creature.h"
#include "practice/art/Tasks.h"

Creature MakeWolf();
Creature MakeFox();
Creature MakeBoar();
Creature MakeHorse();
Creature MakeDragon(); // of the river
Creature MakeSoul();   // of a fox
Creature MakeSack();
Creature MakeJumpTrail();
// What lies on the ground after a fight: anything, and equipment.
Creature MakeDrop();
Creature MakeEquipmentDrop();
// And what says what it is.
Creature MakeHealingPotion();
Creature MakeManaPotion();
Creature MakeJade();
Creature MakeRuby();
Creature MakeAmber();
Creature MakeScroll();
Creature MakeFood();
Creature MakeFang();
Creature MakeChest();
Creature MakeTool();
Creature MakeEgg();
Creature MakeSword();
Creature MakeBow();
Creature MakeStaff();
Creature MakeHat();
Creature MakeBoots();
Creature MakeRing();

// Writes animals, mounts and things of the practice world: their meshes, textures and actions. Boars are served.
void AddAnimals(const std::filesystem::path& folder, const std::filesystem::path& served, Tasks& tasks);
