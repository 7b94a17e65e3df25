/*
 * Loads the scale and offset of a figure by kind into a map that does not change after
 * construction, so a pointer from Find() stays good as long as the object.
 */
#include "logic/object/UIModelConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

UIModelConfig::UIModelConfig()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "UIModel/AttributeUIModel.xml");
    for (XMLRow row : table.GetRows("UIModel"))
    {
        uint32_t kind = 0;
        row.Read("Tribe", kind);
        // Starts from zeros, so a second row for a kind keeps nothing of the first.
        Placement& placement = Placements[kind] = {};
        row.Read("Scale", placement.Scale);
        row.Read("OffsetY", placement.OffsetY);
    }
}

const UIModelConfig::Placement* UIModelConfig::Find(uint32_t kind) const
{
    return FindMapValue(Placements, kind);
}
