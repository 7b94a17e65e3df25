#include "engine/scene/terrain/TerrainSurface.h"

#include <glm/common.hpp>

namespace QZ3D
{
gfxVertexFormat MakeTerrainFormat()
{
    return {{gfxElementType::Float3, gfxElementUsage::Position}, {gfxElementType::Colour, gfxElementUsage::Diffuse},
            {gfxElementType::Float2, gfxElementUsage::TexCoord}, {gfxElementType::Float2, gfxElementUsage::TexCoord},
            {gfxElementType::Float2, gfxElementUsage::TexCoord}, {gfxElementType::Float2, gfxElementUsage::TexCoord}};
}

namespace
{
struct TextureSquare
{
    glm::vec2 Min, Max;
};

// The squares lie in blocks: the first 32 in two of four by four, side by side, and the others in rows of eight below.
TextureSquare FindSquare(uint32_t layer, uint32_t number)
{
    const uint32_t rows = layer == 0 ? 8 : 4;
    number = number < 8 * rows ? number : 0;
    glm::uvec2 place =
        number < 32 ? glm::uvec2(number / 16 * 4 + number % 4, number % 16 / 4) : glm::uvec2(number % 8, number / 8);
    constexpr float margin = 0.0109375f; // of a square, so that filters do not mix in its neighbours
    const glm::vec2 count(8, rows);
    return {(glm::vec2(place) + margin) / count, (glm::vec2(place) + 1.0f - margin) / count};
}

void Include(qzBoundingBox& box, const glm::vec3& point)
{
    box.Min = glm::min(box.Min, point);
    box.Max = glm::max(box.Max, point);
}

void AddQuad(std::vector<uint16_t>& indices, uint32_t topLeft, uint32_t topRight, uint32_t bottomLeft,
             uint32_t bottomRight)
{
    for (uint32_t index : {topLeft, topRight, bottomLeft, topRight, bottomRight, bottomLeft})
    {
        indices.push_back(uint16_t(index));
    }
}

void AddCell(std::vector<TerrainVertex>& vertices, const TerrainCell& cell, const TerrainGround& ground,
             const TerrainPlace& place)
{
    std::array<TextureSquare, TerrainLayerCount> squares;
    for (uint32_t layer = 0; layer < TerrainLayerCount; ++layer)
    {
        squares[layer] = FindSquare(layer, cell.TextureSquares[layer]);
    }
    for (uint32_t i = 0; i < 4; ++i)
    {
        TerrainVertex& vertex = vertices.emplace_back();
        vertex.Position = ground.GetPoint(place.Row + i / 2, place.Column + i % 2);
        vertex.Position.y = cell.Corners[i].Height;
        vertex.Colour = cell.Corners[i].Colour;
        for (uint32_t layer = 0; layer < TerrainLayerCount; ++layer)
        {
            const auto& [min, max] = squares[layer];
            vertex.Coordinates[layer] = {i % 2 ? max.x : min.x, i / 2 ? max.y : min.y};
        }
    }
}

constexpr uint32_t WaterRowLength = ChunkCells + 1;

void AddWaterPoints(std::vector<EffectVertex>& vertices, const TerrainContent& content, const TerrainGround& ground,
                    uint32_t chunk)
{
    const auto [top, left] = content.GetPlace(chunk, 0);
    for (uint32_t i = 0; i < WaterPointsPerChunk; ++i)
    {
        const TerrainWaterPoint& point = content.WaterPoints[chunk * WaterPointsPerChunk + i];
        uint32_t row = i / WaterRowLength, column = i % WaterRowLength;
        glm::vec3 position = ground.GetPoint(top + row, left + column);
        position.y = point.Height;
        vertices.push_back({position, point.Colour, {column, row}});
    }
}
}

TerrainSurface<TerrainVertex> BuildGroundSurface(const TerrainContent& content, const TerrainGround& ground)
{
    constexpr uint32_t verticesPerChunk = 4 * CellsPerChunk;
    TerrainSurface<TerrainVertex> surface;
    surface.Vertices.reserve(content.ChunkCount() * verticesPerChunk);
    for (uint32_t i = 0; i < verticesPerChunk; i += 4)
    {
        AddQuad(surface.Indices, i, i + 1, i + 2, i + 3); // serves all chunks
    }
    for (uint32_t chunk = 0; chunk < content.ChunkCount(); ++chunk)
    {
        const auto [top, left] = content.GetPlace(chunk, 0);
        glm::vec3 corner = ground.GetPoint(top, left), opposite = ground.GetPoint(top + ChunkCells, left + ChunkCells);
        qzBoundingBox box{{corner.x, 0.0f, opposite.z}, {opposite.x, 0.0f, corner.z}};
        const uint32_t firstVertex = uint32_t(surface.Vertices.size());
        for (uint32_t i = 0; i < CellsPerChunk; ++i)
        {
            AddCell(surface.Vertices, content.Cells[chunk * CellsPerChunk + i], ground, content.GetPlace(chunk, i));
        }
        for (uint32_t i = firstVertex; i < surface.Vertices.size(); ++i)
        {
            Include(box, surface.Vertices[i].Position);
        }
        surface.Chunks.push_back({{.BaseVertexIndex = int32_t(firstVertex),
                                   .VertexCount = verticesPerChunk,
                                   .PrimitiveCount = 2 * CellsPerChunk},
                                  box});
    }
    return surface;
}

TerrainSurface<EffectVertex> BuildWaterSurface(const TerrainContent& content, const TerrainGround& ground)
{
    TerrainSurface<EffectVertex> surface;
    for (uint32_t chunk = 0; chunk < content.ChunkCount(); ++chunk)
    {
        const uint32_t firstVertex = uint32_t(surface.Vertices.size()), firstIndex = uint32_t(surface.Indices.size());
        for (uint32_t i = 0; i < CellsPerChunk; ++i)
        {
            if (content.Cells[chunk * CellsPerChunk + i].HasWater)
            {
                uint32_t point = i / ChunkCells * WaterRowLength + i % ChunkCells;
                AddQuad(surface.Indices, point, point + 1, point + WaterRowLength, point + WaterRowLength + 1);
            }
        }
        if (surface.Indices.size() == firstIndex)
        {
            continue;
        }
        AddWaterPoints(surface.Vertices, content, ground, chunk);
        const glm::vec3& first = surface.Vertices[firstVertex + surface.Indices[firstIndex]].Position;
        qzBoundingBox box{first, first};
        for (uint32_t i = firstIndex; i < surface.Indices.size(); ++i)
        {
            Include(box, surface.Vertices[firstVertex + surface.Indices[i]].Position);
        }
        surface.Chunks.push_back({{.BaseVertexIndex = int32_t(firstVertex),
                                   .StartIndex = firstIndex,
                                   .VertexCount = WaterPointsPerChunk,
                                   .PrimitiveCount = uint32_t(surface.Indices.size() - firstIndex) / 3},
                                  box});
    }
    return surface;
}
}
