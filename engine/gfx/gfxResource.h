#pragma once

#include <cstddef>

namespace QZ3D
{
// What holds objects of the device. A registered resource gives up what a lost device takes with it and gets it back
// afterwards; the object itself stays, so its users keep their pointers. Destroying it ends the registration.
class gfxResource
{
public:
    gfxResource(const gfxResource&) = delete;
    gfxResource& operator=(const gfxResource&) = delete;
    virtual ~gfxResource();

    // For the list of what is still alive.
    virtual const char* GetTypeName() const = 0;

    virtual void ReleaseForReset() {}
    // False when the device refuses; the resource then stays without it.
    virtual bool Restore() { return true; }
    // Gives up everything for good: the device ends before this object does.
    virtual void ReleaseAll() = 0;

protected:
    gfxResource() = default;
};

// The creation functions register what they make. Something made from another resource comes after it in the order.
void AddResource(gfxResource& resource);
size_t GetResourceCount();

// The two walks around a reset: from the newest to the oldest, and back again.
void ReleaseResourcesForReset();
void RestoreResources();

// The end of a device. Afterwards nothing is registered, while the objects still belong to their owners.
void DumpResources();
void ReleaseAllResources();
void ClearResources();
}
