#pragma once

#include "logic/route/RouteBlockMap.h"

#include <array>

// Finds a way over cells of one unit, from the middle of one to the middle of the next. A cell is free when all four
// cells of the block map in it are.
class RouteGrid
{
public:
    RouteGrid();

    void Build(const RouteBlockMap& map);

    // Each free point belongs to one region, and a way leads from each point of it to each other. 0 for a blocked one.
    uint32_t GetRegion(glm::vec2 point) const { return Regions[CellAt(point)]; }

    // The middles of the cells on the way between two points of the same region, with those of the points themselves.
    std::vector<glm::vec2> FindPath(glm::vec2 from, glm::vec2 to);

private:
    struct Cell
    {
        uint32_t Search; // the last one that came here: the rest belongs to that
        uint32_t Before;
        int32_t Cost, Estimate;
        uint8_t Seeker;
        bool IsOpen;
    };
    struct Candidate
    {
        int32_t Estimate;
        uint32_t Cell;
    };
    // The search runs from both ends at once.
    struct Seeker
    {
        uint32_t Goal;
        uint32_t Meeting;            // its own last cell once they have met
        std::vector<Candidate> Open; // a heap
    };

    static uint32_t CellAt(glm::vec2 point);
    static glm::vec2 MiddleOf(uint32_t cell);
    void Label(uint32_t cell, uint32_t region);
    void Open(uint8_t seeker, uint32_t cell, uint32_t before, int32_t cost);
    bool Expand(uint8_t seeker);
    bool Visit(uint8_t seeker, uint32_t from, uint32_t to, int32_t step);
    int32_t GetEstimate(uint32_t cell) const { return Cells[cell].Search == Search ? Cells[cell].Estimate : 0; }

    std::vector<uint32_t> Regions;
    std::vector<Cell> Cells;
    std::array<Seeker, 2> Seekers;
    uint32_t Search = 0;
};
