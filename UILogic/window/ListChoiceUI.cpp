/*
 * Keeps one row of a list current, moved by the arrow keys or set from code, and hands its id to
 * the derived class. OpenChoice() has to come first: it stores the layout and sets Rows, on which
 * filling and choosing depend. The choose button and Enter meet in Choose(), while the return
 * button goes to OnReturn().
 */
#include "UILogic/window/ListChoiceUI.h"

#include "core/message/AskPlayer.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "UILogic/window/ListRow.h"

#include <algorithm>

constexpr int32_t RowHeight = 20; // where the layout has no list

void ListChoiceUI::OpenChoice(const ChoiceLayout& layout)
{
    Layout = layout;
    Fasten(*Open(layout.File, layout.Window)); // without it, nobody gets on
    Rows = FindList(layout.List, RowHeight);
    if (!Rows)
    {
        const UI::GUIRect place = GetWindow()->GetLocalRect();
        // The window's own size sets the list's: one of 300 x 400 gets a list from 16 to 284
        // across and from 16 to 350 down, with the buttons below.
        constexpr float rim = 16, buttons = 50;
        Rows = UI::GUIManager::Instance().AddListBox(
            UI::GUIRect::FromEdges(rim, rim, place.GetWidth() - rim, place.GetHeight() - buttons), GetWindow().Get());
        Rows->Init("", "", RowHeight);
    }
    MessageSubject::Instance().AddWindowReceiver(this);
}

void ListChoiceUI::AddStateRow(const std::u16string& name, LineState state, int32_t id)
{
    struct StateLook
    {
        const char *TextKey, *Colour;
    };
    // The state's value is the index, so the order must follow LineState, and a state has to lie
    // in 0 to 4.
    static constexpr StateLook looks[] = {{"LSS_Close", "T_ServerOffline"},
                                          {"LSS_Normal", "T_ServerNormal"},
                                          {"LSS_Busy", "T_ServerBusy"},
                                          {"LSS_Full", "T_ServerFull"},
                                          {"LSS_Close", "T_ServerOffline"}};
    const StateLook& look = looks[size_t(state)];
    const ColorRecord colour = UILoader::Instance().GetTemplate(look.Colour).FontColor;
    constexpr int32_t nameColumn = 10, gap = 5, width = 60;
    const int32_t column = Layout.StateColumn;
    // With a StateColumn of 170, the name runs from 10 to 165 and the state's word from 170 to
    // 230.
    AddRow(*Rows, "T_ServerName",
           {{name, nameColumn, column - gap, colour}, {GetMessageText(look.TextKey), column, column + width, colour}},
           id);
}

void ListChoiceUI::ChooseRow(int32_t index)
{
    Rows->ActiveList(index);
    // A row that can be seen already leaves the list where it is.
    if (const UI::GUIListItem* row = Rows->GetListItem(index); row && !row->IsOnScreen())
    {
        Rows->ScrollTo(index);
    }
}

bool ListChoiceUI::OnWindowMessage(uint32_t message, uintptr_t key, intptr_t)
{
    if (message != WM_KEYUP || !IsShown() || UI::GUIManager::Instance().IsTyping())
    {
        return false;
    }
    const int32_t chosen = Rows->GetActiveList();
    switch (key)
    {
    case VK_RETURN: Choose(); return true;
    // The arrows stop at the ends. While nothing is chosen (-1), Up gives max(-2, 0) = 0 and Down
    // also gives 0 if there are rows; without rows, Down stays at -1.
    case VK_UP: ChooseRow(std::max(chosen - 1, 0)); return true;
    case VK_DOWN: ChooseRow(std::min(chosen + 1, Rows->GetListCount() - 1)); return true;
    default: return false;
    }
}

bool ListChoiceUI::OnClick(int32_t id)
{
    if (id == Layout.ChooseButton)
    {
        Choose();
    }
    else if (id == Layout.ReturnButton)
    {
        OnReturn();
    }
    // Clicks on other widgets of the window count as dealt with too.
    return true;
}

void ListChoiceUI::Choose()
{
    if (Rows->GetActiveList() == -1)
    {
        InformPlayer(GetMessageText(Layout.NothingChosen));
        return;
    }
    OnChosen(Rows->GetActiveId());
}
