#include "core/message/AskPlayer.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/guild/ConsortiaTabs.h"

void ConsortiaTab::OpenPage(int32_t index)
{
    const auto* bar = UI::As<UI::GUITabBar>(UI::GUIManager::Instance().FindElement("ConTabBar"));
    if (UI::GUITab* page = bar ? bar->GetTab(index) : nullptr)
    {
        Open(*page);
    }
    ConsortiaNoticeRegister::Instance().AddListener(this);
}

bool ConsortiaTab::IsChosen(uint32_t id)
{
    if (id == 0)
    {
        InformPlayer(GetMessageText("NoSelectWarning"));
    }
    return id != 0;
}

void ConsortiaTab::ShowDetails(std::initializer_list<Detail> details) const
{
    for (const Detail& detail : details)
    {
        Find(detail.Widget)->SetText(detail.Text);
    }
}
