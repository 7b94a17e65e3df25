/*
 * Keeps plain pointers to the living display objects in two maps: one by id for lookups, one by
 * life number for walking from the oldest to the newest. ReadAhead hands files to the reader
 * thread and counts the request in Awaiting. Update first collects the answers through TakeFiles,
 * then lets time pass. Answers are matched by life and not by id, so one for an object that has
 * ended finds nobody, even if a successor has its id.
 */
#include "Show/object/HVObjectTable.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Show/asset/FileBufferCache.h"
#include "Show/asset/IDXResourceManager.h"
#include "Show/object/HVObject.h"

#include <algorithm>
#include <functional>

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

void HVObjectTable::StartReading()
{
    Reader = std::make_unique<HVMemoryThread>();
    if (!Reader->Start())
    {
        Reader.reset();
    }
}

bool HVObjectTable::ReadAhead(const HVObject& object, FigureModels models)
{
    const IDXResourceManager& resources = IDXResourceManager::Instance();
    const auto isNew = [&](const FigureModel& model)
    { return !model.Folder.empty() && !resources.HasFile(model.Folder + model.File); };
    if (!Reader || std::ranges::none_of(models, isNew))
    {
        return false;
    }
    // Blanked and not taken out, so that the other models keep their slots.
    std::ranges::replace_if(models, std::not_fn(isNew), FigureModel());
    Reader->Preload(object.GetLife(), models);
    ++Awaiting;
    return true;
}

void HVObjectTable::TakeFiles()
{
    for (const uint64_t life : Reader->TakeFinished())
    {
        --Awaiting;
        if (HVObject* const* object = FindMapValue(ByAge, life))
        {
            (*object)->OnFilesRead();
        }
    }
    if (Awaiting == 0)
    {
        FileBufferCache::Instance().Clear(); // of those who have left
    }
}

void HVObjectTable::Update(uint32_t elapsedMilliseconds)
{
    if (Awaiting != 0)
    {
        TakeFiles();
    }
    // Objects that are made meanwhile begin with the next frame: a crowd that renews itself would hold this one up for
    // ever.
    const uint64_t last = ByAge.empty() ? 0 : ByAge.rbegin()->first;
    for (auto next = ByAge.begin(); next != ByAge.end() && next->first <= last;)
    {
        const uint64_t life = next->first;
        next->second->Update(elapsedMilliseconds);
        // Searched anew by life, since the update may have ended this object or others, and an
        // iterator kept across it could dangle. If 3 takes 5 away with it, upper_bound(3) goes on
        // at 9.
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
    // A newer object takes the id over; the older one stays in ByAge until it is removed.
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
