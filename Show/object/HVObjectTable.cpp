#include "Show/object/HVObjectTable.h"

#include "Show/object/HVObject.h"

#include <algorithm>

HVObject* HVObjectTable::Find(uint32_t id) const
{
    auto found = ById.find(id);
    return found == ById.end() ? nullptr : found->second;
}

HVObject* HVObjectTable::FindByEntity(const QZ3D::qzEntity& entity) const
{
    auto found =
        std::ranges::find_if(InOrder, [&](const HVObject* object) { return object && object->IsMadeOf(entity); });
    return found == InOrder.end() ? nullptr : *found;
}

void HVObjectTable::Update(uint32_t elapsedMilliseconds)
{
    std::erase(InOrder, nullptr);
    for (size_t i = 0; i < InOrder.size(); ++i)
    {
        if (InOrder[i])
        {
            InOrder[i]->Update(elapsedMilliseconds);
        }
    }
}

void HVObjectTable::Clear()
{
    for (HVObject* object : InOrder)
    {
        if (object)
        {
            object->LeaveWorld(); // which takes it out of here
        }
    }
}

void HVObjectTable::Add(HVObject& object)
{
    ById[object.GetId()] = &object;
    InOrder.push_back(&object);
}

void HVObjectTable::Remove(HVObject& object)
{
    if (Find(object.GetId()) == &object) // its successor may be there already
    {
        ById.erase(object.GetId());
    }
    std::ranges::replace(InOrder, &object, nullptr);
}
