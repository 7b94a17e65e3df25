#pragma once

#include "practice/formats/Image.h"
#include "practice/formats/MeshFile.h"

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
};
PracticeMesh BuildTree(const TreeShape& shape);
