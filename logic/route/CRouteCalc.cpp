#include "logic/route/CRouteCalc.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
// The same way with a point at every unit.
std::vector<glm::vec2> Divide(const std::vector<glm::vec2>& way)
{
    std::vector<glm::vec2> points{way.front()};
    for (size_t i = 1; i < way.size(); ++i)
    {
        const glm::vec2 leg = way[i] - way[i - 1];
        const float count = std::floor(glm::length(leg));
        for (float part = 1; part < count; ++part)
        {
            points.push_back(way[i - 1] + leg * (part / count));
        }
        points.push_back(way[i]);
    }
    return points;
}
}

CRouteCalc::CRouteCalc()
{
    constexpr char file[] = "./Mod/Scene/map.rtp";
    const std::optional<std::vector<std::byte>> bytes = Files::Read(file);
    if (!bytes || !Table.Read(*bytes))
    {
        LogSys("%s is missing or damaged: not every map can be walked to", file);
    }
}

bool CRouteCalc::LoadBlockMap(const std::string& path)
{
    const std::optional<std::vector<std::byte>> bytes = Files::Read(path);
    if (!bytes || bytes->size() < RouteBlockMap::Size)
    {
        LogSys("%s is missing or too short: walls are where they were on the map before", path.c_str());
        return false;
    }
    Ground.Read(*bytes);
    Grid.Build(Ground);
    return true;
}

std::vector<glm::vec2> CRouteCalc::CalcRoute(glm::vec2 from, glm::vec2 to)
{
    if (!RouteBlockMap::IsOnMap(from) || !RouteBlockMap::IsOnMap(to))
    {
        return {};
    }
    if (HasLineOfSight(from, to))
    {
        return {to};
    }
    std::vector<Exit> ends;
    if (!IsBlocked(to))
    {
        ends = FindExits(to);
    }
    if (ends.empty())
    {
        ends = FindExits(FindNearestFree(to, from));
    }
    for (const Exit& start : FindExits(from))
    {
        for (const Exit& end : ends)
        {
            if (start.Region == end.Region)
            {
                std::vector<glm::vec2> way(start.Way.rbegin(), start.Way.rend());
                const std::vector<glm::vec2> path = Grid.FindPath(start.Way.front(), end.Way.front());
                way.insert(way.end(), path.begin(), path.end());
                way.insert(way.end(), end.Way.begin(), end.Way.end());
                way = Pull(Divide(Pull(way)));
                way.erase(way.begin());
                return way;
            }
        }
    }
    return {};
}

// A free point beside a wall may lie in a blocked cell of the grid. From there the way goes on over free cells of the
// block map, to each region that can be reached so. Who stands in a wall gets out when it is a unit thick at most.
std::vector<CRouteCalc::Exit> CRouteCalc::FindExits(glm::vec2 point)
{
    struct Reached
    {
        glm::vec2 Point;
        size_t Before;
    };
    const float thickness = IsBlocked(point) ? 1.5f : 0.0f;
    std::vector<Exit> exits;
    std::vector<Reached> reached{{point, 0}};
    Seen[RouteBlockMap::CellAt(point)] = true;
    for (size_t at = 0; at < reached.size(); ++at)
    {
        const glm::vec2 here = reached[at].Point;
        if (const uint32_t region = Grid.GetRegion(here))
        {
            if (std::none_of(exits.begin(), exits.end(), [&](const Exit& exit) { return exit.Region == region; }))
            {
                exits.push_back({region, {here}});
                for (size_t back = at; back != 0;)
                {
                    back = reached[back].Before;
                    exits.back().Way.push_back(reached[back].Point);
                }
            }
            continue;
        }
        for (const glm::vec2 step : {glm::vec2(0.5f, 0), {-0.5f, 0}, {0, 0.5f}, {0, -0.5f}})
        {
            const glm::vec2 next = here + step;
            if (RouteBlockMap::IsOnMap(next) && !Seen[RouteBlockMap::CellAt(next)] &&
                (!IsBlocked(next) || glm::distance(point, next) < thickness))
            {
                Seen[RouteBlockMap::CellAt(next)] = true;
                reached.push_back({next, at});
            }
        }
    }
    for (const Reached& one : reached)
    {
        Seen[RouteBlockMap::CellAt(one.Point)] = false;
    }
    return exits;
}

// The first square around the point that has free ones decides, and there the one nearest to the walker.
glm::vec2 CRouteCalc::FindNearestFree(glm::vec2 blocked, glm::vec2 walker) const
{
    std::optional<glm::vec2> nearest;
    for (int radius = 1; radius < 512 && !nearest; ++radius)
    {
        for (int x = -radius; x <= radius; ++x)
        {
            for (int z = -radius; z <= radius; z += std::abs(x) == radius ? 1 : 2 * radius)
            {
                const glm::vec2 point = blocked + glm::vec2(x, z);
                if (Grid.GetRegion(point) != 0 &&
                    (!nearest || glm::distance(point, walker) < glm::distance(*nearest, walker)))
                {
                    nearest = point;
                }
            }
        }
    }
    return nearest.value_or(blocked);
}

// Leaves out points as long as one sees the next. The way comes back turned round: the second time it is pulled from
// its other end.
std::vector<glm::vec2> CRouteCalc::Pull(const std::vector<glm::vec2>& way) const
{
    std::vector<glm::vec2> pulled{way.back()};
    for (size_t at = way.size() - 1; at != 0;)
    {
        size_t seen = at - 1, step = 1;
        while (step <= seen && HasLineOfSight(way[at], way[seen - step]))
        {
            seen -= step;
            step *= 2;
        }
        while ((step /= 2) != 0)
        {
            if (step <= seen && HasLineOfSight(way[at], way[seen - step]))
            {
                seen -= step;
            }
        }
        at = seen;
        pulled.push_back(way[at]);
    }
    return pulled;
}
