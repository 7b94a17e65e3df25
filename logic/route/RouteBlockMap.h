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

    // `cells` has at least that size.
    void Read(std::span<const std::byte> cells);

    // False also for what is no number.
    static bool IsOnMap(glm::vec2 point);
    static size_t CellAt(glm::vec2 point);

    bool IsBlocked(glm::vec2 point) const { return !IsOnMap(point) || Cells[CellAt(point)] == Blocked; }
    // Whether all of the line is free.
    bool HasLineOfSight(glm::vec2 from, glm::vec2 to) const;

    // A square of cells. One of several cells is free only when none of them has any mark at all: ways keep off those
    // on which one may still stand.
    bool IsFree(int column, int row, int width) const;

private:
    static constexpr uint8_t Blocked = 1;

    std::vector<uint8_t> Cells = std::vector<uint8_t>(Size);
};
