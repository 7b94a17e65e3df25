#pragma once

#include "Show/asset/MeshFile.h"

// A model with fewer triangles, for somebody who is so far away that he does not see what they leave out.
struct CoarserNet
{
    std::vector<ModelVertex> Vertices;
    std::vector<uint16_t> Indices;
    float Error; // about how far its surface lies from that of the model
};

// Ever coarser ones. None for a model that has few triangles as it is. A large one takes some milliseconds.
std::vector<CoarserNet> MakeCoarserNets(const std::vector<ModelVertex>& vertices, const std::vector<uint16_t>& indices);
