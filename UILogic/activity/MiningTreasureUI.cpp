/*
 * Leads the player through the use of one treasure map, from the script that hands over its slot
 * to the digging and its result. The map is remembered by its Guid and looked up in the normal bag
 * each time it is needed, so no stale slot is used when things move. A refresh closes the window
 * once the map cannot be found or read.
 */
#include "UILogic/activity/MiningTreasureUI.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "logic/world/control/ObjectWalk.h"
#include "UILogic/cell/ThingCell.h"

constexpr int32_t WindowId = 363200, MapCell = 363201, PlaceText = 363202, DigButton = 363203;
constexpr char Unknown[] = "TreasureMap_Tip_UnkownErr"; // why he cannot dig

void MiningTreasureUI::SetUp()
{
    Open("MiningTreasureUI.xml", WindowId);
    Cells.Add(Find(MapCell));
    LostTreasuryMng::Instance().AddListener(this);
    ThingContainers::Instance().AddListener(this);
    LuaSystem::Instance().Bind("Activity.UseTreasuryMap",
                               [](uint8_t container, int32_t slot) {
                                   Instance().UseMap({ContainerType(container), slot});
                               });
}

// The thing is checked before it replaces the map in use, so a wrong slot leaves the window and
// its map as they were.
void MiningTreasureUI::UseMap(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    if (!thing || !TreasureMap::Read(*thing))
    {
        TellPlayer("MT_NoMap");
        return;
    }
    Map = thing->GetHead().Guid;
    RefreshLater();
    Show();
}

// Goes through the whole bag; without a match the place stays as it was made, and the callers get
// no thing from it.
ThingPlace MiningTreasureUI::FindMap() const
{
    ThingPlace found;
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing([&](const ThingPlace& place, const Thing& thing)
                      { found = thing.GetHead().Guid == Map ? place : found; });
    return found;
}

void MiningTreasureUI::Refresh()
{
    const Thing* thing = FindThing(FindMap());
    const std::optional<TreasureMap> map = thing ? TreasureMap::Read(*thing) : std::nullopt;
    if (!map)
    {
        Hide(); // he has dug, or put it elsewhere
        return;
    }
    Find(PlaceText)->SetText(u"|cff8fd0f5" + map->Words);
    // A locked map can be looked at but not dug with; a change of the lock brings a refresh.
    Find(DigButton)->SetEnable(!thing->IsLocked());
    Cells.RefreshAll();
}

CellView MiningTreasureUI::GetCell(int32_t) const
{
    return ShowThing(FindThing(FindMap()));
}

bool MiningTreasureUI::OnClick(int32_t id)
{
    if (id != DigButton)
    {
        return false;
    }
    // Only refusals known on this side are told at once. After Sent the outcome comes through
    // OnDigResult().
    switch (LostTreasuryMng::Instance().RequestDig(FindMap()))
    {
    case LostTreasuryMng::Result::Sent: break;
    case LostTreasuryMng::Result::NoTool: TellPlayer("MT_NoTool"); break;
    case LostTreasuryMng::Result::BagFull: TellPlayer("NBagFull"); break;
    case LostTreasuryMng::Result::Busy: TellPlayer(Unknown); break;
    case LostTreasuryMng::Result::NoMap: TellPlayer("MT_NoMap"); break;
    }
    return true;
}

// A click in the words of the place leads there, if the map is still in the bag. It counts as
// handled either way, while other events go to the cell.
bool MiningTreasureUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (!event.Is(UI::GUINotice::TextClicked) || event.Element->GetID() != PlaceText)
    {
        return Cells.OnEvent(event);
    }
    const Thing* thing = FindThing(FindMap());
    if (const std::optional<TreasureMap> map = thing ? TreasureMap::Read(*thing) : std::nullopt)
    {
        ObjectWalk::Instance().LeadTo(map->Place, int32_t(map->Map));
    }
    return true;
}

// Only two of the reasons are the same on all servers. Behind the last one nothing is to be said: what he has found is
// in his bag.
void MiningTreasureUI::OnDigResult(uint8_t result)
{
    constexpr uint8_t wrongPlace = 1, lastReason = 6;
    // 0 gives the unknown error, 1 the wrong place, and 2 to 6 share one message. From 7 on
    // nothing is said.
    if (result <= lastReason)
    {
        TellPlayer(result == 0 ? Unknown : result == wrongPlace ? "TreasureMap_Tip_WrongPos" : "MT_Over");
    }
}
