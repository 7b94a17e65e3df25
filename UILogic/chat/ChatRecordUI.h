/*
 * A window whose rows follow one partner's talk: they are filled when another partner is chosen
 * and grow with each record of his, shown or not.
 */
#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "logic/chat/ChatLogic.h"
#include "UILogic/chat/ChatList.h"
#include "UILogic/window/LayoutWindow.h"

// All that is kept of the talk with one other player.
class ChatRecordUI final : public GameManager, public LayoutWindow, public IChatUIEvent, public Singleton<ChatRecordUI>
{
public:
    void SetUp() override;

    void OpenFor(const std::u16string& name);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Rows.OnEvent(event); }

    void OnChatRecord(const ChatRecord& line) override;
    void OnFrame() override;

    void Add(const ChatRecord& line);

    ChatList Rows;
    // Decides which records OnChatRecord takes; empty until the first OpenFor.
    std::u16string Partner;
};
