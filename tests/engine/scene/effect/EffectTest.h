/*
 * Gives the effect tests a way to look at geometry without drawing it. Show takes a controller
 * through the steps of a frame, setting the time, updating and filling the render operation, and
 * then resolves the indices into a plain list of corners. The entity is shared by the controllers
 * of a test and has neither mesh nor material.
 */
#pragma once

#include "engine/scene/effect/EffectMesh.h"
#include "engine/scene/qzEntity.h"
#include "tests/engine/gfx/RendererTest.h"

// Runs the controllers of effects and reads the geometry that they write.
class EffectTest : public RendererTest
{
protected:
    using RendererTest::RendererTest;

    static std::unique_ptr<QZ3D::gfxMesh> MakeEffectMesh(uint32_t vertexCount, uint32_t indexCount)
    {
        constexpr QZ3D::gfxBufferKind kind = QZ3D::gfxBufferKind::Static; // can be read
        return QZ3D::CreateMesh(vertexCount, kind, QZ3D::MakeEffectFormat(), indexCount, kind);
    }

    // The corners of the triangles at that time.
    std::vector<QZ3D::EffectVertex> Show(QZ3D::qzModifierCtrl& controller, uint32_t time)
    {
        controller.SetTime(time);
        controller.Update(Entity);
        // Comes after Update, which brings the controller to the new time. The counts in the
        // operation tell how much of the buffers belongs to this frame.
        QZ3D::qzRenderOp op;
        controller.FillRenderOp(op, Entity);

        QZ3D::gfxVertexBuffer& vertexBuffer = *op.Mesh->GetVertexBuffer();
        QZ3D::gfxIndexBuffer& indexBuffer = *op.Mesh->GetIndexBuffer();
        auto* vertices = static_cast<const QZ3D::EffectVertex*>(vertexBuffer.Lock(0, 0, QZ3D::gfxLock::Read));
        auto* indices = static_cast<const uint16_t*>(indexBuffer.Lock(0, 0, QZ3D::gfxLock::Read));
        std::vector<QZ3D::EffectVertex> corners;
        // Three indices make a triangle, so a square of two triangles yields six corners, two of
        // them twice.
        for (uint32_t i = 0; i < 3 * op.PrimitiveCount; ++i)
        {
            EXPECT_LT(indices[i], op.VertexCount);
            corners.push_back(vertices[indices[i]]);
        }
        vertexBuffer.Unlock();
        indexBuffer.Unlock();
        return corners;
    }

    QZ3D::qzEntity Entity{nullptr, 0};
};
