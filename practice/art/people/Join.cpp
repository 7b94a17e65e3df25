/*
 * Merges finished parts into one mesh with a single texture, so that one subset is enough for all.
 * Join sorts the parts, lets Pack look for places on a grid of cells, and enlarges the common
 * picture until all fit. Then it copies the pixels and appends the vertices, with indices and
 * texture coordinates shifted to match. There must be at least one part, as the first picture sets
 * the starting size.
 */
#include "practice/art/people/Wrap.h"

#include <algorithm>

namespace
{
constexpr uint32_t Cell = 128; // all textures are a multiple of it in size

// Where each picture lies on a common one, or nothing when they do not fit.
std::vector<glm::uvec2> Pack(const std::vector<const PracticeImage*>& images, const glm::uvec2& size)
{
    const glm::uvec2 cells = size / Cell;
    std::vector<bool> taken(cells.x * cells.y);
    std::vector<glm::uvec2> places;
    for (const PracticeImage* image : images)
    {
        glm::uvec2 own = glm::uvec2(image->Width, image->Height) / Cell;
        auto forEachCell = [&](const glm::uvec2& low, auto act)
        {
            // Walks the picture's cells row by row. With 4 cells across, a picture of 2 by 2 at
            // (1, 0) has its last cell, i = 3, at (0 + 1) * 4 + 1 + 1 = 6.
            for (uint32_t i = 0; i < own.x * own.y; ++i)
            {
                act((low.y + i / own.x) * cells.x + low.x + i % own.x);
            }
        };
        bool placed = false;
        for (uint32_t i = 0; i < taken.size() && !placed; ++i)
        {
            glm::uvec2 low(i % cells.x, i / cells.x);
            // Checked before any cell is read, so that a picture neither wraps into the next row
            // nor runs past the end of the list.
            placed = low.x + own.x <= cells.x && low.y + own.y <= cells.y;
            if (placed)
            {
                forEachCell(low, [&](uint32_t cell) { placed = placed && !taken[cell]; });
            }
            if (placed)
            {
                forEachCell(low, [&](uint32_t cell) { taken[cell] = true; });
                places.push_back(low * Cell);
            }
        }
        // One picture without a place fails the whole attempt; the empty list tells Join to try a
        // larger size.
        if (!placed)
        {
            return {};
        }
    }
    return places;
}
}

FinishedPart Join(const std::string& name, std::vector<FinishedPart> parts)
{
    // Large pictures go first, while there are still wide gaps, and small ones fill the rest.
    // Parts of equal size keep their order.
    std::ranges::stable_sort(parts, std::greater(),
                             [](const FinishedPart& part) { return part.Texture.Pixels.size(); });
    std::vector<const PracticeImage*> images;
    for (const FinishedPart& part : parts)
    {
        images.push_back(&part.Texture);
    }
    glm::uvec2 size(images[0]->Width, images[0]->Height);
    std::vector<glm::uvec2> places;
    // Doubles the shorter side, or the width when both are equal: 512 x 512, 1024 x 512, 1024 x
    // 1024. Each try packs from the start.
    while ((places = Pack(images, size)).empty())
    {
        (size.x > size.y ? size.y : size.x) *= 2;
    }
    FinishedPart whole{{}, PracticeImage(size.x, size.y)};
    PracticeMesh& mesh = whole.Mesh;
    mesh.Textures = {name + ".dds"};
    mesh.Subsets = {{.BlendMode = PracticeMesh::Blend::AlphaTest}}; // the mouse highlights it
    for (size_t i = 0; i < parts.size(); ++i)
    {
        const PracticeMesh& own = parts[i].Mesh;
        const PracticeImage& image = parts[i].Texture;
        for (uint32_t y = 0; y < image.Height; ++y)
        {
            std::copy_n(&image.At(0, y), image.Width, &whole.Texture.At(places[i].x, places[i].y + y));
        }
        auto append = [](auto& list, const auto& more) { list.insert(list.end(), more.begin(), more.end()); };
        for (uint16_t index : own.Indices)
        {
            // Positions still holds only the earlier parts here, so its size is the offset; it
            // must be appended to after this loop. Indices have 16 bits, which limits the whole to
            // 65536 vertices.
            mesh.Indices.push_back(uint16_t(mesh.Positions.size() + index));
        }
        for (const glm::vec2& place : own.TextureCoordinates)
        {
            // From a share of the own picture to pixels, and on to a share of the common one: 0.5
            // in a picture 128 wide, placed at 512 of 1024, becomes (64 + 512) / 1024 = 0.5625.
            mesh.TextureCoordinates.push_back((place * glm::vec2(image.Width, image.Height) + glm::vec2(places[i])) /
                                              glm::vec2(size));
        }
        append(mesh.Positions, own.Positions);
        append(mesh.Colours, own.Colours);
        append(mesh.Weights, own.Weights);
        append(mesh.BoneIndices, own.BoneIndices);
    }
    return whole;
}
