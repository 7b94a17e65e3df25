#include "logic/route/RouteGrid.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <utility>

namespace
{
constexpr int Side = RouteBlockMap::Side / 2;
constexpr int Row = Side + 2; // blocked cells all around spare every look whether a neighbour is on the map

// A diagonal step costs 7, as nearly the root of 2 times 5 as small numbers can say.
constexpr uint32_t StraightCost = 5, DiagonalCost = 7;
struct Step
{
    int Offset;
    uint32_t Cost;
};
constexpr Step AllSteps[] = {{Row, StraightCost},      {1, StraightCost},       {-Row, StraightCost},
                             {-1, StraightCost},       {Row + 1, DiagonalCost}, {-Row + 1, DiagonalCost},
                             {-Row - 1, DiagonalCost}, {Row - 1, DiagonalCost}};

uint32_t CellAt(glm::vec2 point)
{
    const size_t cell = RouteBlockMap::CellAt(point);
    return uint32_t((cell / RouteBlockMap::Side / 2 + 1) * Row + cell % RouteBlockMap::Side / 2 + 1);
}

glm::vec2 MiddleOf(uint32_t cell)
{
    return {float(cell % Row) - 0.5f - Side / 2, Side / 2 + 0.5f - float(cell / Row)};
}

// What the way would cost if nothing were blocked.
uint32_t GetLeastCost(uint32_t from, uint32_t to)
{
    const uint32_t across = uint32_t(std::abs(int(from % Row) - int(to % Row)));
    const uint32_t along = uint32_t(std::abs(int(from / Row) - int(to / Row)));
    return StraightCost * std::max(across, along) + (DiagonalCost - StraightCost) * std::min(across, along);
}
}

RouteGrid::RouteGrid() : Regions(size_t(Row) * Row), Steps(Regions.size()), Cells(Regions.size())
{
    Build(RouteBlockMap());
}

void RouteGrid::Build(const RouteBlockMap& map)
{
    constexpr uint32_t unknown = UINT32_MAX;
    for (int row = 0; row < Side; ++row)
    {
        for (int column = 0; column < Side; ++column)
        {
            const bool isBlocked = map.HasMark(2 * column, 2 * row) || map.HasMark(2 * column + 1, 2 * row) ||
                                   map.HasMark(2 * column, 2 * row + 1) || map.HasMark(2 * column + 1, 2 * row + 1);
            Regions[uint32_t((row + 1) * Row + column + 1)] = isBlocked ? 0 : unknown;
        }
    }
    uint32_t region = 0;
    for (uint32_t cell = 0; cell < Regions.size(); ++cell)
    {
        if (Regions[cell] == unknown)
        {
            Label(cell, ++region);
        }
        if (Regions[cell] != 0)
        {
            FindSteps(cell);
        }
    }
}

// All cells that can be reached from this one.
void RouteGrid::Label(uint32_t cell, uint32_t region)
{
    const uint32_t unknown = std::exchange(Regions[cell], region);
    std::vector<uint32_t> found{cell};
    while (!found.empty())
    {
        const uint32_t at = found.back();
        found.pop_back();
        for (int step : {-1, 1, -Row, Row})
        {
            const uint32_t next = at + uint32_t(step);
            if (Regions[next] == unknown)
            {
                Regions[next] = region;
                found.push_back(next);
            }
        }
    }
}

void RouteGrid::FindSteps(uint32_t cell)
{
    const auto isFree = [&](int offset) { return Regions[cell + uint32_t(offset)] != 0; };
    uint32_t steps = 0;
    for (uint32_t i = 0; i < 4; ++i)
    {
        const int one = AllSteps[i].Offset, other = AllSteps[(i + 1) % 4].Offset;
        steps |= uint32_t(isFree(one)) << i;
        steps |= uint32_t(isFree(one) && isFree(other) && isFree(one + other)) << (i + 4);
    }
    Steps[cell] = uint8_t(steps);
}

uint32_t RouteGrid::GetRegion(glm::vec2 point) const
{
    return RouteBlockMap::IsOnMap(point) ? Regions[CellAt(point)] : 0;
}

std::vector<glm::vec2> RouteGrid::FindPath(glm::vec2 from, glm::vec2 to)
{
    uint32_t cell = CellAt(from);
    const uint32_t last = CellAt(to);
    Search(last, cell); // so that the way back is the way to walk
    std::vector<glm::vec2> path{MiddleOf(cell)};
    while (cell != last)
    {
        cell -= uint32_t(AllSteps[Cells[cell].Step].Offset);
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
    Cells[from] = {SearchNumber, 0, 0};
    uint32_t length = GetLeastCost(from, to);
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
            if (Cells[cell].Cost + GetLeastCost(cell, to) == length) // else a shorter way led there meanwhile
            {
                GoOn(cell, to);
            }
        }
    }
}

void RouteGrid::GoOn(uint32_t from, uint32_t to)
{
    for (uint32_t steps = Steps[from]; steps != 0; steps &= steps - 1)
    {
        const uint32_t step = uint32_t(std::countr_zero(steps));
        const uint32_t next = from + uint32_t(AllSteps[step].Offset);
        const uint32_t cost = Cells[from].Cost + AllSteps[step].Cost;
        Cell& cell = Cells[next];
        if (cell.Search != SearchNumber || cost < cell.Cost)
        {
            cell = {SearchNumber, cost, step};
            Open[(cost + GetLeastCost(next, to)) % Open.size()].push_back(next);
        }
    }
}
