/*
 * Ties the widgets of an NPC's menu to NPCManager, which holds the placed things, the shown items
 * and the chosen option. Drags reach the manager through the commands that SetUp registers with
 * HandShow, and OnFunSlotChanged refreshes the cells. Cell IDs below FirstShown are slots to place
 * things in; those from FirstShown on are only looked at.
 */
#include "UILogic/quest/NPCFunUI.h"

#include "core/script/LuaSystem.h"
#include "gui/widget/GUICheckBox.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/quest/NpcTalkUI.h"

namespace
{
constexpr int32_t MainWindow = 370000, CloseButton = 370001, FirstOption = 370010, OptionCount = 10,
                  FirstThing = 370060, FirstShown = 370150;

void Place(const HandSource& source, const HandTarget& target)
{
    NPCManager::Instance().PlaceThing(source.GetPlace(), size_t(target.Index));
}

// The dragged cell belongs to this menu, so the source's index is the slot. Where the thing is let
// go makes no difference.
void Remove(const HandSource& source, const HandTarget&)
{
    NPCManager::Instance().RemovePlacedThing(size_t(source.Index));
}
}

void NPCFunUI::SetUp()
{
    Open("NpcFun.xml", MainWindow);
    SetCloseButtons({CloseButton});
    Cells.Add(FindAll(FirstThing, int32_t(NPCManager::SlotCount)));
    Cells.Add(FindAll(FirstShown, int32_t(NPCManager::SlotCount)));
    HandShow::Instance().AddCommand(HandKind::NormalBag, HandKind::NpcFun, Place);
    HandShow::Instance().AddCommand(HandKind::NpcFun, HandKind::Ground, Remove);
    HandShow::Instance().AddCommand(HandKind::NpcFun, HandKind::NormalBag, Remove);
    NPCManager::Instance().AddListener(this);
}

CellView NPCFunUI::GetCell(int32_t id) const
{
    const NPCManager& menu = NPCManager::Instance();
    // Each ID counts from the base of its own group: 370060 is placed thing 0, and 370150 is shown
    // item 0.
    const bool isShown = id >= FirstShown;
    CellView view =
        ShowThing(isShown ? menu.GetShownItem(size_t(id - FirstShown)) : menu.GetPlacedThing(size_t(id - FirstThing)));
    view.IsCovered = false; // this is what holds it
    return view;
}

HandSource NPCFunUI::GetHandSource(int32_t id) const
{
    // Only a filled slot can be dragged from. The range is tested first, so the ID of a shown item
    // is not used as a slot index.
    const bool isPlaced = id < FirstShown && NPCManager::Instance().GetPlacedThing(size_t(id - FirstThing));
    return isPlaced ? HandSource{.Kind = HandKind::NpcFun, .Index = id - FirstThing} : HandSource();
}

HandTarget NPCFunUI::GetHandTarget(int32_t id) const
{
    return id < FirstShown ? HandTarget{HandKind::NpcFun, id - FirstThing} : HandTarget();
}

void NPCFunUI::OnShown()
{
    const NPC* npc = GameObjectManager::Instance().FindNPC(NPCManager::Instance().GetNPC());
    GetWindow()->SetText(npc ? npc->GetName() : std::u16string());
    PlaceLike(NpcTalkUI::Instance());
}

// A script may show it again: then the talk goes on.
void NPCFunUI::OnHidden()
{
    if (!LuaSystem::Instance().IsRunning())
    {
        NPCManager::Instance().Reset();
    }
}

// One option is chosen at a time.
bool NPCFunUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    // -1 stands for events that are no check at all. They go to the cells, as do checks outside
    // the ten options.
    const int32_t option = event.Is(UI::GUINotice::Checked) ? event.Element->GetID() - FirstOption : -1;
    if (option < 0 || option >= OptionCount)
    {
        return Cells.OnEvent(event);
    }
    // The chosen box is set as well, so it ends up checked whatever the click made of it.
    for (int32_t i = 0; i < OptionCount; ++i)
    {
        Find<UI::GUICheckBox>(FirstOption + i)->SetChecked(i == option);
    }
    NPCManager::Instance().SetSelection(uint32_t(option));
    return true;
}
