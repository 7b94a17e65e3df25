/*
 * Reads once, in the constructor, how drops look and fly; what Drop.xml leaves out keeps the
 * defaults of the class, but for HSpeed.
 */
#include "logic/drop/DropConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/XMLBase.h"

DropConfig::DropConfig()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "Drop.xml");
    for (XMLRow row : table.GetRows("DropEffect"))
    {
        row.Read("EffectFile", DropEffect);
    }
    for (XMLRow row : table.GetRows("CanPickEffect"))
    {
        row.Read("EffectFile", CanPickEffect);
    }
    for (XMLRow row : table.GetRows("DropAction"))
    {
        constexpr float least = 0.00001f; // else it would never come down
        float loss = 0;
        // A DropAction row without HSpeed gives 0.8, no row at all leaves 0.9.
        HSpeed = 0.8f;
        row.Read("HSpeed", HSpeed);
        row.Read("Gravity", loss);
        // The table holds a positive loss of speed: 0.03 becomes -0.03, while 0 or less keeps the
        // old value, so TossTo can divide by it.
        Gravity = loss > least ? -loss : Gravity;
    }
    for (XMLRow row : table.GetRows("NameColor"))
    {
        std::string_view colors, color;
        row.Read("Quality", colors);
        for (std::string_view piece : SplitString(colors, ","))
        {
            QualityColors.push_back(ParseColor(piece));
        }
        if (row.Read("CanNotPick", color))
        {
            CanNotPickColor = ParseColor(color);
        }
    }
}
