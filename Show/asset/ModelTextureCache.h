#pragma once

#include "engine/gfx/gfxTexture.h"
#include "Lib_Base/Inc/Singleton.h"
#include "platform/d3d9/DdsFile.h"

#include <map>
#include <memory>
#include <string>

// A texture of a model, shared by all that draw with it. Null when its file was missing or damaged.
using ModelTexture = std::shared_ptr<QZ3D::gfxTexture>;

// Shares textures by the path of their file. One that nobody holds any more stays idle: the same path finds it again,
// or it takes another picture of its size and format. For the logic thread.
class ModelTextureCache : public Singleton<ModelTextureCache>
{
public:
    // Reads the file unless it is there. A failure is logged, and remembered as long as somebody holds it.
    ModelTexture Acquire(const std::string& path);
    // The same for a file that has been read already.
    ModelTexture Acquire(const std::string& path, const TextureFile& file);

private:
    using Texture = std::unique_ptr<QZ3D::gfxTexture>;

    // Null when the path is neither in use nor idle.
    ModelTexture Find(const std::string& path);
    ModelTexture Share(const std::string& path, Texture texture);
    Texture MakeTexture(const std::string& path, const TextureFile& file);
    Texture TakeIdleLike(const DdsFile& file);

    std::map<std::string, std::weak_ptr<QZ3D::gfxTexture>> InUse; // who lets go last takes the entry away
    std::map<std::string, Texture> Idle;
};

// Copies the levels that both have. False, with nothing changed, when their size or format differs.
bool FillTexture(QZ3D::gfxTexture& texture, const DdsFile& file);
