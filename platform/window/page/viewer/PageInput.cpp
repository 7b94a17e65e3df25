/*
 * A field of one line that is also an element of litehtml's tree. It keeps its text as UTF-8 and
 * the caret as a place in bytes, which the keys move by whole characters. Type() and Press()
 * change both without asking for a new picture; that is left to the caller. Drawing also records
 * where the field stands on the canvas, so GetPlace() tells that of the latest picture.
 */
#include "platform/window/page/viewer/PageInput.h"

#include "platform/Text.h"

#include <algorithm>
#include <SDL_keycode.h>

namespace
{
bool IsInside(char unit) // of a character
{
    // The later bytes of a character in UTF-8 have the form 10xxxxxx; the first never has.
    return (unit & 0xC0) == 0x80;
}
}

void PageInput::SetValue(std::string value)
{
    Value = std::move(value);
    Caret = Value.size();
}

void PageInput::parse_attributes()
{
    html_tag::parse_attributes();
    SetValue(get_attr("value", ""));
    // Limits what is typed; SetValue() doesn't cut its text to it.
    MostLetters = size_t(std::clamp(atoi(get_attr("maxlength", "1000")), 0, 1000));
}

size_t PageInput::GetNext(size_t place) const
{
    do
    {
        // In "aé" this goes from 1 to 3, over both bytes of the second letter. At the end it stays
        // there.
        place = std::min(place + 1, Value.size());
    } while (place < Value.size() && IsInside(Value[place]));
    return place;
}

size_t PageInput::GetPrevious(size_t place) const
{
    do
    {
        place -= place > 0;
    } while (place > 0 && IsInside(Value[place]));
    return place;
}

void PageInput::Type(std::string_view text)
{
    // Counts characters by their first bytes. The inner min() keeps the difference from wrapping
    // below zero when a script has set a longer value.
    auto left = MostLetters - std::min(MostLetters, size_t(std::ranges::count_if(Value, std::not_fn(IsInside))));
    for (; !text.empty() && left > 0; --left)
    {
        const std::string_view before = text;
        const bool isLetter = TakeUtf8(text) >= U' ';
        // TakeUtf8() has cut one character off the front of `text`; what it took is the
        // difference. Control characters, line breaks among them, are taken but not inserted.
        const std::string_view letter = before.substr(0, before.size() - text.size());
        if (isLetter)
        {
            Value.insert(Caret, letter);
            Caret += letter.size();
        }
    }
}

bool PageInput::Press(int32_t key)
{
    switch (key)
    {
    case SDLK_LEFT: Caret = GetPrevious(Caret); return true;
    case SDLK_RIGHT: Caret = GetNext(Caret); return true;
    case SDLK_HOME: Caret = 0; return true;
    case SDLK_END: Caret = Value.size(); return true;
    // At the end of the text the length is 0, and nothing is erased.
    case SDLK_DELETE: Value.erase(Caret, GetNext(Caret) - Caret); return true;
    case SDLK_BACKSPACE:
    {
        const size_t begin = GetPrevious(Caret);
        Value.erase(begin, Caret - begin);
        Caret = begin;
        return true;
    }
    default: return false;
    }
}

void PageInput::draw(litehtml::uint_ptr canvas, int x, int y, const litehtml::position* clip)
{
    html_tag::draw(canvas, x, y, clip);
    Place = m_pos;
    Place.x += x;
    Place.y += y;
    auto* font = reinterpret_cast<PageFont*>(get_font());
    if (!font)
    {
        return;
    }
    const int caret = font->GetWidth(std::string_view(Value).substr(0, Caret));
    // Moves a long text left so that the caret stays in view: with the caret at 200 in a field of
    // 150, the text shifts by 52 and the caret stands at 148.
    const int left = Place.left() - std::max(caret + 2 - Place.width, 0);
    const int top = Place.top() + (Place.height - font->GetAscent() - font->GetDescent()) / 2;
    const litehtml::web_color color = get_color("color", true);
    // The shifted text would otherwise be drawn over what stands beside the field.
    Canvas.PushClip(Place);
    font->Draw(Canvas, Value, left, top, color);
    if (HasFocus)
    {
        Canvas.Fill({left + caret, Place.top() + 2, 1, Place.height - 4}, color);
    }
    Canvas.PopClip();
}
