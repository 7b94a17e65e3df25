#include "engine/scene/terrain/TerrainSurface.h"

#include <algorithm>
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
// Where the corners of a cell lie on a texture.
using TextureSquare = std::array<glm::vec2, 4>;

// The squares lie in blocks: the first 32 in two of four by four, side by side, and the others in rows of eight below.
std::vector<TextureSquare> MakeSquares(uint32_t rows)
{
    std::vector<TextureSquare> squares;
    const glm::vec2 count(8, rows);
    for (uint32_t i = 0; i < 8 * rows; ++i)
    {
        glm::vec2 place = i < 32 ? glm::vec2(i / 16 * 4 + i % 4, i % 16 / 4) : glm::vec2(i % 8, i / 8);
        constexpr float margin = 0.0109375f; // of a square, so that filters do not mix in its neighbours
        glm::vec2 min = (place + margin) / count, max = (place + 1.0f - margin) / count;
        squares.push_back({min, {max.x, min.y}, {min.x, max.y}, max});
    }
    return squares;
}

const TextureSquare& FindSquare(uint32_t layer, uint32_t number)
{
    static const std::vector<TextureSquare> first = MakeSquares(8), others = MakeSquares(4);
    const std::vector<TextureSquare>& squares = layer == 0 ? first : others;
    return squares[number < squares.size() ? number : 0];
}

void Include(qzBoundingBox& box, const glm::vec3& point)
{
    box.Min = glm::min(box.Min, point);
    box.Max = glm::max(box.Max, point);
}

uint16_t* WriteQuad(uint16_t* indices, uint32_t topLeft, uint32_t topRight, uint32_t bottomLeft, uint32_t bottomRight)
{
    for (uint32_t index : {topLeft, topRight, bottomLeft, topRight, bottomRight, bottomLeft})
    {
        *indices++ = uint16_t(index);
    }
    return indices;
}

void WriteCell(TerrainVertex* vertices, const TerrainCell& cell, const TerrainGround& ground, const TerrainPlace& place)
{
    std::array<const TextureSquare*, TerrainLayerCount> squares;
    for (uint32_t layer = 0; layer < TerrainLayerCount; ++layer)
    {
        squares[layer] = &FindSquare(layer, cell.TextureSquares[layer]);
    }
    for (uint32_t i = 0; i < 4; ++i)
    {
        const glm::vec3& point = ground.GetPoint(place.Row + i / 2, place.Column + i % 2);
        vertices[i] = {{point.x, cell.Corners[i].Height, point.z},
                       cell.Corners[i].Colour,
                       {(*squares[0])[i], (*squares[1])[i], (*squares[2])[i], (*squares[3])[i]}};
    }
}
}

void WriteGroundIndices(uint16_t* indices)
{
    for (uint32_t i = 0; i < GroundVerticesPerChunk; i += 4)
    {
        indices = WriteQuad(indices, i, i + 1, i + 2, i + 3);
    }
}

std::vector<TerrainChunk> WriteGroundSurface(const TerrainContent& content, const TerrainGround& ground,
                                             TerrainVertex* vertices)
{
    std::vector<TerrainChunk> chunks;
    for (uint32_t chunk = 0; chunk < content.ChunkCount(); ++chunk)
    {
        const auto [top, left] = content.GetPlace(chunk, 0);
        glm::vec3 corner = ground.GetPoint(top, left), opposite = ground.GetPoint(top + ChunkCells, left + ChunkCells);
        qzBoundingBox box{{corner.x, 0.0f, opposite.z}, {opposite.x, 0.0f, corner.z}};
        for (uint32_t i = 0; i < CellsPerChunk; ++i)
        {
            const TerrainCell& cell = content.Cells[chunk * CellsPerChunk + i];
            WriteCell(vertices, cell, ground, content.GetPlace(chunk, i));
            vertices += cell.Corners.size();
            for (const TerrainCorner& height : cell.Corners)
            {
                box.Min.y = std::min(box.Min.y, height.Height);
                box.Max.y = std::max(box.Max.y, height.Height);
            }
        }
        chunks.push_back({{.BaseVertexIndex = int32_t(chunk * GroundVerticesPerChunk),
                           .VertexCount = GroundVerticesPerChunk,
                           .PrimitiveCount = 2 * CellsPerChunk},
                          box});
    }
    return chunks;
}

std::vector<TerrainChunk> WriteWaterSurface(const TerrainContent& content, const TerrainGround& ground,
                                            EffectVertex* vertices, uint16_t* indices)
{
    constexpr uint32_t rowLength = ChunkCells + 1;
    std::vector<TerrainChunk> chunks;
    uint32_t firstIndex = 0;
    for (uint32_t chunk = 0; chunk < content.ChunkCount(); ++chunk)
    {
        const TerrainCell* cells = &content.Cells[chunk * CellsPerChunk];
        const TerrainWaterPoint* points = &content.WaterPoints[chunk * WaterPointsPerChunk];
        const auto [top, left] = content.GetPlace(chunk, 0);
        auto place = [&, top = top, left = left](uint32_t point)
        {
            glm::vec3 position = ground.GetPoint(top + point / rowLength, left + point % rowLength);
            position.y = points[point].Height;
            return position;
        };
        std::optional<qzBoundingBox> box;
        uint32_t cellCount = 0;
        for (uint32_t i = 0; i < CellsPerChunk; ++i)
        {
            if (!cells[i].HasWater)
            {
                continue;
            }
            uint32_t point = i / ChunkCells * rowLength + i % ChunkCells;
            indices = WriteQuad(indices, point, point + 1, point + rowLength, point + rowLength + 1);
            ++cellCount;
            for (uint32_t corner : {point, point + 1, point + rowLength, point + rowLength + 1})
            {
                box = box.value_or(qzBoundingBox{place(corner), place(corner)});
                Include(*box, place(corner));
            }
        }
        if (!box)
        {
            continue;
        }
        for (uint32_t i = 0; i < WaterPointsPerChunk; ++i)
        {
            *vertices++ = {place(i), points[i].Colour, {i % rowLength, i / rowLength}};
        }
        chunks.push_back({{.BaseVertexIndex = int32_t(chunks.size() * WaterPointsPerChunk),
                           .StartIndex = firstIndex,
                           .VertexCount = WaterPointsPerChunk,
                           .PrimitiveCount = 2 * cellCount},
                          *box});
        firstIndex += 6 * cellCount;
    }
    return chunks;
}
}
