#include "logic/thing/Thing.h"
#include "UILogic/tooltip/TooltipData.h"

TooltipPages FillTooltip(const Thing* thing)
{
    TooltipPages pages;
    if (thing)
    {
        pages[0].Add(TooltipTitle{thing->GetName()});
    }
    return pages;
}
