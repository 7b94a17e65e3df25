/*
 * Reads the looks of things on the ground, by type and number, and finds one for DropObject.
 */
#include "logic/drop/DropMode.h"

#include "Lib_Base/Inc/XMLBase.h"
#include "Show/object/RoleAvatarConfig.h"

DropMode::DropMode()
{
    constexpr uint32_t dropClass = 4; // of display objects
    XMLBase table;
    table.Load("./GameObjects/DropObject/DropMode.xml");
    for (XMLRow mode : table.GetRows("mode"))
    {
        int32_t type = 0;
        const std::vector<XMLRow> rows = mode.GetRows("Prefix");
        if (!mode.Read("Type", type) || rows.empty())
        {
            continue;
        }
        // A type that comes twice keeps only the rows of its last mode. The list gets at least one
        // look, as empty ones were skipped above, and GetPrefix counts on that for its index 0.
        std::vector<ObjectLook>& looks = Looks[type] = {};
        for (XMLRow row : rows)
        {
            ObjectLook& look = looks.emplace_back();
            look.Model.ObjectClass = dropClass;
            look.ReadSize(row);
            bool isClothes = false;
            row.Read("Avatar", isClothes);
            if (isClothes)
            {
                ReadAvatarParts(row, look.Model.Parts);
            }
            std::string file;
            // A model file counts only where no avatar parts were read.
            if (look.Model.Parts == AvatarParts() && row.Read("ModelFile", file))
            {
                look.Model.ModelFile = file;
            }
        }
    }
}

const ObjectLook* DropMode::GetPrefix(int32_t type, size_t index) const
{
    const auto known = Looks.find(type);
    // An unknown type takes the looks of the lowest type in the map.
    const auto mode = known != Looks.end() ? known : Looks.begin();
    if (mode == Looks.end())
    {
        return nullptr;
    }
    return &mode->second[index < mode->second.size() ? index : 0];
}
