/*
 * Fills a window with a tree of the current map's places and a list of the players nearby.
 * ShowPlaces builds the tree when a map is loaded, while Refresh builds the list again after
 * objects have come or gone. Nodes and rows carry ids instead of pointers, and OnWidgetEvent and
 * GetHint look these up again at the time of the event, since what they stand for may have
 * changed.
 */
#include "UILogic/hud/AutoWayUI.h"

#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "logic/minimap/MapObjGroupConfig.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/chat/PlayerMenu.h"

namespace
{
constexpr int32_t WindowId = 900700, PlaceTree = 900703, PeopleArea = 900704, NobodyText = 900705;

const MapObjGroupConfig::Groups& GetGroups()
{
    // A map without groups gets this empty set, so callers can loop without a test. It is static
    // because a reference to it is returned.
    static const MapObjGroupConfig::Groups none;
    const auto map = uint32_t(MapManager::Instance().GetCurMapID());
    const MapObjGroupConfig::Groups* groups = MapObjGroupConfig::Instance().FindMapGroups(map);
    return groups ? *groups : none;
}
}

void AutoWayUI::SetUp()
{
    Open("AutoWayUI.xml", WindowId);
    Places = Find<UI::GUITree>(PlaceTree);
    People = Find<UI::GUIContainer>(PeopleArea);
    MapManager::Instance().AddListener(this);
}

void AutoWayUI::ShowPlaces()
{
    // Goes through a copy of the list, because closing a node may take it out of the tree's own
    // list.
    for (UI::GUITreeNode* node : std::vector(Places->GetTopNodes()))
    {
        node->Close();
    }
    const auto add = [](UI::IGUIElement& parent, const std::u16string& text, uint32_t id)
    {
        const UI::ElementRef node = UI::As<UI::GUITreeNode>(
            MakeWidget(UILoader::Instance().GetTemplate("BuiltIn_Node"), parent, UI::GUIElementType::TreeNode));
        node->SetText(text);
        node->SetUserID(int32_t(id));
        return node;
    };
    for (const auto& [id, group] : GetGroups())
    {
        // Headings get 0 for an id, as they stand for a group and not for a place.
        const UI::ElementRef<UI::GUITreeNode> heading = add(*Places, group.Name, 0);
        heading->SetExpanded(group.IsOpen);
        for (const MapObj& place : group.Objects)
        {
            constexpr float indent = 22;
            add(*heading, place.Name, place.Id)->SetTextOffset(UI::GUIRect::FromEdges(indent, 0, 0, 0));
        }
    }
    // Once at the end, when all nodes are there.
    Places->Layout();
}

void AutoWayUI::Refresh()
{
    // The exchange leaves Rows empty before the old rows are closed, so that the count below
    // starts from 0.
    for (const UI::ElementRef<>& row : std::exchange(Rows, {}))
    {
        row->Close();
    }
    GameObjectManager::Instance().ForEach(
        GameObjectType::ProxyPlayer,
        [this](const GameObject& player)
        {
            const UI::ElementRef<> row =
                MakeWidget(UILoader::Instance().GetTemplate("BuiltIn_Entry"), *People, UI::GUIElementType::Button);
            // Rows holds those added so far: with rows 20 pixels high, the third finds 2 of them
            // and lies at 40.
            row->SetPosition({0, row->GetLocalRect().GetHeight() * float(Rows.size())});
            row->SetText(player.GetName());
            row->SetUserID(int32_t(player.GetId()));
            Rows.push_back(row);
        });
    Find(NobodyText)->SetVisible(Rows.empty());
}

const MapObj* AutoWayUI::FindPlace(const UI::IGUIElement& node) const
{
    // The result points into the configuration's own groups and is not a copy. It can be null, so
    // callers have to test it, and they use it at once rather than keep it.
    for (const auto& [id, group] : GetGroups())
    {
        const auto place = std::ranges::find(group.Objects, uint32_t(node.GetUserID()), &MapObj::Id);
        if (node.GetParent() == Places.Get() && place != group.Objects.end())
        {
            return &*place;
        }
    }
    return nullptr;
}

std::u16string AutoWayUI::GetHint(const UI::IGUIElement& element) const
{
    const MapObj* place = FindPlace(element);
    return place ? place->Description : LayoutWindow::GetHint(element);
}

bool AutoWayUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::NodeToggled))
    {
        if (const MapObj* place = FindPlace(*event.Element))
        {
            UI::As<UI::GUITreeNode>(event.Element)->SetExpanded(false); // it has nothing below it
            NPCTalkManager::Instance().LeadTo(place->Place, ObjectWalk::ThisMap, place->Key);
        }
        // A toggled node counts as handled even if no place was found for it.
        return true;
    }
    const bool isMenu = event.Is(UI::GUINotice::RightClicked);
    // Other clicks matter only on a direct child of the people's area, which is what Refresh makes
    // its rows.
    if ((!isMenu && !event.Is(UI::GUINotice::Clicked)) || event.Element->GetParent() != People.Get())
    {
        return false;
    }
    // He may have left while his row is still there, as the list is refreshed later and not at
    // once. Then nothing happens, but the click is still used up.
    GameObject* player = GameObjectManager::Instance().FindProxyPlayer(uint32_t(event.Element->GetUserID()));
    if (player && isMenu)
    {
        PlayerMenu::Instance().OpenFor(player->GetName());
    }
    else if (player)
    {
        TargetGameObjectManager::Instance().SelectTarget(player);
    }
    return true;
}
