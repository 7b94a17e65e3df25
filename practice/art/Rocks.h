#pragma once

#include "practice/art/MeshBuilder.h"
#include "practice/formats/Image.h"

// Rocks with the texture Rock.dds. Each fills about a unit around its middle and stands well when sunk into the ground.
constexpr char RockTexture[] = "Rock.dds";
PracticeImage PaintRockTexture();
PracticeMesh BuildRock(uint32_t seed);
// Where the texture lies on a side with that normal.
glm::vec2 ProjectRock(const glm::vec3& position, const glm::vec3& normal);
// A piece of a cliff, split from its neighbours, with moss on top. `size` is half of its width, its height, half of its
// depth.
void AddCrag(MeshBuilder& mesh, const glm::vec3& foot, const glm::vec3& size, uint32_t seed);
