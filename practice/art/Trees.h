#pragma once

#include "practice/formats/Image.h"
#include "practice/formats/MeshFile.h"

#include <span>

// Trees and bushes, all with the texture Trees.dds, whose leaves take their colour from the models.
constexpr char TreeTexture[] = "Trees.dds";
PracticeImage PaintTreeTexture();

struct TreeShape
{
    float Height;      // up to the middle of the crown
    float TrunkRadius; // at the foot; 0 for a bush
    glm::vec3 Crown;   // half of its size
    int Clouds;        // of leaves
    glm::vec3 Leaves;  // colour in full light
    uint32_t Seed;
    bool IsFar = false; // nobody comes near it: fewer leaves do
};
PracticeMesh BuildTree(const TreeShape& shape);
// Far trees at those places, all in one model.
PracticeMesh BuildWood(std::span<const glm::vec3> feet, uint32_t seed);
