/*
 * Lets a page in the game window show the chat and take what the player does there. Lines become
 * calls to the page and wait in Lines; OnFrame first answers the calls that the page has made,
 * then passes on a few of those waiting. All of this depends on IsShown, which ShowPage changes
 * together with opening or closing the page. A page just opened gets its filter and channel first,
 * then the recorded lines in one go.
 */
#include "UILogic/chat/ChatOutIEWin.h"

#include "core/config/ClientConfig.h"
#include "gui/text/TextLayout.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/social/RelationManager.h"
#include "logic/team/TeamLogic.h"
#include "platform/Text.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/chat/ChatUI.h"

namespace
{
// What the player can do about somebody whose name he clicks in the page.
enum class Choice : uint8_t
{
    // The page sends these as numbers, so their order must agree with it. A number that it leaves
    // out is read as 0 and means Talk.
    Talk = 0,
    Befriend,
    InviteToTeam,
    JoinTeam,
    InviteToGuild,
    Block
};

// The page shows no more lines, and in a flood a frame tells it a few: it would be busy for longer than it may.
constexpr size_t MostLines = 100, MostAtOnce = 2;

// Of the page, in bytes. It writes no longer ones, and a damaged one would hold up the game.
constexpr size_t LongestText = 1000;

// Goes straight to the page, ahead of whatever still waits in Lines.
void CallPage(std::string name, std::vector<PageCall::Value> values)
{
    if (Window* window = GameWindow::Get())
    {
        window->CallPage({std::move(name), std::move(values)});
    }
}

// Zero and an empty text stand for a value that the page has left out.
uint8_t GetNumber(const PageCall& call, size_t index)
{
    // A value of another type gives null too and counts as left out. Only the low eight bits of a
    // number are kept: 257 becomes 1.
    const auto* number = index < call.Values.size() ? std::get_if<int32_t>(&call.Values[index]) : nullptr;
    return number ? uint8_t(*number) : 0;
}

std::u16string GetText(const PageCall& call, size_t index)
{
    const auto* text = index < call.Values.size() ? std::get_if<std::string>(&call.Values[index]) : nullptr;
    // A text that is too long is not cut but counts as empty, so Send drops such a message as a
    // whole.
    return text && text->size() <= LongestText ? Utf8ToWide(*text) : u"";
}

// Nobody writes in the name of the system.
bool IsForPlayers(ChatChannel channel)
{
    // Takes in whatever ChatChannel lists from Whisper to Local: a channel added between them is
    // open to players as well.
    return (channel >= ChatChannel::Whisper && channel <= ChatChannel::Local) || channel == ChatChannel::World;
}

void Choose(Choice choice, const std::u16string& name)
{
    // The number comes from the page, and one beyond Block matches no case and does nothing.
    switch (choice)
    {
    case Choice::Talk: return ChatUI::Instance().StartPrivateChat(name);
    case Choice::Befriend: return RelationManager::Instance().RequestAddRelation(RelationKind::Friend, name);
    case Choice::InviteToTeam: return TeamLogic::Instance().InvitePlayer(name);
    case Choice::JoinTeam: return TeamLogic::Instance().ApplyToJoin(name);
    case Choice::InviteToGuild: return void(ConsortiaManager::Instance().InviteMember(name));
    case Choice::Block: return RelationManager::Instance().AskToBlacklist(name);
    }
}
}

void ChatOutIEWin::ShowPage(bool isShown)
{
    Window* window = GameWindow::Get();
    // The window is tested first: without one, IsShown keeps its value, and a later call can still
    // open the page. The exchange stores the new state while it compares, so that a repeated call
    // ends here.
    if (!window || isShown == std::exchange(IsShown, isShown))
    {
        return;
    }
    Lines.clear();
    if (!isShown)
    {
        return window->ClosePage();
    }
    const ChatLogic& chat = ChatLogic::Instance();
    window->OpenPage(ClientConfig::Instance().GetLocalizationPath() + "UI/Chat.html");
    CallPage("setChnlFlit", {chat.GetChannelFilter()});
    CallPage("setChnl", {int32_t(chat.GetInputChannel())});
    Fill(chat.GetChannelFilter());
}

void ChatOutIEWin::OnChatRecord(const ChatRecord& line)
{
    if (IsShown && !IsPrivateTalk(line.Channel))
    {
        Add(line);
    }
}

void ChatOutIEWin::OnChatResult(const ChatResult& result)
{
    if (const std::u16string text = ChatUI::GetText(result); IsShown && !text.empty())
    {
        Add({.Text = text});
    }
}

// Links are words here.
void ChatOutIEWin::Add(const ChatRecord& line)
{
    // The page gets these values by position, so their order is part of what both sides agree on.
    // A time of 0 is sent as an empty text.
    Lines.push_back({"addTalkWithName",
                     {int32_t(line.Channel), WideToUtf8(line.Speaker), WideToUtf8(line.Target),
                      WideToUtf8(UI::GetPlainText(line.Text, {.Links = true})),
                      WideToUtf8(line.Time == 0 ? u"" : TimeTools::FormatClock(line.Time))}});
    // The oldest waiting call gives way: of 130 lines from Fill, the last 100 reach the page.
    if (Lines.size() > MostLines)
    {
        Lines.pop_front();
    }
}

void ChatOutIEWin::Fill(uint8_t filter)
{
    const std::vector<const ChatRecord*> lines = ChatLogic::Instance().GetRecords(filter);
    // Without any records, the page and the queue stay as they are.
    if (lines.empty())
    {
        return;
    }
    Lines.clear(); // they are among these
    // This call goes out at once while the lines below only queue up, so the page is emptied
    // before Tell hands it the first of them.
    CallPage("clearContent", {0, "", "", "", ""});
    for (const ChatRecord* line : lines)
    {
        Add(*line);
    }
    // Enough for all, as Add keeps no more than that; the small share per frame is for lines that
    // come one by one.
    Tell(MostLines);
}

void ChatOutIEWin::Tell(size_t most)
{
    for (; most > 0 && !Lines.empty(); --most)
    {
        // Needs the game window whenever a line waits. The call is moved out, so what is left of
        // it must be removed right away.
        GameWindow::Get()->CallPage(std::move(Lines.front()));
        Lines.pop_front();
    }
}

void ChatOutIEWin::OnFrame()
{
    // IsShown is asked again before each call, since an answer may switch the chat to its other
    // mode.
    while (IsShown)
    {
        const auto call = GameWindow::Get()->TakePageCall();
        if (!call)
        {
            break;
        }
        Answer(*call);
    }
    // With ten lines waiting, this takes five frames.
    Tell(MostAtOnce);
}

void ChatOutIEWin::Answer(const PageCall& call)
{
    ChatLogic& chat = ChatLogic::Instance();
    // Values are read by their position in the call, and a name that matches none of these is
    // passed over.
    if (call.Name == "send")
    {
        Send(ChatChannel(GetNumber(call, 0)), GetText(call, 1), GetText(call, 2));
    }
    else if (call.Name == "chngChnl")
    {
        ChatInWinUI::Instance().SetChannel(ChatChannel(GetNumber(call, 0)));
    }
    else if (call.Name == "chngChnlFlit")
    {
        // This changes the filter that ChatLogic keeps, while "selChnfilter" only fills the page
        // anew by the filter it brings along.
        chat.SetChannelFilter(GetNumber(call, 0));
    }
    else if (call.Name == "selChnfilter")
    {
        Fill(GetNumber(call, 0));
    }
    else if (call.Name == "selChnPopBtn" && !GetText(call, 1).empty())
    {
        Choose(Choice(GetNumber(call, 0)), GetText(call, 1));
    }
    else if (call.Name == "switchUI")
    {
        ChatUI::Instance().SetMode(ChatUI::Mode::Window);
    }
}

void ChatOutIEWin::Send(ChatChannel channel, const std::u16string& text, const std::u16string& target)
{
    // The channel is any number that the page sends, so it is checked here before ChatLogic gets
    // the line.
    if (text.empty() || !IsForPlayers(channel))
    {
        return;
    }
    const auto refusal = ChatLogic::Instance().Send({.Channel = channel, .Text = text, .Target = target});
    // A refusal appears as a line in the page itself; an empty key means that there is nothing to
    // tell.
    if (const std::string_view key = ChatUI::GetTextKey(refusal); !key.empty())
    {
        Add({.Text = GetMessageText(key)});
    }
}
