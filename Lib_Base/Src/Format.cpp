/*
 * Fills printf-style formats for narrow and UTF-16 text from arguments that carry their own type,
 * so a conversion that does not suit its argument still gives readable text. FormatAll copies the
 * plain text, lets TakeField read what follows a '%', and has the Write overload for the
 * argument's type make the replacement. Numbers go through Print to snprintf; texts are cut and
 * padded here. The Take functions shorten the view they are given, which is how the place in the
 * format moves on.
 */
#include "Lib_Base/Inc/Format.h"

#include <algorithm>
#include <cstdio>

namespace
{
// No shown field is wider; a format from a file must not ask for gigabytes.
constexpr int WidestField = 200;

struct Field
{
    std::string Flags;
    int Width = 0;
    int Precision = -1; // not given
    char Conversion = 0;
};

char TakeOneOf(std::string_view choice, auto& text)
{
    // A UTF-16 unit above 127 must not reach the cast: U+0125 would be cut to 0x25 and pass for a
    // '%'.
    if (text.empty() || text[0] > 127 || choice.find(char(text[0])) == choice.npos)
    {
        return 0;
    }
    char taken = char(text[0]);
    text.remove_prefix(1);
    return taken;
}

int TakeNumber(auto& text)
{
    int number = 0;
    while (char digit = TakeOneOf("0123456789", text))
    {
        // The limit holds after each digit, so the number cannot overflow, and further digits are
        // still taken: 5000 goes 5, 50, 200, 200.
        number = std::min(number * 10 + digit - '0', WidestField);
    }
    return number;
}

// Takes what follows a '%'. The conversion stays 0 when it is none.
Field TakeField(auto& text)
{
    Field field;
    while (char flag = TakeOneOf("-+ #0", text))
    {
        field.Flags += flag;
    }
    field.Width = TakeNumber(text);
    if (TakeOneOf(".", text))
    {
        field.Precision = TakeNumber(text);
    }
    // Size letters are dropped, as the argument brings its own size.
    while (TakeOneOf("hlw", text))
    {
    }
    if (TakeOneOf("I", text)) // as in %I64d
    {
        TakeNumber(text);
    }
    field.Conversion = TakeOneOf("%diuoxXsSeEfFgG", text);
    return field;
}

std::string Print(const Field& field, const std::string& conversion, auto value)
{
    std::string format = '%' + field.Flags + "*.*" + conversion;
    // The longest case just fits: the lowest double with precision 200 takes a sign, 309 digits, a
    // point and 200 more, 511 in all, and the final zero.
    std::array<char, 512> text;
    snprintf(text.data(), text.size(), format.c_str(), field.Width, field.Precision, value);
    return text.data();
}

std::string Write(const Field& field, double value)
{
    // A double under %d or %s is written as %g, since snprintf would misread it.
    bool fits = std::string_view("eEfFgG").find(field.Conversion) != std::string_view::npos;
    return Print(field, std::string(1, fits ? field.Conversion : 'g'), value);
}

std::string Write(const Field& field, FormatInteger value)
{
    const bool isPlain = field.Flags.empty() && field.Width == 0 && field.Precision < 0; // and quick to write
    switch (field.Conversion)
    {
    case 'u':
        if (isPlain)
        {
            return std::to_string(value.Unsigned);
        }
        [[fallthrough]];
    case 'o':
    case 'x':
    case 'X': return Print(field, std::string("ll") + field.Conversion, value.Unsigned);
    case 'd':
    case 'i':
    case 's':
    case 'S': return isPlain ? std::to_string(value.Signed) : Print(field, "lld", value.Signed);
    default: return Write(field, double(value.Signed));
    }
}

template <typename Unit>
std::basic_string<Unit> Write(const Field& field, std::basic_string_view<Unit> value)
{
    // Precision -1 turns into the largest size_t, so the whole text stays. Width 6 puts three
    // blanks before "abc", or after it with the flag '-'.
    std::basic_string<Unit> text(value.substr(0, size_t(field.Precision)));
    size_t padding = std::max(size_t(field.Width), text.size()) - text.size();
    text.insert(field.Flags.find('-') == field.Flags.npos ? 0 : text.size(), padding, Unit(' '));
    return text;
}
}

template <typename Unit>
std::basic_string<Unit> FormatAll(std::basic_string_view<Unit> format, std::span<const FormatArgument<Unit>> arguments)
{
    std::basic_string<Unit> result;
    while (!format.empty())
    {
        size_t plain = std::min(format.find(Unit('%')), format.size());
        result += format.substr(0, plain);
        format.remove_prefix(plain);
        if (format.empty())
        {
            break;
        }
        auto rest = format.substr(1);
        Field field = TakeField(rest);
        if (field.Conversion == '%')
        {
            result += Unit('%');
        }
        else if (field.Conversion == 0 || arguments.empty())
        {
            // Stays as it stands: with the single argument 3, "%d of %d" gives "3 of %d".
            result += format.substr(0, format.size() - rest.size());
        }
        else
        {
            std::visit(
                [&](auto value)
                {
                    auto text = Write(field, value);
                    result.append(text.begin(), text.end());
                },
                arguments.front());
            arguments = arguments.subspan(1);
        }
        format = rest;
    }
    return result;
}

template std::string FormatAll(std::string_view, std::span<const FormatArgument<char>>);
template std::u16string FormatAll(std::u16string_view, std::span<const FormatArgument<char16_t>>);
