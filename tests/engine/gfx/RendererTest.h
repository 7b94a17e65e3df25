/*
 * Gives tests a renderer that runs on a recording Direct3D and a recording window. Both write to
 * one shared list, so a test sees device calls and window messages in the order they came. A test
 * makes a mesh, acts on the renderer and compares what Take returns.
 */
#pragma once

#include "engine/gfx/gfxMesh.h"
#include "engine/gfx/gfxRenderer.h"
#include "engine/gfx/gfxTexture.h"
#include "tests/engine/gfx/RecordingDevice.h"
#include "tests/PictureWindow.h"

#include <cstring>

// Writes down the messages that it is sent.
class RecordingWindow : public PictureWindow
{
public:
    RecordingWindow(int width, int height, ::Calls& made) : PictureWindow(width, height), Made(made) {}

    // The third argument is left out of the record, so expectations name the message and wParam
    // alone.
    void Send(uint32_t message, uintptr_t wParam, intptr_t) override { Made.push_back(Call("Send", message, wParam)); }

private:
    ::Calls& Made;
};

// The engine's renderer on a small window; Made is what it has told the device since the last Take.
class RendererTest : public testing::Test
{
protected:
    explicit RendererTest(int width = 64, int height = 48) : Window(width, height, Made)
    {
        Renderer = QZ3D::CreateRenderer(0, Window, false, 0, Direct3D);
    }
    // Runs before the members go, so the window, the device and the list still exist while the
    // renderer shuts down.
    ~RendererTest() override { QZ3D::DestroyRenderer(false, false); }
    void SetUp() override
    {
        ASSERT_TRUE(Renderer);
        // Drops what creating the renderer recorded, so a test starts from an empty list.
        Made.clear();
    }

    Calls Take() { return std::exchange(Made, {}); }

    template <typename Vertex>
    static std::unique_ptr<QZ3D::gfxMesh>
    MakeMesh(const QZ3D::gfxVertexFormat& format, const std::vector<Vertex>& vertices,
             const std::vector<uint16_t>& indices = {}, QZ3D::gfxBufferKind kind = QZ3D::gfxBufferKind::Static)
    {
        auto mesh = QZ3D::CreateMesh(uint32_t(vertices.size()), kind, format, uint32_t(indices.size()), kind);
        std::memcpy(mesh->GetVertexBuffer()->Lock(), vertices.data(), vertices.size() * sizeof(Vertex));
        mesh->GetVertexBuffer()->Unlock();
        // Without indices there is no index buffer to fill.
        if (mesh->GetIndexBuffer())
        {
            std::memcpy(mesh->GetIndexBuffer()->Lock(), indices.data(), indices.size() * sizeof(uint16_t));
            mesh->GetIndexBuffer()->Unlock();
        }
        return mesh;
    }

    // Must stay declared before Window and Direct3D, which take a reference to it while they are
    // constructed.
    Calls Made;
    RecordingWindow Window;
    Ref<RecordingDirect3D> Direct3D{new RecordingDirect3D(Made)};
    QZ3D::gfxRenderer* Renderer = nullptr;
};
