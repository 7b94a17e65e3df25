/*
 * Looks up monsters, NPCs and their texts by type or name in the registry's maps; a missing entry
 * gives null.
 */
#include "logic/object/GameObjectInfoRegistry.h"

#include "Lib_Base/Inc/FindMapValue.h"

GameObjectInfoRegistry::GameObjectInfoRegistry() = default;

const CfgMonsterInfo* GameObjectInfoRegistry::FindMonsterInfo(uint32_t type) const
{
    return FindMapValue(Monsters, type);
}

const CfgNPCInfo* GameObjectInfoRegistry::FindNPCInfo(uint32_t type) const
{
    return FindMapValue(NPCs, type);
}

const NPCLocal* GameObjectInfoRegistry::GetLocalName(const std::string& name) const
{
    return FindMapValue(NPCTexts, name);
}

int32_t GameObjectInfoRegistry::FindNPCTypeByName(const std::string& name) const
{
    const int32_t* type = FindMapValue(NPCTypes, name);
    // Type 0 remains usable because -1 means unknown. Callers who convert the result to an
    // unsigned type have to expect 4294967295.
    return type ? *type : -1;
}
