#pragma once

#include "gui/widget/GUIEdit.h"

#include <cstddef>
#include <vector>

namespace UI
{
// A part of a chat line that stands for a thing, a pet or the like. The caret jumps over it.
struct ChatEditItem
{
    uint32_t Start, End; // in the text
    std::vector<std::byte> Payload;
};

// The line into which the player types what he says, with up to two items. Beside these, none of {|}& can be in it:
// chat lines mark links, names and colours with them.
class GUIChatEditEx final : public GUIEdit
{
public:
    // Behind the text; without words or a payload it is no item. False, with nothing changed, when there are two
    // already.
    bool AppendItem(std::u16string_view text, std::vector<std::byte> payload);
    const std::vector<ChatEditItem>& GetItems() const { return Items; }

    void SetText(std::u16string_view text) override;
    void InsertText(std::u16string_view text, int32_t position = -1) override; // not into an item

private:
    bool Accepts(char16_t unit) const override;
    uint32_t GetStep(uint32_t index) const override;
    void OnReplaced(uint32_t begin, uint32_t end, uint32_t newLength) override;
    bool OnKey(const GUIEvent& event) override;

    std::vector<ChatEditItem> Items;
};
}
