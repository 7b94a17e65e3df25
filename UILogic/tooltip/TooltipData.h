#pragma once

#include "UILogic/tooltip/TooltipPage.h"

class Thing;

// What a tooltip can be about. Another kind of it is one more alternative and its FillTooltip(), which says in rows
// what the player reads.
using TooltipData = std::variant<std::u16string, const Thing*>;

TooltipPages FillTooltip(const Thing* thing);

inline TooltipPages FillTooltip(const std::u16string& text)
{
    TooltipPages pages;
    pages[0].Add(TooltipLine{text});
    return pages;
}
