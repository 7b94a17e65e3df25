#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Controls have no place in names and lines of players.
constexpr bool IsControl(char16_t unit)
{
    return unit < 0x20 || (0x7F <= unit && unit < 0xA0);
}

// A number as content files write it: blanks in front are skipped, it ends at the first other character, and an integer
// may be hexadecimal after "0x". Nothing for a text without one, or a float that does not fit; an integer that does not
// fit gives the nearest that does. For int64_t, float and double.
template <typename Number>
std::optional<Number> ParseNumber(std::string_view text);

// The same, with 0 for nothing.
int32_t ToInt(std::string_view text);
float ToFloat(std::string_view text);

// A colour as 0xAARRGGBB: hexadecimal digits, with or without "0x". 0 without any.
uint32_t ParseColor(std::string_view text);

// One number for each piece between commas, an empty piece included; none for an empty text.
std::vector<int32_t> ParseCommaList(std::string_view text);
std::vector<float> ParseCommaFloatList(std::string_view text);

// The pieces between any of the delimiters, without the empty ones. They are parts of the text.
std::vector<std::string_view> SplitString(std::string_view text, std::string_view delimiters);

// In cells half as wide as a Chinese character, as the limits for names count.
size_t GetTextDisplayWidth(std::u16string_view text);

// The text with the value in each place of the placeholder. An empty placeholder stands nowhere.
std::u16string ReplaceAll(std::u16string_view text, std::u16string_view placeholder, std::u16string_view value);

// Takes the first line off the text, without the characters that end it.
template <typename Unit>
std::basic_string_view<Unit> TakeLine(std::basic_string_view<Unit>& text)
{
    size_t end = std::min(text.find(Unit('\n')), text.size());
    std::basic_string_view<Unit> line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (line.ends_with(Unit('\r')))
    {
        line.remove_suffix(1);
    }
    return line;
}
