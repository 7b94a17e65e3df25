#pragma once

#include <cstdint>
#include <map>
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
    // Whose body or mount the mouse has met.
    HVObject* FindByEntity(const QZ3D::qzEntity& entity) const;

    // Lets time pass for all, the oldest first. They may come and go meanwhile.
    void Update(uint32_t elapsedMilliseconds);
    // Before the world ends that they stand in.
    void Clear();

private:
    friend HVObject;
    void Add(HVObject& object);
    void Remove(HVObject& object);

    std::unordered_map<uint32_t, HVObject*> ById;
    std::map<uint64_t, HVObject*> ByAge; // by the number of their life
};
