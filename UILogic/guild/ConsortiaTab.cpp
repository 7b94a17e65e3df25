/*
 * Gives the guild tabs their common helpers: one turns away id 0, which means no choice, the other
 * writes texts into widgets.
 */
#include "core/message/AskPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/guild/ConsortiaTabs.h"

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
