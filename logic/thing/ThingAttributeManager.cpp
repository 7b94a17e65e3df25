#include "logic/thing/ThingAttributeManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/skill/CDConfiguration.h"

void ThingAttributeManager::SetUp() {}

const ItemBaseAttribute* ThingAttributeManager::FindItemAttribute(uint32_t id) const
{
    return FindMapValue(Items, id);
}

const EquipBaseAttribute* ThingAttributeManager::FindEquipAttribute(uint32_t id) const
{
    return FindMapValue(Equipment, id);
}

const ThingAttribute* ThingAttributeManager::FindThingAttribute(uint32_t id) const
{
    const ThingAttribute* item = FindItemAttribute(id);
    return item ? item : FindEquipAttribute(id);
}

const AppendAttribute* ThingAttributeManager::FindAppendAttribute(uint16_t id) const
{
    return FindMapValue(AppendAttributes, id);
}

const std::u16string& ThingAttributeManager::GetThingName(uint32_t id) const
{
    static const std::u16string none;
    const ThingAttribute* thing = FindThingAttribute(id);
    return thing ? thing->Name : none;
}
