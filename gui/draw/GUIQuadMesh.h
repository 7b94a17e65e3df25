#pragma once

#include "engine/gfx/gfxMesh.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzEntity.h"
#include "gui/draw/GUICanvas.h"

namespace UI
{
// The quads of one canvas as the device has them. Each has its own mesh, so that texts which change in every frame
// leave the windows alone.
class GUIQuadMesh
{
public:
    GUIQuadMesh();

    void Show(GUICanvas& canvas, GUIPoint position, QZ3D::qzOverlayFlushQueue& queue);

private:
    bool Write(const GUICanvas& canvas);
    QZ3D::gfxVertexBuffer* MakeRoom(uint32_t quadCount);
    void AddPasses(const GUICanvas::Run& run, uint32_t firstQuad);

    GUIPoint Position; // where the quads were written

    std::unique_ptr<QZ3D::gfxMesh> Mesh;
    QZ3D::gfxMaterial Material;
    std::vector<GUITexture*> Textures; // of each pass
    QZ3D::qzEntity Entity;
};
}
