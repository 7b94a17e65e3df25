#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/route/RouteBlockMap.h"
#include "logic/route/RouteGrid.h"
#include "logic/route/RouteTable.h"

#include <string>

// Answers everybody who wants to walk: where the ground is blocked, which way leads to a point of this map, and which
// maps lie on the way to another one. Points are {x, z} in world units; the map covers -256 to 256 on both axes.
class CRouteCalc final : public Singleton<CRouteCalc>
{
public:
    CRouteCalc();

    // The block map of a scene, "./Mod/Scene/NAME/NAME.aq". False, with a log line and the map before still in force,
    // when it is missing or too short.
    bool LoadBlockMap(const std::string& path);

    // In a wall, in water or off the map.
    bool IsBlocked(glm::vec2 point) const { return Ground.IsBlocked(point); }
    // Whether one can walk straight from one point to the other.
    bool HasLineOfSight(glm::vec2 from, glm::vec2 to) const { return Ground.HasLineOfSight(from, to); }

    // The points to walk to one after the other, each in a straight line. The last one is the goal or, when that lies
    // in a wall, the nearest free point. Empty when there is no way. Who stands in a wall himself gets out of it when
    // it is thin.
    std::vector<glm::vec2> CalcRoute(glm::vec2 from, glm::vec2 to);

    // The links to follow from one map to another, none for the same map. Nothing when they are not connected.
    std::optional<std::vector<RouteLink>> FindMapChain(uint32_t from, uint32_t to) const
    {
        return Table.FindChain(from, to);
    }

    std::span<const RouteLink> GetMapLinks(uint32_t map) const { return Table.GetLinks(map); }

private:
    glm::vec2 FindNearestFree(glm::vec2 point, glm::vec2 towards, int farthest) const;
    std::vector<glm::vec2> Pull(const std::vector<glm::vec2>& way) const;

    RouteBlockMap Ground;
    RouteGrid Grid{2}; // leads over ground that is a unit wide
    RouteGrid Gaps{1}; // where there is no such way
    RouteTable Table;
};
