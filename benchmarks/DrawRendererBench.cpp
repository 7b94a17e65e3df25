/*
 * Measures the frame of SmallDraws through gfxRenderer, against the same frame in plain OpenGL.
 * RendererDraws creates the renderer, a shader, a mesh and two textures, and sets once what stays
 * the same. Its DrawFrame makes the same sequence of changes and draws as the baseline, so the
 * ratio shows what the renderer adds. DrawOurFrames calls it once before OpenGL's functions are
 * emptied.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/DrawFrames.h"
#include "engine/gfx/gfxMesh.h"
#include "engine/gfx/gfxRenderer.h"
#include "engine/gfx/gfxShader.h"
#include "engine/gfx/gfxTexture.h"
#include "tests/SmallDraws.h"

using namespace QZ3D;

namespace
{
// The frame of SmallDraws, through the renderer.
class RendererDraws
{
public:
    explicit RendererDraws(Window& window) : Renderer(*CreateRenderer(0, window, false, 0))
    {
        Shader = CreateVertexShader(SmallDraws::CompileVertexShader());
        Shift = Shader->GetConstant("gShift");
        // The elements must follow the layout of SmallDraws::Vertex, since the vertices are copied
        // in as they are: position at 0, colour at 12, coordinate at 16.
        Mesh = CreateMesh(std::size(SmallDraws::Vertices), gfxBufferKind::Static,
                          {{gfxElementType::Float3, gfxElementUsage::Position},
                           {gfxElementType::Colour, gfxElementUsage::Diffuse},
                           {gfxElementType::Float2, gfxElementUsage::TexCoord}},
                          std::size(SmallDraws::Indices), gfxBufferKind::Static);
        // The pointer from Lock() is used only until Unlock(), for the vertices as for the
        // indices.
        std::memcpy(Mesh->GetVertexBuffer()->Lock(), SmallDraws::Vertices, sizeof(SmallDraws::Vertices));
        Mesh->GetVertexBuffer()->Unlock();
        std::memcpy(Mesh->GetIndexBuffer()->Lock(), SmallDraws::Indices, sizeof(SmallDraws::Indices));
        Mesh->GetIndexBuffer()->Unlock();
        for (std::unique_ptr<gfxTexture>& texture : Textures)
        {
            texture = CreateTexture(4, 4, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
        }
        // The baseline never enables culling, so none happens here either.
        Renderer.SetCullMode(gfxCull::None);
        Renderer.SetVertexShader(Shader.get());
    }
    ~RendererDraws() { DestroyRenderer(false, false); }

    // False when the device refuses a draw.
    bool DrawFrame()
    {
        bool accepted = true;
        for (int i = 0; i < SmallDraws::Count; ++i)
        {
            if (i % SmallDraws::ChangeEvery == 0)
            {
                Change(i / SmallDraws::ChangeEvery);
            }
            // With &= a refused draw does not end the frame: the others are still made, and the
            // result stays false.
            accepted &= Renderer.Draw({.PrimitiveCount = 2, .VertexCount = 4, .Mesh = Mesh.get()});
        }
        return accepted;
    }

private:
    void Change(int number)
    {
        // Change 4 is odd, as 4 / 3 is 1, and sets the shift to 4. Change 5 adds colours, change 8
        // replaces them.
        bool odd = number / 3 % 2 != 0;
        switch (number % 3)
        {
        case 0: Renderer.SetTexture(0, Textures[odd].get()); break;
        case 1:
        {
            const float shift[4] = {float(number), 0, 0, 0};
            Shift->SetData(shift);
            break;
        }
        // One and Zero let the source replace what is there, which looks like the disabled
        // blending of the baseline.
        default: Renderer.SetBlend(gfxBlend::One, odd ? gfxBlend::One : gfxBlend::Zero);
        }
    }

    gfxRenderer& Renderer;
    std::unique_ptr<gfxVertexShader> Shader;
    // Asked for by name once, so that Change() need not search during a frame.
    gfxShaderConstant* Shift;
    std::unique_ptr<gfxMesh> Mesh;
    std::unique_ptr<gfxTexture> Textures[2];
};

const bool Registered = Compare("draw-renderer", DrawOurFrames<RendererDraws>, DrawPlainFrames);
}
