#pragma once

#include "engine/gfx/Codes.h"
#include "engine/math/Geometry.h"
#include "engine/scene/animation/qzSkeleton.h"
#include "engine/scene/effect/qzParticleSystem.h"
#include "engine/scene/effect/qzRibbonTrail.h"
#include "platform/d3d9/D3d9Types.h"
#include "Show/asset/ModelBlend.h"

#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

// As the shaders for models take it.
struct ModelVertex
{
    glm::vec3 Position;
    D3DCOLOR Colour;
    std::array<uint8_t, 4> Weights, Bones;
    glm::vec2 Coordinates;
};

// What a mesh file (.msh) says about a model: plain data, checked, without anything of the device.
struct MeshFile
{
    static constexpr uint32_t NoTexture = 0xFFFFFFFF;

    // One draw of the whole mesh.
    struct Subset
    {
        ModelBlend Blend;
        QZ3D::gfxCull CullMode;
        uint32_t Texture;                           // in Textures, or NoTexture
        bool Reflects;                              // the texture shows the surroundings
        QZ3D::qzKeyTrack<glm::vec3> TextureOffsets; // without keys the texture stays
    };
    struct Emitter
    {
        QZ3D::qzParticleSettings Settings;
        std::string Texture;
        ModelBlend Blend;
        uint32_t Bone; // or NoBone
    };
    struct Ribbon
    {
        QZ3D::qzRibbonSettings Settings;
        std::string Texture;
        ModelBlend Blend;
        uint32_t Bone; // or NoBone
    };

    std::vector<ModelVertex> Vertices;
    std::vector<uint16_t> Indices; // three for each triangle
    QZ3D::qzBoundingBox Box;
    std::vector<Subset> Subsets;
    std::vector<std::string> Textures;                // file names
    std::shared_ptr<const QZ3D::qzSkeleton> Skeleton; // null for a model without bones
    std::vector<Emitter> Emitters;
    std::vector<Ribbon> Ribbons;
};

// Nothing when the file is damaged. One with bones moves by the given skeleton: parts of a figure share theirs, and
// need have none of their own. Without texture coordinates only its effects are seen. Safe on every thread, like the
// next two.
std::optional<MeshFile> ReadMeshFile(std::span<const std::byte> bytes,
                                     std::shared_ptr<const QZ3D::qzSkeleton> skeleton = nullptr);

// The same from the disk; a failure is logged.
std::optional<MeshFile> ReadMeshFile(const std::string& path,
                                     std::shared_ptr<const QZ3D::qzSkeleton> skeleton = nullptr);

// Only the bones and how they move: animation files have nothing else. Null when there are none or they are damaged.
std::shared_ptr<const QZ3D::qzSkeleton> ReadSkeleton(std::span<const std::byte> bytes);
