#pragma once

#include "core/message/MessageSubject.h"
#include "gui/widget/GUIChatEditEx.h"
#include "gui/widget/GUITabBar.h"
#include "logic/chat/ChatLogic.h"
#include "logic/world/map/IMapEvent.h"
#include "UILogic/chat/ChatList.h"
#include "UILogic/window/LayoutWindow.h"

#include <map>

// The chat at the lower edge of the picture: what was said, and the line that the player writes.
class ChatInWinUI final : public LayoutWindow,
                          public IChatUIEvent,
                          public IMapEvent,
                          public MessageObserver,
                          public Singleton<ChatInWinUI>
{
public:
    void SetUp();

    void ShowChat(bool isShown);
    // It stands above what else lies there: in a small picture, one would not see what one writes.
    void MakeRoomFor(const UI::GUIRect& place);
    // Where the player writes. What he has begun to tell one player stays in its own field: nobody else may get it by a
    // wrong click.
    void SetChannel(ChatChannel channel);
    // Enter was pressed: he begins a line or goes on with it, sends it, or has no more to say. False while he types
    // elsewhere.
    bool OnEnter();
    // Words that stand for a thing, a skill or a place, into the line that he writes.
    void InsertLink(const std::u16string& words, const ChatField& data);

private:
    // What he wrote, with its links.
    struct Draft
    {
        std::u16string Text;
        std::vector<UI::ChatEditItem> Links;
    };

    // How lines of a channel begin.
    struct Look
    {
        std::u16string Words;
        ColorRecord Color;
    };

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void OnChatRecord(const ChatRecord& line) override;
    void OnFrame() override;
    void OnMapLoaded(const glm::vec3&) override { Channels->SetVisible(false); }
    void OnLineChanged(uint8_t) override { Channels->SetVisible(false); }
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    Draft GetDraft() const { return {GetEdit()->GetText(), GetEdit()->GetItems()}; }
    void SetDraft(const Draft& draft);
    UI::ElementRef<UI::GUIChatEditEx> GetEdit() const;     // of the text
    UI::ElementRef<UI::GUIChatEditEx> GetNextEdit() const; // he fills it next: that, or a name that is missing
    bool IsWriting() const;
    void Write(); // begins a line, or goes on with it
    void StopWriting();

    void Send();
    ChatRecord MakeLine() const;
    void BrowseSent(bool older);

    // Beside the page, templates may have other places for the line and the menu of its channels.
    void MoveLine(bool isHome);
    int32_t GetTab() const; // its id
    bool OnChecked(const UI::IGUIElement& box);
    void AddTo(ChatList& list, const ChatRecord& line);
    void ShowTab();
    void FillIndex();

    std::map<ChatChannel, Look> Looks; // all others belong to other windows
    ChatList History, Index;
    UI::ElementRef<UI::GUITabBar> Tabs; // one for the lines of each channel
    UI::ElementRef<> Bar, Channels, IndexWindow;
    std::array<std::optional<UI::GUIPoint>, 2> Homes; // of what has moved
    uint8_t IndexFilter = AllChannels;
    std::vector<Draft> Sent; // the oldest first
    size_t Browsed = 0;      // how far back he has gone in them
};
