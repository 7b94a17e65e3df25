/*
 * Keeps a chat line together with the items in it, as ranges of its text. Typed and inserted text
 * loses the mark characters, while AppendItem puts its words in as they are. OnReplaced keeps the
 * ranges right when the text changes.
 */
#include "gui/widget/GUIChatEditEx.h"

#include "platform/VirtualKeys.h"

#include <algorithm>

namespace UI
{
namespace
{
constexpr size_t MostItems = 2;

bool IsMark(char16_t unit)
{
    return std::u16string_view(u"{|}&").find(unit) != std::u16string_view::npos;
}

std::u16string WithoutMarks(std::u16string_view text)
{
    std::u16string rest(text);
    std::erase_if(rest, IsMark);
    return rest;
}
}

bool GUIChatEditEx::AppendItem(std::u16string_view text, std::vector<std::byte> payload)
{
    if (!payload.empty() && Items.size() == MostItems)
    {
        return false;
    }
    uint32_t end = uint32_t(Text.size());
    Replace(end, end, text);
    if (!payload.empty() && !text.empty())
    {
        // Added only after Replace, since OnReplaced would move an item that starts at the place
        // of insertion.
        Items.push_back({end, uint32_t(Text.size()), std::move(payload)});
    }
    return true;
}

void GUIChatEditEx::SetText(std::u16string_view text)
{
    GUIEdit::SetText(WithoutMarks(text));
}

void GUIChatEditEx::InsertText(std::u16string_view text, int32_t position)
{
    auto isInside = [&](const ChatEditItem& item)
    { return int32_t(item.Start) < position && position < int32_t(item.End); };
    // For an item from 3 to 8, positions 4 to 7 are refused; its two edges and -1 are not inside.
    if (std::ranges::none_of(Items, isInside))
    {
        GUIEdit::InsertText(WithoutMarks(text), position);
    }
}

bool GUIChatEditEx::Accepts(char16_t unit) const
{
    return !IsMark(unit) && GUIEdit::Accepts(unit);
}

uint32_t GUIChatEditEx::GetStep(uint32_t index) const
{
    auto item = std::ranges::find(Items, index, &ChatEditItem::Start);
    return item != Items.end() ? item->End - item->Start : GUIEdit::GetStep(index);
}

// An item that has lost a part is gone, and those behind move with their words.
void GUIChatEditEx::OnReplaced(uint32_t begin, uint32_t end, uint32_t newLength)
{
    // Ranges that only touch do not count: an item from 4 to 8 survives a change that begins at 8.
    std::erase_if(Items, [&](const ChatEditItem& item) { return item.Start < end && begin < item.End; });
    for (ChatEditItem& item : Items)
    {
        if (item.Start >= end)
        {
            // May wrap around, but the sum is right: 2 units for 5 move an item from 10 to 7.
            item.Start += newLength - (end - begin);
            item.End += newLength - (end - begin);
        }
    }
}

bool GUIChatEditEx::OnKey(const GUIEvent& event)
{
    char32_t key = event.IsCharacter ? event.Character : event.Key;
    return key != VK_RETURN && GUIEdit::OnKey(event); // the chat hears it from the bus
}
}
