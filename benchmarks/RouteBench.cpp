/*
 * Times CRouteCalc against a plain breadth-first search on the same map of lakes. CrossLakes first
 * collects 200 pairs of places that the plain search can join, then asks the given function for
 * the way of every pair in each iteration.
 */
#include "benchmarks/Compare.h"
#include "logic/route/CRouteCalc.h"
#include "tests/GameFolder.h"
#include "tests/Lakes.h"

namespace
{
constexpr int Side = 512, Row = Side + 2; // cells of a unit, and a blocked one at each edge

// Finds the cells on the way, and does nothing to straighten it.
class BreadthFirstSearch
{
public:
    explicit BreadthFirstSearch(const std::string& map)
    {
        for (int i = 0; i < Side * Side; ++i)
        {
            // The map has two entries to a unit each way, and a unit is free only if all four are
            // zero. Unit 513 reads entries 2050, 2051, 3074 and 3075 and goes to cell 1030, past
            // the blocked edge.
            const char* cell = &map[size_t(i / Side * 4 * Side + i % Side * 2)];
            IsFree[size_t((i / Side + 1) * Row + i % Side + 1)] =
                !cell[0] && !cell[1] && !cell[2 * Side] && !cell[2 * Side + 1];
        }
    }

    // Empty when there is none.
    const std::vector<uint32_t>& Find(glm::vec2 from, glm::vec2 to)
    {
        const uint32_t first = CellAt(from), last = CellAt(to);
        Way.clear();
        if (IsFree[first] && IsFree[last] && Reach(first, last))
        {
            // Follows the predecessors back, so the way runs from the goal to the start; it is a
            // single cell if both are the same.
            for (uint32_t cell = last; cell != first; cell = Before[cell])
            {
                Way.push_back(cell);
            }
            Way.push_back(first);
        }
        return Way;
    }

private:
    static uint32_t CellAt(glm::vec2 point)
    {
        // The origin is in the middle and rows count against y: (0, 0) is row 257, column 257.
        // Points must lie on the map, as nothing is checked here.
        return uint32_t(Side / 2 + 1 - point.y) * Row + uint32_t(point.x + Side / 2 + 1);
    }

    bool Reach(uint32_t first, uint32_t last)
    {
        // A new number makes all older marks stale, so Seen need not be cleared between searches.
        Seen[first] = ++Search;
        Open[0] = first;
        for (size_t at = 0, end = 1; at != end && Seen[last] != Search; ++at)
        {
            for (const int step : {-1, 1, -Row, Row})
            {
                const uint32_t next = Open[at] + uint32_t(step);
                // The blocked edge cells stop every step that would leave the array. A marked cell
                // is not queued again, so Open cannot overflow.
                if (IsFree[next] && Seen[next] != Search)
                {
                    Seen[next] = Search;
                    Before[next] = Open[at];
                    Open[end++] = next;
                }
            }
        }
        return Seen[last] == Search;
    }

    std::vector<uint8_t> IsFree = std::vector<uint8_t>(Row * Row);
    std::vector<uint32_t> Seen = std::vector<uint32_t>(Row * Row), Before = Seen, Open = Seen, Way;
    uint32_t Search = 0;
};

// People who want to cross a map of 400 round lakes.
template <typename Find>
void CrossLakes(benchmark::State& state, const std::string& map, Find find)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<float> place(-Side / 2, Side / 2);
    BreadthFirstSearch search(map);
    std::vector<std::pair<glm::vec2, glm::vec2>> pairs;
    while (pairs.size() < 200)
    {
        const glm::vec2 from(place(random), place(random)), to(place(random), place(random));
        if (!search.Find(from, to).empty())
        {
            pairs.emplace_back(from, to);
        }
    }
    for (auto _ : state)
    {
        for (const auto& [from, to] : pairs)
        {
            benchmark::DoNotOptimize(find(from, to).data());
        }
    }
}

std::string MakeMap()
{
    std::mt19937 random(1);
    return MakeLakes(random, 400, 24);
}

void CalcRoutes(benchmark::State& state)
{
    const std::string map = MakeMap();
    GameFolder folder;
    folder.Write("Lakes.aq", map);
    CRouteCalc calc;
    calc.LoadBlockMap("Lakes.aq");
    CrossLakes(state, map, [&](glm::vec2 from, glm::vec2 to) { return calc.CalcRoute(from, to); });
}

void SearchBreadthFirst(benchmark::State& state)
{
    const std::string map = MakeMap();
    BreadthFirstSearch search(map);
    // Returning a reference spares the copy of the way that a plain lambda would make.
    CrossLakes(
        state, map, [&](glm::vec2 from, glm::vec2 to) -> auto& { return search.Find(from, to); });
}

const bool Registered = Compare("route", CalcRoutes, SearchBreadthFirst);
}
