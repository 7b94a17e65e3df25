#include "Show/object/HVObjectTable.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Show/object/HVObject.h"

#include <algorithm>

HVObject* HVObjectTable::Find(uint32_t id) const
{
    HVObject* const* found = FindMapValue(ById, id);
    return found ? *found : nullptr;
}

HVObject* HVObjectTable::FindByEntity(const QZ3D::qzEntity& entity) const
{
    auto found = std::ranges::find_if(ByAge, [&](const auto& entry) { return entry.second->IsMadeOf(entity); });
    return found == ByAge.end() ? nullptr : found->second;
}

void HVObjectTable::Update(uint32_t elapsedMilliseconds)
{
    // Who comes meanwhile begins with the next frame, or a crowd that renews itself would hold this one up for ever.
    const uint64_t last = ByAge.empty() ? 0 : ByAge.rbegin()->first;
    for (auto next = ByAge.begin(); next != ByAge.end() && next->first <= last;)
    {
        const uint64_t life = next->first;
        next->second->Update(elapsedMilliseconds);
        next = ByAge.upper_bound(life);
    }
}

void HVObjectTable::Clear()
{
    while (!ByAge.empty())
    {
        ByAge.begin()->second->LeaveWorld(); // which takes it out of here
    }
}

void HVObjectTable::Add(HVObject& object)
{
    ById[object.GetId()] = &object;
    ByAge[object.GetLife()] = &object;
}

void HVObjectTable::Remove(HVObject& object)
{
    if (Find(object.GetId()) == &object) // its successor may be there already
    {
        ById.erase(object.GetId());
    }
    ByAge.erase(object.GetLife());
}
