/*
 * Turns text from data files into numbers, colours and lists, and cuts or fills in strings. The
 * number readers share NumberPart, which skips what std::from_chars would refuse, and take the
 * longest number at the start, so that "12px" gives 12. ParseNumber answers nullopt where there is
 * no number; ToInt and ToFloat turn that into 0, and the comma lists are built on these two.
 */
#include "Lib_Base/Inc/Strings.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace
{
// The start of a number as std::from_chars expects it.
std::string_view NumberPart(std::string_view text)
{
    if (text.empty() || text.front() <= ' ') // hardly ever, and the search takes longer than the number
    {
        // In text of nothing but blanks the search answers npos, and the size as the limit then
        // removes all of it.
        text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n\v\f"), text.size()));
    }
    // std::from_chars takes a minus but no plus. "+5" becomes "5", while "+-5" keeps its plus and
    // so stays no number instead of turning into -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
    {
        text.remove_prefix(1);
    }
    return text;
}

// Empty text gives an empty list, but an empty piece still counts, as places in a list have a
// meaning: "1,,3" gives 1, 0, 3 and "1,2," gives 1, 2, 0.
template <typename Number>
std::vector<Number> ParsePieces(std::string_view text, Number (*parse)(std::string_view))
{
    std::vector<Number> numbers;
    for (bool more = !text.empty(); more;)
    {
        size_t comma = text.find(',');
        numbers.push_back(parse(text.substr(0, comma)));
        more = comma != text.npos;
        text.remove_prefix(more ? comma + 1 : text.size());
    }
    return numbers;
}
}

template <>
std::optional<int64_t> ParseNumber(std::string_view text)
{
    text = NumberPart(text);
    bool isHexadecimal = text.starts_with("0x") || text.starts_with("0X");
    text.remove_prefix(isHexadecimal ? 2 : 0);
    int64_t number = 0;
    auto error = std::from_chars(text.data(), text.data() + text.size(), number, isHexadecimal ? 16 : 10).ec;
    // Too large a number is still a number: it ends at the nearest limit, and the sign tells
    // which.
    if (error == std::errc::result_out_of_range)
    {
        return text.starts_with('-') ? INT64_MIN : INT64_MAX;
    }
    return error == std::errc() ? std::optional(number) : std::nullopt;
}

template <typename Float>
std::optional<Float> ParseNumber(std::string_view text)
{
    text = NumberPart(text);
    Float number = 0;
    auto error = std::from_chars(text.data(), text.data() + text.size(), number).ec;
    bool isNumber = error == std::errc() && std::isfinite(number); // "infantry" starts with an infinite one
    return isNumber ? std::optional(number) : std::nullopt;
}

template std::optional<float> ParseNumber(std::string_view text);
template std::optional<double> ParseNumber(std::string_view text);

int32_t ToInt(std::string_view text)
{
    // Reads 64 bits first, so that "3000000000" becomes INT32_MAX instead of wrapping to a
    // negative number.
    return int32_t(std::clamp<int64_t>(ParseNumber<int64_t>(text).value_or(0), INT32_MIN, INT32_MAX));
}

float ToFloat(std::string_view text)
{
    return ParseNumber<float>(text).value_or(0);
}

uint32_t ParseColor(std::string_view text)
{
    text = NumberPart(text);
    text.remove_prefix(text.starts_with("0x") ? 2 : 0);
    // Stays 0 when there are no hexadecimal digits or more than 32 bits of them, since
    // std::from_chars leaves its target alone on failure.
    uint32_t color = 0;
    std::from_chars(text.data(), text.data() + text.size(), color, 16);
    return color;
}

std::vector<int32_t> ParseCommaList(std::string_view text)
{
    return ParsePieces(text, ToInt);
}

std::vector<float> ParseCommaFloatList(std::string_view text)
{
    return ParsePieces(text, ToFloat);
}

// Delimiters in a row count as one, and those at either end give no empty pieces. The pieces point
// into the caller's text, which must outlive them.
std::vector<std::string_view> SplitString(std::string_view text, std::string_view delimiters)
{
    std::vector<std::string_view> pieces;
    for (size_t start; (start = text.find_first_not_of(delimiters)) != text.npos;)
    {
        text.remove_prefix(start);
        pieces.push_back(text.substr(0, text.find_first_of(delimiters)));
        text.remove_prefix(pieces.back().size());
    }
    return pieces;
}

size_t GetTextDisplayWidth(std::u16string_view text)
{
    // Units outside ASCII count twice, as they take two columns: one Latin letter and one Chinese
    // character make 3.
    return text.size() + std::count_if(text.begin(), text.end(), [](char16_t unit) { return unit > 127; });
}

std::u16string ReplaceAll(std::u16string_view text, std::u16string_view placeholder, std::u16string_view value)
{
    std::u16string result;
    // An empty placeholder would be found at every place without end, so the text comes back
    // unchanged.
    size_t place = placeholder.empty() ? text.npos : text.find(placeholder);
    while (place != text.npos)
    {
        result.append(text.substr(0, place)) += value;
        // Goes on behind the placeholder in the source, so a value that contains the placeholder
        // is not replaced again.
        text.remove_prefix(place + placeholder.size());
        place = text.find(placeholder);
    }
    return result.append(text);
}
