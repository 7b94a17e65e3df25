#include "UILogic/hud/MainOptionUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "core/session/KeepLiveManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/hud/SystemSetUI.h"
#include "UILogic/LineChoiceUI.h"

namespace
{
constexpr int32_t WindowId = 290000, SettingsButton = 290002, LineButton = 290003, ExitButton = 290005,
                  ReturnButton = 290006;
}

void MainOptionUI::SetUp()
{
    Open("MainOptionUI.xml", WindowId);
    PlaceInPicture();
    ChangeLineLogic::Instance().AddListener(this);
    LuaSystem::Instance().Bind("UIShow.ShowSysOptionUI", [] { Instance().Toggle(); });
}

bool MainOptionUI::OnClick(int32_t id)
{
    switch (id)
    {
    case SettingsButton: SystemSetUI::Instance().Show(); break;
    case LineButton: ChangeLineLogic::Instance().RequestLineList(); return true;
    case ExitButton: KeepLiveManager::Instance().ShowExitGameBox(); break;
    case ReturnButton: break;
    default: return false;
    }
    Hide();
    return true;
}

void MainOptionUI::ShowLines()
{
    const auto choose = [](uint8_t line)
    {
        if (line == 0)
        {
            LineChoiceUI::Instance().Hide();
            Instance().Show();
        }
        else
        {
            ChangeLineLogic::Instance().RequestChangeLine(line);
        }
    };
    Hide();
    LineChoiceUI::Instance().ShowLines(u"", ChangeLineLogic::Instance().GetLines(), 0, choose);
}

void MainOptionUI::OnChangeLineEvent(Event event)
{
    if (event == Event::ListReceived)
    {
        ShowLines();
    }
    else if (event == Event::LineEntered)
    {
        LineChoiceUI::Instance().Hide();
    }
}

void MainOptionUI::OnChangeLineError(Refusal reason)
{
    switch (reason)
    {
    case Refusal::Full: return TellPlayer("Line_Err_Full");
    case Refusal::SameLine: return InformPlayer(GetMessageText("Line_Err_SameLine"));
    case Refusal::InInstance: return TellPlayer("Line_Err_InRepetition");
    case Refusal::Other: return TellPlayer("Line_Err_UnKnow");
    }
}
