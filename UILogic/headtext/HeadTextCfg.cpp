/*
 * Reads the defaults first, then the player's own flags over them, and writes his file at the end
 * only if a flag has changed.
 */
#include "UILogic/headtext/HeadTextCfg.h"

#include "core/config/ClientConfig.h"
#include "core/config/UserFlags.h"
#include "Lib_Base/Inc/XMLBase.h"

constexpr char UserFile[] = "HeadTextSet.dat";

HeadTextCfg::HeadTextCfg()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "HeadTextSet.xml");
    for (XMLRow row : table.GetRows("ShowFlag"))
    {
        size_t type = 0; // counts from 1
        row.Read("Type", type);
        // A type of 0 wraps round to the largest size_t, so it is skipped too.
        if (type - 1 < HeadTextCount)
        {
            row.Read("Value", Defaults[type - 1]);
        }
    }
    ResetToDefaults();
    ReadUserFlags(UserFile, Flags);
    Kept = Flags;
}

HeadTextCfg::~HeadTextCfg()
{
    if (Flags != Kept)
    {
        WriteUserFlags(UserFile, Flags);
    }
}
