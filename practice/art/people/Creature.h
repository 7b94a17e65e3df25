#pragma once

#include "practice/art/people/Puppet.h"
#include "practice/art/people/Wrap.h"

#include <filesystem>

// What the game takes in one piece: animals, mounts, villagers and things. It reads their bones and actions from their
// one mesh.
struct Creature
{
    std::vector<Joint> Joints;
    std::vector<Part> Parts{};
    uint32_t (*Mirror)(uint32_t joint) = nullptr; // gives the joint on the other side
    std::vector<Action> Actions{};                // with the game's numbers
    std::vector<Part> Held{};                     // throws no shade on the rest
};

// Writes `name`.idx and its mesh and texture; `folder` is the one for models of its kind.
void WriteCreature(const std::filesystem::path& folder, const std::string& name, const Creature& creature);

// How much light comes to a point among all that somebody wears.
float MeasureOpenness(const std::vector<Part>& parts, const glm::vec3& point, const glm::vec3& normal);
