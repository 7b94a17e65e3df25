/*
 * Reads once what reviving costs, by mode and count, and answers from memory afterwards.
 */
#include "logic/object/ReviveConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

ReviveConfig::ReviveConfig()
{
    constexpr std::pair<std::string_view, ReviveMode> tables[] = {{"Immediate", ReviveMode::Here},
                                                                  {"ImmediateBuff", ReviveMode::HereStronger}};
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "ReviveCfg.xml");
    for (const auto& [name, mode] : tables)
    {
        for (const XMLRow& table : file.GetRows(name))
        {
            for (const XMLRow& row : table.GetRows())
            {
                uint32_t count = 0, price = 0;
                row.Read("Num", count);
                row.Read("Gold", price);
                // A count that comes twice keeps the price of its last row.
                Prices[size_t(mode)][count] = price;
            }
        }
    }
}

uint32_t ReviveConfig::GetPrice(ReviveMode mode, uint32_t count) const
{
    const std::map<uint32_t, uint32_t>& prices = Prices[size_t(mode)];
    const uint32_t* price = FindMapValue(prices, count);
    // A count without a row costs what the highest listed one does: with rows for 1, 2 and 3, a
    // count of 7 costs the same as 3. Without rows for the mode it is 0.
    return price ? *price : prices.empty() ? 0 : prices.rbegin()->second;
}
