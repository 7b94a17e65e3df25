#pragma once

#include "core/message/MessageSubject.h"
#include "logic/chat/ChatLogic.h"
#include "UILogic/chat/ChatList.h"
#include "UILogic/window/LayoutWindow.h"

// A talk with one other player, whom nobody else hears.
class P2PChatUI final : public LayoutWindow, public IChatUIEvent, public MessageObserver, public Singleton<P2PChatUI>
{
public:
    void SetUp();

    void OpenWith(const std::u16string& name);
    bool IsOpenWith(const std::u16string& name) const { return IsShown() && name == Partner; }
    // Enter was pressed. False when the player writes elsewhere.
    bool SendIfTyping();
    void InsertWords(std::u16string_view words); // into his line, where he goes on

    using LayoutWindow::RefreshLater; // for whoever changes what is kept of the talk

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override;
    void Refresh() override;

    void OnChatRecord(const ChatRecord& line) override;
    void OnChatResult(const ChatResult& result) override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    void Send();
    void Turn(int32_t lines); // to older ones
    void ShowNotice(const char* textKey);

    UI::ElementRef<UI::GUIListBox> History;
    ChatList Rows;
    std::u16string Partner;
    size_t Newer = 0;             // lines of the talk below those that are shown
    const char* Notice = nullptr; // stands below them until the next line; null for none
};
