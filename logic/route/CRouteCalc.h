#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/route/RouteBlockMap.h"
#include "logic/route/RouteGrid.h"
#include "logic/route/RouteTable.h"

// Answers everybody who wants to walk: where the ground is blocked, which way leads to a point of this map, and which
// maps lie on the way to another one. Points are {x, z} in world units; the map covers -256 to 256 on both axes.
class CRouteCalc final : public Singleton<CRouteCalc>
{
public:
    CRouteCalc();

    // The block map of a scene, "./Mod/Scene/NAME/NAME.aq". False, with a log line and the map before still in force,
    // when it is missing or too short.
    bool LoadBlockMap(const std::string& path);

    // Whoever stands there would stand in a wall or off the map.
    bool IsBlocked(glm::vec2 point) const { return Ground.IsBlocked(point); }
    // Whether one can walk straight from one point to the other.
    bool HasLineOfSight(glm::vec2 from, glm::vec2 to) const { return Ground.HasLineOfSight(from, to); }

    // The points to walk to one after the other, each in a straight line; the last one is the goal, or the nearest free
    // point when that is blocked. Empty when there is no way.
    std::vector<glm::vec2> CalcRoute(glm::vec2 from, glm::vec2 to);

    // The links to follow from one map to another, none for the same map. Nothing when they are not connected.
    std::optional<std::vector<RouteLink>> FindMapChain(uint32_t from, uint32_t to) const
    {
        return Table.FindChain(from, to);
    }

private:
    std::vector<glm::vec2> Straighten(const std::vector<glm::vec2>& way) const;

    RouteBlockMap Ground;
    RouteGrid Grid;
    RouteTable Table;
};
