#pragma once

#include "gui/widget/ElementRef.h"
#include "logic/chat/ChatLogic.h"
#include "logic/world/map/IMapEvent.h"

#include <deque>

// What somebody says, over his head for some seconds.
class CChatBubbleUI final : public IChatUIEvent, public IMapEvent, public Singleton<CChatBubbleUI>
{
public:
    ~CChatBubbleUI();

    void SetUp();

    // In place of what he has said before. The text may have the marks of a line of the chat, and of its faces.
    void ShowBubble(std::u16string_view text, uint32_t speaker);

private:
    struct Bubble
    {
        uint32_t Speaker;
        std::u16string Text; // until the speaker is seen, and the window has it
        uint64_t Start;
        UI::ElementRef<> Window;
    };

    void OnFrame() override;
    void OnObjectRemoved(uint32_t object) override { Remove(object); }

    void Remove(uint32_t speaker);
    void Place(Bubble& bubble);

    std::deque<Bubble> Bubbles; // the oldest first
};
