#include "core/message/AskPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/guild/ConsortiaTabs.h"

void ConsortiaTab::Open(std::string_view page)
{
    LayoutWindow::Open("Consortia.xml", page);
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
