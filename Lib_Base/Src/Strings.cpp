#include "Lib_Base/Inc/Strings.h"

#include <algorithm>
#include <charconv>

namespace
{
// The start of a number as std::from_chars expects it.
std::string_view NumberPart(std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n\v\f"), text.size()));
    if (text.starts_with('+') && !text.starts_with("+-"))
    {
        text.remove_prefix(1);
    }
    return text;
}
}

int32_t ToInt(std::string_view text)
{
    text = NumberPart(text);
    int32_t number = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), number).ec == std::errc::result_out_of_range)
    {
        return text.starts_with('-') ? INT32_MIN : INT32_MAX;
    }
    return number;
}

float ToFloat(std::string_view text)
{
    text = NumberPart(text);
    float number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}
