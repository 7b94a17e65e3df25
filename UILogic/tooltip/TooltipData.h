#pragma once

#include "UILogic/tooltip/TooltipPage.h"

class Thing;

// A skill of the player: all of it where he learns, less where he uses it.
struct SkillTip
{
    uint16_t Skill = 0;
    bool IsShort = false;
};

// What a tooltip can be about. Another kind of it is one more alternative and its FillTooltip(), which says in rows
// what the player reads.
using TooltipData = std::variant<std::u16string, const Thing*, SkillTip>;

TooltipPages FillTooltip(const Thing* thing);
TooltipPages FillTooltip(const SkillTip& tip);

inline TooltipPages FillTooltip(const std::u16string& text)
{
    TooltipPages pages;
    pages[0].Add(TooltipLine{text});
    return pages;
}
