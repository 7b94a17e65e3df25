#pragma once

#include "gui/text/TextLayout.h"

namespace UI
{
// Cuts a text at its marks and line feeds, and fills text, links and pictures of the layout. The runs have no place
// yet, and their lines are those that line feeds end.
void ReadMarks(std::u16string_view text, const TextRules& rules, TextLayout& layout, std::vector<TextRun>& runs);
}
