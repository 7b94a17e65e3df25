#pragma once

#include "UILogic/tooltip/TooltipPage.h"

class Thing;

// A skill of the player: all of it where he learns, less where he uses it.
struct SkillTip
{
    uint16_t Skill = 0;
    bool IsShort = false;
};

// One of a pet, at its level.
struct PetSkillTip
{
    uint16_t Skill = 0;
    uint8_t Level = 0;
    bool IsShort = false;
};

// A hole of the player's artifact.
struct ArtifactHoleTip
{
    size_t Hole = 0;
};

// What a tooltip can be about. Another kind of it is one more alternative and its FillTooltip(), which says in rows
// what the player reads.
using TooltipData = std::variant<std::u16string, const Thing*, SkillTip, PetSkillTip, ArtifactHoleTip>;

TooltipPages FillTooltip(const Thing* thing);
TooltipPages FillTooltip(const SkillTip& tip);
TooltipPages FillTooltip(const PetSkillTip& tip);
TooltipPages FillTooltip(const ArtifactHoleTip& tip);

inline TooltipPages FillTooltip(const std::u16string& text)
{
    TooltipPages pages;
    pages[0].Add(TooltipLine{text});
    return pages;
}
