#pragma once

#include "engine/gfx/gfxMesh.h"

#include <bit>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace QZ3D
{
// Of meshes whose geometry is made anew for each draw.
struct EffectVertex
{
    glm::vec3 Position;
    D3DCOLOR Colour;
    glm::vec2 Coordinates;
};
gfxVertexFormat MakeEffectFormat();
// Null when the device refuses it.
std::unique_ptr<gfxMesh> CreateEffectMesh(uint32_t vertexCount, uint32_t indexCount);

// Two triangles for each four vertices, which are the upper left corner of a quad, the upper right one and those below.
void WriteQuads(uint16_t* indices, size_t quadCount);

// What a mesh can hold. One with other vertices has room for none.
struct EffectRoom
{
    explicit EffectRoom(const gfxMesh& mesh);

    uint32_t VertexCount = 0, IndexCount = 0;
};

// The first vertices and indices of a mesh, open for writing in their order; never read them. Both are null when the
// mesh does not hold so many or its device is lost.
class EffectMeshLock
{
public:
    EffectMeshLock(gfxMesh& mesh, uint32_t vertexCount, uint32_t indexCount);
    EffectMeshLock(const EffectMeshLock&) = delete;
    EffectMeshLock& operator=(const EffectMeshLock&) = delete;
    ~EffectMeshLock();

    EffectVertex* Vertices = nullptr;
    uint16_t* Indices = nullptr;

private:
    gfxMesh& Mesh;
};

// From red, green, blue and alpha, 255 for full strength. Fractions are dropped, and what is larger wraps round. It
// runs for each particle: one instruction for four numbers, which the compiler finds only for these types.
inline D3DCOLOR PackColour(const glm::vec4& colour)
{
    using Strengths [[gnu::vector_size(16)]] = float;
    using Whole [[gnu::vector_size(16)]] = int32_t;
    constexpr float limit = 1e9f; // an integer takes no more; what is no number fails the first comparison
    auto strengths = std::bit_cast<Strengths>(colour);
    strengths = strengths > -limit ? strengths : Strengths{} - limit;
    strengths = strengths < limit ? strengths : Strengths{} + limit;
    Whole bytes = __builtin_convertvector(strengths, Whole) & 0xFF;
    return uint32_t(bytes[3]) << 24 | uint32_t(bytes[0] << 16 | bytes[1] << 8 | bytes[2]);
}
}
