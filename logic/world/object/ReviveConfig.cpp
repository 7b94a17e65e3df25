/*
 * Loads ReviveCfg.xml into one sorted map of prices for each revival mode and looks prices up
 * there.
 */
#include "logic/world/object/ReviveConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"

namespace
{
XMLBase LoadTable()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "ReviveCfg.xml");
    return table;
}
}

ReviveConfig::ReviveConfig() : ReviveConfig(LoadTable()) {}

ReviveConfig::ReviveConfig(const XMLBase& table)
{
    constexpr std::pair<std::string_view, ReviveMode> lists[] = {{"Immediate", ReviveMode::Here},
                                                                 {"ImmediateBuff", ReviveMode::HereStronger}};
    for (const auto& [name, mode] : lists)
    {
        for (const XMLRow& list : table.GetRows(name))
        {
            for (const XMLRow& row : list.GetRows())
            {
                uint32_t count = 0, price = 0;
                row.Read("Num", count);
                row.Read("Gold", price);
                // A count that occurs twice in a mode keeps its later price.
                Prices[size_t(mode)][count] = price;
            }
        }
    }
}

uint32_t ReviveConfig::GetPrice(ReviveMode mode, uint32_t count) const
{
    const std::map<uint32_t, uint32_t>& prices = Prices[size_t(mode)];
    const uint32_t* price = FindMapValue(prices, count);
    // The map is sorted, so its last entry has the greatest count. With prices for 1, 2 and 5, a
    // count of 9 costs what 5 does, and so does the missing 3.
    return price ? *price : prices.empty() ? 0 : prices.rbegin()->second;
}
