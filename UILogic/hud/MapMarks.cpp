/*
 * Chooses the mark for an object, finds the template that draws it, and writes places and
 * directions for maps.
 */
#include "UILogic/hud/MapMarks.h"

#include "gui/layout/UILoader.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/minimap/MapObjGroupConfig.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/quest/QstManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/object/HVObject.h"

const UITemplate& GetMarkLook(MapMark mark)
{
    constexpr const char* looks[] = {
        "T_MiniMapSelfMetric",   "T_MiniMapProxyPlayerMetric", "T_MiniMapMonsterMetric", "T_MiniMapBossMetric",
        "T_MiniMapNPCMetric",    "T_MiniMapQstMetric",         "T_MiniMapQstedMetric",   "T_MiniMapQstArr",
        "T_MiniMapTeamerMetric", "T_MiniMapTeamLeaderMetric",  "T_MiniMapCamera2Metric", "T_MiniMapObjectMetric",
        "T_MiniMapGoalMetric"};
    // The names stand in the order of MapMark, and the assertion catches a mark added without a
    // look, though not a swapped pair.
    static_assert(std::size(looks) == size_t(MapMark::Count));
    UILoader& templates = UILoader::Instance();
    if (mark == MapMark::Goal && !templates.FindTemplate(looks[size_t(mark)])) // few have a mark for it
    {
        mark = MapMark::Arrow;
    }
    return templates.GetTemplate(looks[size_t(mark)]);
}

MapMark FindMark(const MiniMapObject& object)
{
    // A team mate keeps the team's mark even with a quest.
    if (object.Team != MiniMapObject::Mate::None)
    {
        return object.Team == MiniMapObject::Mate::Leader ? MapMark::Leader : MapMark::Mate;
    }
    switch (object.Quest)
    {
    case QuestMark::Acceptable: return MapMark::Offer;
    case QuestMark::Completable: return MapMark::Answer;
    // The cast needs the values of the object types to agree with those of MapMark.
    default: return MapMark(object.Type);
    }
}

std::u16string WriteCoordinates(const glm::vec2& place)
{
    const glm::vec2 point = MapCoordToAreaMap(place);
    // The fraction is cut off: 7.9 and 42.3 give 007,042.
    return Format(u"%03d,%03d", int32_t(point.x), int32_t(point.y));
}

float GetHeroDirection()
{
    const Player& player = GetMainPlayer();
    // Without a model, the direction of the player object has to do.
    return player.GetModel() ? player.GetModel()->GetDirection() : player.GetDirection();
}
