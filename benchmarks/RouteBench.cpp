#include "benchmarks/Compare.h"
#include "logic/route/CRouteCalc.h"
#include "tests/GameFolder.h"

#include <algorithm>
#include <random>

namespace
{
constexpr int Side = 512, Row = Side + 2; // in units; the search sees a blocked one at each edge

// A map of 400 round lakes, and people who want to cross it.
class Lakeland
{
public:
    Lakeland()
    {
        std::string cells(RouteBlockMap::Size, '\0');
        std::uniform_real_distribution<float> place(-Side / 2, Side / 2), size(3, 12);
        for (int i = 0; i < 400; ++i)
        {
            const float x = place(Random), z = place(Random);
            Dig(cells, {x, z}, size(Random));
        }
        Folder.Write("Lakeland.aq", cells);
        Calc.LoadBlockMap("Lakeland.aq");
        for (int row = 0; row < Side; ++row)
        {
            for (int column = 0; column < Side; ++column)
            {
                const char* cell = &cells[size_t(row * 4 * Side + column * 2)];
                IsFree[size_t((row + 1) * Row + column + 1)] =
                    !cell[0] && !cell[1] && !cell[2 * Side] && !cell[2 * Side + 1];
            }
        }
        while (Pairs.size() < 200)
        {
            const glm::vec2 from(place(Random), place(Random)), to(place(Random), place(Random));
            if (IsFree[CellAt(from)] && IsFree[CellAt(to)] && !Calc.CalcRoute(from, to).empty())
            {
                Pairs.emplace_back(from, to);
            }
        }
    }

    static size_t CellAt(glm::vec2 point)
    {
        return size_t(Side / 2 + 1 - point.y) * Row + size_t(point.x + Side / 2 + 1);
    }

    std::vector<std::pair<glm::vec2, glm::vec2>> Pairs;
    std::vector<uint8_t> IsFree = std::vector<uint8_t>(Row * Row);
    GameFolder Folder;
    CRouteCalc Calc;

private:
    static void Dig(std::string& cells, glm::vec2 middle, float radius)
    {
        for (int i = 0; i < int(cells.size()); ++i)
        {
            const float x = float(i % (2 * Side)) / 2 - Side / 2 - middle.x;
            const float z = Side / 2 - float(i / (2 * Side)) / 2 - middle.y;
            cells[size_t(i)] |= x * x + z * z < radius * radius;
        }
    }

    std::mt19937 Random{1};
};

void CalcRoutes(benchmark::State& state)
{
    Lakeland land;
    for (auto _ : state)
    {
        for (const auto& [from, to] : land.Pairs)
        {
            benchmark::DoNotOptimize(land.Calc.CalcRoute(from, to));
        }
    }
}

// The cells on the way, found by looking at all that are as near.
void SearchBreadthFirst(benchmark::State& state)
{
    Lakeland land;
    std::vector<uint32_t> seen(land.IsFree.size()), before(seen.size()), open(seen.size()), way;
    uint32_t search = 0;
    for (auto _ : state)
    {
        for (const auto& [from, to] : land.Pairs)
        {
            const auto first = uint32_t(land.CellAt(from)), last = uint32_t(land.CellAt(to));
            ++search;
            seen[first] = search;
            open[0] = first;
            for (size_t at = 0, end = 1; seen[last] != search; ++at)
            {
                for (const int step : {-1, 1, -Row, Row})
                {
                    const uint32_t next = open[at] + uint32_t(step);
                    if (land.IsFree[next] && seen[next] != search)
                    {
                        seen[next] = search;
                        before[next] = open[at];
                        open[end++] = next;
                    }
                }
            }
            way.assign(1, last);
            while (way.back() != first)
            {
                way.push_back(before[way.back()]);
            }
            benchmark::DoNotOptimize(way);
        }
    }
}

const bool Registered = Compare("route", CalcRoutes, SearchBreadthFirst);
}
