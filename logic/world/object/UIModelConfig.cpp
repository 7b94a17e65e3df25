/*
 * Loads one table of figure placements for each window and finds a placement by window and model
 * kind.
 */
#include "logic/world/object/UIModelConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

UIModelConfig::UIModelConfig()
{
    // In the order of Window, whose value Find uses as the index.
    constexpr const char* files[] = {"AttributeUIModel.xml", "TeamUIModel.xml"};
    for (size_t window = 0; window < Placements.size(); ++window)
    {
        XMLBase table;
        table.Load(ClientConfig::Instance().GetSysSettingsPath() + "UIModel/" + files[window]);
        for (const XMLRow& row : table.GetRows())
        {
            uint32_t kind = 0;
            if (row.Read("Tribe", kind))
            {
                // A repeated kind starts from zeros again, so nothing of its earlier row remains.
                Placement& placement = Placements[window][kind] = {};
                row.Read("Scale", placement.Scale);
                row.Read("OffsetY", placement.OffsetY);
            }
        }
    }
}

const UIModelConfig::Placement* UIModelConfig::Find(Window window, uint32_t kind) const
{
    return FindMapValue(Placements[size_t(window)], kind);
}
