#include "logic/skill/SkillMgr.h"
#include "UILogic/tooltip/TooltipData.h"

TooltipPages FillTooltip(const SkillTip& tip)
{
    TooltipPages pages;
    pages[0].Add(TooltipTitle{SkillMgr::Instance().GetSkillName(tip.Skill)});
    return pages;
}
