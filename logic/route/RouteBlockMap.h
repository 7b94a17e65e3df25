#pragma once

#include <cstddef>
#include <cstdint>
#include <glm/vec2.hpp>
#include <span>
#include <vector>

// Where one may stand: cells of half a unit, row by row from the corner of least x and greatest z. All are free until a
// map has been read.
class RouteBlockMap
{
public:
    static constexpr int Side = 1024;
    static constexpr size_t Size = size_t(Side) * Side; // of the file: a byte for each cell

    // `cells` has that size.
    void Read(std::span<const std::byte> cells);

    bool IsBlocked(glm::vec2 point) const;
    // Whether no point of the line is blocked.
    bool HasLineOfSight(glm::vec2 from, glm::vec2 to) const;

    // Free for the search of a way: it also keeps off cells with any other mark.
    bool IsPlain(int column, int row) const { return Cells[size_t(row) * Side + size_t(column)] == 0; }

private:
    bool IsBlocked(int column, int row) const { return Cells[size_t(row) * Side + size_t(column)] == 1; }

    std::vector<uint8_t> Cells = std::vector<uint8_t>(Size);
};
