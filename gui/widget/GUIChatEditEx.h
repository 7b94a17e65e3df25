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

// The line into which the player types what he says, with up to two items. '{' and '}' cannot be in it, as chat lines
// mark items with them.
class GUIChatEditEx final : public GUIEdit
{
public:
    // False, with nothing changed, when there are two already.
    bool AppendItem(std::u16string_view text, std::vector<std::byte> payload);
    const std::vector<ChatEditItem>& GetItems() const { return Items; }

    void SetText(std::u16string_view text) override;
    void Clear() override;
    void InsertText(std::u16string_view text, int32_t position = -1) override;

private:
    std::vector<ChatEditItem> Items;
};
}
