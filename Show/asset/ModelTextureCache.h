#pragma once

#include "engine/gfx/gfxTexture.h"
#include "Lib_Base/Inc/Singleton.h"
#include "platform/d3d9/DdsFile.h"

#include <map>
#include <memory>
#include <string>

// Whoever draws with a texture holds it. It holds nothing when the file was missing or damaged.
using ModelTexture = std::shared_ptr<QZ3D::gfxTexture>;

// Shares textures by the path of their file. One that nobody holds any more stays idle: the same path finds it again,
// and another picture of the same size and format is drawn into it. For the logic thread.
class ModelTextureCache : public Singleton<ModelTextureCache>
{
public:
    // From the file unless it is there. A failure is logged, and remembered as long as somebody holds it.
    ModelTexture Acquire(const std::string& path);
    // The same for a file that has been read already.
    ModelTexture Acquire(const std::string& path, const DdsFile& file);

private:
    using Texture = std::unique_ptr<QZ3D::gfxTexture>;

    ModelTexture FindInUse(const std::string& path);
    Texture TakeIdle(const std::string& path, const DdsFile& file);

    std::map<std::string, std::weak_ptr<QZ3D::gfxTexture>> InUse;
    std::map<std::string, Texture> Idle;
};

// Copies all levels. False, with a log line and nothing changed, when the size or format of the two differ.
bool FillTexture(QZ3D::gfxTexture& texture, const DdsFile& file);
