#pragma once

#include "practice/formats/Image.h"
#include "practice/formats/MeshFile.h"

// Petals that the wind takes from a tree. Texture: Petal.dds, on which one of them turns and tumbles.
constexpr char PetalTexture[] = "Petal.dds";
PracticeImage PaintPetalTexture();
void AddPetals(PracticeMesh& tree, const glm::vec3& crownMiddle, const glm::vec3& crown);
