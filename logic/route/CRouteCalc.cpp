#include "logic/route/CRouteCalc.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"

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
        LogSys("%s is missing or too short: nobody finds his way", path.c_str());
        return false;
    }
    Ground.Read(*bytes);
    Grid.Build(Ground);
    return true;
}

std::vector<glm::vec2> CRouteCalc::CalcRoute(glm::vec2 from, glm::vec2 to)
{
    if (HasLineOfSight(from, to))
    {
        return {to};
    }
    if (Grid.GetRegion(from) == 0 || Grid.GetRegion(from) != Grid.GetRegion(to))
    {
        return {};
    }
    std::vector<glm::vec2> way = Grid.FindPath(from, to);
    way.front() = from;
    way.back() = to;
    return Straighten(way);
}

std::vector<glm::vec2> CRouteCalc::Straighten(const std::vector<glm::vec2>& way) const
{
    std::vector<glm::vec2> straight;
    for (size_t at = 0; at + 1 < way.size();)
    {
        size_t next = way.size() - 1;
        while (next > at + 1 && !HasLineOfSight(way[at], way[next]))
        {
            --next;
        }
        straight.push_back(way[next]);
        at = next;
    }
    return straight;
}
