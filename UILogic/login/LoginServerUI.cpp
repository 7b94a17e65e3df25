#include "UILogic/login/LoginServerUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/NetClient.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/WindowMessages.h"
#include "session/LoginServerManage.h"
#include "UILogic/window/LineChoiceUI.h"

namespace
{
enum Box : uint32_t
{
    LineQuest,   // waits for the login server
    Arrival,     // waits for the game server
    OtherGame,   // asks whether to end the game that the account is in
    Repetition,  // asks whether to wait, after too many logins
    SecondChance // waits, and chooses the line again
};

constexpr uint32_t AnswerSeconds = 20, SecondChanceSeconds = 25;

void Inform(const char* textKey)
{
    GetMessageBox().Close();
    InformPlayer(GetMessageText(textKey));
}
}

void LoginServerUI::SetUp()
{
    OpenChoice({"ChooseServerUI.xml", "ChooseServerWin", "ServerListBox", 190102, 190103, 140, "MustSelectServer"});
    LoginServerManage::Instance().AddListener(this);
    Refresh();
    Show();
}

// They come one by one. What the player has chosen meanwhile stays; what was only offered gives way to a better one.
void LoginServerUI::Refresh()
{
    const LoginServerManage& servers = LoginServerManage::Instance();
    const std::optional<uint8_t> last = servers.GetLastLoginServer();
    const int32_t chosen = Rows->GetActiveId();
    const bool hasChosen = chosen != Offered;
    Rows->ClearItem();
    for (const auto& [id, group] : servers.GetServerMap())
    {
        AddStateRow(group.Name, servers.GetGroupState(id), id);
    }
    const UI::ElementRef<> name = Find("LastLoginWin")->FindChild("Name");
    name->SetText(last ? servers.GetGroup(*last)->Name : u"");
    const std::optional<uint8_t> offered = last ? last : servers.GetPreferredServer();
    Offered = offered ? *offered : -1;
    ChooseRow(Rows->FindRow(hasChosen ? chosen : Offered));
}

bool LoginServerUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    if (message == WM_CONNECTION_LOST)
    {
        if (LoginServerManage& servers = LoginServerManage::Instance(); servers.NeedsServer())
        {
            servers.GiveUp(NetClient::Instance().WasReached() ? "DisconnectServer" : "ConnectGameServerFailed");
        }
        return true;
    }
    return ListChoiceUI::OnWindowMessage(message, wParam, lParam);
}

void LoginServerUI::OnReturn()
{
    LoginServerManage::Instance().ReturnToLogo();
}

void LoginServerUI::ShowServers()
{
    LineChoiceUI::Instance().Hide();
    Refresh();
    Show();
}

void LoginServerUI::ShowLinesOf(uint8_t group)
{
    const LoginServerManage& servers = LoginServerManage::Instance();
    const ServerGroupRecord* server = servers.GetGroup(group);
    if (!server)
    {
        return;
    }
    Group = group;
    std::vector<ServerLine> lines;
    for (int32_t line = 1; line <= servers.GetMaxLineId(group); ++line)
    {
        lines.push_back({uint8_t(line), servers.GetLineState(group, uint8_t(line))});
    }
    Hide();
    LineChoiceUI::Instance().ShowLines(server->Name, lines, servers.GetPreferredLine(group),
                                       [this](uint8_t line) { line == 0 ? ShowServers() : ChooseLine(line); });
}

void LoginServerUI::ChooseLine(uint8_t line)
{
    LoginServerManage& servers = LoginServerManage::Instance();
    Line = line;
    if (!servers.SelectLine(Group, line))
    {
        const bool isFull = servers.GetLineState(Group, line) == LineState::Full;
        Inform(isFull ? "ServerFull" : "ServerOffline");
    }
}

void LoginServerUI::QuestGameServerInfo()
{
    Wait(LineQuest, "QuestGameServerInfo", AnswerSeconds);
}

void LoginServerUI::LoginingServer()
{
    Wait(Arrival, "LoginingServer", AnswerSeconds);
}

void LoginServerUI::LineFull(uint8_t group)
{
    ShowLinesOf(group);
    Inform("ServerFull");
}

void LoginServerUI::KickGamePlayer()
{
    Ask(OtherGame, "KickGamePlayer");
}

void LoginServerUI::ContinuallyLogin()
{
    Ask(Repetition, "ContinuallyLogin");
}

void LoginServerUI::Ask(uint32_t box, const char* textKey)
{
    GetMessageBox().Close();
    GetMessageBox().Show(box, IMessageBox::Both, GetMessageText(textKey), this);
}

void LoginServerUI::Wait(uint32_t box, const char* textKey, uint32_t seconds)
{
    GetMessageBox().Close();
    GetMessageBox().ShowTimed(box, IMessageBox::None, GetMessageText(textKey), u"{%time}", seconds, this);
}

void LoginServerUI::OnMessageBoxResult(const MessageBoxResult& result)
{
    GetMessageBox().Close();
    const bool agrees = result.Button == MessageBoxResult::FirstButton;
    switch (result.BoxId)
    {
    case LineQuest: return LoginServerManage::Instance().GiveUp("QuestGameServerInfoFailed");
    case Arrival: return LoginServerManage::Instance().GiveUp("ConnectGameServerFailed");
    case OtherGame: return agrees ? EndOtherGame() : ShowServers();
    case Repetition: return agrees ? Wait(SecondChance, "AnewLogin", SecondChanceSeconds) : ShowServers();
    case SecondChance: return ChooseLine(Line);
    default: break;
    }
}

void LoginServerUI::EndOtherGame()
{
    LoginServerManage::Instance().ForceLogin();
    Wait(SecondChance, "AutoLogin", SecondChanceSeconds);
}
