#include "UILogic/chat/PlayerMenu.h"

#include "logic/social/RelationManager.h"
#include "logic/trade/TradeManager.h"
#include "platform/Window.h"
#include "UILogic/chat/ChatUI.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 880000;
}

void PlayerMenu::OpenFor(const std::u16string& name, std::initializer_list<Entry> entries, std::function<void()> remove)
{
    if (!GetWindow())
    {
        Open("ChatCfg.xml", WindowId);
    }
    Name = name;
    OnRemove = std::move(remove);
    // In the order of the layout; those below a hidden one move up.
    constexpr float margin = 6;
    float bottom = margin;
    for (UI::IGUIElement* button : GetWindow()->GetChildren())
    {
        const bool isOffered = std::ranges::find(entries, button->GetID()) != entries.end();
        button->SetVisible(isOffered);
        if (isOffered)
        {
            button->SetPosition({margin, bottom});
            bottom = button->GetLocalRect().Bottom;
        }
    }
    const Window::Point pointer = GameWindow::Get() ? GameWindow::Get()->CursorPosition() : Window::Point{};
    UI::GUIRect place = GetWindow()->GetLocalRect().MovedTo({float(pointer.X) - 10, float(pointer.Y) - 10});
    place.Bottom = place.Top + bottom + margin;
    GetWindow()->SetRect(place);
    Show();
}

bool PlayerMenu::OnClick(int32_t id)
{
    Hide();
    switch (id)
    {
    case Remove: OnRemove(); return true;
    case Befriend: RelationManager::Instance().RequestAddRelation(RelationKind::Friend, Name); return true;
    case Talk: ChatUI::Instance().StartPrivateChat(Name); return true;
    case Block: RelationManager::Instance().AskToBlacklist(Name); return true;
    case Trade: TradeManager::Instance().RequestTrade(Name); return true;
    default: return false;
    }
}
