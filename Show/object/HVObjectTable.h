#pragma once

#include "Show/object/HVMemoryThread.h"

#include <map>
#include <memory>
#include <unordered_map>

class HVObject;
namespace QZ3D
{
class qzEntity;
}

// All display objects by their ids. They enter and leave by themselves.
class HVObjectTable
{
public:
    // Null when there is none.
    HVObject* Find(uint32_t id) const;
    // The object that has this entity as its body or its mount; null for none.
    HVObject* FindByEntity(const QZ3D::qzEntity& entity) const;

    // Lets time pass for all, the oldest first. They may come and go meanwhile.
    void Update(uint32_t elapsedMilliseconds);
    // Before the world ends that they stand in.
    void Clear();

    // From now on, files of new models are read ahead on a thread of their own.
    void StartReading();
    // False when all of them are in use already, or nobody reads ahead; else it hears when they are in memory.
    bool ReadAhead(const HVObject& object, FigureModels models);

private:
    friend HVObject;
    void Add(HVObject& object);
    void Remove(HVObject& object);
    void TakeFiles();

    std::unordered_map<uint32_t, HVObject*> ById;
    std::map<uint64_t, HVObject*> ByAge; // by the number of their life
    std::unique_ptr<HVMemoryThread> Reader;
    size_t Awaiting = 0; // answers of the reader
};
