#pragma once

#include "engine/scene/effect/EffectMesh.h"
#include "engine/scene/qzEntity.h"
#include "engine/scene/terrain/TerrainContent.h"
#include "engine/scene/terrain/TerrainGround.h"

#include <vector>

namespace QZ3D
{
struct TerrainVertex
{
    glm::vec3 Position;
    D3DCOLOR Colour;
    std::array<glm::vec2, TerrainLayerCount> Coordinates;
};
static_assert(sizeof(TerrainVertex) == 48); // as the device reads it
gfxVertexFormat MakeTerrainFormat();

struct TerrainChunk
{
    qzDrawRange Range;
    qzBoundingBox Box;
};

// One mesh, drawn in chunks.
template <typename Vertex>
struct TerrainSurface
{
    std::vector<Vertex> Vertices;
    std::vector<uint16_t> Indices; // from the first vertex of their chunk
    std::vector<TerrainChunk> Chunks;
};

// The content must be sound, and the ground loaded from it.
TerrainSurface<TerrainVertex> BuildGroundSurface(const TerrainContent& content, const TerrainGround& ground);
// Only chunks that have water. Its texture repeats in each cell.
TerrainSurface<EffectVertex> BuildWaterSurface(const TerrainContent& content, const TerrainGround& ground);
}
