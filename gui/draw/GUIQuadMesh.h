#pragma once

#include "engine/gfx/gfxMesh.h"
#include "engine/scene/qzEntity.h"
#include "gui/draw/GUICanvas.h"
#include "gui/draw/GUITexture.h"

#include <deque>

namespace UI
{
// The quads of one canvas as the device has them. Each has its own mesh, so that texts which change in every frame
// leave the windows alone.
class GUIQuadMesh
{
public:
    void Show(GUICanvas& canvas, GUIPoint position, QZ3D::qzOverlayFlushQueue& queue);

private:
    // Quads that are drawn at once. All parts of all meshes share one material, in which only the texture differs: the
    // renderer has to change nothing else between them.
    struct Part final : QZ3D::qzModifierCtrl
    {
        Part();
        QZ3D::qzCtrlType GetType() const override { return QZ3D::qzCtrlType::TextureFrames; }
        void SetTime(uint32_t) override {}
        void Update(QZ3D::qzEntity& entity) override;

        GUITexture* Source = nullptr;
        QZ3D::gfxTexture* Texture = nullptr; // in this frame
        QZ3D::qzEntity Entity{nullptr, 0};
    };

    bool Write(const GUICanvas& canvas);
    QZ3D::gfxVertexBuffer* MakeRoom(uint32_t quadCount);
    void AddParts(const GUICanvas::Run& run, uint32_t firstQuad);

    GUIPoint Position; // where the quads were written

    std::unique_ptr<QZ3D::gfxMesh> Mesh;
    std::deque<Part> Parts;
    size_t Used = 0; // of them
};
}
