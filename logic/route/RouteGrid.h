#pragma once

#include "logic/route/RouteBlockMap.h"

#include <array>

// Finds the shortest way over square cells, each as wide as some of the block map. A step leads to one of the eight
// cells around, and never past a blocked corner.
class RouteGrid
{
public:
    explicit RouteGrid(int cellWidth);

    void Build(const RouteBlockMap& map);

    // Off the map, too.
    bool IsBlocked(glm::vec2 point) const { return !RouteBlockMap::IsOnMap(point) || Regions[CellAt(point)] == 0; }

    // The middles of the cells from one point to the other, with those where the points are. Empty when there is no
    // way, which is known at once.
    std::vector<glm::vec2> FindPath(glm::vec2 from, glm::vec2 to);

private:
    struct Cell
    {
        uint32_t Search; // the last one that came here: the rest belongs to it
        uint32_t Cost : 24;
        uint32_t Step : 7; // the one that led here
        uint32_t IsDone : 1;
    };

    uint32_t CellAt(glm::vec2 point) const;
    glm::ivec2 PlaceOf(uint32_t cell) const { return {int(cell) % Row, int(cell) / Row}; }
    uint32_t GetOffset(const glm::ivec2& line) const { return uint32_t(line.y * Row + line.x); }
    glm::vec2 MiddleOf(uint32_t cell) const;
    void Search(uint32_t from, uint32_t to);
    void GoOn(uint32_t from, const glm::ivec2& goal);

    const int CellWidth, Side, Row;
    std::vector<uint32_t> Regions; // cells of the same one can be reached from each other; 0 for a blocked one
    std::vector<Cell> Cells;
    uint32_t SearchNumber = 0;
    // Cells to go on from, by the least length of a way through them. It never shrinks on the way, and no step adds 16.
    std::array<std::vector<uint32_t>, 16> Open;
};
