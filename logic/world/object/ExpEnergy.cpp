/*
 * Reads the experience for each level from "ExpEnergy.xml" once, when it is constructed, and
 * answers from that table.
 */
#include "logic/world/object/ExpEnergy.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/XMLBase.h"

#include <algorithm>

ExpEnergy::ExpEnergy()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "ExpEnergy.xml");
    if (table.GetRoots("ExpEnergy").empty())
    {
        return;
    }
    const std::vector<XMLRow> rows = table.GetRows(); // a level each, whatever they are called
    // Rows after the hundredth are ignored, and levels without a row keep 0.
    for (size_t i = 0; i < std::min(rows.size(), NextExp.size()); ++i)
    {
        rows[i].Read("NextExp", NextExp[i]);
    }
}

uint32_t ExpEnergy::GetLevelExp(uint32_t level) const
{
    // Level 1 reads index 0 and level 150 index 99. For level 0 the unsigned subtraction wraps to
    // the largest value, which also ends at 99.
    return NextExp[std::min<size_t>(level - 1, NextExp.size() - 1)];
}
