#pragma once

#include "gui/layout/UITemplate.h"

#include <string_view>

// The kind of XML element that the attributes stand in: some count in one of the two only.
enum class LayoutKind : uint8_t
{
    Element = 1,
    Template = 2
};

// Puts an attribute into the description, as layouts write it. What no widget knows changes nothing; false for a value
// that makes no sense, or names a font, colour or text that no script has defined.
bool ReadAttribute(LayoutKind kind, std::string_view name, std::string_view value, UITemplate& look);
