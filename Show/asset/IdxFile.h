#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <glm/vec3.hpp>
#include <optional>
#include <span>
#include <string>
#include <vector>

// The folders of model files. Their meshes and textures lie in "Mesh/" and "Texture/" below them.
constexpr char NormalModels[] = "./Mod/Object/Normal/", MountModels[] = "./Mod/Object/Mount/",
               AvatarModels[] = "./Mod/Object/Avatar/";

// What a model file (.idx) says: the meshes that a model is put together from. Plain data, checked.
struct IdxFile
{
    struct Part
    {
        std::string Name;
        std::string Parent; // the name of the part it hangs from; empty for none
        std::string Mesh;   // file name
        uint32_t Bone;      // of the parent
        glm::vec3 Offset;   // from that bone
    };

    std::array<float, 4> Scales{}; // on figures of kind 1, 2, 4 and 3, in this order
    std::vector<Part> Parts;
};

// Nothing when the file ends early.
std::optional<IdxFile> ReadIdxFile(std::span<const std::byte> bytes);
