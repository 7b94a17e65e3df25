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
    Gaps.Build(Ground);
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
    constexpr int anywhere = RouteBlockMap::Side / 2;
    const glm::vec2 start = IsBlocked(from) ? FindNearestFree(from, to, 1) : from;
    for (const glm::vec2& goal : {to, FindNearestFree(to, from, anywhere)})
    {
        for (RouteGrid* grid : {&Grid, &Gaps})
        {
            std::vector<glm::vec2> way = grid->FindPath(start, goal);
            if (!way.empty())
            {
                way.insert(way.begin(), from);
                way.push_back(goal);
                way = Pull(Divide(Pull(way)));
                way.erase(way.begin());
                return way;
            }
        }
    }
    return {};
}

// In whole units from the point. The first square around it that has free places decides, and there the place nearest
// to where somebody comes from or wants to go: he does not walk round a wall to its other side.
glm::vec2 CRouteCalc::FindNearestFree(glm::vec2 point, glm::vec2 towards, int farthest) const
{
    std::optional<glm::vec2> nearest;
    for (int distance = 0; distance <= farthest && !nearest; ++distance)
    {
        for (int x = -distance; x <= distance; ++x)
        {
            const int step = std::abs(x) == distance ? 1 : 2 * distance;
            for (int z = -distance; z <= distance; z += step)
            {
                const glm::vec2 place = point + glm::vec2(x, z);
                if (!Grid.IsBlocked(place) &&
                    (!nearest || glm::distance(place, towards) < glm::distance(*nearest, towards)))
                {
                    nearest = place;
                }
            }
        }
    }
    return nearest.value_or(point);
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
