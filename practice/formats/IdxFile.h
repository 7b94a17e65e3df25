#pragma once

#include <array>
#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

// What a model file (.idx) holds: the meshes of a model, each of which hangs from a bone of another one.
struct PracticeModel
{
    struct Part
    {
        std::string Name;
        std::string Mesh;       // file name inside the mesh folder
        std::string Parent{};   // the name of a part before it; empty for none
        int16_t Bone = 0;       // of the parent
        glm::vec3 Offset{0.0f}; // from that bone
    };

    std::array<float, 4> Scales{1, 1, 1, 1}; // on heroes of the models 1, 2, 4 and 3, in this order
    std::vector<Part> Parts;
};

// The bytes of the file. Names have up to 63 letters.
std::string MakeIdxFile(const PracticeModel& model);
