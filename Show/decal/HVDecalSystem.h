#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "Show/decal/CHVDecal.h"

#include <string_view>

namespace QZ3D
{
class gfxMesh;
class ScenePipeline;
class TerrainGround;
}

// Makes the pictures that lie on the ground of the world, such as the rings around a target.
class HVDecalSystem final : public Singleton<HVDecalSystem>
{
public:
    HVDecalSystem();
    ~HVDecalSystem();

    // When there is a device. Both outlive the system.
    void Init(QZ3D::ScenePipeline& pipeline, const QZ3D::TerrainGround& ground);

    // The picture is a file of "./Mod/Halo/". One and One let it shine. It ends before the system does; without a
    // device, or when its picture is missing, nothing is seen of it.
    std::unique_ptr<CHVDecal> CreateDecal(std::string_view picture, QZ3D::gfxBlend source, QZ3D::gfxBlend target);

private:
    QZ3D::ScenePipeline* Pipeline = nullptr;
    std::unique_ptr<QZ3D::gfxMesh> Mesh; // of all decals
    uint32_t LastId = 0;
};
