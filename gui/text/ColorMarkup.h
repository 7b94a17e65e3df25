#pragma once

#include "Lib_Base/Inc/Color.h"

#include <string>
#include <string_view>

// Colours inside texts: "|c" and eight hexadecimal digits, alpha first, colour what follows.

constexpr std::u16string_view ResetColorCode = u"|cffffffff";

// Of the first code in the text. Transparent black without one; digits that are none count 0.
ColorRecord ParseFirstColor(std::u16string_view text);

std::u16string ColorToCode(const ColorRecord& color);
// Of GetColorRecord(); empty for any other index.
std::u16string ColorCodeByIndex(int32_t index);
// The text in that colour, and white after it.
std::u16string ColorizeText(std::u16string_view text, int32_t index);
