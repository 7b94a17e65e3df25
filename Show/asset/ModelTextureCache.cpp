/*
 * Hands out model textures by path and keeps released ones for reuse. Acquire asks Find first. On
 * a miss, MakeTexture refills an idle texture of the same shape or creates a new one, and Share
 * wraps it in a shared pointer whose deleter moves it from InUse back to Idle. The cache must
 * therefore outlive every holder.
 */
#include "Show/asset/ModelTextureCache.h"

#include "engine/gfx/Formats.h"
#include "Lib_Base/Inc/Log.h"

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
    // A file with 10 levels and a texture with 8 copy 8; levels beyond the shorter chain stay as
    // they are.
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
    ModelTexture texture = Find(path);
    // The count is tested, not the pointer: a remembered failure is a null texture with a live
    // count, and testing the pointer would read its file again.
    return texture.use_count() != 0 ? texture : Share(path, MakeTexture(path, ReadTextureFile(path)));
}

ModelTexture ModelTextureCache::Acquire(const std::string& path, const TextureFile& file)
{
    ModelTexture texture = Find(path);
    return texture.use_count() != 0 ? texture : Share(path, MakeTexture(path, file));
}

ModelTextureCache::Texture ModelTextureCache::MakeTexture(const std::string& path, const TextureFile& file)
{
    if (!file.Picture)
    {
        return nullptr;
    }
    const DdsFile& picture = *file.Picture;
    Texture texture = TakeIdleLike(picture);
    if (!texture)
    {
        texture = CreateTexture(picture.Width, picture.Height, FromD3DFormat(picture.Format), gfxTextureKind::Managed,
                                false, int32_t(picture.Levels.size()));
    }
    if (texture)
    {
        FillTexture(*texture, picture);
    }
    else
    {
        LogSys("no texture of %u x %u texels for %s", picture.Width, picture.Height, path.c_str());
    }
    return texture;
}

ModelTexture ModelTextureCache::Find(const std::string& path)
{
    if (auto used = InUse.find(path); used != InUse.end())
    {
        return used->second.lock();
    }
    // Extracting empties the idle slot, so the deleter finds it free when the texture comes back.
    auto idle = Idle.extract(path);
    return idle ? Share(path, std::move(idle.mapped())) : nullptr;
}

// A null texture is shared as well: its holders count, too.
ModelTexture ModelTextureCache::Share(const std::string& path, Texture texture)
{
    // The path is copied because the caller's string may be gone by then. A shared pointer runs
    // its deleter for null too, which ends the memory of a failure.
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
    // The level count must match exactly here, or levels of the former picture would remain. The
    // texture leaves its old path, which has to be loaded anew if asked for again.
    auto found = std::ranges::find_if(
        Idle, [&](const auto& entry)
        { return IsLike(*entry.second, file) && entry.second->GetLevelCount() == file.Levels.size(); });
    return found == Idle.end() ? nullptr : std::move(Idle.extract(found).mapped());
}
