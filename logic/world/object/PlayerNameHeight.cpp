/*
 * Loads the name heights of player models from an XML table into a map by kind and sub-kind, and
 * looks them up there.
 */
#include "logic/world/object/PlayerNameHeight.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

PlayerNameHeight::PlayerNameHeight()
{
    XMLBase table;
    table.Load("./GameObjects/AvatarBase/PlayerNameHeight.xml");
    for (XMLRow row : table.GetRows("PlayerNameHeight"))
    {
        int32_t kind = -1, subKind = -1;
        float height = -1;
        row.Read("AvatarTribe", kind);
        row.Read("AvatarWork", subKind);
        row.Read("NameHeight", height);
        // A later row with the same pair replaces the height of an earlier one.
        Heights[{kind, subKind}] = height;
    }
}

float PlayerNameHeight::GetHeight(uint32_t kind, uint32_t subKind) const
{
    const float* height = FindMapValue(Heights, std::pair(kind, subKind));
    return height ? *height : -1;
}
