/*
 * Runs the menu window and the player's change to another line. A click on the line button asks
 * for the list, its arrival opens the choice in place of the menu, and ChooseLine sends the
 * request and starts a timed message box. The change ends with LineEntered, with a refusal, or
 * with the box running out, which is treated as a refusal too. Each of these ends also makes the
 * box forget this window.
 */
#include "UILogic/hud/MainOptionUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/GameSession.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/automation/AutoFightLogic.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "session/KeepLiveManager.h"
#include "UILogic/hud/SystemSetUI.h"
#include "UILogic/window/LineChoiceUI.h"

namespace
{
constexpr int32_t WindowId = 290000, SettingsButton = 290002, LineButton = 290003, ExitButton = 290005,
                  ReturnButton = 290006;
}

void MainOptionUI::SetUp()
{
    Open("MainOptionUI.xml", WindowId);
    PlaceInMiddle();
    LineChoiceUI::Instance().MoveIntoWorld();
    ChangeLineLogic::Instance().AddListener(this);
    MessageSubject::Instance().AddWindowReceiver(this);
    LuaSystem::Instance().Bind("UIShow.ShowSysOptionUI",
                               []
                               {
                                   LineChoiceUI::Instance().Hide(); // which would cover it
                                   Instance().Toggle();
                               });
}

bool MainOptionUI::OnClick(int32_t id)
{
    switch (id)
    {
    case SettingsButton: SystemSetUI::Instance().Show(); break;
    // Returns without hiding the menu, because OnChangeLineEvent takes the list only while the
    // menu is shown.
    case LineButton: ChangeLineLogic::Instance().RequestLineList(); return true;
    case ExitButton: KeepLiveManager::Instance().ShowExitGameBox(); break;
    case ReturnButton: break;
    default: return false;
    }
    Hide();
    return true;
}

bool MainOptionUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    const bool isEscape = message == WM_KEYUP && wParam == VK_ESCAPE;
    if (isEscape)
    {
        Toggle();
    }
    // Only a released Escape is claimed; other messages give false.
    return isEscape;
}

void MainOptionUI::ShowLines()
{
    // The callback keeps a pointer to this window, so the window must outlive the choice.
    LineChoiceUI::Instance().ShowLines(CurrentSession.Server, ChangeLineLogic::Instance().GetLines(),
                                       CurrentSession.Line, [this](uint8_t line) { ChooseLine(line); });
    Hide();
}

// 0 leads back to the menu.
void MainOptionUI::ChooseLine(uint8_t line)
{
    if (line == 0)
    {
        LineChoiceUI::Instance().Hide();
        Show();
        return;
    }
    // The box opens only if the request could be made; otherwise the choice stays as it is.
    if (ChangeLineLogic::Instance().RequestChangeLine(line))
    {
        constexpr uint32_t patience = 20; // seconds
        GetMessageBox().ShowTimed(0, IMessageBox::None, GetMessageText("WaitForServerSyn"), u"{%time}", patience, this);
    }
}

// The server has not answered in time.
void MainOptionUI::OnMessageBoxResult(const MessageBoxResult&)
{
    // Takes the same way as a refusal from the server, so the player gets the general error text.
    OnChangeLineError(Refusal::Other);
}

void MainOptionUI::OnChangeLineEvent(Event event)
{
    if (event == Event::ListReceived && IsShown()) // else he has changed his mind
    {
        ShowLines();
    }
    else if (event == Event::Accepted)
    {
        AutoFightLogic::Instance().Stop(); // while the line that he leaves still hears of it
    }
    else if (event == Event::LineEntered)
    {
        GetMessageBox().Forget(this);
        LineChoiceUI::Instance().Hide();
        TellPlayer("Line_Entered", {{u"{%line}", Format(u"%d", CurrentSession.Line)}});
    }
}

void MainOptionUI::OnChangeLineError(Refusal reason)
{
    // Comes before the reason is told, so the wait is over whichever refusal it is.
    GetMessageBox().Forget(this);
    switch (reason)
    {
    case Refusal::Full: return TellPlayer("Line_Err_Full");
    case Refusal::SameLine: return InformPlayer(GetMessageText("Line_Err_SameLine"));
    case Refusal::InInstance: return TellPlayer("Line_Err_InRepetition");
    case Refusal::Other: return TellPlayer("Line_Err_UnKnow");
    }
}
