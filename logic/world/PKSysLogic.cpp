#include "logic/world/PKSysLogic.h"

bool PKSysLogic::IsFriendly(const GameObject&) const
{
    return true;
}

uint32_t PKSysLogic::GetNameColor(const GameObject&) const
{
    return 0;
}
