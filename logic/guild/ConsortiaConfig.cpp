/*
 * Loads the rules and texts of guilds and looks up what a building is called and does.
 */
#include "logic/guild/ConsortiaConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/XMLBase.h"

void ConsortiaConfig::SetUp()
{
    const ClientConfig& config = ClientConfig::Instance();
    XMLBase file;
    // Read is tried only on a file that was loaded, and the texts are loaded in either case.
    if (file.Load(config.GetSysSettingsPath() + "Consortia.xml") && !Read(file))
    {
        LogSys("Consortia.xml lacks a part of the rules for guilds");
    }
    Texts.Load(config.GetLocalizationPath());
}

std::u16string ConsortiaConfig::GetBuildingName(BuildingKind kind) const
{
    const BuildingKindRecord* record = FindBuildingKind(kind);
    return record ? Texts.GetBuilding(record->Description).Name : u"";
}

std::u16string ConsortiaConfig::DescribeBuilding(BuildingKind kind, uint8_t level) const
{
    const BuildingKindRecord* record = FindBuildingKind(kind);
    // Level texts are numbered by kind and level: kind 3 on level 7 has 307. Level 0 gives the
    // general description, or nothing for an unknown kind.
    return level != 0 ? Texts.GetLevelText(uint16_t(uint32_t(kind) * 100 + level))
           : record   ? Texts.GetBuilding(record->Description).Description
                      : u"";
}
