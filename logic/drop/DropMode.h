#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/ObjectLook.h"

#include <map>
#include <vector>

// How things look that lie on the ground.
class DropMode final : public Singleton<DropMode>
{
public:
    DropMode();

    // Of a type of thing, the look with that number. For one that there is not it is the first, so that nothing lies
    // there unseen; null when the table has none at all.
    const ObjectLook* GetPrefix(int32_t type, size_t index) const;

private:
    std::map<int32_t, std::vector<ObjectLook>> Looks; // by type; none is empty
};
