/*
 * Turns the engine's drawing requests into Direct3D calls and avoids those that would change
 * nothing. Render states and texture stages are only noted in State and Stages, and Draw commits
 * them just before it draws. Shaders, material, transforms, render target and viewport go to the
 * device at once. The Bound members tell what the device holds, and they compare addresses, so an
 * object has to be passed to Forget before it dies. Otherwise a new object at the same address
 * would be taken for one that is already bound.
 */
#include "engine/gfx/gfxRenderer.h"

#include "engine/gfx/gfxMesh.h"
#include "engine/gfx/gfxShader.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace QZ3D
{
namespace
{
// These tables, down to Primitives, are read through Translate with an engine code, so the place
// of an entry matters as much as its value.
constexpr D3DCULL CullModes[] = {D3DCULL_NONE, D3DCULL_CW, D3DCULL_CCW};
// Solid stands twice because two engine codes mean it.
constexpr D3DFILLMODE FillModes[] = {D3DFILL_SOLID, D3DFILL_POINT, D3DFILL_WIREFRAME, D3DFILL_SOLID};
constexpr D3DBLEND Blends[] = {
    D3DBLEND_ZERO,      D3DBLEND_ONE,          D3DBLEND_SRCCOLOR,    D3DBLEND_INVSRCCOLOR,
    D3DBLEND_SRCALPHA,  D3DBLEND_INVSRCALPHA,  D3DBLEND_DESTALPHA,   D3DBLEND_INVDESTALPHA,
    D3DBLEND_DESTCOLOR, D3DBLEND_INVDESTCOLOR, D3DBLEND_BLENDFACTOR, D3DBLEND_INVBLENDFACTOR,
};
constexpr D3DCMPFUNC Comparisons[] = {
    D3DCMP_NEVER,   D3DCMP_LESS,     D3DCMP_EQUAL,        D3DCMP_LESSEQUAL,
    D3DCMP_GREATER, D3DCMP_NOTEQUAL, D3DCMP_GREATEREQUAL, D3DCMP_ALWAYS,
};
constexpr D3DSTENCILOP StencilOperations[] = {
    D3DSTENCILOP_KEEP,    D3DSTENCILOP_ZERO,   D3DSTENCILOP_REPLACE, D3DSTENCILOP_INCRSAT,
    D3DSTENCILOP_DECRSAT, D3DSTENCILOP_INVERT, D3DSTENCILOP_INCR,    D3DSTENCILOP_DECR,
};
constexpr D3DTEXTUREADDRESS Addresses[] = {D3DTADDRESS_WRAP, D3DTADDRESS_MIRROR, D3DTADDRESS_CLAMP};
constexpr D3DTEXTUREFILTERTYPE Filters[] = {D3DTEXF_NONE, D3DTEXF_POINT, D3DTEXF_LINEAR, D3DTEXF_ANISOTROPIC};
constexpr D3DTEXTUREOP TextureOperations[] = {
    D3DTOP_SELECTARG1,        D3DTOP_SELECTARG2,        D3DTOP_MODULATE,
    D3DTOP_MODULATE2X,        D3DTOP_MODULATE4X,        D3DTOP_ADD,
    D3DTOP_ADDSIGNED,         D3DTOP_ADDSMOOTH,         D3DTOP_SUBTRACT,
    D3DTOP_BLENDDIFFUSEALPHA, D3DTOP_BLENDTEXTUREALPHA, D3DTOP_BLENDCURRENTALPHA,
    D3DTOP_BLENDFACTORALPHA,  D3DTOP_DOTPRODUCT3,       D3DTOP_DISABLE,
};
constexpr D3DTEXTUREARG TextureArguments[] = {D3DTA_CURRENT, D3DTA_TEXTURE, D3DTA_DIFFUSE, D3DTA_CURRENT,
                                              D3DTA_TFACTOR};
constexpr D3DPRIMITIVETYPE Primitives[] = {D3DPT_POINTLIST,    D3DPT_LINELIST,      D3DPT_LINESTRIP,
                                           D3DPT_TRIANGLELIST, D3DPT_TRIANGLESTRIP, D3DPT_TRIANGLEFAN};

D3DCOLORVALUE OpaqueFloats(D3DCOLOR colour)
{
    // 0x00336699 becomes 0xFF336699, so colours that come without alpha do not make a material
    // transparent.
    return ToFloats(colour | 0xFF000000);
}
}

void gfxRenderer::SetCullMode(gfxCull mode)
{
    State.Request(D3DRS_CULLMODE, Translate(CullModes, mode));
}

void gfxRenderer::SetFillMode(gfxFillMode mode)
{
    State.Request(D3DRS_FILLMODE, Translate(FillModes, mode));
}

void gfxRenderer::SetLightingEnable(bool enable)
{
    State.Request(D3DRS_LIGHTING, enable);
}

void gfxRenderer::SetAmbient(D3DCOLOR colour)
{
    State.Request(D3DRS_AMBIENT, colour);
}

void gfxRenderer::SetLight(uint32_t index, const gfxLight* light)
{
    State.RequestLight(index, light);
}

void gfxRenderer::SetFog(gfxFogMode mode, D3DCOLOR colour, float density, float start, float end)
{
    bool perVertex = mode == gfxFogMode::PerVertex;
    bool perPixel = mode == gfxFogMode::PerPixel;
    // A mode that is neither of the two switches fog off. The colour and distances are still
    // requested and cost little.
    State.Request(D3DRS_FOGENABLE, perVertex || perPixel);
    State.Request(D3DRS_FOGVERTEXMODE, perVertex ? D3DFOG_LINEAR : D3DFOG_NONE);
    State.Request(D3DRS_FOGTABLEMODE, perPixel ? D3DFOG_LINEAR : D3DFOG_NONE);
    State.Request(D3DRS_FOGCOLOR, colour);
    // Render states are 32-bit integers, so a float travels as its bits: 1.0f goes as 0x3F800000.
    // A plain conversion would send 1.
    State.Request(D3DRS_FOGDENSITY, std::bit_cast<uint32_t>(density));
    State.Request(D3DRS_FOGSTART, std::bit_cast<uint32_t>(start));
    State.Request(D3DRS_FOGEND, std::bit_cast<uint32_t>(end));
}

void gfxRenderer::SetBlend(gfxBlend source, gfxBlend target)
{
    State.Request(D3DRS_SRCBLEND, Translate(Blends, source));
    State.Request(D3DRS_DESTBLEND, Translate(Blends, target));
    // One and Zero mean source × 1 + target × 0, which is plain overwriting, so blending can stay
    // off. Source alpha with its inverse switches it on.
    State.Request(D3DRS_ALPHABLENDENABLE, source != gfxBlend::One || target != gfxBlend::Zero);
}

void gfxRenderer::SetBlendFactor(D3DCOLOR colour)
{
    // One colour serves two states: the blend factor of SetBlend and the factor that texture
    // stages read through D3DTA_TFACTOR. They cannot differ.
    State.Request(D3DRS_BLENDFACTOR, colour);
    State.Request(D3DRS_TEXTUREFACTOR, colour);
}

void gfxRenderer::SetZEnable(bool enable)
{
    // While this is off, the commit holds back changes to z writing and to the z comparison, and
    // sends them once it is on.
    State.Request(D3DRS_ZENABLE, enable);
}

void gfxRenderer::SetZWrite(bool enable)
{
    State.Request(D3DRS_ZWRITEENABLE, enable);
}

void gfxRenderer::SetZFunc(gfxCompare compare)
{
    State.Request(D3DRS_ZFUNC, Translate(Comparisons, compare));
}

void gfxRenderer::SetStencilEnable(bool enable)
{
    State.Request(D3DRS_STENCILENABLE, enable);
}

void gfxRenderer::SetStencilFunc(gfxCompare compare)
{
    State.Request(D3DRS_STENCILFUNC, Translate(Comparisons, compare));
}

void gfxRenderer::SetStencilRef(uint32_t value)
{
    State.Request(D3DRS_STENCILREF, value);
}

void gfxRenderer::SetStencilMask(uint32_t mask)
{
    State.Request(D3DRS_STENCILMASK, mask);
}

void gfxRenderer::SetStencilFail(gfxStencilOp operation)
{
    State.Request(D3DRS_STENCILFAIL, Translate(StencilOperations, operation));
}

void gfxRenderer::SetStencilZFail(gfxStencilOp operation)
{
    State.Request(D3DRS_STENCILZFAIL, Translate(StencilOperations, operation));
}

void gfxRenderer::SetStencilPass(gfxStencilOp operation)
{
    State.Request(D3DRS_STENCILPASS, Translate(StencilOperations, operation));
}

void gfxRenderer::SetAlphaTest(gfxCompare compare, uint32_t reference)
{
    // There is no separate switch to request, because the commit derives D3DRS_ALPHATESTENABLE
    // from this comparison.
    State.Request(D3DRS_ALPHAFUNC, Translate(Comparisons, compare));
    State.Request(D3DRS_ALPHAREF, reference);
}

void gfxRenderer::SetMultisampleAA(bool enable)
{
    State.Request(D3DRS_MULTISAMPLEANTIALIAS, enable);
}

void gfxRenderer::SetClipRectEnable(bool enable)
{
    State.RequestClipRectEnable(enable);
}

void gfxRenderer::SetClipRect(const Rect& rectangle)
{
    State.RequestClipRect(rectangle);
}

// Null for an unknown stage.
gfxTextureStage* gfxRenderer::Change(uint32_t stage)
{
    if (stage >= StageCount)
    {
        return nullptr;
    }
    // Set even if the caller then asks for what the stage already has, so the next Draw visits the
    // stages once. An unknown stage sets nothing, and the setters below then ignore the request.
    StagesChanged = true;
    return &Stages[stage];
}

void gfxRenderer::SetTexture(uint32_t stage, const gfxTexture* texture)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        changing->RequestTexture(texture);
    }
}

void gfxRenderer::SetTextureAddress(uint32_t stage, gfxAddress u, gfxAddress v, gfxAddress w)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        changing->Request(D3DSAMP_ADDRESSU, Translate(Addresses, u));
        changing->Request(D3DSAMP_ADDRESSV, Translate(Addresses, v));
        changing->Request(D3DSAMP_ADDRESSW, Translate(Addresses, w));
    }
}

void gfxRenderer::SetTextureFilter(uint32_t stage, gfxFilter min, gfxFilter mag, gfxFilter mip)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        changing->Request(D3DSAMP_MINFILTER, Translate(Filters, min));
        changing->Request(D3DSAMP_MAGFILTER, Translate(Filters, mag));
        changing->Request(D3DSAMP_MIPFILTER, Translate(Filters, mip));
    }
}

void gfxRenderer::SetMaxAnisotropy(uint32_t stage, uint32_t samples)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        changing->Request(D3DSAMP_MAXANISOTROPY, samples);
    }
}

void gfxRenderer::SetTexCoordGen(uint32_t stage, gfxTexCoordGen generation)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        changing->RequestTexCoordGen(generation);
    }
}

void gfxRenderer::SetTexCoordIndex(uint32_t stage, uint32_t index)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        changing->RequestTexCoordIndex(index);
    }
}

void gfxRenderer::SetTextureTransform(uint32_t stage, uint32_t coordinateCount, const glm::mat4& matrix)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        changing->RequestTransform(coordinateCount, matrix);
    }
}

void gfxRenderer::SetColorOp(uint32_t stage, gfxTextureOp operation, gfxTextureArgument first,
                             gfxTextureArgument second)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        // The operation and both arguments are requested together, so nothing from an earlier
        // operation is left for the next draw.
        changing->Request(D3DTSS_COLOROP, Translate(TextureOperations, operation));
        changing->Request(D3DTSS_COLORARG1, Translate(TextureArguments, first));
        changing->Request(D3DTSS_COLORARG2, Translate(TextureArguments, second));
    }
}

void gfxRenderer::SetAlphaOp(uint32_t stage, gfxTextureOp operation, gfxTextureArgument first,
                             gfxTextureArgument second)
{
    if (gfxTextureStage* changing = Change(stage))
    {
        changing->Request(D3DTSS_ALPHAOP, Translate(TextureOperations, operation));
        changing->Request(D3DTSS_ALPHAARG1, Translate(TextureArguments, first));
        changing->Request(D3DTSS_ALPHAARG2, Translate(TextureArguments, second));
    }
}

bool gfxRenderer::SetVertexShader(const gfxVertexShader* shader)
{
    if (BoundVertexShader == shader)
    {
        return true;
    }
    // Sent at once and not with the next Draw; null unbinds the shader. After a refusal
    // BoundVertexShader still names the one before, so another attempt reaches the device again.
    if (Device->SetVertexShader(shader ? shader->GetD3DShader() : nullptr) != D3D_OK)
    {
        return false;
    }
    BoundVertexShader = shader;
    return true;
}

bool gfxRenderer::SetPixelShader(const gfxPixelShader* shader)
{
    if (BoundPixelShader == shader)
    {
        return true;
    }
    // Follows the same rules as SetVertexShader, with a record of its own, so either shader can
    // change without the other.
    if (Device->SetPixelShader(shader ? shader->GetD3DShader() : nullptr) != D3D_OK)
    {
        return false;
    }
    BoundPixelShader = shader;
    return true;
}

bool gfxRenderer::SetMaterial(D3DCOLOR ambient, D3DCOLOR diffuse, D3DCOLOR specular, D3DCOLOR emissive, float power,
                              uint32_t colourSources)
{
    // D3DMATERIAL9 begins with diffuse and then ambient, the reverse of the parameters.
    D3DMATERIAL9 material{OpaqueFloats(diffuse), OpaqueFloats(ambient), OpaqueFloats(specular), OpaqueFloats(emissive),
                          power};
    if (Device->SetMaterial(material) != D3D_OK ||
        Device->SetRenderState(D3DRS_COLORVERTEX, colourSources != 0) != D3D_OK)
    {
        return false;
    }
    // Without vertex colours the device takes everything from the material, so the four sources
    // below may keep their old values.
    if (colourSources == 0)
    {
        return true;
    }
    // With AmbientFromDiffuse alone, ambient comes from the first vertex colour and the other
    // three from the material.
    auto source = [&](gfxColourSource bit, D3DMATERIALCOLORSOURCE vertexColour)
    { return colourSources & bit ? vertexColour : D3DMCS_MATERIAL; };
    Device->SetRenderState(D3DRS_AMBIENTMATERIALSOURCE, source(AmbientFromDiffuse, D3DMCS_COLOR1));
    Device->SetRenderState(D3DRS_DIFFUSEMATERIALSOURCE, source(DiffuseFromDiffuse, D3DMCS_COLOR1));
    Device->SetRenderState(D3DRS_SPECULARMATERIALSOURCE, source(SpecularFromSpecular, D3DMCS_COLOR2));
    Device->SetRenderState(D3DRS_EMISSIVEMATERIALSOURCE, source(EmissiveFromDiffuse, D3DMCS_COLOR1));
    return true;
}

bool gfxRenderer::SetRenderTarget(const gfxRenderTarget* target)
{
    if (!target || !target->GetColourSurface())
    {
        return false;
    }
    // A target that is bound already keeps the viewport that was set since. A newly bound one gets
    // its whole area, so a smaller viewport has to be set after this call.
    return BoundTarget == target || (BindTarget(*target) && SetViewport(target->GetWhole()));
}

bool gfxRenderer::BindTarget(const gfxRenderTarget& target)
{
    // If the device takes the colour surface but refuses the depth surface, it holds parts of two
    // targets. With null here neither counts as bound, and the next SetRenderTarget does the full
    // work.
    BoundTarget = nullptr;
    if (Device->SetRenderTarget(0, target.GetColourSurface()) != D3D_OK ||
        (target.GetDepthSurface() && Device->SetDepthStencilSurface(target.GetDepthSurface()) != D3D_OK))
    {
        return false;
    }
    BoundTarget = &target;
    return true;
}

bool gfxRenderer::SetViewport(const gfxViewport& viewport)
{
    // Goes through State, which has to know the full viewport to put it back when the clip
    // rectangle is switched off.
    return State.SetViewport(*Device, viewport.GetRect()) == D3D_OK;
}

bool gfxRenderer::SetWorldTransform(const glm::mat4& matrix)
{
    // No transposing is needed: glm stores columns for column vectors and Direct3D rows for row
    // vectors, so both keep the translation in elements 12 to 14. The same holds for the view and
    // projection matrices.
    return Device->SetTransform(D3DTS_WORLD, std::bit_cast<D3DMATRIX>(matrix)) == D3D_OK;
}

bool gfxRenderer::SetViewTransform(const glm::mat4& matrix)
{
    return Device->SetTransform(D3DTS_VIEW, std::bit_cast<D3DMATRIX>(matrix)) == D3D_OK;
}

bool gfxRenderer::SetProjectionTransform(const glm::mat4& matrix)
{
    return Device->SetTransform(D3DTS_PROJECTION, std::bit_cast<D3DMATRIX>(matrix)) == D3D_OK;
}

bool gfxRenderer::Clear(uint32_t flags, D3DCOLOR colour, float z, const Rect* rectangle, uint32_t stencil)
{
    auto part = std::bit_cast<D3DRECT>(rectangle ? *rectangle : Rect());
    // A null rectangle clears the whole viewport. Nothing is committed here, so a clip rectangle
    // requested since the last Draw does not limit the clearing yet.
    return Device->Clear(rectangle ? &part : nullptr, flags, colour, z, stencil) == D3D_OK;
}

bool gfxRenderer::Draw(const qzRenderOp& op)
{
    // Comes before the mesh is looked at, so requested states reach the device even when the draw
    // then fails or is empty.
    State.Commit(*Device);
    // The flag is cleared as it is read, so later draws skip the stages until Change sets it
    // again.
    if (std::exchange(StagesChanged, false))
    {
        for (gfxTextureStage& stage : Stages)
        {
            stage.Commit(*Device);
        }
    }
    // A run of draws from one mesh binds it once, and only the ranges in the operation differ.
    if (!op.Mesh || (op.Mesh != BoundMesh && !BindMesh(*op.Mesh)))
    {
        return false;
    }
    // An empty draw is a success, and Direct3D is not bothered with a count of 0. The mesh has
    // been bound by now.
    if (op.PrimitiveCount == 0)
    {
        return true;
    }
    D3DPRIMITIVETYPE type = Translate(Primitives, op.PrimitiveType);
    // The mesh decides which fields count: with indices those for the index range, without them
    // only StartVertex. The primitive type comes from the operation, not from the mesh.
    if (op.Mesh->GetIndexBuffer())
    {
        return Device->DrawIndexedPrimitive(type, op.BaseVertexIndex, op.MinVertexIndex, op.VertexCount, op.StartIndex,
                                            op.PrimitiveCount) == D3D_OK;
    }
    return Device->DrawPrimitive(type, op.StartVertex, op.PrimitiveCount) == D3D_OK;
}

bool gfxRenderer::BindMesh(gfxMesh& mesh)
{
    BoundMesh = nullptr; // whatever happens, the one before is no longer bound whole
    IDirect3DVertexDeclaration9* declaration = mesh.GetVertexFormat().GetDeclaration(*Device);
    if (!declaration || Device->SetVertexDeclaration(declaration) != D3D_OK)
    {
        return false;
    }
    gfxIndexBuffer* indices = mesh.GetIndexBuffer();
    // A mesh without indices leaves the earlier index buffer set, which does no harm because
    // DrawPrimitive does not read it. A device buffer that was released for a reset makes the
    // binding fail until it is restored.
    if (indices && (!indices->GetD3DBuffer() || Device->SetIndices(indices->GetD3DBuffer()) != D3D_OK))
    {
        return false;
    }
    uint32_t streams = uint32_t(mesh.GetVertexBufferCount());
    // Holds the larger count while streams change, so that a failure halfway forgets none. With 1
    // stream before and 2 now, a failure at the second leaves 2, and the next mesh clears what it
    // does not use.
    uint32_t streamsBefore = std::exchange(BoundStreams, std::max(BoundStreams, streams));
    for (uint32_t i = 0; i < streams; ++i)
    {
        gfxVertexBuffer* buffer = mesh.GetVertexBuffer(i);
        if (!buffer->GetD3DBuffer() ||
            Device->SetStreamSource(i, buffer->GetD3DBuffer(), 0, buffer->GetStride()) != D3D_OK)
        {
            return false;
        }
    }
    // After a mesh with 3 streams, one with a single stream clears streams 1 and 2. The device
    // would otherwise keep holding the buffers of the earlier mesh.
    for (uint32_t i = streams; i < streamsBefore; ++i)
    {
        Device->SetStreamSource(i, nullptr, 0, 0);
    }
    BoundMesh = &mesh;
    BoundStreams = streams;
    return true;
}

void gfxRenderer::BeginScene()
{
    // Direct3D refuses a scene within a scene, so InScene makes repeated calls harmless here and
    // in EndScene.
    if (!InScene)
    {
        Device->BeginScene();
        InScene = true;
    }
}

void gfxRenderer::EndScene()
{
    if (InScene)
    {
        Device->EndScene();
        InScene = false;
    }
}

bool gfxRenderer::IsDeviceOk() const
{
    // Anything but D3D_OK means that the device is lost or still waits for its reset.
    return Device->TestCooperativeLevel() == D3D_OK;
}

void gfxRenderer::Forget(const gfxMesh& mesh)
{
    // Called by the destructor of the mesh while its buffers still exist.
    if (BoundMesh == &mesh)
    {
        UnbindMesh();
    }
}

void gfxRenderer::Forget(const gfxTexture& texture)
{
    // One texture may be set in several stages, so all of them are told.
    for (gfxTextureStage& stage : Stages)
    {
        stage.Forget(*Device, texture);
    }
}

void gfxRenderer::Forget(const gfxRenderTarget& target)
{
    if (BoundTarget == &target)
    {
        // Only the record goes. Direct3D does not accept a null first target, so the device keeps
        // the surfaces until another target is bound.
        BoundTarget = nullptr;
    }
}

void gfxRenderer::Forget(const gfxVertexShader& shader)
{
    if (BoundVertexShader == &shader)
    {
        // Goes through the setter so that the device and the record change together.
        SetVertexShader(nullptr);
    }
}

void gfxRenderer::Forget(const gfxPixelShader& shader)
{
    if (BoundPixelShader == &shader)
    {
        SetPixelShader(nullptr);
    }
}

void gfxRenderer::UnbindMesh()
{
    // BoundStreams covers each stream that may hold a buffer, so none keeps one of the mesh alive.
    for (uint32_t i = 0; i < BoundStreams; ++i)
    {
        Device->SetStreamSource(i, nullptr, 0, 0);
    }
    Device->SetIndices(nullptr);
    BoundStreams = 0;
    BoundMesh = nullptr;
}
}
