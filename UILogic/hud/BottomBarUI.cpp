/*
 * Runs the bar of shortcuts and the experience bar beside it. Changes made by hand are worked out
 * on a copy of Groups and pass through SetShortcuts, which lets Put compare and store them and
 * tells the server only if something has changed. Cells, keys and clicks all reach a shortcut by
 * its slot in the group Shown, and a cell's id is FirstCell plus that slot. Experience goes its
 * own way: a changed property asks for a Refresh, which fills the segments.
 */
#include "UILogic/hud/BottomBarUI.h"

#include "core/config/ClientConfig.h"
#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/ExpEnergy.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "UILogic/cell/ShortcutCell.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/hud/SysBarUI.h"

#include <set>

namespace
{
constexpr int32_t FirstCell = 440501, FirstSegment = 440560;
constexpr size_t Shown = 1; // group

// The cell that lies on the key.
std::optional<int32_t> FindKeyCell(uint32_t key)
{
    constexpr uint32_t keys = 6; // of each row
    // The digits 1 to 6 are slots 0 to 5, and F1 to F6 are slots 6 to 11: '3' gives 440503, F2
    // gives 440508.
    if (key >= '1' && key < '1' + keys)
    {
        return FirstCell + int32_t(key - '1');
    }
    return key >= VK_F1 && key < VK_F1 + keys ? std::optional(FirstCell + int32_t(keys + key - VK_F1)) : std::nullopt;
}

void PutThing(const HandSource& source, const HandTarget& target)
{
    const Thing* thing = FindThing(source.GetPlace());
    const Item* item = thing ? thing->AsItem() : nullptr;
    // Of items only usable ones go on the bar; a thing that is no item is taken as it is.
    if (thing && (!item || item->IsUsable()))
    {
        BottomBarUI::Instance().SetShortcut(Shown, size_t(target.Index), {ShortcutKind::Thing, thing->GetId()});
    }
}

void PutSkill(const HandSource& source, const HandTarget& target)
{
    // For a skill the source's index is the skill's id, whereas for the bar itself it is a slot.
    BottomBarUI::Instance().SetShortcut(Shown, size_t(target.Index), {ShortcutKind::Skill, uint32_t(source.Index)});
}

void TakeOff(const HandSource& source, const HandTarget&)
{
    // An empty shortcut clears the slot. What lay there is not touched, since the bar holds only
    // references by kind and id.
    BottomBarUI::Instance().SetShortcut(Shown, size_t(source.Index), {});
}
}

void BottomBarUI::SetUp()
{
    Fasten(*Open("BottomBarUI.xml", "BottomBarBelow"));
    OpenBeside("BottomBarUI.xml", FirstSegment);
    // Has to be known before MakeRoom, which moves the window of this bar too.
    ExperienceBar = Find(FirstSegment)->GetParent();
    Fasten(*ExperienceBar);
    Show();
    // Reads where SysBarUI begins at this moment, so that one must have its place already.
    MakeRoom();
    Cells.Add(FindAll(FirstCell, int32_t(Groups[Shown].size())));
    for (size_t i = 0; i < Experience.size(); ++i)
    {
        // The segments' ids follow one another from FirstSegment.
        Experience[i] = GaugeBar(Find(FirstSegment + int32_t(i)));
    }
    XMLBase defaults;
    defaults.Load(ClientConfig::Instance().GetSysSettingsPath() + "PrologueShortcut.xml");
    Defaults = DefaultShortcuts(defaults);
    HandShow& hand = HandShow::Instance();
    hand.AddCommand(HandKind::NormalBag, HandKind::BottomBar, PutThing);
    hand.AddCommand(HandKind::Skill, HandKind::BottomBar, PutSkill);
    hand.AddCommand(HandKind::BottomBar, HandKind::BottomBar,
                    [this](const HandSource& source, const HandTarget& target)
                    { Exchange(size_t(source.Index), size_t(target.Index)); });
    hand.AddCommand(HandKind::BottomBar, HandKind::Ground, TakeOff);
    Receive(&BottomBarUI::OnShortcuts);
    Receive(&BottomBarUI::OnMapDescribed);
    Receive(&BottomBarUI::OnPrologueEnded);
    MessageSubject::Instance().AddWindowReceiver(this);
    BagManage::Instance().AddListener(this);
    SkillMgr::Instance().AddListener(this);
    GameObjectPropertyManager::Instance().AddListener(this);
    RefreshLater();
}

Shortcut BottomBarUI::GetShortcut(size_t group, size_t slot) const
{
    // Any slot out of range gives an empty shortcut. That includes a negative index, which becomes
    // a huge number as size_t.
    return group < Groups.size() && slot < Groups[group].size() ? Groups[group][slot] : Shortcut();
}

Shortcut BottomBarUI::GetShortcut(const HandSource& source) const
{
    return GetShortcut(Shown, size_t(source.Index));
}

void BottomBarUI::SetShortcut(size_t group, size_t slot, const Shortcut& shortcut)
{
    // Changes a copy, because Put finds out by comparing with Groups whether anything is new. A
    // slot out of range changes nothing.
    ShortcutGroups groups = Groups;
    if (group < groups.size() && slot < groups[group].size())
    {
        groups[group][slot] = shortcut;
        SetShortcuts(groups);
    }
}

void BottomBarUI::SetShortcuts(const ShortcutGroups& groups)
{
    if (Put(groups))
    {
        // Put has stored the groups by now, so the whole new state is sent. Put itself sends
        // nothing.
        SendRecord(ShortcutNotice{Groups});
    }
}

bool BottomBarUI::Put(const ShortcutGroups& groups)
{
    if (groups == Groups)
    {
        // Tells SetShortcuts that there is nothing to send, and spares the cells a refresh.
        return false;
    }
    Groups = groups;
    Cells.RefreshAll();
    if (HandShow::Instance().GetSource().Kind == HandKind::BottomBar)
    {
        HandShow::Instance().Clear(); // something else may lie where he has taken it from
    }
    return true;
}

void BottomBarUI::Exchange(size_t slot, size_t other)
{
    ShortcutGroups groups = Groups;
    // Both slots change in one copy, so the server gets one message and no state in between.
    // Putting a shortcut back on its own slot changes nothing and sends nothing. Unlike
    // SetShortcut, at() throws for a slot out of range.
    std::swap(groups[Shown].at(slot), groups[Shown].at(other));
    SetShortcuts(groups);
}

// The server has told what he had on his bar, if he ever had anything there.
void BottomBarUI::OnMapDescribed(const MapDescribed&)
{
    constexpr uint32_t firstLevel = 1;
    // Defaults are for a beginner with an empty bar; whatever he has there already is kept.
    if (GetMainPlayer().GetLevel() <= firstLevel && Groups == ShortcutGroups())
    {
        PutDefaults(Defaults.In);
    }
}

// Only on the map of the prologue.
void BottomBarUI::PutDefaults(const std::map<uint8_t, ShortcutGroups>& callings)
{
    // Null if there are no defaults for his job, and then the bar stays as it is.
    const ShortcutGroups* groups = FindMapValue(callings, GetMainPlayer().GetLook().Job);
    if (groups && MapManager::Instance().GetCurMapID() == Defaults.Map)
    {
        SetShortcuts(*groups);
    }
}

// In a small picture it would lie on those beside it, and on the chat.
void BottomBarUI::MakeRoom()
{
    const UI::GUIRect place = GetWindow()->GetLocalRect();
    const float end = SysBarUI::Instance().GetLeft();
    // Moves only if the other bar begins within this one. From 300 to 900 with the other at 800,
    // it goes to 200 and ends at 800; it does not go beyond the screen's left edge at 0.
    if (place.Left < end && end < place.Right)
    {
        const float left = std::max(end - place.GetWidth(), 0.0f);
        // A set, so that a window which holds both parts is moved once and not twice. Both move by
        // the same distance and keep their places towards each other.
        for (UI::IGUIElement* window : std::set{GetWindow().Get(), &ExperienceBar->GetWindow()})
        {
            window->SetPosition(window->GetPosition() + UI::GUIPoint{left - place.Left, 0});
        }
    }
    // After the move, as the chat needs the final place.
    ChatInWinUI::Instance().MakeRoomFor(GetWindow()->GetRect());
}

UI::ElementRef<> BottomBarUI::FindCell(size_t slot) const
{
    return Cells.Find(FirstCell + int32_t(slot));
}

CellView BottomBarUI::GetCell(int32_t id) const
{
    CellView view = ShowShortcut(GetShortcut(Shown, size_t(id - FirstCell)));
    view.IsInRow = true;
    return view;
}

float BottomBarUI::GetCoolDown(int32_t id) const
{
    return GetShortcutCoolDown(GetShortcut(Shown, size_t(id - FirstCell)));
}

HandSource BottomBarUI::GetHandSource(int32_t id) const
{
    // A cell without an icon counts as empty, and nothing can be taken from it.
    const bool isEmpty = GetCell(id).Icon.empty();
    return isEmpty ? HandSource() : HandSource{.Kind = HandKind::BottomBar, .Index = id - FirstCell};
}

HandTarget BottomBarUI::GetHandTarget(int32_t id) const
{
    return {HandKind::BottomBar, id - FirstCell};
}

void BottomBarUI::OnCellClick(int32_t id, bool)
{
    UseShortcut(GetShortcut(Shown, size_t(id - FirstCell)));
}

// A key that is held uses it once.
bool BottomBarUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    const std::optional<int32_t> cell = message == WM_KEYDOWN ? FindKeyCell(uint32_t(wParam)) : std::nullopt;
    if (cell && !(lParam & KeyRepeats))
    {
        UseShortcut(GetShortcut(Shown, size_t(*cell - FirstCell)));
    }
    // A repeated key uses nothing but is still claimed, like its first press. Other messages and
    // keys are left to others.
    return cell.has_value();
}

void BottomBarUI::OnPropertyChanged(uint32_t object, ObjectProperty property)
{
    const bool isExperience = property == ObjectProperty::Exp || property == ObjectProperty::NextExp;
    // Others gain experience too, but the bar shows the player's own.
    if (isExperience && object == GetMainPlayer().GetId())
    {
        RefreshLater();
    }
}

// One part for the level that he is in, and one for each of the next that he has the experience for already.
void BottomBarUI::Refresh()
{
    const Player& player = GetMainPlayer();
    uint32_t least = 0, most = player.GetNextExp();
    for (size_t i = 0; i < Experience.size(); ++i)
    {
        // With 250 experience and limits of 100, 300 and 600, the segments show 100 of 100, 150 of
        // 200 and 0 of 300. The inner max keeps the upper bound from falling below the lower one,
        // which std::clamp does not allow; if a limit is below the one before, the segment gets 0
        // of 0.
        const uint32_t gained = std::clamp(player.GetExp(), least, std::max(least, most)) - least;
        Experience[i].Show(gained, most - std::min(least, most));
        // The next segment starts where this one ends.
        least = most;
        most = ExpEnergy::Instance().GetLevelExp(player.GetLevel() + uint32_t(i) + 1);
    }
}

std::u16string BottomBarUI::GetHint(const UI::IGUIElement& element) const
{
    // Holds for all parts of the experience bar; elsewhere there is no hint from here.
    return element.IsInside(*ExperienceBar) ? Format(u"%u/%u", GetMainPlayer().GetExp(), GetMainPlayer().GetNextExp())
                                            : u"";
}
