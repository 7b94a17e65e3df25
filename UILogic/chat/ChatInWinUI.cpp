/*
 * Shows the chat inside the game: a history with tabs, an index that is filled on demand, and a
 * bar to write in with a menu of channels. The records, the input channel and the filter live in
 * ChatLogic; choosing a tab builds the history anew from there, and later records are added as
 * they come. Tables tie widget ids to channels for clicks, tabs and boxes alike. OnEnter leads the
 * writing: it opens the bar, closes it or sends the line. SetUp has to come first, since it finds
 * the windows and colours that the rest relies on.
 */
#include "UILogic/chat/ChatInWinUI.h"

#include "core/config/ClientConfig.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/input/PreUIMessage.h"
#include "gui/input/TakenPress.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "UILogic/chat/CChatBubbleUI.h"
#include "UILogic/chat/CEmotionManager.h"
#include "UILogic/chat/ChatUI.h"

#include <algorithm>
#include <ranges>

namespace
{
constexpr int32_t HistoryId = 881000, HistoryList = 881051, TabBar = 882041, AllTab = 882031, SystemTab = 882032,
                  WorldTab = 882030, IndexButton = 882004, ClearButton = 880010, HelpButton = 880011,
                  PageButton = 880012;
constexpr int32_t IndexId = 882000, IndexList = 882020, IndexFill = 882003, IndexClear = 882002, IndexClose = 882005,
                  WorldBox = 882010;
constexpr int32_t BarId = 881060, ChannelButton = 881061, EmotionButton = 880009, MainEdit = 881062,
                  WhisperEdit = 881063, TargetEdit = 881064;
constexpr int32_t ChannelsId = 881101;

// With their frames.
constexpr int32_t MainField[] = {MainEdit, 881080, 881081, 881082};
constexpr int32_t WhisperFields[] = {WhisperEdit, TargetEdit, 881090, 881091, 881092, 881095, 881096, 881097};

constexpr size_t MostSent = 50;

// Where the player can write, and the widgets for that: a tab with its lines, the button that chooses it, and the boxes
// for whether the server sends it and whether it stands in the index.
struct InputChannel
{
    ChatChannel Channel;
    int32_t Tab, Button, Box, IndexBox;
};
// The first entry is also what SetChannel falls back to for a channel that is not in this table.
constexpr InputChannel InputChannels[] = {
    {.Channel = ChatChannel::Local, .Tab = 882025, .Button = 881128, .Box = 881113, .IndexBox = 882011},
    {.Channel = ChatChannel::Camp, .Tab = 882026, .Button = 881129, .Box = 881114, .IndexBox = 882012},
    {.Channel = ChatChannel::Team, .Tab = 882028, .Button = 881130, .Box = 881115, .IndexBox = 882013},
    {.Channel = ChatChannel::Guild, .Tab = 882029, .Button = 881131, .Box = 881116, .IndexBox = 882014},
    {.Channel = ChatChannel::Whisper, .Tab = 882027, .Button = 881132, .Box = 881117, .IndexBox = 882015},
};

// The member pointer says which of the ids is compared, so one search serves tabs, buttons and
// both kinds of boxes. Null for an id of another sort lets the handlers try one kind after the
// other.
const InputChannel* FindInput(int32_t InputChannel::*widget, int32_t id)
{
    const auto found = std::ranges::find(InputChannels, id, widget);
    return found == std::end(InputChannels) ? nullptr : found;
}

// The words before lines of a channel, and their colour.
struct ChannelLook
{
    ChatChannel Channel;
    const char *TextKey, *Template;
};
// A channel without an entry here never gets into the lists, because AddTo passes over its lines.
constexpr ChannelLook ChannelLooks[] = {
    {ChatChannel::Whisper, "SaytoU", "T_PrivatelyColor"},
    {ChatChannel::OwnWhisper, "SentTo", "T_ToselfColor"},
    {ChatChannel::Team, "Team", "T_TeamColor"},
    {ChatChannel::Guild, "Guild", "T_GuildColor"},
    {ChatChannel::Camp, "HV", "T_CampColor"},
    {ChatChannel::Local, "Local", "T_LocalColor"},
    {ChatChannel::System, "System", "T_SystemColor"},
    {ChatChannel::GMCall, "GMCall", "T_GMColor"},
};

bool IsInTab(const ChatRecord& line, int32_t tab)
{
    // Both directions of a whisper belong to the same tab.
    const ChatChannel channel = line.Channel == ChatChannel::OwnWhisper ? ChatChannel::Whisper : line.Channel;
    switch (tab)
    {
    case AllTab: return channel != ChatChannel::System;
    // A line can stand in several tabs: one of GMCall is in this and in AllTab. News come here
    // from whatever channel they have.
    case SystemTab: return channel == ChatChannel::System || channel == ChatChannel::GMCall || line.IsNews;
    default: const InputChannel* input = FindInput(&InputChannel::Tab, tab); return input && input->Channel == channel;
    }
}
}

void ChatInWinUI::SetUp()
{
    constexpr std::string_view font = "T_ChatHistoryFont";
    for (const char* layout : {"ChatWinUI.xml", "ChatRegister.xml", "ChatCfg.xml"})
    {
        Load(layout); // each may have windows and colours of all of them
    }
    Open("ChatWinUI.xml", HistoryId);
    IndexWindow = Open("ChatWinUI.xml", IndexId);
    Bar = Open("ChatRegister.xml", BarId);
    Channels = Open("ChatRegister.xml", ChannelsId);
    Tabs = Find<UI::GUITabBar>(TabBar);
    History = ChatList(Find<UI::GUIListBox>(HistoryList), font);
    Index = ChatList(Find<UI::GUIListBox>(IndexList), font);
    SetHints({{EmotionButton, "Emotion"},
              {ClearButton, "ClearHistroy"},
              {HelpButton, "CharHelpBtn"},
              {IndexButton, "IndexHistory"}});
    SetCloseButtons({IndexClose});
    for (int32_t edit : {MainEdit, WhisperEdit, TargetEdit})
    {
        Find(edit)->SetEventReceiver(this); // or their keys end at the bar
    }
    Find(PageButton)->SetEnable(ClientConfig::Instance().GetDisplay().Window != 0); // nothing can stand beside it
    for (const InputChannel& input : InputChannels)
    {
        Find<UI::GUICheckBox>(input.IndexBox)->SetChecked(true);
    }
    // What is said to the whole world stands on the page beside the game alone.
    Tabs->SetTabEnable(FindOptional<UI::GUITab>(WorldTab)->GetIndex(), false);
    FindOptional(WorldBox)->SetEnable(false);
    // Before the notices, which take their colour from here, and before the listener is added,
    // because lines that came without a look would be dropped.
    for (const ChannelLook& look : ChannelLooks)
    {
        Looks[look.Channel] = {GetMessageText(look.TextKey), UILoader::Instance().GetTemplate(look.Template).FontColor};
    }
    // ChatNotice0 to ChatNotice5. They go straight into the list and are no records of ChatLogic,
    // so they are gone once ShowTab has filled the history anew.
    for (int notice = 0; notice < 6; ++notice)
    {
        History.Add(
            {.Text = GetMessageText(Format("ChatNotice%d", notice)), .Color = Looks[ChatChannel::System].Color});
    }
    ChatLogic::Instance().AddListener(this);
    MapManager::Instance().AddListener(this);
    PreUIMessage::Instance().Add(this);
}

int32_t ChatInWinUI::GetTab() const
{
    const UI::GUITab* page = Tabs->GetTab(Tabs->GetCurrentTab());
    return page ? page->GetID() : AllTab;
}

std::u16string ChatInWinUI::GetHint(const UI::IGUIElement& element) const
{
    return element.GetID() == PageButton ? GetMessageText(IsShown() ? "ChangeOutChatUI" : "ChangeInChatUI")
                                         : LayoutWindow::GetHint(element);
}

void ChatInWinUI::ShowChat(bool isShown)
{
    MoveLine(isShown);
    GetWindow()->SetVisible(isShown);
    Bar->SetVisible(isShown);
    Channels->SetVisible(false);
    IndexWindow->SetVisible(false);
    CEmotionManager::Instance().Hide();
    for (const InputChannel& input : InputChannels)
    {
        // The filter is kept in ChatLogic, so the boxes are set from it each time and not trusted
        // to be up to date.
        const bool isHeard = PassesFilter(input.Channel, ChatLogic::Instance().GetChannelFilter());
        Find<UI::GUICheckBox>(input.Box)->SetChecked(isHeard);
    }
    // Last, because it may call Write: if the focus is still in the bar, the bar is shown again
    // for the line he has begun, even when the rest of the chat goes.
    SetChannel(ChatLogic::Instance().GetInputChannel());
}

void ChatInWinUI::MoveLine(bool isHome)
{
    constexpr const char* places[] = {"UIT_ChatEditPos", "UIT_ChatChannelPos"};
    const UI::ElementRef<> windows[] = {Bar, Channels};
    // A home is remembered only while its window is away. A second call in the same direction
    // therefore does nothing, and the place away is never taken for the home. Without a template
    // the window stays, no home is kept, and the way back has nothing to do.
    for (size_t i = 0; i < Homes.size(); ++i)
    {
        const UITemplate* away = UILoader::Instance().FindTemplate(places[i]);
        if (isHome && Homes[i])
        {
            windows[i]->SetPosition(*std::exchange(Homes[i], std::nullopt));
        }
        else if (!isHome && !Homes[i] && away)
        {
            Homes[i] = windows[i]->GetPosition();
            windows[i]->SetPosition(FindCorner(windows[i]->GetLocalRect().MovedTo(away->Rectangle.GetPosition())));
        }
    }
}

void ChatInWinUI::MakeRoomFor(const UI::GUIRect& place)
{
    constexpr float gap = 4;
    // Read once before anything moves, since the bar is itself among the windows that are moved
    // below.
    const UI::GUIRect line = Bar->GetRect();
    if (line.CutTo(place).IsEmpty())
    {
        return;
    }
    for (const UI::ElementRef<>& window : {GetWindow(), Bar, Channels})
    {
        // All three move by the same distance and keep their arrangement. With a place that begins
        // at 500 and a bar that ends at 540, it is 500 - 4 - 540 = -44, and the bar then ends at
        // 496.
        window->SetPosition(window->GetRect().MovedBy({0, place.Top - gap - line.Bottom}).GetPosition());
    }
}

bool ChatInWinUI::OnEnter()
{
    // Another edit has the keys, so Enter is left to it.
    if (!IsWriting() && UI::GUIManager::Instance().IsTyping())
    {
        return false;
    }
    // For a whisper this leads from field to field. Enter in the words without a name goes to the
    // name; Enter in the name, once it is filled, goes to the words; only from there is the line
    // sent.
    if (!GetNextEdit()->IsEditing())
    {
        Write(); // also to look again at what he has begun
    }
    else if (GetNextEdit()->GetText().empty())
    {
        StopWriting();
    }
    else
    {
        Send();
    }
    return true;
}

bool ChatInWinUI::IsWriting() const
{
    const UI::IGUIElement* focused = UI::GUIManager::Instance().GetFocusElement();
    // The bar is null until SetUp has opened it; then nobody is writing.
    return focused && Bar && focused->IsInside(*Bar);
}

void ChatInWinUI::Write()
{
    Bar->SetVisible(true);
    GetNextEdit()->SetEdit(true);
}

void ChatInWinUI::StopWriting()
{
    UI::GUIManager::Instance().KillFocus();
    Bar->SetVisible(IsShown()); // beside the page, the bar is there for one line
}

UI::ElementRef<UI::GUIChatEditEx> ChatInWinUI::GetEdit() const
{
    const bool whispers = ChatLogic::Instance().GetInputChannel() == ChatChannel::Whisper;
    return Find<UI::GUIChatEditEx>(whispers ? WhisperEdit : MainEdit);
}

// Nothing can be whispered to nobody.
UI::ElementRef<UI::GUIChatEditEx> ChatInWinUI::GetNextEdit() const
{
    // While the name is empty it comes first. This holds for the whisper edit alone; the main edit
    // has no name to wait for.
    const UI::ElementRef<UI::GUIChatEditEx> edit = GetEdit(), name = Find<UI::GUIChatEditEx>(TargetEdit);
    return edit->GetID() == WhisperEdit && name->GetText().empty() ? name : edit;
}

void ChatInWinUI::SetChannel(ChatChannel channel)
{
    // The page writes to the whole world, too, for which there is no button here.
    const auto known = std::ranges::find(InputChannels, channel, &InputChannel::Channel);
    // The fallback is also stored in ChatLogic just below, so after this call the input channel is
    // one that has a button.
    const InputChannel& input = known == std::end(InputChannels) ? InputChannels[0] : *known;
    // Asked before the fields change, because hiding the edit that has the focus may end the
    // writing.
    const bool wasWriting = IsWriting(), whispers = input.Channel == ChatChannel::Whisper;
    ChatLogic::Instance().SetInputChannel(input.Channel);
    Channels->SetVisible(false);
    Find(ChannelButton)->SetText(Find(input.Button)->GetText());
    // The other channels share the main edit, so a line he has begun stays when he goes from one
    // of them to another. A whisper has an edit of its own.
    std::ranges::for_each(MainField, [&](int32_t id) { Find(id)->SetVisible(!whispers); });
    std::ranges::for_each(WhisperFields, [&](int32_t id) { Find(id)->SetVisible(whispers); });
    if (wasWriting)
    {
        Write();
    }
}

void ChatInWinUI::InsertLink(const std::u16string& words, const ChatField& data)
{
    // When the link has no room, the player is told so; either way he is led back to the line.
    if (!GetEdit()->AppendItem(words, data))
    {
        TellPlayer("ChatLinksFull");
    }
    Write();
}

ChatRecord ChatInWinUI::MakeLine() const
{
    ChatRecord line{.Channel = ChatLogic::Instance().GetInputChannel(), .Text = GetEdit()->GetText()};
    // From the last link to the first, and the end before the start, because a brace moves all
    // that follows it. In "see Sword now" with a link from 4 to 9, "}" goes in at 9 and "{" at 4,
    // which gives "see {Sword} now". Putting each payload at the front brings them back into the
    // order of the text.
    for (const UI::ChatEditItem& link : GetEdit()->GetItems() | std::views::reverse)
    {
        line.Text.insert(link.End, u"}");
        line.Text.insert(link.Start, u"{");
        line.Links.insert(line.Links.begin(), link.Payload);
    }
    if (line.Channel == ChatChannel::Whisper)
    {
        line.Target = Find(TargetEdit)->GetText();
    }
    return line;
}

void ChatInWinUI::Send()
{
    constexpr std::u16string_view script = u"/Lua ";
    // The next arrow up begins at the newest line again.
    Browsed = 0;
    const UI::ElementRef<UI::GUIChatEditEx> edit = GetEdit();
    const std::u16string text = edit->GetText();
    // Words of a link come from elsewhere: they are never run.
    if (edit->GetID() == MainEdit && edit->GetItems().empty() && text.starts_with(script))
    {
        // Returns before the line is remembered or cleared, so the script stays in the edit and
        // can be run once more.
        LuaSystem::Instance().DoString(WideToUtf8(text.substr(script.size())));
        return;
    }
    // Only the last one is compared: the same line sent three times in a row is kept once, but it
    // is kept again after a different one.
    if (Sent.empty() || Sent.back().Text != text)
    {
        Sent.push_back(GetDraft()); // also one that does not leave: an arrow would take it away
    }
    // One is added at most, so one removal keeps the limit; the oldest stands at the front.
    if (Sent.size() > MostSent)
    {
        Sent.erase(Sent.begin());
    }
    if (!ChatUI::Say(MakeLine()))
    {
        return; // he need not type it again
    }
    edit->Clear();
    History.ShowNewest(); // where it will stand
}

// Before the newest one stands an empty line.
void ChatInWinUI::BrowseSent(bool older)
{
    // Browsed counts back from the end: 0 is the empty line, 1 the newest one sent. With three
    // sent, the arrow up gives 1, 2, 3 and stays at 3; the arrow down goes back to 0 and stays
    // there, as the subtraction is never more than what is left of the unsigned number.
    const size_t next = older ? std::min(Browsed + 1, Sent.size()) : Browsed - std::min<size_t>(Browsed, 1);
    if (std::exchange(Browsed, next) != next) // or what he writes now would be gone
    {
        SetDraft(next == 0 ? Draft() : Sent[Sent.size() - next]);
    }
}

void ChatInWinUI::SetDraft(const Draft& draft)
{
    const UI::ElementRef<UI::GUIChatEditEx> edit = GetEdit();
    edit->Clear();
    size_t end = 0;
    // Puts the line together piece by piece, so that each link gets its data back. "see Sword now"
    // with a link from 4 to 9 becomes "see ", then "Sword" with its payload, then " now" after the
    // loop. The links must be in the order of the text, as each piece begins where the last link
    // ended.
    for (const UI::ChatEditItem& link : draft.Links)
    {
        edit->AppendItem(draft.Text.substr(end, link.Start - end), {});
        edit->AppendItem(draft.Text.substr(link.Start, link.End - link.Start), link.Payload);
        end = link.End;
    }
    edit->AppendItem(draft.Text.substr(end), {});
}

bool ChatInWinUI::OnClick(int32_t id)
{
    if (const InputChannel* input = FindInput(&InputChannel::Button, id))
    {
        SetChannel(input->Channel);
        Write();
        // After Write, which would go to the words if a name is there already. Choosing the
        // whisper thus leads to the name each time, so that he can change it.
        if (input->Channel == ChatChannel::Whisper)
        {
            Find<UI::GUIChatEditEx>(TargetEdit)->SetEdit(true);
        }
        return true;
    }
    switch (id)
    {
    case ChannelButton:
        Channels->SetVisible(!Channels->IsVisible());
        UI::GUIManager::Instance().Top(*Channels);
        return true;
    case EmotionButton:
    {
        const UI::GUIRect button = Find(EmotionButton)->GetRect();
        // The upper left corner of the button is the lower left one of the picker, which so stands
        // right above it. The picker gets the edit of the words even when the name is still empty,
        // since a face has no place in a name.
        CEmotionManager::Instance().TogglePicker(button.GetPosition(), GetEdit());
        return true;
    }
    case ClearButton: History.Clear(); return true;
    case PageButton: ChatUI::Instance().SetMode(IsShown() ? ChatUI::Mode::Page : ChatUI::Mode::Window); return true;
    case IndexButton:
        IndexWindow->SetVisible(!IndexWindow->IsVisible());
        UI::GUIManager::Instance().Top(*IndexWindow);
        FillIndex();
        return true;
    case IndexFill: FillIndex(); return true;
    case IndexClear: Index.Clear(); return true;
    default: return false;
    }
}

bool ChatInWinUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Checked))
    {
        return OnChecked(*event.Element);
    }
    if (event.Is(UI::GUINotice::TabChanged))
    {
        ShowTab();
        return true;
    }
    // Only the edit of the words browses; in that of the name the arrows are left alone. The
    // release of the key is not counted, or each press would go two lines.
    const bool browses = event.Kind == UI::GUIEventKind::Key && event.IsDown && GetEdit()->IsEditing() &&
                         (event.Key == VK_UP || event.Key == VK_DOWN);
    if (browses)
    {
        BrowseSent(event.Key == VK_UP);
        return true;
    }
    // The index is asked only about what the history has not taken.
    return History.OnEvent(event) || Index.OnEvent(event);
}

bool ChatInWinUI::OnChecked(const UI::IGUIElement& box)
{
    // The cast holds as long as only check boxes send this notice.
    const bool isOn = static_cast<const UI::GUICheckBox&>(box).IsChecked();
    // Sets or clears the bits of one channel and leaves the others: with the filter 0110 and the
    // bits 0010, switching off gives 0100, and switching on gives 0110 again.
    const auto change = [isOn](uint8_t filter, ChatChannel channel)
    { return uint8_t(isOn ? filter | GetFilterBits(channel) : filter & ~GetFilterBits(channel)); };
    if (const InputChannel* input = FindInput(&InputChannel::Box, box.GetID()))
    {
        ChatLogic& chat = ChatLogic::Instance();
        chat.SetChannelFilter(change(chat.GetChannelFilter(), input->Channel));
        return true;
    }
    if (const InputChannel* input = FindInput(&InputChannel::IndexBox, box.GetID()))
    {
        // This alone does not change the lines in the index; they follow at the next FillIndex.
        IndexFilter = change(IndexFilter, input->Channel);
        return true;
    }
    return false;
}

// Shows the lines of the chosen tab. The player writes into the channel that he reads.
void ChatInWinUI::ShowTab()
{
    const int32_t tab = GetTab();
    // The tabs for all and for the system have no entry, so with them he goes on writing where he
    // did before.
    if (const InputChannel* input = FindInput(&InputChannel::Tab, tab))
    {
        SetChannel(input->Channel);
    }
    History.Clear();
    // All channels, not those of the filter: a box that is off takes no line away that is already
    // among the records.
    for (const ChatRecord* line : ChatLogic::Instance().GetRecords(AllChannels))
    {
        if (IsInTab(*line, tab))
        {
            AddTo(History, *line);
        }
    }
}

void ChatInWinUI::FillIndex()
{
    // The index is a picture of the moment. New lines go to the history alone, and come in here
    // when it is filled again.
    Index.Clear();
    for (const ChatRecord* line : ChatLogic::Instance().GetRecords(IndexFilter))
    {
        AddTo(Index, *line);
    }
}

void ChatInWinUI::AddTo(ChatList& list, const ChatRecord& line)
{
    const auto look = Looks.find(line.Channel);
    if (look == Looks.end())
    {
        return;
    }
    // For his own whisper, the name that counts is that of the one he wrote to.
    const std::u16string& name = line.Channel == ChatChannel::OwnWhisper ? line.Target : line.Speaker;
    // The reference belongs to the words alone; who is a string of its own, as it is put together
    // here.
    const std::u16string &words = look->second.Words, who = name.empty() ? u"" : MarkName(name);
    // With the words W and the name N, a whisper that he gets begins with N and W, a line of
    // another channel with W and N. Without a name, the words stand alone and the colon is left
    // out.
    const std::u16string head = line.Channel == ChatChannel::Whisper ? who + words : words + who;
    constexpr int32_t indent = 12; // of what wraps: behind many blanks, it would pass for a line of somebody else
    list.Add({head + (name.empty() ? u"" : u": ") + line.Text, look->second.Color, name, line.Id, indent});
}

void ChatInWinUI::OnChatRecord(const ChatRecord& line)
{
    // A line of another tab need not be kept here: ShowTab finds it among the records of
    // ChatLogic.
    if (IsInTab(line, GetTab()))
    {
        AddTo(History, line);
    }
    if (line.Channel != ChatChannel::Local || line.Speaker.empty())
    {
        return;
    }
    GameObjectManager& objects = GameObjectManager::Instance();
    // The player himself is compared first, and the others are searched by name. The cast gives
    // both branches the same type.
    const GameObject* speaker = line.Speaker == objects.GetMainPlayer().GetName()
                                    ? &objects.GetMainPlayer()
                                    : static_cast<const GameObject*>(objects.FindProxyPlayerByName(line.Speaker));
    // A speaker who is not found among the objects gets no bubble; his line stands in the history
    // all the same.
    if (speaker)
    {
        CChatBubbleUI::Instance().ShowBubble(line.Text, speaker->GetId());
    }
}

// The menu goes with a click elsewhere or Escape. The next one ends the writing, and what he has written stays.
bool ChatInWinUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    if (TakenPress::IsPress(message))
    {
        const UI::GUIPoint pointer{float(LowWord(lParam)), float(HighWord(lParam))};
        // A press on the channel button must leave the menu alone. If it were hidden here, the
        // click that follows would find it closed and open it again.
        const bool isMeant = Channels->GetRect().Contains(pointer) || Find(ChannelButton)->GetRect().Contains(pointer);
        Channels->SetVisible(Channels->IsVisible() && isMeant);
    }
    if (message != WM_KEYDOWN || wParam != VK_ESCAPE)
    {
        return false;
    }
    // Both are read before the menu is hidden. With the menu open while he writes, the first
    // Escape closes only the menu, the second ends the writing, and a third is not taken here and
    // goes on to others.
    const bool isChoosing = Channels->IsVisible(), leaves = IsWriting() && !isChoosing;
    Channels->SetVisible(false);
    if (leaves)
    {
        StopWriting();
    }
    return isChoosing || leaves;
}

void ChatInWinUI::OnFrame()
{
    History.Update();
    Index.Update();
}
