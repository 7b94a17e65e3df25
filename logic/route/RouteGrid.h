#pragma once

#include "logic/route/RouteBlockMap.h"

#include <array>

// Finds the shortest way over cells of one unit. A cell is free when the block map has no mark in it. A step leads to
// one of the eight cells around, and never past a blocked corner.
class RouteGrid
{
public:
    RouteGrid();

    void Build(const RouteBlockMap& map);

    // The cells of a region can be reached from each other, and no others can. 0 for a blocked one and off the map.
    uint32_t GetRegion(glm::vec2 point) const;

    // The middles of the cells from one point to the other, with those where the points are. Both are in one region.
    std::vector<glm::vec2> FindPath(glm::vec2 from, glm::vec2 to);

private:
    struct Cell
    {
        uint32_t Search; // the last one that came here: the rest belongs to it
        uint32_t Cost : 24;
        uint32_t Step : 8; // the one that led here
    };

    void Label(uint32_t cell, uint32_t region);
    void FindSteps(uint32_t cell);
    void Search(uint32_t from, uint32_t to);
    void GoOn(uint32_t from, uint32_t to);

    std::vector<uint32_t> Regions;
    std::vector<uint8_t> Steps; // that lead out of each cell, a bit for each
    std::vector<Cell> Cells;
    uint32_t SearchNumber = 0;
    // Cells to go on from, by the least length of a way through them. It never shrinks on the way, and no step adds 16.
    std::array<std::vector<uint32_t>, 16> Open;
};
