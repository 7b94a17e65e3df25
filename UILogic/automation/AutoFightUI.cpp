/*
 * Shows the options of the automatic fight and takes the player's changes, while AutoFightLogic
 * holds the values. A checked box or an edit that loses the focus leads to TakeOptions, which
 * reads all the boxes and edits and hands them over in one piece. Skills and the energy item take
 * another way: they are dropped on cells and go straight to SetSkill or SetItem.
 * OnAutoFightChanged brings the state back to the cells, the widgets and the picture.
 */
#include "UILogic/automation/AutoFightUI.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/world/ImageUIManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/shortcut/Shortcut.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/automation/BattleHelpUI.h"
#include "UILogic/automation/NumberEdit.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/cell/ShortcutCell.h"
#include "UILogic/hud/BottomBarUI.h"

namespace
{
constexpr int32_t FirstSkill = 280020, ItemCell = 280003, FirstInterval = 280040;
constexpr int32_t EnergyBox = 280001, SkillsBox = 280004, IntervalsBox = 280005, ReturnBox = 280061;
constexpr int32_t EnergyEdit = 280002, RadiusEdit = 280060;
// Skills have the slots from 0 to SkillCount - 1, so with more than five of them one would share
// this number.
constexpr int32_t ItemSlot = 5; // as the hand counts
constexpr auto SkillCount = int32_t(AutoFightOptions::SkillCount);

struct Box
{
    int32_t Widget;
    bool AutoFightOptions::*Option;
};
// Refresh and TakeOptions both go through this table, so an option with a box needs its row here
// to be both shown and read back.
constexpr Box Boxes[] = {{EnergyBox, &AutoFightOptions::UsesEnergyItem},
                         {SkillsBox, &AutoFightOptions::UsesSkills},
                         {IntervalsBox, &AutoFightOptions::UsesIntervals},
                         {ReturnBox, &AutoFightOptions::ReturnsToAnchor}};

AutoFightLogic& GetFight()
{
    return AutoFightLogic::Instance();
}

// Cell 280022 becomes slot 2, and ItemCell becomes 5. The commands of the hand know only these
// slots, not widget ids.
int32_t GetSlot(int32_t cell)
{
    return cell == ItemCell ? ItemSlot : cell - FirstSkill;
}

Shortcut GetShortcut(int32_t cell)
{
    const AutoFightOptions& options = GetFight().GetOptions();
    const bool isItem = cell == ItemCell;
    const uint32_t id = isItem ? options.EnergyItem : options.Skills[size_t(cell - FirstSkill)];
    // An id of 0 means that nothing is set. The callers compare with the default Shortcut to find
    // an empty cell.
    return id == 0 ? Shortcut() : Shortcut{isItem ? ShortcutKind::Thing : ShortcutKind::Skill, id};
}

void PutSkill(uint32_t skill, int32_t slot)
{
    // A skill dropped on the item's cell is ignored, which also keeps ItemSlot from being used as
    // the index of a skill.
    if (slot != ItemSlot)
    {
        GetFight().SetSkill(size_t(slot), uint16_t(skill));
    }
}

// From the bar, either of the two.
void PutShortcut(const HandSource& source, const HandTarget& target)
{
    const Shortcut shortcut = BottomBarUI::Instance().GetShortcut(source);
    // A skill may go to any skill slot, a thing only to the item's. Other pairs change nothing.
    if (shortcut.Kind == ShortcutKind::Skill)
    {
        PutSkill(shortcut.Id, target.Index);
    }
    else if (shortcut.Kind == ShortcutKind::Thing && target.Index == ItemSlot)
    {
        GetFight().SetItem(shortcut.Id);
    }
}

void ToggleFight()
{
    // The script's command begins a fight only when the use of skills is switched on; otherwise it
    // shows the window where that can be done. The window's own button goes to Toggle without this
    // question.
    if (!GetFight().GetOptions().UsesSkills)
    {
        BattleHelpUI::Instance().Show();
    }
    else
    {
        GetFight().Toggle();
    }
}
}

void AutoFightUI::SetUp()
{
    Open("BattleHelpUI.xml", "AutoFightTab", Placing::AsDrawn);
    Cells.Add(FindAll(FirstSkill, SkillCount));
    Cells.Add(Find(ItemCell));
    std::vector<UI::ElementRef<>> edits = FindAll(FirstInterval, SkillCount);
    edits.insert(edits.end(), {Find(EnergyEdit), Find(RadiusEdit)});
    // The edits report to this window, so that OnWidgetEvent hears when the typing ends.
    std::ranges::for_each(edits, [this](const UI::ElementRef<>& edit) { edit->SetEventReceiver(this); });
    AddSlotCommands(
        HandKind::AutoFightUI,
        [](const ThingPlace& place, int32_t slot)
        {
            // A thing dropped on a skill slot is ignored, as PutSkill ignores a skill on the
            // item's slot.
            if (slot == ItemSlot)
            {
                GetFight().SetItem(FindThing(place)->GetId());
            }
        },
        [](int32_t slot) { slot == ItemSlot ? GetFight().ClearItem() : GetFight().ClearSkill(size_t(slot)); });
    // For a skill in the hand, the index of the source is the id of the skill itself, not a slot.
    HandShow::Instance().AddCommand(HandKind::Skill, HandKind::AutoFightUI,
                                    [](const HandSource& source, const HandTarget& target)
                                    { PutSkill(uint32_t(source.Index), target.Index); });
    HandShow::Instance().AddCommand(HandKind::BottomBar, HandKind::AutoFightUI, PutShortcut);
    GetFight().AddListener(this);
    GameObjectPropertyManager::Instance().AddListener(this);
    LuaSystem::Instance().Bind("UIShow.ToggleAutoFight", [] { ToggleFight(); });
}

void AutoFightUI::OnAutoFightChanged()
{
    Cells.RefreshAll();
    // This comes with each change, not only at the start and the end, so ShowReminder has to bear
    // being called twice with the same value.
    ShowReminder(GetFight().IsRunning());
    RefreshLater();
}

void AutoFightUI::OnPropertyChanged(uint32_t object, ObjectProperty property)
{
    if (property == ObjectProperty::Gauge && object == GetMainPlayer().GetId())
    {
        RefreshLater();
    }
}

// While he fights, he sees what he has chosen and cannot change it.
void AutoFightUI::Refresh()
{
    const AutoFightOptions& options = GetFight().GetOptions();
    const bool isRunning = GetFight().IsRunning();
    for (const Box& box : Boxes)
    {
        Find<UI::GUICheckBox>(box.Widget)->SetChecked(options.*box.Option);
    }
    const auto show = [&](int32_t widget, uint32_t number)
    {
        const UI::ElementRef<UI::GUIEdit> edit = Find<UI::GUIEdit>(widget);
        ShowNumber(*edit, number);
        edit->SetEnable(!isRunning);
    };
    show(EnergyEdit, options.EnergyThreshold);
    show(RadiusEdit, options.Radius);
    for (int32_t i = 0; i < SkillCount; ++i)
    {
        show(FirstInterval + i, options.Intervals[size_t(i)]);
    }
    Find("TimeText")->SetText(FillText("AF_Minute", {{u"%d", Format(u"%u", GetFight().GetMinutesLeft())}}));
    Find("AutoFightBtn")->SetText(GetMessageText(isRunning ? "AF_PauseBtnText" : "AF_StartBtnText"));
}

void AutoFightUI::TakeOptions() const
{
    // The limit has to come before the cast. ReadNumber gives up to 99999, and 70000 cast to 16
    // bits would become 4464; limited first, it becomes 65535.
    const auto read = [this](int32_t widget, uint32_t most)
    { return uint16_t(std::min(ReadNumber(*Find<UI::GUIEdit>(widget)), most)); };
    // Begins with the present options, so that the skills and the item, which no box or edit
    // holds, are handed back unchanged.
    AutoFightOptions options = GetFight().GetOptions();
    for (const Box& box : Boxes)
    {
        options.*box.Option = Find<UI::GUICheckBox>(box.Widget)->IsChecked();
    }
    // The threshold can't pass the player's own maximum: when that is 500, a typed 800 is stored
    // as 500. The second limit keeps a larger maximum within 16 bits.
    const uint32_t mostEnergy = GetMainPlayer().Get(ObjectProperty::MaxGauge);
    options.EnergyThreshold = read(EnergyEdit, std::min<uint32_t>(mostEnergy, UINT16_MAX));
    options.Radius = read(RadiusEdit, AutoFightOptions::FarthestRadius);
    for (int32_t i = 0; i < SkillCount; ++i)
    {
        options.Intervals[size_t(i)] = read(FirstInterval + i, UINT16_MAX);
    }
    GetFight().SetOptions(options);
}

bool AutoFightUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Checked) || event.Is(UI::GUINotice::FocusLost))
    {
        TakeOptions();
        // Shows the numbers as they were stored, so a typed one that was too large is replaced by
        // its limit.
        RefreshLater();
    }
    // Enter takes the focus away, so the numbers are stored in the same way as after a click
    // elsewhere. The cells don't get that key.
    return EndOnEnter(event) || Cells.OnEvent(event);
}

bool AutoFightUI::OnClick(int32_t id)
{
    const bool isButton = id == Find("AutoFightBtn")->GetID();
    if (isButton)
    {
        GetFight().Toggle();
    }
    return isButton;
}

// An empty one says what fits.
CellView AutoFightUI::GetCell(int32_t id) const
{
    const Shortcut shortcut = GetShortcut(id);
    return shortcut == Shortcut()
               ? CellView{.Tip = GetMessageText(id == ItemCell ? "AF_MustBeEnergyItem" : "AF_SkillTip")}
               : ShowShortcut(shortcut);
}

float AutoFightUI::GetCoolDown(int32_t id) const
{
    return GetShortcutCoolDown(GetShortcut(id));
}

HandSource AutoFightUI::GetHandSource(int32_t id) const
{
    // An empty cell gives an empty source, so there is nothing to carry away. GetHandTarget makes
    // no such difference, since an empty cell must still accept a drop.
    return GetShortcut(id) == Shortcut() ? HandSource()
                                         : HandSource{.Kind = HandKind::AutoFightUI, .Index = GetSlot(id)};
}

HandTarget AutoFightUI::GetHandTarget(int32_t id) const
{
    return {HandKind::AutoFightUI, GetSlot(id)};
}

void AutoFightUI::ShowReminder(bool isShown)
{
    const UITemplate* look = UILoader::Instance().FindTemplate("AutoFight");
    // An existing picture is kept, so repeated calls while the fight goes on don't create a second
    // one. Without the template there is no picture, and the fight goes on without it.
    if (isShown && !Reminder && look)
    {
        Reminder = &ImageUIManager::Instance().CreateAlphaButton(look->Texture, look->GetSource(),
                                                                 FindCorner(look->Rectangle));
        Reminder->SetColor(look->ImageColor);
        Reminder->SetReceiver(this);
    }
    else if (!isShown && Reminder)
    {
        // The exchange sets Reminder to null before the element is removed, so no pointer to a
        // removed element stays behind and the next fight can create a new one.
        ImageUIManager::Instance().RemoveElement(*std::exchange(Reminder, nullptr));
    }
}

void AutoFightUI::OnReceive(const ImageUIEvent& event)
{
    if (event.What == ImageUIEvent::Kind::Clicked)
    {
        // The picture isn't removed here; that is done once OnAutoFightChanged finds the fight no
        // longer running.
        GetFight().Stop();
    }
}
