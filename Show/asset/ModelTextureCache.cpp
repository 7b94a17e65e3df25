#include "Show/asset/ModelTextureCache.h"

#include "engine/gfx/Formats.h"
#include "Lib_Base/Inc/Log.h"
#include "Show/asset/TextureFile.h"

#include <algorithm>
#include <cstring>

using namespace QZ3D;

static bool IsLike(const gfxTexture& texture, const DdsFile& file)
{
    return texture.GetWidth() == file.Width && texture.GetHeight() == file.Height &&
           texture.GetFormat() == FromD3DFormat(file.Format);
}

bool FillTexture(gfxTexture& texture, const DdsFile& file)
{
    if (!IsLike(texture, file))
    {
        return false;
    }
    auto levels = uint32_t(std::min<size_t>(file.Levels.size(), texture.GetLevelCount()));
    for (uint32_t level = 0; level < levels; ++level)
    {
        if (void* target = texture.Lock(level))
        {
            std::memcpy(target, file.Levels[level].data(), file.Levels[level].size());
            texture.Unlock(level);
        }
    }
    return true;
}

ModelTexture ModelTextureCache::Acquire(const std::string& path)
{
    if (ModelTexture texture = Find(path); texture.use_count() != 0)
    {
        return texture;
    }
    TextureFile file = ReadTextureFile(path);
    return file.Picture ? Acquire(path, *file.Picture) : Share(path, nullptr);
}

ModelTexture ModelTextureCache::Acquire(const std::string& path, const DdsFile& file)
{
    if (ModelTexture texture = Find(path); texture.use_count() != 0)
    {
        return texture;
    }
    Texture texture = TakeIdleLike(file);
    if (!texture)
    {
        texture = CreateTexture(file.Width, file.Height, FromD3DFormat(file.Format), gfxTextureKind::Managed, false,
                                int32_t(file.Levels.size()));
    }
    if (!texture)
    {
        LogSys("no texture of %u x %u texels for %s", file.Width, file.Height, path.c_str());
        return Share(path, nullptr);
    }
    FillTexture(*texture, file);
    return Share(path, std::move(texture));
}

ModelTexture ModelTextureCache::Find(const std::string& path)
{
    if (auto used = InUse.find(path); used != InUse.end())
    {
        return used->second.lock();
    }
    auto idle = Idle.extract(path);
    return idle ? Share(path, std::move(idle.mapped())) : nullptr;
}

// A null texture is shared as well: its holders count, too.
ModelTexture ModelTextureCache::Share(const std::string& path, Texture texture)
{
    auto giveBack = [this, path](gfxTexture* unused)
    {
        InUse.erase(path);
        if (unused)
        {
            Idle[path].reset(unused);
        }
    };
    ModelTexture shared(texture.release(), giveBack);
    InUse[path] = shared;
    return shared;
}

ModelTextureCache::Texture ModelTextureCache::TakeIdleLike(const DdsFile& file)
{
    auto found = std::ranges::find_if(
        Idle, [&](const auto& entry)
        { return IsLike(*entry.second, file) && entry.second->GetLevelCount() == file.Levels.size(); });
    return found == Idle.end() ? nullptr : std::move(Idle.extract(found).mapped());
}
