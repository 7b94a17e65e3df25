#pragma once

#include "engine/gfx/gfxMesh.h"
#include "engine/gfx/gfxTexture.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>
#include <memory>

namespace QZ3D
{
// Owns resources that several users find by a number.
template <typename Resource>
class gfxResourceCache : public Singleton<gfxResourceCache<Resource>>
{
public:
    // Null when there is none.
    Resource* Find(uint32_t key) const
    {
        auto found = Resources.find(key);
        return found == Resources.end() ? nullptr : found->second.get();
    }

    // Null when there is no resource or the key is taken: who is there stays, and the new one ends.
    Resource* Add(uint32_t key, std::unique_ptr<Resource> resource)
    {
        if (!resource)
        {
            return nullptr;
        }
        auto [place, isNew] = Resources.try_emplace(key, std::move(resource));
        return isNew ? place->second.get() : nullptr;
    }

    void Clear() { Resources.clear(); }

private:
    std::map<uint32_t, std::unique_ptr<Resource>> Resources;
};

using gfxMeshCache = gfxResourceCache<gfxMesh>;
using gfxTextureCache = gfxResourceCache<gfxTexture>;
}
