/*
 * Shows the rules of the battle help and takes the player's changes, while BattleHelpManager holds
 * them. A rule has a box, a cell for an item and a number, and its index is the distance from the
 * first widget of each row as well as the slot for the hand. Boxes and numbers go through
 * TakeRules to SetUnit, dropped items go to SetShortcut, and OnBattleHelpChanged leads back to the
 * cells and to Refresh.
 */
#include "UILogic/automation/BattleHelpUI.h"

#include "core/script/LuaSystem.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIEdit.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/shortcut/Shortcut.h"
#include "UILogic/automation/NumberEdit.h"
#include "UILogic/cell/ContainerCommands.h"
#include "UILogic/cell/ShortcutCell.h"
#include "UILogic/hud/BottomBarUI.h"

namespace
{
constexpr int32_t HelpWindow = 280200, FirstCell = 280210, FirstBox = 280220, FirstPercent = 280230, Interval = 280244,
                  ServiceTime = 280250, ServiceButton = 280251;
// The manager keeps the interval in milliseconds and the player types seconds: 5 is stored as 5000
// and shown as 5 again. A part of a second isn't shown.
constexpr uint32_t Second = 1000; // milliseconds

constexpr bool HasPercent(int32_t rule)
{
    // The Time rule works with an interval, so its edit has an id of its own outside the row of
    // percents. Whoever looks for the edit of a rule must ask this first.
    return BattleHelpSlot(rule) != BattleHelpSlot::Time;
}

void PutShortcut(const HandSource& source, const HandTarget& target)
{
    const Shortcut shortcut = BottomBarUI::Instance().GetShortcut(source);
    // Whatever isn't a thing, such as a skill, is passed on as 0, the id that GetShortcut takes
    // for an empty slot.
    BattleHelpManager::Instance().SetShortcut(BattleHelpSlot(target.Index),
                                              shortcut.Kind == ShortcutKind::Thing ? shortcut.Id : 0);
}
}

void BattleHelpUI::SetUp()
{
    Open("BattleHelpUI.xml", HelpWindow);
    Cells.Add(FindAll(FirstCell, int32_t(BattleHelpSlotCount)));
    AddSlotCommands(
        HandKind::BattleHelpUI,
        [](const ThingPlace& place, int32_t slot)
        { BattleHelpManager::Instance().SetShortcut(BattleHelpSlot(slot), FindThing(place)->GetId()); },
        [](int32_t slot) { BattleHelpManager::Instance().ClearShortcut(BattleHelpSlot(slot)); });
    HandShow::Instance().AddCommand(HandKind::BottomBar, HandKind::BattleHelpUI, PutShortcut);
    for (int32_t rule = 0; rule < int32_t(BattleHelpSlotCount); ++rule)
    {
        Find(HasPercent(rule) ? FirstPercent + rule : Interval)->SetEventReceiver(this); // to hear when he has typed
    }
    BattleHelpManager::Instance().AddListener(this);
    // Two script names lead to the same window, and each closes it again if it is open.
    for (const char* function : {"BattleHelp.OpenBattleHelpUI", "UIShow.ShowAutoFightUI"})
    {
        LuaSystem::Instance().Bind(function, [] { Instance().Toggle(); });
    }
    SetHints({{ServiceButton, "BattleHelp_ServiceTip"}});
}

void BattleHelpUI::OnBattleHelpChanged()
{
    Cells.RefreshAll();
    RefreshLater();
}

void BattleHelpUI::Refresh()
{
    const BattleHelpManager& help = BattleHelpManager::Instance();
    for (int32_t rule = 0; rule < int32_t(BattleHelpSlotCount); ++rule)
    {
        const BattleHelpUnit& unit = help.GetUnit(BattleHelpSlot(rule));
        Find<UI::GUICheckBox>(FirstBox + rule)->SetChecked(unit.IsEnabled);
        if (HasPercent(rule))
        {
            ShowNumber(*Find<UI::GUIEdit>(FirstPercent + rule), unit.Percent);
        }
        else
        {
            ShowNumber(*Find<UI::GUIEdit>(Interval), unit.Interval / Second);
        }
    }
    // As long as the service is active, each refresh asks for the next one, and so the clock keeps
    // running. Once it has ended, the text is shown and the chain stops until something else asks.
    const bool isActive = help.IsServiceActive();
    Find(ServiceTime)
        ->SetText(isActive ? TimeTools::FormatDurationClock(help.GetServiceRemaining())
                           : GetMessageText("BattleHelp_NoService"));
    if (isActive)
    {
        RefreshLater(); // the time runs
    }
}

void BattleHelpUI::TakeRules() const
{
    BattleHelpManager& help = BattleHelpManager::Instance();
    for (int32_t rule = 0; rule < int32_t(BattleHelpSlotCount); ++rule)
    {
        // Begins with the present unit, so that its item, which is set through the cells, is kept.
        BattleHelpUnit unit = help.GetUnit(BattleHelpSlot(rule));
        unit.IsEnabled = Find<UI::GUICheckBox>(FirstBox + rule)->IsChecked();
        if (HasPercent(rule))
        {
            unit.Percent = ReadNumber(*Find<UI::GUIEdit>(FirstPercent + rule));
        }
        else
        {
            // ReadNumber gives at most 99999, so the product is at most 99,999,000 and fits into
            // 32 bits.
            unit.Interval = ReadNumber(*Find<UI::GUIEdit>(Interval)) * Second;
        }
        // Each rule is written back, changed or not. A change reported meanwhile must not fill the
        // widgets at once, or those of the later rules would lose what was typed;
        // OnBattleHelpChanged therefore uses RefreshLater.
        help.SetUnit(BattleHelpSlot(rule), unit);
    }
}

bool BattleHelpUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Checked) || event.Is(UI::GUINotice::FocusLost))
    {
        TakeRules();
        RefreshLater(); // what is too much becomes the most that there can be
    }
    // Enter takes the focus away, and the loss of focus then stores the numbers through TakeRules.
    return EndOnEnter(event) || Cells.OnEvent(event);
}

bool BattleHelpUI::OnClick(int32_t id)
{
    if (id == ServiceButton)
    {
        BattleHelpManager::Instance().RequestService();
    }
    return id == ServiceButton;
}

static Shortcut GetShortcut(int32_t cell)
{
    // Cell 280212 belongs to slot 2. Item 0 means an empty slot.
    const uint32_t item = BattleHelpManager::Instance().GetUnit(BattleHelpSlot(cell - FirstCell)).Item;
    return item == 0 ? Shortcut() : Shortcut{ShortcutKind::Thing, item};
}

// An empty one says what fits.
CellView BattleHelpUI::GetCell(int32_t id) const
{
    const Shortcut shortcut = GetShortcut(id);
    return shortcut == Shortcut()
               ? CellView{.Tip = GetMessageText(BattleHelpManager::GetRuleText(BattleHelpSlot(id - FirstCell)))}
               : ShowShortcut(shortcut);
}

float BattleHelpUI::GetCoolDown(int32_t id) const
{
    return GetShortcutCoolDown(GetShortcut(id));
}

HandSource BattleHelpUI::GetHandSource(int32_t id) const
{
    // Nothing can be carried away from an empty cell, while GetHandTarget accepts a drop on it.
    return GetShortcut(id) == Shortcut() ? HandSource()
                                         : HandSource{.Kind = HandKind::BattleHelpUI, .Index = id - FirstCell};
}

HandTarget BattleHelpUI::GetHandTarget(int32_t id) const
{
    return {HandKind::BattleHelpUI, id - FirstCell};
}
