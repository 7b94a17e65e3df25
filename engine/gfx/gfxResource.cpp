/*
 * Keeps one list of plain pointers to the registered resources and walks it around a reset and at
 * the end of a device. The list owns nothing.
 */
#include "engine/gfx/gfxResource.h"

#include "Lib_Base/Inc/Output.h"

#include <algorithm>
#include <ranges>
#include <vector>

namespace QZ3D
{
// In the order of creation.
static std::vector<gfxResource*> Resources;

gfxResource::~gfxResource()
{
    auto found = std::ranges::find(Resources, this);
    // Not found is normal: the object was never registered, or the list was emptied before it
    // ended.
    if (found != Resources.end())
    {
        Resources.erase(found);
    }
}

void AddResource(gfxResource& resource)
{
    Resources.push_back(&resource);
}

size_t GetResourceCount()
{
    return Resources.size();
}

void ReleaseResourcesForReset()
{
    for (gfxResource* resource : Resources | std::views::reverse)
    {
        resource->ReleaseForReset();
    }
}

void RestoreResources()
{
    for (gfxResource* resource : Resources)
    {
        resource->Restore();
    }
}

void DumpResources()
{
    for (gfxResource* resource : Resources)
    {
        PrintLine("Address[%p], Type[%s]", static_cast<void*>(resource), resource->GetTypeName());
    }
}

void ReleaseAllResources()
{
    while (!Resources.empty())
    {
        gfxResource* newest = Resources.back();
        // The entry leaves before its ReleaseAll runs, so the loop does not depend on what that
        // call does to the list.
        Resources.pop_back();
        newest->ReleaseAll();
    }
}

void ClearResources()
{
    Resources.clear();
}
}
