/*
 * Fills a table of stall areas by map number from an XML file, and later lookups answer from that
 * table alone.
 */
#include "logic/trade/stall/StallConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

void StallConfig::SetUp()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Stall/Stall.xml");
    Read(file);
}

void StallConfig::Read(const XMLBase& table)
{
    for (const XMLRow& row : table.GetRows())
    {
        uint16_t map = 0;
        std::vector<float> top, bottom;
        StallArea area;
        row.Read("Map", map);
        row.Read("AreaTop", top);
        row.Read("AreaBottom", bottom);
        row.Read("Cess", area.Tax);
        // A row without exactly two numbers for each corner is skipped; of two good rows for one
        // map, the later wins.
        if (top.size() == 2 && bottom.size() == 2)
        {
            area.Top = {top[0], top[1]};
            area.Bottom = {bottom[0], bottom[1]};
            Areas[map] = area;
        }
    }
}

const StallArea* StallConfig::GetStallArea(uint16_t map) const
{
    return FindMapValue(Areas, map);
}
