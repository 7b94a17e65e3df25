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
gfxVertexFormat MakeTerrainFormat();

struct TerrainChunk
{
    qzDrawRange Range;
    qzBoundingBox Box;
};

constexpr uint32_t GroundVerticesPerChunk = 4 * CellsPerChunk, IndicesPerChunk = 6 * CellsPerChunk;

// Both write into the card's memory: never read there. The content must be sound, and the ground loaded from it. The
// chunks come in their order.
std::vector<TerrainChunk> WriteGroundSurface(const TerrainContent& content, const TerrainGround& ground,
                                             TerrainVertex* vertices);
// Only chunks that have water. Its texture repeats in each cell.
std::vector<TerrainChunk> WriteWaterSurface(const TerrainContent& content, const TerrainGround& ground,
                                            EffectVertex* vertices, uint16_t* indices);
// They serve all chunks of the ground.
void WriteGroundIndices(uint16_t* indices);
}
