/*
 * Fills the shared cool-down times from the XML file and answers lookups by number, with 0 for one
 * that is unknown.
 */
#include "logic/thing/CDConfiguration.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

void CDConfiguration::SetUp()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "CDConfiguration.xml");
    for (const XMLRow row : file.GetRows())
    {
        uint32_t id = 0, time = 0;
        row.Read("ID", id);
        row.Read("Time", time);
        // Register keeps the first time for a number, so a later row with the same ID changes
        // nothing.
        Register(id, time);
    }
}

uint32_t CDConfiguration::GetConfigTime(uint32_t id) const
{
    const uint32_t* time = FindMapValue(Times, id);
    return time ? *time : 0;
}

uint32_t CDConfiguration::GetRemaining(uint32_t id) const
{
    const CMSTimer* timer = FindMapValue(Timers, id);
    return timer ? uint32_t(timer->GetRemaining()) : 0;
}
