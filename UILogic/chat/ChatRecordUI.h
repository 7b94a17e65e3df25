#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "logic/social/ChatLogic.h"
#include "UILogic/LayoutWindow.h"

// All that is kept of the talk with one other player.
class ChatRecordUI final : public GameManager, public LayoutWindow, public IChatUIEvent, public Singleton<ChatRecordUI>
{
public:
    void SetUp() override;

    void OpenFor(const std::u16string& name);
};
