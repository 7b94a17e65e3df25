#include "UILogic/hud/BottomBarUI.h"

#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/object/ExpEnergy.h"
#include "logic/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "UILogic/cell/ShortcutCell.h"

namespace
{
constexpr int32_t FirstCell = 440501, FirstSegment = 440560, WholeExperience = 440564;
constexpr size_t Shown = 1; // group

const Player& GetPlayer()
{
    return GameObjectManager::Instance().GetMainPlayer();
}

// The cell that lies on the key.
std::optional<int32_t> FindKeyCell(uint32_t key)
{
    constexpr uint32_t keys = 6; // of each row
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
    if (thing && (!item || item->IsUsable()))
    {
        BottomBarUI::Instance().SetShortcut(Shown, size_t(target.Index), {ShortcutKind::Thing, thing->GetId()});
    }
}

void PutSkill(const HandSource& source, const HandTarget& target)
{
    BottomBarUI::Instance().SetShortcut(Shown, size_t(target.Index), {ShortcutKind::Skill, uint32_t(source.Index)});
}

void Exchange(const HandSource& source, const HandTarget& target)
{
    BottomBarUI& bar = BottomBarUI::Instance();
    const Shortcut moved = bar.GetShortcut(Shown, size_t(source.Index));
    const Shortcut other = bar.GetShortcut(Shown, size_t(target.Index));
    bar.SetShortcut(Shown, size_t(source.Index), other);
    bar.SetShortcut(Shown, size_t(target.Index), moved);
}

void TakeOff(const HandSource& source, const HandTarget&)
{
    BottomBarUI::Instance().SetShortcut(Shown, size_t(source.Index), {});
}
}

ShortcutNotice::ShortcutNotice(ByteReader& reader)
{
    reader.Skip(4);
    for (auto& group : Groups)
    {
        for (Shortcut& shortcut : group)
        {
            shortcut.Kind = reader.Read<ShortcutKind>();
            reader.Skip(3);
            shortcut.Id = reader.Read<uint32_t>();
        }
    }
}

void BottomBarUI::SetUp()
{
    Open("BottomBarUI.xml", "BottomBarBelow");
    PlaceInPicture();
    for (size_t i = 0; i < Groups[Shown].size(); ++i)
    {
        Cells.Add(Find(FirstCell + int32_t(i)));
    }
    for (size_t i = 0; i < Experience.size(); ++i)
    {
        Experience[i] = GaugeBar(Find(FirstSegment + int32_t(i)));
    }
    HandShow& hand = HandShow::Instance();
    hand.AddCommand(HandKind::NormalBag, HandKind::BottomBar, PutThing);
    hand.AddCommand(HandKind::Skill, HandKind::BottomBar, PutSkill);
    hand.AddCommand(HandKind::BottomBar, HandKind::BottomBar, Exchange);
    hand.AddCommand(HandKind::BottomBar, HandKind::Ground, TakeOff);
    Receive(&BottomBarUI::OnShortcuts);
    MessageSubject::Instance().AddWindowReceiver(this);
    BagManage::Instance().AddListener(this);
    SkillMgr::Instance().AddListener(this);
    GameObjectPropertyManager::Instance().AddListener(this);
    RefreshLater();
}

Shortcut BottomBarUI::GetShortcut(size_t group, size_t slot) const
{
    return group < Groups.size() && slot < Groups[group].size() ? Groups[group][slot] : Shortcut();
}

void BottomBarUI::SetShortcut(size_t group, size_t slot, const Shortcut& shortcut)
{
    ShortcutGroups groups = Groups;
    if (group < groups.size() && slot < groups[group].size())
    {
        groups[group][slot] = shortcut;
        SetShortcuts(groups);
    }
}

void BottomBarUI::SetShortcuts(const ShortcutGroups& groups)
{
    if (std::exchange(Groups, groups) != groups)
    {
        Cells.RefreshAll();
        Save();
    }
}

void BottomBarUI::OnShortcuts(const ShortcutNotice& notice)
{
    Groups = notice.Groups;
    Cells.RefreshAll();
}

void BottomBarUI::Save() const
{
    MessageRecord record(ShortcutNotice::Identifier);
    for (const auto& group : Groups)
    {
        for (const Shortcut& shortcut : group)
        {
            record.Write(shortcut.Kind);
            record.WriteZeros(3);
            record.Write(shortcut.Id);
        }
    }
    NetClient::Instance().Send(record.Finish());
}

CellView BottomBarUI::GetCell(int32_t id) const
{
    return ShowShortcut(GetShortcut(Shown, size_t(id - FirstCell)));
}

float BottomBarUI::GetCoolDown(int32_t id) const
{
    return GetShortcut(Shown, size_t(id - FirstCell)).GetCoolDown();
}

HandSource BottomBarUI::GetHandSource(int32_t id) const
{
    const bool isEmpty = GetShortcut(Shown, size_t(id - FirstCell)) == Shortcut();
    return isEmpty ? HandSource() : HandSource{.Kind = HandKind::BottomBar, .Index = id - FirstCell};
}

HandTarget BottomBarUI::GetHandTarget(int32_t id) const
{
    return {HandKind::BottomBar, id - FirstCell};
}

void BottomBarUI::OnCellClick(int32_t id, bool)
{
    GetShortcut(Shown, size_t(id - FirstCell)).Use(ShortcutPress::Mouse);
}

// A key that is held uses it once.
bool BottomBarUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    const std::optional<int32_t> cell = message == WM_KEYDOWN ? FindKeyCell(uint32_t(wParam)) : std::nullopt;
    if (cell && !(lParam & KeyRepeats))
    {
        GetShortcut(Shown, size_t(*cell - FirstCell)).Use(ShortcutPress::Key);
    }
    return cell.has_value();
}

void BottomBarUI::OnPropertyChanged(uint32_t object, ObjectProperty property)
{
    const bool isExperience = property == ObjectProperty::Exp || property == ObjectProperty::NextExp;
    if (isExperience && object == GetPlayer().GetId())
    {
        RefreshLater();
    }
}

// One part for the level that he is in, and one for each of the next that he has the experience for already.
void BottomBarUI::Refresh()
{
    const Player& player = GetPlayer();
    uint32_t least = 0, most = player.GetNextExp();
    for (size_t i = 0; i < Experience.size(); ++i)
    {
        const uint32_t gained = std::clamp(player.GetExp(), least, std::max(least, most)) - least;
        Experience[i].Show(gained, most - std::min(least, most));
        least = most;
        most = ExpEnergy::Instance().GetLevelExp(player.GetLevel() + uint32_t(i) + 1);
    }
}

std::u16string BottomBarUI::GetHint(const UI::IGUIElement& element) const
{
    const bool isExperience = element.GetID() >= FirstSegment && element.GetID() <= WholeExperience;
    return isExperience ? Format(u"%u/%u", GetPlayer().GetExp(), GetPlayer().GetNextExp()) : u"";
}
