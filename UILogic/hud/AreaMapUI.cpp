/*
 * Shows the map of one land in a window, with a list to choose the land from, and converts between
 * points of the picture and places in the world. ShowOwnLand fills the list and picks the current
 * map; ShowLand sets Land and Reach, on which the signs and both conversions depend. SlowTick
 * collects the signs with FindSigns and puts them on widgets that it uses again. Hints and clicks
 * go through FindSignAt, which collects the signs afresh and needs no widgets.
 */
#include "UILogic/hud/AreaMapUI.h"

#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/layout/UILoader.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/minimap/MapObjGroupConfig.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/tooltip/ShowIcon.h"
#include "UILogic/window/ListRow.h"

#include <algorithm>
#include <glm/geometric.hpp>

using UI::GUIPoint, UI::GUIRect;

namespace
{
constexpr int32_t WindowId = 900600, LandList = 900602, AboutText = 900603, LandPicture = 900604, MarkArea = 900605,
                  MapButton = 900606, FirstMeaning = 900610; // of a mark each

GUIPoint GetPointer()
{
    return {float(CurrentFrame.CursorPos.X), float(CurrentFrame.CursorPos.Y)};
}
}

void AreaMapUI::SetUp()
{
    Open("AreaMapUI.xml", WindowId);
    Load("Map_Template.xml");
    for (int32_t mark = 0; mark < int32_t(MapMark::Count); ++mark)
    {
        // The legend: a mark is centred in the place that the layout gives its widget. A mark
        // without such a widget is passed over.
        if (UI::IGUIElement* meaning = GetWindow()->FindChildByID(FirstMeaning + mark))
        {
            const GUIRect place = meaning->GetLocalRect();
            ShowMark(*meaning, MapMark(mark), {(place.Left + place.Right) / 2, (place.Top + place.Bottom) / 2});
        }
    }
    Lands = Find<UI::GUIListBox>(LandList);
    Map = Find(MapButton);
    for (const char* function : {"UIShow.ShowAreaMap", "UIShow.ShowWorldMap"})
    {
        LuaSystem::Instance().Bind(function, [] { Instance().Toggle(); });
    }
    MapManager::Instance().AddListener(this);
}

bool AreaMapUI::IsOwnLand() const
{
    // Only on the land where the player is can others, his goal and himself be shown.
    return int32_t(Land) == MapManager::Instance().GetCurMapID();
}

void AreaMapUI::ShowOwnLand()
{
    const auto own = uint32_t(MapManager::Instance().GetCurMapID());
    // The list is built anew each time, because the row that says where the player is changes with
    // the map.
    Lands->ClearItem();
    for (const auto& [map, places] : MapObjGroupConfig::Instance().GetMaps())
    {
        AddLand(map);
    }
    if (Lands->FindRow(int32_t(own)) < 0) // it has no places with names
    {
        AddLand(own);
    }
    Lands->ActiveList(Lands->FindRow(int32_t(own)));
    ShowLand(own);
}

void AreaMapUI::AddLand(uint32_t map)
{
    if (const MapConfig* config = MapManager::Instance().FindMapConfig(map))
    {
        const bool isHere = int32_t(map) == MapManager::Instance().GetCurMapID();
        const std::u16string here = isHere ? GetMessageText("AreaMap_Here") : u"";
        // The row carries the map's number as its id; FindRow looks for it, and OnWidgetEvent
        // reads it back when the row is clicked. A map without a configuration gets no row.
        AddRow(*Lands, "T_ChatHistoryFont", {{config->Caption, 6, 70}, {here, 72, 148}}, int32_t(map));
    }
}

void AreaMapUI::ShowLand(uint32_t map)
{
    // An unknown map leaves the land shown before as it is.
    const MapConfig* config = MapManager::Instance().FindMapConfig(map);
    if (!config)
    {
        return;
    }
    Land = map;
    // At least 1, as GetPixelsPerUnit divides by it.
    Reach = std::max(config->MapReach, 1.0f);
    GetWindow()->SetText(config->Caption);
    Find(LandPicture)->SetTexture(ClientConfig::Instance().GetMiniMapPath() + config->MapTexture);
    const std::u16string* about = MapObjGroupConfig::Instance().FindMapText(map);
    Find(AboutText)->SetText(about ? *about : u"");
}

std::vector<AreaMapUI::Sign> AreaMapUI::FindSigns() const
{
    // Later signs lie over earlier ones: first the named places, then those who are near, the
    // goal, and the player on top. The texts are views into what others own, so the result is for
    // use at once and not for keeping.
    std::vector<Sign> signs;
    if (const MapObjGroupConfig::Groups* groups = MapObjGroupConfig::Instance().FindMapGroups(Land))
    {
        for (const auto& [id, group] : *groups)
        {
            for (const MapObj& place : group.Objects)
            {
                signs.push_back({MapMark::Place, place.Place, place.Name, place.Description});
            }
        }
    }
    if (!IsOwnLand())
    {
        return signs;
    }
    for (const MiniMapObject& object : MiniMapLogic::Instance().GetObjects())
    {
        // An NPC who stands less than 1 unit from a named place takes over its description for his
        // own hint.
        const auto isHis = [&](const Sign& sign)
        {
            return object.Type == GameObjectType::NPC && sign.Mark == MapMark::Place &&
                   glm::distance(sign.Place, object.Place) < 1;
        };
        const auto place = std::ranges::find_if(signs, isHis);
        // The description is taken out before push_back, which may move the signs and make the
        // iterator invalid.
        const std::u16string_view about = place == signs.end() ? u"" : place->About;
        signs.push_back({FindMark(object), object.Place, *object.Name, about});
    }
    if (const std::optional<glm::vec2> goal = ObjectWalk::Instance().GetGoal())
    {
        // It has no name, and so FindSignAt passes it over.
        signs.push_back({MapMark::Goal, *goal, {}});
    }
    signs.push_back({MapMark::Player, GetMainPlayer().GetGroundPosition(), GetMainPlayer().GetName()});
    return signs;
}

float AreaMapUI::GetPixelsPerUnit() const
{
    // The picture is 2 * Reach units wide, from -Reach to Reach: 500 pixels with a Reach of 1000
    // make 0.25 pixels per unit.
    return Map->GetLocalRect().GetWidth() / (2 * Reach);
}

GUIPoint AreaMapUI::FindPoint(const glm::vec2& place) const
{
    // Counted from the picture's upper left corner, which is the place {-Reach, Reach}: for that
    // very place the difference is 0, and so is the point.
    const glm::vec2 point = (MapCoordToAreaMap(place) - MapCoordToAreaMap({-Reach, Reach})) * GetPixelsPerUnit();
    return {point.x, point.y};
}

glm::vec2 AreaMapUI::FindPlace(GUIPoint point) const
{
    // The reverse of FindPoint: first back to units, then the corner is added again.
    return AreaMapToMapCoord(glm::vec2(point.X, point.Y) / GetPixelsPerUnit() + MapCoordToAreaMap({-Reach, Reach}));
}

void AreaMapUI::SlowTick()
{
    if (!IsShown())
    {
        return;
    }
    const std::vector<Sign> signs = FindSigns();
    // Widgets are added but not removed. With 5 of them and 3 signs, the last two are hidden until
    // they are needed again.
    while (Marks.size() < signs.size())
    {
        Marks.push_back(UI::GUIManager::Instance().AddText({}, Find(MarkArea).Get()));
    }
    for (size_t i = 0; i < Marks.size(); ++i)
    {
        i < signs.size() ? ShowSign(*Marks[i], signs[i]) : Marks[i]->SetVisible(false);
    }
}

void AreaMapUI::ShowMark(UI::IGUIElement& widget, MapMark mark, GUIPoint middle)
{
    const UITemplate& look = GetMarkLook(mark);
    const GUIRect source = look.GetSource();
    const GUIPoint half{source.GetWidth() / 2, source.GetHeight() / 2};
    // The picture's middle comes to lie on the given point: one of 20 by 10 pixels at {100, 50}
    // begins at {90, 45}.
    widget.SetRect(source.MovedTo(middle - half));
    ShowIcon(widget, look.Texture, source);
    widget.SetImageColor(look.ImageColor);
    widget.SetImageRotCenter(half);
}

// A place has its name below it.
void AreaMapUI::ShowSign(UI::IGUIElement& widget, const Sign& sign) const
{
    constexpr float overhang = 60;
    const UITemplate& words = UILoader::Instance().GetTemplate("BuiltIn_PlaceName");
    const GUIPoint middle = FindPoint(sign.Place);
    ShowMark(widget, sign.Mark, middle);
    const float height = widget.GetLocalRect().GetHeight();
    // The widget may have shown another sign at the last tick, so rotation and text are set for
    // the other marks too, not just for the player and for places.
    widget.SetImageRotation(sign.Mark == MapMark::Player ? GetHeroDirection() : 0);
    widget.SetFont(words.Font);
    widget.SetFontColor(words.FontColor);
    widget.SetTextFormat(UI::TextCentre);
    widget.SetTextWeight(words.TextWeight);
    // Gives the centred name 60 pixels more on either side than the mark has, and moves it down by
    // the mark's height.
    widget.SetTextOffset(GUIRect::FromEdges(-overhang, height, overhang, height));
    widget.SetText(sign.Mark == MapMark::Place ? sign.Name : std::u16string_view());
    // The rectangle is moved to the origin because the middle is counted from the picture's
    // corner. A sign outside the picture is hidden.
    widget.SetVisible(Map->GetLocalRect().MovedTo({}).Contains(middle));
}

std::optional<AreaMapUI::Sign> AreaMapUI::FindSignAt(GUIPoint point) const
{
    std::optional<Sign> pointed;
    // The search goes on after a hit, so the last one wins, which is the topmost where signs
    // overlap.
    for (const Sign& sign : FindSigns())
    {
        const GUIRect source = GetMarkLook(sign.Mark).GetSource();
        const GUIPoint offset = point - FindPoint(sign.Place);
        const bool isPointed =
            std::abs(offset.X) <= source.GetWidth() / 2 && std::abs(offset.Y) <= source.GetHeight() / 2;
        if (isPointed && !sign.Name.empty()) // the goal's flag covers who stands there
        {
            pointed = sign;
        }
    }
    return pointed;
}

GUIRect AreaMapUI::GetHintPlace(const UI::IGUIElement& element) const
{
    constexpr float mark = 10;
    const GUIPoint pointer = GetPointer();
    // A negative rim makes the empty rectangle at the pointer larger: at {100, 100} it reaches
    // from 90 to 110 both ways, and the hint keeps clear of the cursor.
    return &element == Map.Get() ? GUIRect::FromEdges(pointer.X, pointer.Y, pointer.X, pointer.Y).WithoutRim(-mark)
                                 : LayoutWindow::GetHintPlace(element);
}

// The name of somebody or something on the map, its place, and what the place is for.
std::u16string AreaMapUI::GetHint(const UI::IGUIElement& element) const
{
    if (&element != Map.Get())
    {
        return LayoutWindow::GetHint(element);
    }
    const GUIPoint point = GetPointer() - Map->GetRect().GetPosition();
    // Where no sign is, a nameless one stands in for the place under the pointer, and the hint is
    // just its coordinates.
    const Sign sign = FindSignAt(point).value_or(Sign{MapMark::Place, FindPlace(point), {}});
    std::u16string hint(sign.Name);
    hint += (sign.Name.empty() ? u"" : u" ") + WriteCoordinates(sign.Place);
    return sign.About.empty() ? hint : hint.append(u"\n").append(sign.About);
}

bool AreaMapUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::RowClicked))
    {
        ShowLand(uint32_t(Lands->GetActiveId()));
        return true;
    }
    if (event.Element != Map.Get() || !event.Is(UI::GUINotice::Clicked))
    {
        return false;
    }
    const GUIPoint point = event.GetPoint() - Map->GetRect().GetPosition();
    const std::optional<Sign> sign = FindSignAt(point);
    // A click on a sign leads to its exact place, not to the pixel that was hit. On another land a
    // failure is told here; on the player's own land this method says nothing about it.
    if (!ObjectWalk::Instance().LeadTo(sign ? sign->Place : FindPlace(point), int32_t(Land)) && !IsOwnLand())
    {
        TellPlayer("AreaMap_NoWay");
    }
    return true;
}
