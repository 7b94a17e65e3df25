/*
 * Writes the vertices and indices of the ground and the water, chunk by chunk, and returns for
 * each written chunk the range to draw and its box. A ground cell has four vertices of its own,
 * because colours and texture squares may change from cell to cell, and its chunks share one set
 * of indices. Water cells share their points and have indices just where they are wet; chunks
 * without water take no room. Drawn heights come from the content, x and z from the TerrainGround.
 */
#include "engine/scene/terrain/TerrainSurface.h"

#include <algorithm>
#include <cfloat>

namespace QZ3D
{
gfxVertexFormat MakeTerrainFormat()
{
    // In the order in which WriteCell fills a vertex; the texture unit of each layer reads the
    // pair with its number.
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
        // Number 21 falls in the second block: column 4 + 1 = 5, row 5 / 4 = 1. Number 32 begins
        // the fifth row, at column 0.
        glm::vec2 place = i < 32 ? glm::vec2(i / 16 * 4 + i % 4, i % 16 / 4) : glm::vec2(i % 8, i / 8);
        constexpr float margin = 0.0109375f; // of a square, so that filters do not mix in its neighbours
        glm::vec2 min = (place + margin) / count, max = (place + 1.0f - margin) / count;
        // In the order of the corners of a cell, which WriteCell relies on.
        squares.push_back({min, {max.x, min.y}, {min.x, max.y}, max});
    }
    return squares;
}

const TextureSquare& FindSquare(uint32_t layer, uint32_t number)
{
    // Made once and not changed afterwards, so the references given out stay good. Number 40 is a
    // square of the first layer but counts as 0 in the others.
    static const std::vector<TextureSquare> first = MakeSquares(8), others = MakeSquares(4);
    const std::vector<TextureSquare>& squares = layer == 0 ? first : others;
    return squares[number < squares.size() ? number : 0];
}

constexpr uint32_t PointsPerSide = ChunkCells + 1;
using WaterPlaces = std::array<glm::vec3, WaterPointsPerChunk>;

WaterPlaces PlaceWater(const TerrainContent& content, const TerrainGround& ground, uint32_t chunk)
{
    const auto [top, left] = content.GetPlace(chunk, 0);
    WaterPlaces places;
    for (uint32_t i = 0; i < places.size(); ++i)
    {
        places[i] = ground.GetPoint(top + i / PointsPerSide, left + i % PointsPerSide);
        places[i].y = content.WaterPoints[chunk * WaterPointsPerChunk + i].Height;
    }
    return places;
}

// Tells how many triangles these are, and the box around them.
TerrainChunk WriteWaterCells(const TerrainCell* cells, const WaterPlaces& places, uint16_t* indices)
{
    // The box starts inside out, so that the first point sets both ends. Without water it stays
    // so, and the caller drops the chunk.
    TerrainChunk chunk{{}, {glm::vec3(FLT_MAX), glm::vec3(-FLT_MAX)}};
    for (uint32_t i = 0; i < CellsPerChunk; ++i)
    {
        if (!cells[i].HasWater)
        {
            continue;
        }
        // A row has 9 points but 8 cells: cell 9 has the corners 10, 11, 19 and 20.
        uint32_t first = i / ChunkCells * PointsPerSide + i % ChunkCells;
        const std::array<uint32_t, 4> corners{first, first + 1, first + PointsPerSide, first + PointsPerSide + 1};
        for (uint32_t corner : {0, 1, 2, 1, 3, 2})
        {
            *indices++ = uint16_t(corners[corner]);
        }
        chunk.Range.PrimitiveCount += 2;
        for (uint32_t corner : corners)
        {
            chunk.Box.Include(places[corner]);
        }
    }
    return chunk;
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
        // Just x and z are taken from here: its y is where things stand, while the drawn height is
        // in the cell.
        const glm::vec3& point = ground.GetPoint(place.Row + i / 2, place.Column + i % 2);
        vertices[i] = {{point.x, cell.Corners[i].Height, point.z},
                       cell.Corners[i].Colour,
                       {(*squares[0])[i], (*squares[1])[i], (*squares[2])[i], (*squares[3])[i]}};
    }
}
}

std::vector<TerrainChunk> WriteGroundSurface(const TerrainContent& content, const TerrainGround& ground,
                                             TerrainVertex* vertices, uint16_t* indices)
{
    WriteQuads(indices, CellsPerChunk);
    std::vector<TerrainChunk> chunks;
    for (uint32_t chunk = 0; chunk < content.ChunkCount(); ++chunk)
    {
        const auto [top, left] = content.GetPlace(chunk, 0);
        glm::vec3 corner = ground.GetPoint(top, left), opposite = ground.GetPoint(top + ChunkCells, left + ChunkCells);
        // Rows run towards -z, so the opposite corner has the lower z. Heights start from 0: a
        // chunk between 5 and 9 gets a box from 0 to 9.
        qzBoundingBox box{{corner.x, 0.0f, opposite.z}, {opposite.x, 0.0f, corner.z}};
        for (uint32_t i = 0; i < CellsPerChunk; ++i)
        {
            const TerrainCell& cell = content.Cells[chunk * CellsPerChunk + i];
            WriteCell(vertices, cell, ground, content.GetPlace(chunk, i));
            // 64 cells of 4 vertices make 256 for a chunk, and the base vertex below must step by
            // as much.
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
    std::vector<TerrainChunk> chunks;
    uint32_t indexCount = 0;
    for (uint32_t i = 0; i < content.ChunkCount(); ++i)
    {
        const WaterPlaces places = PlaceWater(content, ground, i);
        TerrainChunk chunk = WriteWaterCells(&content.Cells[i * CellsPerChunk], places, indices + indexCount);
        if (chunk.Range.PrimitiveCount == 0)
        {
            continue;
        }
        // Counts the chunks written, not those of the map. If chunk 0 has 10 wet cells and chunk 1
        // none, chunk 2 begins at vertex 81 and index 60.
        chunk.Range.BaseVertexIndex = int32_t(chunks.size() * WaterPointsPerChunk);
        chunk.Range.VertexCount = WaterPointsPerChunk;
        chunk.Range.StartIndex = indexCount;
        indexCount += 3 * chunk.Range.PrimitiveCount;
        chunks.push_back(chunk);
        // Points of dry cells are written as well, since the indices count all 81.
        for (uint32_t point = 0; point < WaterPointsPerChunk; ++point)
        {
            *vertices++ = {places[point],
                           content.WaterPoints[i * WaterPointsPerChunk + point].Colour,
                           {point % PointsPerSide, point / PointsPerSide}};
        }
    }
    return chunks;
}
}
