#include "logic/route/RouteGrid.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace
{
constexpr int Side = 512;
constexpr int Row = Side + 2; // a blocked cell at each edge spares every look whether a neighbour is on the map
constexpr int32_t StraightCost = 5, DiagonalCost = 7, Weight = 6;

bool IsWorse(const auto& one, const auto& other)
{
    return one.Estimate > other.Estimate;
}
}

RouteGrid::RouteGrid() : Regions(size_t(Row) * Row), Cells(Regions.size())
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
            const int x = column * 2, y = row * 2;
            const bool isFree =
                map.IsPlain(x, y) && map.IsPlain(x + 1, y) && map.IsPlain(x, y + 1) && map.IsPlain(x + 1, y + 1);
            Regions[uint32_t((row + 1) * Row + column + 1)] = isFree ? unknown : 0;
        }
    }
    uint32_t region = 0;
    for (uint32_t cell = 0; cell < Regions.size(); ++cell)
    {
        if (Regions[cell] == unknown)
        {
            Label(cell, ++region);
        }
    }
}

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

uint32_t RouteGrid::CellAt(glm::vec2 point)
{
    const auto place = [](double value) { return uint32_t(std::clamp(value + 1, 0.0, Row - 1.0)); };
    return place(Side / 2 - double(point.y)) * Row + place(double(point.x) + Side / 2);
}

glm::vec2 RouteGrid::MiddleOf(uint32_t cell)
{
    return {float(cell % Row) - 0.5f - Side / 2, Side / 2 + 0.5f - float(cell / Row)};
}

std::vector<glm::vec2> RouteGrid::FindPath(glm::vec2 from, glm::vec2 to)
{
    const uint32_t first = CellAt(from), last = CellAt(to);
    if (first == last)
    {
        return {MiddleOf(first)};
    }
    ++Search;
    Seekers[0].Goal = last;
    Seekers[1].Goal = first;
    Seekers[0].Open.clear();
    Seekers[1].Open.clear();
    Open(0, first, 0, 1);
    Open(1, last, 0, 1);
    while (!Expand(0) && !Expand(1))
    {
    }

    std::vector<glm::vec2> path;
    for (uint32_t cell = Seekers[0].Meeting; cell != 0; cell = Cells[cell].Before)
    {
        path.push_back(MiddleOf(cell));
    }
    std::reverse(path.begin(), path.end());
    for (uint32_t cell = Seekers[1].Meeting; cell != 0; cell = Cells[cell].Before)
    {
        path.push_back(MiddleOf(cell));
    }
    return path;
}

void RouteGrid::Open(uint8_t seeker, uint32_t cell, uint32_t before, int32_t cost)
{
    const int goal = int(Seekers[seeker].Goal), at = int(cell);
    const int distance = std::abs(at % Row - goal % Row) + std::abs(at / Row - goal / Row);
    Cells[cell] = {Search, before, cost, cost + Weight * distance, seeker, true};
    std::vector<Candidate>& open = Seekers[seeker].Open;
    open.push_back({Cells[cell].Estimate, cell});
    std::push_heap(open.begin(), open.end(), IsWorse<Candidate, Candidate>);
}

// Goes on from the most promising cell. True when the two searches have met.
bool RouteGrid::Expand(uint8_t seeker)
{
    std::vector<Candidate>& open = Seekers[seeker].Open;
    std::pop_heap(open.begin(), open.end(), IsWorse<Candidate, Candidate>);
    const uint32_t at = open.back().Cell;
    open.pop_back();
    Cells[at].IsOpen = false;
    for (int step : {Row, 1, -Row, -1})
    {
        if (Visit(seeker, at, at + uint32_t(step), StraightCost))
        {
            return true;
        }
    }
    for (auto [across, along] : {std::pair(1, Row), {1, -Row}, {-1, -Row}, {-1, Row}})
    {
        const uint32_t one = at + uint32_t(along), other = at + uint32_t(across);
        if (Regions[one] != 0 && Regions[other] != 0 && GetEstimate(one) == GetEstimate(other) &&
            Visit(seeker, at, one + uint32_t(across), DiagonalCost))
        {
            return true;
        }
    }
    return false;
}

bool RouteGrid::Visit(uint8_t seeker, uint32_t from, uint32_t to, int32_t step)
{
    if (Regions[to] == 0)
    {
        return false;
    }
    Cell& cell = Cells[to];
    const int32_t cost = Cells[from].Cost + step;
    if (cell.Search != Search)
    {
        Open(seeker, to, from, cost);
    }
    else if (cell.Seeker != seeker)
    {
        Seekers[seeker].Meeting = from;
        Seekers[1 - seeker].Meeting = to;
        return true;
    }
    else if (cell.IsOpen && cell.Cost > cost && cell.Before != 0)
    {
        cell.Before = from;
    }
    return false;
}
