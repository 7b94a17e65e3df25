/*
 * Turns the state that callers have set into OpenGL calls at the time of a draw or a clear. The
 * bits in Changes say which kinds have to be sent. Both draw calls go through Prepare, which sends
 * the marked kinds in bit order and then tells whether a draw is possible. SendVertices leaves the
 * number of vertices that the streams hold in VertexLimit, and SendProgram leaves the bound
 * program in Program, so both must have run before a draw is judged. Clear sends the target alone
 * and leaves the other bits for the next draw.
 */
#include "platform/d3d9/Device.h"
#include "platform/d3d9/DeviceChanges.h"

#include <algorithm>
#include <bit>
#include <glm/glm.hpp>

namespace
{
// In the order of D3DCMPFUNC
constexpr GLenum Comparisons[] = {GL_NEVER,   GL_LESS,     GL_EQUAL,  GL_LEQUAL,
                                  GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
// In the order of D3DSTENCILOP
constexpr GLenum StencilOperations[] = {GL_KEEP, GL_ZERO,   GL_REPLACE,   GL_INCR,
                                        GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};
// In the order of D3DBLEND
constexpr GLenum BlendFactors[] = {GL_ZERO,           GL_ONE,
                                   GL_SRC_COLOR,      GL_ONE_MINUS_SRC_COLOR,
                                   GL_SRC_ALPHA,      GL_ONE_MINUS_SRC_ALPHA,
                                   GL_DST_ALPHA,      GL_ONE_MINUS_DST_ALPHA,
                                   GL_DST_COLOR,      GL_ONE_MINUS_DST_COLOR,
                                   GL_CONSTANT_COLOR, GL_ONE_MINUS_CONSTANT_COLOR};

struct PrimitiveType
{
    GLenum Mode;
    uint32_t PerPrimitive; // vertices
    uint32_t AtTheStart;   // further ones

    // A list needs all vertices anew for each primitive, a strip or fan only one more: 5 triangles
    // take 3 * 5 + 0 = 15 vertices as a list and 1 * 5 + 2 = 7 as a strip. The product is made in
    // 64 bits, because three times a large count would wrap in 32.
    uint64_t VerticesOf(uint32_t primitives) const { return uint64_t(PerPrimitive) * primitives + AtTheStart; }
};
// In the order of D3DPRIMITIVETYPE, which begins with 1
constexpr PrimitiveType PrimitiveTypes[] = {{GL_POINTS, 1, 0},    {GL_LINES, 2, 0},          {GL_LINE_STRIP, 1, 1},
                                            {GL_TRIANGLES, 3, 0}, {GL_TRIANGLE_STRIP, 1, 2}, {GL_TRIANGLE_FAN, 1, 2}};

const PrimitiveType* FindPrimitiveType(D3DPRIMITIVETYPE type)
{
    // A type of 0 wraps round to the largest size_t, so the one comparison below turns away values
    // on both sides of the table.
    size_t index = size_t(type) - D3DPT_POINTLIST;
    return index < std::size(PrimitiveTypes) ? &PrimitiveTypes[index] : nullptr;
}

template <size_t Size>
GLenum Translate(const GLenum (&table)[Size], uint32_t value)
{
    // A value past the end takes the last entry instead of reading outside the table: 40 gives
    // GL_ALWAYS in Comparisons.
    return table[std::min<size_t>(value, Size - 1)];
}

void Switch(GLenum capability, bool on)
{
    on ? glEnable(capability) : glDisable(capability);
}

// First a, then b. GLM sees the same floats as columns.
D3DMATRIX Multiply(const D3DMATRIX& a, const D3DMATRIX& b)
{
    // Reading rows as columns transposes both matrices, and the transpose of a product has its
    // factors in reverse. That is why b stands on the left.
    return std::bit_cast<D3DMATRIX>(std::bit_cast<glm::mat4>(b) * std::bit_cast<glm::mat4>(a));
}

// OpenGL would draw only where both surfaces lie, or nothing at all when their samples differ.
bool Fits(const D3DSURFACE_DESC& depth, const D3DSURFACE_DESC& target)
{
    // The depth surface may be larger: one of 1024 x 1024 serves a target of 800 x 600.
    return depth.Width >= target.Width && depth.Height >= target.Height &&
           depth.MultiSampleType == target.MultiSampleType;
}

FogKind GetFog(const RenderStates& render)
{
    if (!render[D3DRS_FOGENABLE])
    {
        return FogKind::None;
    }
    // The table mode goes before the vertex mode. Only linear fog counts, so another table mode
    // together with a linear vertex mode still gives vertex fog.
    if (render[D3DRS_FOGTABLEMODE] == D3DFOG_LINEAR)
    {
        return FogKind::Table;
    }
    return render[D3DRS_FOGVERTEXMODE] == D3DFOG_LINEAR ? FogKind::Vertex : FogKind::None;
}

template <typename Block>
std::span<const std::byte> BytesOf(const Block& block)
{
    // Nothing is copied here. The block must live until the span has been used.
    return std::as_bytes(std::span(&block, 1));
}
}

HRESULT Device::DrawPrimitive(D3DPRIMITIVETYPE type, uint32_t startVertex, uint32_t primitiveCount)
{
    const PrimitiveType* primitive = FindPrimitiveType(type);
    // An unknown type is turned away before anything is sent. Prepare has to run before
    // VertexLimit is read below, since it may change it.
    if (!primitive || !Prepare())
    {
        return D3DERR_INVALIDCALL;
    }
    uint64_t count = primitive->VerticesOf(primitiveCount);
    // The sum is in 64 bits and can't wrap. A list of 4 triangles from vertex 10 needs 10 + 12 =
    // 22 vertices in each stream that limits the draw.
    if (startVertex + count > VertexLimit)
    {
        return D3DERR_INVALIDCALL;
    }
    glDrawArrays(primitive->Mode, GLint(startVertex), GLsizei(count));
    return D3D_OK;
}

HRESULT Device::DrawIndexedPrimitive(D3DPRIMITIVETYPE type, int32_t baseVertex, uint32_t, uint32_t, uint32_t startIndex,
                                     uint32_t primitiveCount)
{
    const PrimitiveType* primitive = FindPrimitiveType(type);
    if (!primitive || !State.Indices || !Prepare())
    {
        return D3DERR_INVALIDCALL;
    }
    uint64_t count = primitive->VerticesOf(primitiveCount);
    // The size is in bytes and an index takes two. A buffer of 12 bytes holds 6 indices, so one
    // triangle of a list may start at index 3 but not at 4.
    if (startIndex + count > State.Indices->GetSize() / sizeof(uint16_t))
    {
        return D3DERR_INVALIDCALL;
    }
    // With an index buffer bound, OpenGL takes this pointer as a distance in bytes from its start:
    // index 6 becomes 12. SendVertices has bound the buffer.
    const void* offset = reinterpret_cast<const void*>(startIndex * sizeof(uint16_t));
    glDrawElementsBaseVertex(primitive->Mode, GLsizei(count), GL_UNSIGNED_SHORT, offset, baseVertex);
    return D3D_OK;
}

HRESULT Device::Clear(const D3DRECT* rectangle, uint32_t flags, D3DCOLOR colour, float z, uint32_t stencil)
{
    if (!State.Target)
    {
        return D3DERR_INVALIDCALL;
    }
    // The clear has to reach the surfaces that are set now. Only this kind is sent ahead of its
    // turn, and its bit is dropped so that the next draw doesn't attach them again.
    if (Changes & Change::Target)
    {
        Changes &= ~Change::Target;
        SendTarget();
    }
    const D3DVIEWPORT9& viewport = State.Viewport;
    D3DRECT area = {viewport.X, viewport.Y, viewport.X + viewport.Width, viewport.Y + viewport.Height};
    if (rectangle)
    {
        // The rectangle can only make the viewport's area smaller. A viewport from 100 to 300 and
        // a rectangle from 0 to 150 leave 100 to 150.
        area = {std::max(area.Left, rectangle->Left), std::max(area.Top, rectangle->Top),
                std::min(area.Right, rectangle->Right), std::min(area.Bottom, rectangle->Bottom)};
    }
    // An area without pixels is a success with nothing to do. Its negative sizes would make
    // glScissor fail and leave an older rectangle in force.
    if (area.Left >= area.Right || area.Top >= area.Bottom)
    {
        return D3D_OK;
    }
    // OpenGL clears ignore the viewport but keep to the scissor rectangle. The test is switched
    // off again at the end, or later draws would be cut to this area.
    glEnable(GL_SCISSOR_TEST);
    glScissor(area.Left, area.Top, area.Right - area.Left, area.Bottom - area.Top);
    if (flags & D3DCLEAR_TARGET)
    {
        D3DCOLORVALUE value = ToFloats(colour);
        glClearNamedFramebufferfv(Framebuffer, GL_COLOR, 0, &value.r);
    }
    if (flags & D3DCLEAR_ZBUFFER)
    {
        // A depth clear writes nothing while the depth mask is off. The mask may now differ from
        // the caller's state, so the bit set below makes the next draw send it again.
        glDepthMask(GL_TRUE);
        glClearNamedFramebufferfv(Framebuffer, GL_DEPTH, 0, &z);
        Changes |= Change::DepthTest;
    }
    if (flags & D3DCLEAR_STENCIL)
    {
        GLint value = GLint(stencil);
        glClearNamedFramebufferiv(Framebuffer, GL_STENCIL, 0, &value);
    }
    glDisable(GL_SCISSOR_TEST);
    return D3D_OK;
}

bool Device::Prepare()
{
    // Constants are kept by the shader and not in State, so each draw asks the shader for changes
    // and turns them into a bit.
    if (State.VertexShader && State.VertexShader->TakeChange())
    {
        Changes |= Change::VertexConstants;
    }
    if (State.PixelShader && State.PixelShader->TakeChange())
    {
        Changes |= Change::PixelConstants;
    }
    if (Changes != 0)
    {
        SendChanges();
    }
    // Read only after sending, which may have changed the first two. When nothing was marked, they
    // still hold from an earlier draw.
    return Program != 0 && VertexLimit != 0 && State.Target;
}

void Device::SendChanges()
{
    // In the order of Change::Bits
    static constexpr void (Device::*sends[])() = {
        &Device::SendTarget,        &Device::SendViewport,     &Device::SendCulling,     &Device::SendFilling,
        &Device::SendBlending,      &Device::SendDepthTest,    &Device::SendStencilTest, &Device::SendMultisampling,
        &Device::SendSamplers,      &Device::SendTextures,     &Device::SendVertices,    &Device::SendProgram,
        &Device::SendDrawBlock,     &Device::SendTextureBlock, &Device::SendLightBlock,  &Device::SendVertexConstants,
        &Device::SendPixelConstants};
    // The loop below uses the number of a bit as an index into the table, so a new bit needs a new
    // entry. This checks the count, 17 now, but not the order.
    static_assert(Change::All == (1 << std::size(sends)) - 1);

    // When Renew returns true, all blocks are written again and not just the changed ones. This
    // must be settled before the first block is written.
    if ((Changes & Change::Blocks) && Uniforms.Renew())
    {
        Changes |= Change::Blocks;
    }
    if (Changes == Change::VertexConstants) // as between objects of one kind
    {
        Changes = 0;
        SendVertexConstants();
        return;
    }
    // Each step drops the lowest bit: 10010 in binary sends the viewport, then blending. The bit
    // goes after its send, so a send must not set a lower bit, which would be dropped in its
    // place.
    for (; Changes != 0; Changes &= Changes - 1)
    {
        (this->*sends[std::countr_zero(Changes)])();
    }
}

void Device::SendTarget()
{
    glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer);
    // The old depth surface goes first, with its stencil, because the new one may be missing, may
    // not fit or may have no stencil.
    glNamedFramebufferRenderbuffer(Framebuffer, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, 0);
    if (!State.Target)
    {
        glNamedFramebufferRenderbuffer(Framebuffer, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, 0);
        return;
    }
    State.Target->AttachTo(Framebuffer, GL_COLOR_ATTACHMENT0);
    // Without a depth surface OpenGL lets every pixel pass the depth test, so a surface that
    // doesn't fit still leaves the colours drawn.
    if (State.Depth && Fits(State.Depth->GetDesc(), State.Target->GetDesc()))
    {
        // The joint attachment point takes only formats that have both parts.
        bool hasStencil = State.Depth->GetDesc().Format == D3DFMT_D24S8;
        State.Depth->AttachTo(Framebuffer, hasStencil ? GL_DEPTH_STENCIL_ATTACHMENT : GL_DEPTH_ATTACHMENT);
    }
}

void Device::SendViewport()
{
    const D3DVIEWPORT9& viewport = State.Viewport;
    // OpenGL refuses a negative size and would keep the viewport it had.
    glViewport(viewport.X, viewport.Y, std::max(viewport.Width, 0), std::max(viewport.Height, 0));
    glDepthRangef(viewport.MinZ, viewport.MaxZ);
}

void Device::SendCulling()
{
    uint32_t mode = State.Render[D3DRS_CULLMODE];
    Switch(GL_CULL_FACE, mode != D3DCULL_NONE);
    // Clockwise faces are the front ones.
    glCullFace(mode == D3DCULL_CW ? GL_FRONT : GL_BACK);
}

void Device::SendFilling()
{
    uint32_t mode = State.Render[D3DRS_FILLMODE];
    glPolygonMode(GL_FRONT_AND_BACK, mode == D3DFILL_POINT ? GL_POINT : mode == D3DFILL_WIREFRAME ? GL_LINE : GL_FILL);
}

void Device::SendBlending()
{
    Switch(GL_BLEND, State.Render[D3DRS_ALPHABLENDENABLE]);
    glBlendFunc(Translate(BlendFactors, State.Render[D3DRS_SRCBLEND]),
                Translate(BlendFactors, State.Render[D3DRS_DESTBLEND]));
    // Only the last two entries of BlendFactors read this colour. It shares their bit, so a new
    // blend factor has to mark Blending.
    D3DCOLORVALUE factor = ToFloats(State.Render[D3DRS_BLENDFACTOR]);
    glBlendColor(factor.r, factor.g, factor.b, factor.a);
}

void Device::SendDepthTest()
{
    // Switching the test off also stops depth writes, whatever the mask says.
    Switch(GL_DEPTH_TEST, State.Render[D3DRS_ZENABLE]);
    glDepthMask(State.Render[D3DRS_ZWRITEENABLE] != 0);
    glDepthFunc(Translate(Comparisons, State.Render[D3DRS_ZFUNC]));
}

void Device::SendStencilTest()
{
    Switch(GL_STENCIL_TEST, State.Render[D3DRS_STENCILENABLE]);
    glStencilFunc(Translate(Comparisons, State.Render[D3DRS_STENCILFUNC]), GLint(State.Render[D3DRS_STENCILREF]),
                  State.Render[D3DRS_STENCILMASK]);
    glStencilOp(Translate(StencilOperations, State.Render[D3DRS_STENCILFAIL]),
                Translate(StencilOperations, State.Render[D3DRS_STENCILZFAIL]),
                Translate(StencilOperations, State.Render[D3DRS_STENCILPASS]));
}

void Device::SendMultisampling()
{
    Switch(GL_MULTISAMPLE, State.Render[D3DRS_MULTISAMPLEANTIALIAS]);
}

void Device::SendSamplers()
{
    // ChangedSamplers has a bit for each stage, so only the stages that changed are bound: 101 in
    // binary binds stages 0 and 2. A stage's bit has no effect until Change::Samplers is set too.
    for (; ChangedSamplers != 0; ChangedSamplers &= ChangedSamplers - 1)
    {
        uint32_t stage = uint32_t(std::countr_zero(ChangedSamplers));
        glBindSampler(stage, Samplers.Get(State.Samplers[stage]));
    }
}

void Device::SendTextures()
{
    for (; ChangedTextures != 0; ChangedTextures &= ChangedTextures - 1)
    {
        uint32_t stage = uint32_t(std::countr_zero(ChangedTextures));
        const Ref<Texture>& texture = State.Textures[stage];
        // An empty stage gets White, because texture 0 would read as black in a shader.
        glBindTextureUnit(stage, texture ? texture->GetName() : White);
    }
}

// A stream that is read but not set leaves nothing to draw.
void Device::SendVertices()
{
    // Stays 0 on each early return below, and Prepare then refuses to draw until the vertices are
    // sent again.
    VertexLimit = 0;
    if (!State.Declaration)
    {
        return;
    }
    glBindVertexArray(State.Declaration->GetName());
    uint32_t limit = UINT32_MAX;
    for (uint32_t streams = State.Declaration->GetStreams(); streams != 0; streams &= streams - 1)
    {
        uint32_t index = uint32_t(std::countr_zero(streams));
        const Stream& stream = State.Streams[index];
        // The check of the offset also keeps the subtraction below from wrapping.
        if (!stream.Buffer || stream.Offset >= stream.Buffer->GetSize())
        {
            return;
        }
        // The stream with the fewest whole vertices sets the limit: 1000 bytes from offset 40 with
        // a stride of 32 give 960 / 32 = 30. With a stride of 0 all vertices read the same place,
        // so such a stream sets no limit.
        if (stream.Stride != 0)
        {
            limit = std::min(limit, (stream.Buffer->GetSize() - stream.Offset) / stream.Stride);
        }
        glBindVertexBuffer(index, stream.Buffer->GetName(), stream.Offset, GLsizei(stream.Stride));
    }
    // OpenGL keeps this binding in the vertex array, so it must follow glBindVertexArray and be
    // made again for another declaration.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, State.Indices ? State.Indices->GetName() : 0);
    VertexLimit = limit;
}

void Device::SendProgram()
{
    const RenderStates& render = State.Render;
    ProgramKey& key = State.Key;
    // Without vertex colours all three sources are the material, whatever the source states say.
    auto sourceOf = [&](D3DRENDERSTATETYPE state)
    { return uint8_t(render[D3DRS_COLORVERTEX] ? render[state] : uint32_t(D3DMCS_MATERIAL)); };
    key.Lighting = render[D3DRS_LIGHTING] != 0;
    key.DiffuseSource = sourceOf(D3DRS_DIFFUSEMATERIALSOURCE);
    key.AmbientSource = sourceOf(D3DRS_AMBIENTMATERIALSOURCE);
    key.EmissiveSource = sourceOf(D3DRS_EMISSIVEMATERIALSOURCE);
    // A test that is off becomes one that always passes, so the function left in the state doesn't
    // lead to a different key.
    key.AlphaFunction = uint8_t(render[D3DRS_ALPHATESTENABLE] ? render[D3DRS_ALPHAFUNC] : uint32_t(D3DCMP_ALWAYS));
    key.Fog = GetFog(render);
    GLuint program = Programs.Get(State.VertexShader.Get(), State.PixelShader.Get(), key);
    if (program != Program)
    {
        Program = program;
        glUseProgram(program);
    }
}

void Device::SendDrawBlock()
{
    const RenderStates& render = State.Render;
    DrawBlock block{};
    block.WorldView = Multiply(State.World, State.View);
    block.Projection = State.Projection;
    block.SetViewport(State.Viewport);
    // These states hold the bits of a float. 1.0 stands there as 0x3F800000, which a conversion
    // would turn into 1065353216.
    block.SetFogRange(std::bit_cast<float>(render[D3DRS_FOGSTART]), std::bit_cast<float>(render[D3DRS_FOGEND]));
    block.FogColour = ToFloats(render[D3DRS_FOGCOLOR]);
    block.TextureFactor = ToFloats(render[D3DRS_TEXTUREFACTOR]);
    // This one is a plain number and is converted: 128 becomes 128.0, not 0.5.
    block.AlphaReference = float(render[D3DRS_ALPHAREF]);
    Uniforms.Write(DrawBinding, BytesOf(block));
}

void Device::SendTextureBlock()
{
    Uniforms.Write(TextureBinding, BytesOf(State.TextureTransforms));
}

void Device::SendLightBlock()
{
    std::array<const D3DLIGHT9*, LightBlock::LightCount> lights{};
    for (size_t i = 0; i < lights.size(); ++i)
    {
        // A light that is off leaves a null at its own index.
        lights[i] = State.LightsOn[i] ? &State.Lights[i] : nullptr;
    }
    LightBlock block{};
    // Lighting is worked out in camera space, so a new view makes this block out of date as well
    // as the draw block.
    block.Set(State.Material, State.Render[D3DRS_AMBIENT], lights, State.View);
    Uniforms.Write(LightBinding, BytesOf(block));
}

void Device::SendVertexConstants()
{
    SendConstants(VertexConstantBinding, State.VertexShader.Get());
}

void Device::SendPixelConstants()
{
    SendConstants(PixelConstantBinding, State.PixelShader.Get());
}

void Device::SendConstants(GLuint binding, const GameShader* shader)
{
    if (shader && shader->GetConstantBytes() != 0)
    {
        Uniforms.Write(binding, shader->GetConstants(), shader->GetConstantBytes());
    }
}
