/*
 * Keeps the small map in step with the player: the land picture, the marks of people, and the
 * player's own mark with the camera's view. OnMapLoaded sets the picture, SlowTick rebuilds the
 * marks of the people, and Update moves the land and redraws the two turning marks. ForEachMark
 * decides which objects appear and where, and both drawing and pointing go through it, so a click
 * follows the same rules as the picture. SetUp must come before the rest, as it looks up the
 * widgets and fills the table of marks.
 */
#include "UILogic/hud/MiniMapUI.h"

#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "core/message/TellPlayer.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/minimap/MapObjGroupConfig.h"
#include "logic/trade/MallManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "platform/Text.h"
#include "session/KeepLiveManager.h"
#include "Show/GraphicsManager.h"
#include "UILogic/activity/ActivityPanelUI.h"
#include "UILogic/activity/DoubleExpUI.h"
#include "UILogic/hud/AreaMapUI.h"
#include "UILogic/hud/AutoWayUI.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

using UI::GUIPoint, UI::GUIRect;

namespace
{
constexpr int32_t NorthButton = 900501, NearerButton = 900502, FartherButton = 900503, MallButton = 900504,
                  Delay = 900505, WayButton = 900506, NearButton = 900507, ActivitiesButton = 900508,
                  MapPicture = 900509, TimeButton = 900510, FightButton = 900511, MapButton = 900512,
                  DoubleExpButton = 900513;

constexpr const char* Times[] = {"Time1", "Time2", "Time3", "Time4", "Time5", "Time6"}; // of four hours

// Above names over heads and the like, and below all widgets.
constexpr const char* Queue = "ui_system_second";

glm::vec2 GetPlayerPlace()
{
    return GetMainPlayer().GetGroundPosition();
}

// Clockwise from north.
float GetCameraFacing()
{
    const glm::vec3& look = GraphicsManager::Instance().GetCamera().GetCamera().GetLook();
    // Only the part along the ground counts, so looking up or down does not change the facing.
    return GetFacing({look.x, look.z});
}

void ChangeZoom(float change)
{
    constexpr float least = 0.7f, most = 1.5f;
    MiniMapLogic& logic = MiniMapLogic::Instance();
    // Zoom stays between 0.7 and 1.5: from 1.45, a step of 0.1 ends at 1.5.
    logic.SetZoom(std::clamp(logic.GetZoom() + change, least, most));
}
}

void MiniMapUI::SetUp()
{
    Fasten(*Open("MiniMap.xml", "SmallMapWin"));
    Show();
    Load("Map_Template.xml");
    Map = Find(MapPicture);
    Map->SetCanHover(true);
    Coordinates = Find("CoordinateText");
    TimeOfDay = Find(TimeButton)->GetChild(0);
    SetHints({{NearerButton, "FunctnBtn_MapZoomOut"},
              {FartherButton, "FunctnBtn_MapZoomIn"},
              {MallButton, "FunctnBtn_Mall"},
              {ActivitiesButton, "FunctnBtn_Activity"},
              {DoubleExpButton, "FunctnBtn_DoubleExp"},
              {WayButton, "FunctnBtn_FindRoute"},
              {NearButton, "FunctnBtn_Near"},
              {FightButton, "FunctnBtn_AutoFight"},
              {MapButton, "FunctnBtn_ShowMap"}});
    // The look of each mark is kept by its MapMark value, so drawing needs no template by name.
    for (size_t mark = 0; mark < Marks.size(); ++mark)
    {
        const UITemplate& look = GetMarkLook(MapMark(mark));
        Marks[mark] = {&UI::GUIRenderManager::Instance().LoadTexture(look.Texture), look.GetSource()};
    }
    MapManager::Instance().AddListener(this);
}

void MiniMapUI::OnMapLoaded(const glm::vec3&)
{
    const MapManager& maps = MapManager::Instance();
    const MapConfig* map = maps.FindMapConfig(uint32_t(maps.GetCurMapID()));
    QZ3D::ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline();
    // Without a config, the caption and the picture of the last map stay.
    if (!map)
    {
        return;
    }
    Find("MiniMapCityText")->SetText(map->Caption);
    const std::string folder = ClientConfig::Instance().GetMiniMapPath();
    const std::u16string picture = Utf8ToWide(folder + map->MiniMap);
    // Land is made once, at the first known map that finds a pipeline; later maps only change its
    // picture. Until then it is empty, and Update has to test it.
    if (Land)
    {
        Land->SetTexture(picture);
    }
    else if (pipeline)
    {
        Land.emplace(*pipeline->GetFlushQueue(Queue), picture, Utf8ToWide(folder + "MiniMapCover.dds"));
    }
}

void MiniMapUI::SlowTick()
{
    Coordinates->SetText(WriteCoordinates(GetPlayerPlace()));
    if (const std::optional<tm> now = Clock::LocalTime(TimeTools::GetServerTime()))
    {
        constexpr int hours = 24 / std::size(Times);
        // Six pictures give four hours each: at 13 o'clock, 13 / 4 is 3, which is Time4.
        const UITemplate& look = UILoader::Instance().GetTemplate(Times[now->tm_hour / hours]);
        TimeOfDay->SetTexture(look.Texture);
        TimeOfDay->SetTextureRect(look.GetSource());
    }
    // Until the next tick, nobody walks as far as a pixel.
    People.Clear();
    ForEachMark(
        [this, middle = GetMiddle()](const MiniMapObject&, MapMark mark, GUIPoint point)
        {
            const GUIPoint way = point - middle;
            // Screen y grows downwards, so it is negated for the facing: a way of (0, -50),
            // straight up, becomes (0, 50). The turn is about the mark's own middle, so the arrow
            // stays at its point on the rim.
            People.SetRotation(mark == MapMark::Arrow ? GetFacing({way.X, -way.Y}) : 0, point);
            DrawMark(People, mark, point);
        });
}

void MiniMapUI::Update()
{
    QZ3D::ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline();
    const bool isSeen = Map->IsOnScreen();
    if (Land)
    {
        Land->SetVisible(isSeen);
        ShowLand();
    }
    if (isSeen && pipeline)
    {
        QZ3D::qzOverlayFlushQueue& queue = *pipeline->GetFlushQueue(Queue);
        // People still holds the quads of the last tick, while the views are rebuilt here for a
        // camera that turns in between.
        DrawViews();
        People.Show({}, queue);
        Views.Show({}, queue);
    }
}

GUIPoint MiniMapUI::GetMiddle() const
{
    const GUIRect place = Map->GetRect();
    return {place.Left + place.GetWidth() / 2, place.Top + place.GetHeight() / 2};
}

// A unit is as long in the picture as between two marks.
void MiniMapUI::ShowLand()
{
    const GUIPoint corner = Map->GetRect().GetPosition();
    const glm::vec2 middle = MapCoordToAreaMap(GetPlayerPlace());
    Land->SetPosition({corner.X, corner.Y});
    // The piece of the map picture reaches one radius to each side of the player: with a radius of
    // 70 and a middle of (300, 200), from (230, 130) to (370, 270).
    Land->SetRect({middle - GetRadius(), middle + GetRadius()},
                  MiniMapLogic::Instance().GetZoom() * MiniMapLogic::PointsPerUnit.x);
}

template <typename Call>
void MiniMapUI::ForEachMark(Call call) const
{
    constexpr float rim = 5; // which would cover more than half of a mark
    const MiniMapLogic& logic = MiniMapLogic::Instance();
    const GUIPoint middle = GetMiddle();
    for (const MiniMapObject& object : logic.GetObjects())
    {
        glm::vec2 offset = logic.GetOffset(object.Place);
        const float distance = glm::length(offset), most = GetRadius() - rim;
        MapMark mark = FindMark(object);
        // Somebody who awaits the player stays visible beyond the edge, as an arrow moved to the
        // rim in his direction. With a limit of 65, an offset of (120, 50) has the length 130 and
        // shrinks to (60, 25).
        if (distance > most && mark == MapMark::Answer)
        {
            mark = MapMark::Arrow;
            offset *= most / distance;
        }
        // For an arrow, distance still has the old length, so its mark is tested as well; other
        // marks outside are left out.
        if (distance <= most || mark == MapMark::Arrow)
        {
            call(object, mark, middle + GUIPoint{offset.x, offset.y});
        }
    }
}

void MiniMapUI::DrawViews()
{
    const GUIPoint middle = GetMiddle();
    Views.Clear();
    // Turning about the middle, not about the mark, swings the camera's view around the player.
    Views.SetRotation(GetCameraFacing(), middle);
    // The mark's lower edge lies on the middle before the turn: a height of 40 lifts it by 20.
    const GUIPoint eye = middle - GUIPoint{0, GetSource(MapMark::Camera).GetHeight() / 2}; // it looks from the middle
    DrawMark(Views, MapMark::Camera, eye);
    Views.SetRotation(GetHeroDirection(), middle);
    DrawMark(Views, MapMark::Player, middle, ColorRecord::FromPacked(0xBBFFFFFF));
    Views.SetRotation(0, {});
}

void MiniMapUI::DrawMark(UI::GUICanvas& canvas, MapMark mark, GUIPoint middle, const ColorRecord& colour) const
{
    const auto& [texture, source] = Marks[size_t(mark)];
    const GUIPoint corner = middle - GUIPoint{source.GetWidth() / 2, source.GetHeight() / 2};
    // The quad has the size of its source, so nothing is scaled: 16 by 16 around (200, 100) starts
    // at (192, 92).
    canvas.AddQuad(*texture, source.MovedTo(corner), source, colour, GUIRect::Everywhere());
}

std::optional<MiniMapObject> MiniMapUI::FindObject(GUIPoint point) const
{
    std::optional<MiniMapObject> pointed;
    ForEachMark(
        [&](const MiniMapObject& object, MapMark mark, GUIPoint middle)
        {
            const GUIRect& source = GetSource(mark);
            // Uses the unturned box, so a turned arrow is hit as if it stood straight.
            const GUIPoint offset = point - middle;
            if (std::abs(offset.X) <= source.GetWidth() / 2 && std::abs(offset.Y) <= source.GetHeight() / 2)
            {
                // A later match replaces an earlier one, and the later mark is also drawn last.
                pointed = object;
            }
        });
    return pointed;
}

std::u16string MiniMapUI::DescribePlace(GUIPoint point) const
{
    if (const std::optional<MiniMapObject> object = FindObject(point))
    {
        return *object->Name + u' ' + WriteCoordinates(object->Place);
    }
    const GUIPoint offset = point - GetMiddle();
    const std::optional<glm::vec2> place = MiniMapLogic::Instance().FindPlace({offset.X, offset.Y}, GetRadius());
    // Empty when FindPlace has no place for the point.
    return place ? WriteCoordinates(*place) : u"";
}

bool MiniMapUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Element != Map.Get() || !event.Is(UI::GUINotice::Clicked))
    {
        return false;
    }
    // An arrow on the rim means somebody behind it.
    const std::optional<MiniMapObject> object = FindObject(event.GetPoint());
    // Where LeadTo fails, the click counts as one on the bare map below the mark.
    if (object && ObjectWalk::Instance().LeadTo(object->Place))
    {
        return true;
    }
    const GUIPoint offset = event.GetPoint() - GetMiddle();
    return MiniMapLogic::Instance().WalkToPoint({offset.X, offset.Y}, GetRadius());
}

bool MiniMapUI::OnClick(int32_t id)
{
    constexpr float zoomStep = 0.1f;
    switch (id)
    {
    // Turning back by the present facing brings the camera to 0, which is north.
    case NorthButton: GraphicsManager::Instance().GetCamera().Turn(-GetCameraFacing()); return true;
    case NearerButton: ChangeZoom(zoomStep); return true;
    case FartherButton: ChangeZoom(-zoomStep); return true;
    case MallButton: MallManager::Instance().Toggle(); return true;
    case ActivitiesButton: ActivityPanelUI::Instance().Toggle(); return true;
    case DoubleExpButton: DoubleExpUI::Instance().Toggle(); return true;
    case WayButton:
    case NearButton: AutoWayUI::Instance().Toggle(); return true; // one window has places and people
    case FightButton: AutoFightLogic::Instance().Toggle(); return true;
    case MapButton: AreaMapUI::Instance().Toggle(); return true;
    default: return false;
    }
}

std::u16string MiniMapUI::GetHint(const UI::IGUIElement& element) const
{
    switch (element.GetID())
    {
    case MapPicture: return DescribePlace({float(CurrentFrame.CursorPos.X), float(CurrentFrame.CursorPos.Y)});
    case Delay: return Format(u"%ums", KeepLiveManager::Instance().GetRoundTrip());
    case TimeButton:
        return FillText("ServerTime", {{u"{%ServerTime}", TimeTools::FormatClock(TimeTools::GetServerTime())}});
    default: return LayoutWindow::GetHint(element);
    }
}
