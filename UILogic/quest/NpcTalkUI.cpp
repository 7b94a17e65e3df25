/*
 * Shows what an NPC says and, below it, one row for each entry that the player can choose. OnTalk
 * and ShowText both end in the private Show, which begins the visit, lays the parts out from top
 * to bottom and shows the window last. A row's ID is its index in Entries, so the two are always
 * filled together. Hiding the window finishes the visit.
 */
#include "UILogic/quest/NpcTalkUI.h"

#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/window/ListRow.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int32_t MainWindow = 170009, Area = 170001, TalkText = 170010;
constexpr float Gap = 8; // above and below the line between what he says and the entries
}

void NpcTalkUI::SetUp()
{
    Open("NpcTalk.xml", MainWindow);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect());
    const UI::ElementRef<UI::GUIContainer> area = Find<UI::GUIContainer>(Area);
    // The scroll bar's width is taken off, so that neither the line nor the rows run under it.
    const float width = area->GetLocalRect().GetWidth() - area->GetScrollBar().GetLocalRect().GetWidth();
    Line = MakeWidget(UILoader::Instance().GetTemplate("T_Suspend_Separatorline"), *area);
    // Rounded down to a whole position: an area of 300 with a line of 275 gives 12, not 12.5.
    Line->SetPosition({std::floor((width - Line->GetLocalRect().GetWidth()) / 2), 0});
    // It has no height yet; Show sets that from the number of entries.
    Rows = UI::GUIManager::Instance().AddListBox(UI::GUIRect::FromEdges(0, 0, width, 0), area.Get());
    constexpr int32_t rowHeight = 20;
    Rows->Init("", "", rowHeight);
    Find<UI::GUIText>(TalkText)->SetRules({.Links = true, .LinksLead = false}); // who follows one leaves the NPC
    NPCTalkManager::Instance().AddListener(this);
}

void NpcTalkUI::OnTalk(const NPCTalk& talk)
{
    // A greeting without a local record leaves the text empty, but the entries are still offered.
    const NPCLocal* local = GameObjectInfoRegistry::Instance().GetLocalName(talk.Greeting);
    Show(talk.Npc, local ? local->Description : std::u16string(),
         NPCTalkManager::Instance().CollectTalkEntries(talk.Npc, talk.Services));
}

void NpcTalkUI::ShowText(uint32_t npc, const std::u16string& text)
{
    Show(npc, text, {});
}

void NpcTalkUI::Show(uint32_t npc, const std::u16string& text, std::vector<NPCTalkEntry> entries)
{
    const NPC* speaker = GameObjectManager::Instance().FindNPC(npc);
    // On failure the window is closed, so that the words and entries of an earlier talk do not
    // stay open under it.
    if (!speaker || !Visit.Begin(npc))
    {
        Hide();
        return;
    }
    GetWindow()->SetText(speaker->GetName());
    const UI::ElementRef<> talk = Find(TalkText);
    // The line and the rows are placed from the bottom of this text, so it has to be set before
    // they are moved.
    talk->SetAuto(true);
    talk->SetText(text);
    Entries = std::move(entries);
    Rows->ClearItem();
    const auto left = int32_t(talk->GetLocalRect().Left), right = int32_t(Rows->GetLocalRect().GetWidth());
    for (size_t i = 0; i < Entries.size(); ++i)
    {
        AddRow(*Rows, "T_NPC_QUEST", {{Entries[i].Label, left, right}}, int32_t(i));
    }
    Line->SetVisible(!Entries.empty());
    Line->SetPosition({Line->GetPosition().X, talk->GetLocalRect().Bottom + Gap});
    UI::GUIRect place = Rows->GetLocalRect();
    // With the line ending at 108 and three rows of 20, the list runs from 116 to 176. Without
    // entries it has no height.
    place.Top = Line->GetLocalRect().Bottom + Gap;
    place.Bottom = place.Top + float(int32_t(Entries.size()) * Rows->GetItemHeight());
    Rows->SetRect(place);
    Find<UI::GUIContainer>(Area)->ScrollToTop();
    LayoutWindow::Show();
}

bool NpcTalkUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    // As size_t, -1 becomes the largest value, so the one comparison below turns away both other
    // events and rows that do not exist.
    const auto row = size_t(event.Is(UI::GUINotice::RowClicked) ? event.Element->GetID() : -1);
    if (row >= Entries.size())
    {
        return false;
    }
    // Entry and NPC are copied before Hide, which finishes the visit. The entry may also start a
    // new talk, and that replaces Entries while the call is still running.
    const NPCTalkEntry entry = Entries[row];
    const uint32_t npc = Visit.GetNpc();
    Hide(); // what the entry opens may be this window
    entry.Injector->OnTalkEntrySelected(npc, entry.Id);
    return true;
}

UI::IGUIElement* NpcTalkUI::FindEntryRow(uint32_t entry, const INPCTalkInjector& injector) const
{
    // The ID alone is not enough: the entry must also come from the same injector.
    const auto found = std::ranges::find_if(Entries, [&](const NPCTalkEntry& each)
                                            { return each.Id == entry && each.Injector == &injector; });
    return found == Entries.end() ? nullptr : Rows->GetListItem(int32_t(found - Entries.begin()));
}
