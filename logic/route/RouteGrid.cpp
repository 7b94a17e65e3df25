#include "logic/route/RouteGrid.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace
{
// A diagonal step costs 7, which is nearly the root of 2 times 5.
constexpr uint32_t StraightCost = 5, DiagonalCost = 7;
struct Step
{
    glm::ivec2 Line;
    uint32_t Cost;
};
constexpr Step AllSteps[] = {{{0, 1}, StraightCost},   {{1, 0}, StraightCost}, {{0, -1}, StraightCost},
                             {{-1, 0}, StraightCost},  {{1, 1}, DiagonalCost}, {{1, -1}, DiagonalCost},
                             {{-1, -1}, DiagonalCost}, {{-1, 1}, DiagonalCost}};

// What a way costs when nothing is blocked.
uint32_t GetLeastCost(const glm::ivec2& line)
{
    const auto across = uint32_t(std::abs(line.x)), along = uint32_t(std::abs(line.y));
    return StraightCost * std::max(across, along) + (DiagonalCost - StraightCost) * std::min(across, along);
}

// The region of a free cell beside two others, which it joins. Either of them may be blocked.
uint32_t Join(std::vector<uint32_t>& joined, uint32_t one, uint32_t other)
{
    for (uint32_t* region : {&one, &other})
    {
        while (*region != joined[*region])
        {
            *region = joined[*region] = joined[joined[*region]]; // the next one has half the way
        }
    }
    const auto [first, last] = std::minmax({one, other});
    if (last == 0)
    {
        joined.push_back(uint32_t(joined.size()));
        return joined.back();
    }
    if (first != 0)
    {
        joined[last] = first;
    }
    return last;
}
}

// Blocked cells all around spare every look whether a neighbour is on the map.
RouteGrid::RouteGrid(int cellWidth)
    : CellWidth(cellWidth), Side(RouteBlockMap::Side / cellWidth), Row(Side + 2), Regions(size_t(Row * Row)),
      Cells(Regions.size())
{
}

void RouteGrid::Build(const RouteBlockMap& map)
{
    std::vector<uint32_t> joined{0}; // for each region an earlier one that it turned out to belong to, or itself
    for (int row = 0; row < Side; ++row)
    {
        for (int column = 0; column < Side; ++column)
        {
            const auto cell = size_t((row + 1) * Row + column + 1);
            const bool isFree = map.IsFree(column * CellWidth, row * CellWidth, CellWidth);
            Regions[cell] = isFree ? Join(joined, Regions[cell - 1], Regions[cell - size_t(Row)]) : 0;
        }
    }
    for (uint32_t& region : joined)
    {
        region = joined[region];
    }
    for (uint32_t& region : Regions)
    {
        region = joined[region];
    }
}

uint32_t RouteGrid::CellAt(glm::vec2 point) const
{
    const auto cell = int(RouteBlockMap::CellAt(point));
    return uint32_t((cell / RouteBlockMap::Side / CellWidth + 1) * Row + cell % RouteBlockMap::Side / CellWidth + 1);
}

glm::vec2 RouteGrid::MiddleOf(uint32_t cell) const
{
    const glm::vec2 place = glm::vec2(PlaceOf(cell)) - 0.5f - float(Side) / 2;
    return glm::vec2(place.x, -place.y) * (float(CellWidth) / 2);
}

std::vector<glm::vec2> RouteGrid::FindPath(glm::vec2 from, glm::vec2 to)
{
    if (IsBlocked(from) || IsBlocked(to) || Regions[CellAt(from)] != Regions[CellAt(to)])
    {
        return {};
    }
    uint32_t cell = CellAt(from);
    const uint32_t last = CellAt(to);
    Search(last, cell); // so that the way back is the way to walk
    std::vector<glm::vec2> path{MiddleOf(cell)};
    while (cell != last)
    {
        cell -= GetOffset(AllSteps[Cells[cell].Step].Line);
        path.push_back(MiddleOf(cell));
    }
    return path;
}

void RouteGrid::Search(uint32_t from, uint32_t to)
{
    ++SearchNumber;
    for (std::vector<uint32_t>& cells : Open)
    {
        cells.clear();
    }
    const glm::ivec2 goal = PlaceOf(to);
    uint32_t length = GetLeastCost(PlaceOf(from) - goal);
    Cells[from] = {SearchNumber, 0, 0, false};
    Open[length % Open.size()].push_back(from);
    for (;; ++length)
    {
        std::vector<uint32_t>& cells = Open[length % Open.size()];
        while (!cells.empty())
        {
            const uint32_t cell = cells.back();
            cells.pop_back();
            if (cell == to)
            {
                return;
            }
            if (!Cells[cell].IsDone) // it is there a second time when a shorter way to it was found
            {
                Cells[cell].IsDone = true;
                GoOn(cell, goal);
            }
        }
    }
}

void RouteGrid::GoOn(uint32_t from, const glm::ivec2& goal)
{
    const glm::ivec2 left = PlaceOf(from) - goal;
    const auto isFree = [&](const glm::ivec2& line) { return Regions[from + GetOffset(line)] != 0; };
    for (uint32_t i = 0; i < std::size(AllSteps); ++i)
    {
        const auto& [step, stepCost] = AllSteps[i];
        if (!isFree(step) || !isFree({step.x, 0}) || !isFree({0, step.y}))
        {
            continue;
        }
        const uint32_t next = from + GetOffset(step), cost = Cells[from].Cost + stepCost;
        Cell& cell = Cells[next];
        if (cell.Search != SearchNumber || cost < cell.Cost)
        {
            cell = {SearchNumber, cost, i, false};
            Open[(cost + GetLeastCost(left + step)) % Open.size()].push_back(next);
        }
    }
}
