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

constexpr uint32_t GroundVerticesPerChunk = 4 * CellsPerChunk;
constexpr uint32_t IndicesPerChunk = 6 * CellsPerChunk; // those of one serve all chunks of the ground

// Both write into the card's memory: never read there. The content must be sound, and the ground loaded from it.
std::vector<TerrainChunk> WriteGroundSurface(const TerrainContent& content, const TerrainGround& ground,
                                             TerrainVertex* vertices, uint16_t* indices);
// Only chunks that have water. Its texture repeats in each cell.
std::vector<TerrainChunk> WriteWaterSurface(const TerrainContent& content, const TerrainGround& ground,
                                            EffectVertex* vertices, uint16_t* indices);
}
