/*
 * Reads the first colour code of a text and writes colours as codes. ColorizeText puts words
 * between such a code and ResetColorCode, with nothing in front when the index has no colour.
 */
#include "gui/text/ColorMarkup.h"

#include "Lib_Base/Inc/Format.h"

namespace
{
uint32_t ToDigit(char16_t unit)
{
    if (u'0' <= unit && unit <= u'9')
    {
        return unit - u'0';
    }
    char16_t letter = unit | 0x20;
    return u'a' <= letter && letter <= u'f' ? letter - u'a' + 10 : 0;
}
}

ColorRecord ParseFirstColor(std::u16string_view text)
{
    size_t code = text.find(u"|c");
    if (code == text.npos)
    {
        return {0, 0, 0, 0};
    }
    uint8_t parts[4] = {}; // alpha, red, green, blue
    std::u16string_view digits = text.substr(code + 2, 8);
    for (size_t i = 0; i < digits.size(); ++i)
    {
        // Two digits make a byte, the first its upper half: "|c80ff0000" gives 0x80, 0xFF, 0, 0.
        // Parts that a short text does not reach stay 0.
        parts[i / 2] |= ToDigit(digits[i]) << (i % 2 == 0 ? 4 : 0);
    }
    return ColorRecord::FromBytes(parts[1], parts[2], parts[3], parts[0]);
}

std::u16string ColorToCode(const ColorRecord& color)
{
    return Format(u"|c%08x", color.Packed());
}

std::u16string ColorCodeByIndex(int32_t index)
{
    return 0 <= index && index <= 6 ? ColorToCode(GetColorRecord(index)) : std::u16string();
}

std::u16string ColorizeText(std::u16string_view text, int32_t index)
{
    return ColorCodeByIndex(index).append(text).append(ResetColorCode);
}
