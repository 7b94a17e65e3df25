#include "gui/widget/GUIMultilineEdit.h"

#include "platform/VirtualKeys.h"

namespace UI
{
bool GUIMultilineEdit::Accepts(char16_t unit) const
{
    return unit == u'\n' || GUIEditBase::Accepts(unit);
}

std::optional<uint32_t> GUIMultilineEdit::FindNextLine(uint32_t begin) const
{
    float room = GetTextPlace(GetLocalRect()).GetWidth();
    uint32_t word = begin; // of which the line has no more than the beginning
    for (uint32_t i = begin; i < Text.size();)
    {
        if (Text[i] == u'\n')
        {
            return i + 1;
        }
        uint32_t next = i + GetStep(i);
        room -= float(GetWidth(i, next));
        if (room < 0 && i != begin)
        {
            return word != begin ? word : i;
        }
        if (Text[i] == u' ' || Text[i] > 0x80)
        {
            word = next;
        }
        i = next;
    }
    return std::nullopt;
}

bool GUIMultilineEdit::FitsIn() const
{
    float lines = 1;
    for (auto next = FindNextLine(0); next; next = FindNextLine(*next))
    {
        ++lines;
    }
    return lines == 1 || (Font && lines * float(Font->GetLineHeight()) <= GetLocalRect().GetHeight());
}

// Enter is a character here, and nobody else's key.
bool GUIMultilineEdit::OnKey(const GUIEvent& event)
{
    return (!event.IsCharacter && event.Key == VK_RETURN) || GUIEditBase::OnKey(event);
}
}
