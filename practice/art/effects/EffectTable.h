#pragma once

#include "practice/formats/EffFile.h"
#include "practice/formats/MeshFile.h"

// An effect as its files hold it: the models of the animation, and a mesh for each of them.
struct PracticeEffect
{
    std::string Name;
    PracticeAnimation Animation;
    std::vector<PracticeMesh> Meshes;
};

// From an XML file, whose head explains it. Throws when that makes no sense.
std::vector<PracticeEffect> ReadEffects(const std::string& table);
