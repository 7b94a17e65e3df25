/*
 * Loads the texts for the steps of friendliness and finds the one that a number has reached.
 */
#include "logic/social/RelationCfg.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/XMLBase.h"

RelationCfg::RelationCfg()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "FriendState.xml");
    for (const XMLRow row : table.GetRows("FriendState"))
    {
        int32_t least = 0;
        row.Read("Friendly", least);
        row.Read("Text", Steps[least]);
    }
}

std::u16string RelationCfg::GetText(int32_t friendliness) const
{
    // With steps at 0, 100 and 300, 150 finds 300 and goes back to 100.
    const auto next = Steps.upper_bound(friendliness);
    return next == Steps.begin() ? u"" : std::prev(next)->second;
}
