/*
 * Records the Direct3D state and makes the objects that a caller asks for. Each setter stores its
 * value in State and raises bits in Changes for the parts of OpenGL's state that no longer agree;
 * textures and samplers also have a bit for each stage. What decides the choice of program, such
 * as the texture stages, is gathered in State.Key. Make and Reset both go through MakeTargets,
 * which replaces the targets, returns the state to its defaults and marks everything as changed.
 */
#include "platform/d3d9/Device.h"

#include "platform/d3d9/DeviceChanges.h"

#include <cstring>

namespace
{
// What a draw has to send again after a render state has changed.
constexpr std::array<uint32_t, D3DRS_COUNT> ChangesOfStates = []
{
    // A state in none of the lists below keeps 0: SetRenderState stores its value, but nothing is
    // sent for it.
    std::array<uint32_t, D3DRS_COUNT> changes{};
    auto set = [&](uint32_t change, std::initializer_list<D3DRENDERSTATETYPE> states)
    {
        for (D3DRENDERSTATETYPE state : states)
        {
            // This assigns and does not add, so a state named in two lists would keep only the
            // later change. One that needs two must have them joined in a single call.
            changes[state] = change;
        }
    };
    set(Change::Culling, {D3DRS_CULLMODE});
    set(Change::Filling, {D3DRS_FILLMODE});
    set(Change::Blending, {D3DRS_SRCBLEND, D3DRS_DESTBLEND, D3DRS_ALPHABLENDENABLE, D3DRS_BLENDFACTOR});
    set(Change::DepthTest, {D3DRS_ZENABLE, D3DRS_ZWRITEENABLE, D3DRS_ZFUNC});
    set(Change::StencilTest, {D3DRS_STENCILENABLE, D3DRS_STENCILFUNC, D3DRS_STENCILREF, D3DRS_STENCILMASK,
                              D3DRS_STENCILFAIL, D3DRS_STENCILZFAIL, D3DRS_STENCILPASS});
    set(Change::Multisampling, {D3DRS_MULTISAMPLEANTIALIAS});
    set(Change::Program, {D3DRS_LIGHTING, D3DRS_FOGENABLE, D3DRS_FOGVERTEXMODE, D3DRS_FOGTABLEMODE,
                          D3DRS_ALPHATESTENABLE, D3DRS_ALPHAFUNC, D3DRS_COLORVERTEX, D3DRS_AMBIENTMATERIALSOURCE,
                          D3DRS_DIFFUSEMATERIALSOURCE, D3DRS_EMISSIVEMATERIALSOURCE});
    set(Change::DrawBlock, {D3DRS_FOGCOLOR, D3DRS_FOGSTART, D3DRS_FOGEND, D3DRS_TEXTUREFACTOR, D3DRS_ALPHAREF});
    set(Change::LightBlock, {D3DRS_AMBIENT});
    return changes;
}();

constexpr uint32_t AllStages = (1 << TextureStageCount) - 1;

// A single texel with 1 in every channel, so that multiplying by it leaves a colour as it was. All
// its bytes are equal, so their order does not matter.
GLuint MakeWhiteTexture()
{
    constexpr uint32_t white = 0xFFFFFFFF;
    GLuint texture = 0;
    glCreateTextures(GL_TEXTURE_2D, 1, &texture);
    glTextureStorage2D(texture, 1, GL_RGBA8, 1, 1);
    glTextureSubImage2D(texture, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    return texture;
}
}

// The constructor cannot report a failure, so the targets are made after it. When that fails, the
// local reference goes and takes the unfinished device with it.
Ref<Device> Device::Make(Window& window, const D3DPRESENT_PARAMETERS& parameters)
{
    Ref device(new Device(window));
    return device->MakeTargets(parameters) ? device : nullptr;
}

Device::Device(Window& window) : Owner(window), White(MakeWhiteTexture())
{
    glCreateFramebuffers(1, &Framebuffer);
    // Direct3D's conventions: depth runs from 0 to 1 instead of -1 to 1, and the first row in
    // memory is the top one. Matrices and texture rows can then be used without being turned over.
    glClipControl(GL_UPPER_LEFT, GL_ZERO_TO_ONE);
    // Clockwise triangles are the front ones; OpenGL starts with the opposite.
    glFrontFace(GL_CW);
    glDisable(GL_DITHER);
    // Rows are packed. With OpenGL's usual alignment of 4, a row of three 24-bit texels would be
    // taken for 12 bytes instead of 9.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

// Deletes OpenGL objects, so the context must still be current on this thread.
Device::~Device()
{
    glDeleteTextures(1, &White);
    glDeleteFramebuffers(1, &Framebuffer);
}

// Back buffer and depth surface anew, and every state as at the start. A failure changes nothing.
bool Device::MakeTargets(const D3DPRESENT_PARAMETERS& parameters)
{
    // Both targets are made in local variables first, so a failure returns while Chain and State
    // are untouched. The old and the new targets exist side by side for that moment.
    Ref<SwapChain> chain = SwapChain::Make(Owner, parameters);
    Ref<PlainSurface> depth;
    if (parameters.EnableAutoDepthStencil)
    {
        depth = PlainSurface::Make(parameters.BackBufferWidth, parameters.BackBufferHeight,
                                   parameters.AutoDepthStencilFormat, parameters.MultiSampleType);
    }
    if (!chain || (parameters.EnableAutoDepthStencil && !depth))
    {
        return false;
    }
    Chain = chain;
    // Lets go of every texture, buffer and shader that was set. The depth surface and the render
    // target must therefore be put in after this line.
    State = {};
    State.Depth = depth;
    // Sets the viewport to the whole back buffer as well.
    SetRenderTarget(0, chain->GetBackBuffer(0).Get());
    // OpenGL still holds what earlier draws sent, while State was replaced without its setters.
    // Without these marks the next draw would keep the old settings.
    Changes = Change::All;
    ChangedTextures = ChangedSamplers = AllStages;
    InScene = false;
    return true;
}

HRESULT Device::TestCooperativeLevel()
{
    switch (PlayedLoss::Get())
    {
    case PlayedLoss::Device::Works: return D3D_OK;
    case PlayedLoss::Device::Lost: return D3DERR_DEVICELOST;
    // Both CanBeReset and RefusesReset answer this; only Reset tells them apart.
    default: return D3DERR_DEVICENOTRESET;
    }
}

HRESULT Device::Reset(const D3DPRESENT_PARAMETERS& parameters)
{
    PlayedLoss::Device played = PlayedLoss::Get();
    // Refused before anything is made, so the targets and the state survive.
    if (played == PlayedLoss::Device::Lost || played == PlayedLoss::Device::RefusesReset)
    {
        return D3DERR_DEVICELOST;
    }
    if (!MakeTargets(parameters))
    {
        return D3DERR_INVALIDCALL;
    }
    // Ends the played loss, and only after the targets were really made. After D3DERR_INVALIDCALL
    // the device still answers as before.
    PlayedLoss::Set(PlayedLoss::Device::Works);
    return D3D_OK;
}

Ref<IDirect3DSwapChain9> Device::GetSwapChain(uint32_t index)
{
    return index == 0 ? Chain : nullptr;
}

Ref<IDirect3DSurface9> Device::GetDepthStencilSurface()
{
    return State.Depth;
}

Ref<IDirect3DVertexBuffer9> Device::CreateVertexBuffer(uint32_t size, D3DUSAGE usage, D3DPOOL pool)
{
    return size == 0 ? nullptr : Ref(new VertexBuffer(size, usage, pool));
}

Ref<IDirect3DIndexBuffer9> Device::CreateIndexBuffer(uint32_t size, D3DUSAGE usage, D3DFORMAT format, D3DPOOL pool)
{
    // Only 16-bit indices are taken; any other format gives null, as does size 0.
    return size == 0 || format != D3DFMT_INDEX16 ? nullptr : Ref(new IndexBuffer(size, usage, pool));
}

Ref<IDirect3DSurface9> Device::CreateDepthStencilSurface(uint32_t width, uint32_t height, D3DFORMAT format,
                                                         uint32_t multiSampleType, uint32_t)
{
    return PlainSurface::Make(width, height, format, multiSampleType);
}

Ref<IDirect3DVertexDeclaration9> Device::CreateVertexDeclaration(const D3DVERTEXELEMENT9* elements)
{
    return VertexDeclaration::Make(elements);
}

Ref<IDirect3DVertexShader9> Device::CreateVertexShader(std::span<const std::byte> code)
{
    return GameVertexShader::Make(code);
}

Ref<IDirect3DPixelShader9> Device::CreatePixelShader(std::span<const std::byte> code)
{
    return GamePixelShader::Make(code);
}

HRESULT Device::SetRenderTarget(uint32_t index, IDirect3DSurface9* surface)
{
    if (index != 0)
    {
        return D3DERR_INVALIDCALL;
    }
    // The cast is unchecked: the surface must come from this implementation. The same holds for
    // the textures, buffers, declarations and shaders given to the setters below.
    State.Target = Ref(static_cast<Surface*>(surface));
    Changes |= Change::Target;
    if (surface)
    {
        D3DSURFACE_DESC description = surface->GetDesc();
        // Overwrites an earlier viewport, so a caller who wants only a part sets it after the
        // target. A surface of 1024 by 768 gives {0, 0, 1024, 768, 0, 1}.
        SetViewport({0, 0, int32_t(description.Width), int32_t(description.Height), 0, 1});
    }
    return D3D_OK;
}

// Unlike a new render target, this leaves the viewport alone.
HRESULT Device::SetDepthStencilSurface(IDirect3DSurface9* surface)
{
    State.Depth = Ref(static_cast<Surface*>(surface));
    Changes |= Change::Target;
    return D3D_OK;
}

HRESULT Device::SetViewport(const D3DVIEWPORT9& viewport)
{
    State.Viewport = viewport;
    Changes |= Change::Viewport | Change::DrawBlock;
    return D3D_OK;
}

HRESULT Device::SetRenderState(D3DRENDERSTATETYPE state, uint32_t value)
{
    if (state >= D3DRS_COUNT)
    {
        return D3DERR_INVALIDCALL;
    }
    // Setting the same value again marks nothing, so repeated states cost the next draw no work.
    if (State.Render[state] != value)
    {
        State.Render[state] = value;
        Changes |= ChangesOfStates[state];
    }
    return D3D_OK;
}

HRESULT Device::SetSamplerState(uint32_t stage, D3DSAMPLERSTATETYPE state, uint32_t value)
{
    if (stage >= TextureStageCount || state >= D3DSAMP_COUNT)
    {
        return D3DERR_INVALIDCALL;
    }
    // Samplers keep one byte for each state. Larger values become 255 instead of losing their high
    // bits: 256 would otherwise turn into 0.
    State.Samplers[stage].Values[state] = uint8_t(std::min(value, 0xFFu));
    ChangedSamplers |= 1u << stage;
    Changes |= Change::Samplers;
    return D3D_OK;
}

HRESULT Device::SetTextureStageState(uint32_t stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value)
{
    if (stage >= TextureStageCount)
    {
        return D3DERR_INVALIDCALL;
    }
    TextureStageKey& key = State.Key.Stages[stage];
    switch (state)
    {
    case D3DTSS_COLOROP: key.ColourOperation = uint8_t(value); break;
    case D3DTSS_COLORARG1: key.ColourArgument1 = uint8_t(value); break;
    case D3DTSS_COLORARG2: key.ColourArgument2 = uint8_t(value); break;
    case D3DTSS_ALPHAOP: key.AlphaOperation = uint8_t(value); break;
    case D3DTSS_ALPHAARG1: key.AlphaArgument1 = uint8_t(value); break;
    case D3DTSS_ALPHAARG2: key.AlphaArgument2 = uint8_t(value); break;
    case D3DTSS_TEXCOORDINDEX:
        // The word holds two numbers, the set in its low part and the generation in the high one:
        // 0x20001 gives set 1 and generation 2.
        key.CoordinateSet = uint8_t(value);
        key.Generation = uint8_t(value >> 16);
        break;
    case D3DTSS_TEXTURETRANSFORMFLAGS:
        // The count lies in the low byte and the projection flag above it, so 0x103 gives a count
        // of 3 and Projected.
        key.TransformCount = uint8_t(value);
        key.Projected = (value & D3DTTFF_PROJECTED) != 0;
        break;
    // Returns before the program is marked, since nothing in the key has changed.
    default: return D3DERR_INVALIDCALL;
    }
    Changes |= Change::Program;
    return D3D_OK;
}

HRESULT Device::SetTransform(D3DTRANSFORMSTATETYPE state, const D3DMATRIX& matrix)
{
    switch (state)
    {
    case D3DTS_WORLD:
        if (std::memcmp(&State.World, &matrix, sizeof matrix) != 0) // most overlays have the same
        {
            State.World = matrix;
            Changes |= Change::DrawBlock;
        }
        return D3D_OK;
    case D3DTS_VIEW:
        State.View = matrix;
        // The light block goes along with the view; a change of world or projection leaves it
        // alone.
        Changes |= Change::DrawBlock | Change::LightBlock;
        return D3D_OK;
    case D3DTS_PROJECTION:
        State.Projection = matrix;
        Changes |= Change::DrawBlock;
        return D3D_OK;
    default:
        if (state >= D3DTS_TEXTURE0 + TextureStageCount)
        {
            return D3DERR_INVALIDCALL;
        }
        State.TextureTransforms.Transforms[state - D3DTS_TEXTURE0] = matrix;
        Changes |= Change::TextureBlock;
        return D3D_OK;
    }
}

HRESULT Device::SetMaterial(const D3DMATERIAL9& material)
{
    State.Material = material;
    Changes |= Change::LightBlock;
    return D3D_OK;
}

HRESULT Device::SetLight(uint32_t index, const D3DLIGHT9& light)
{
    if (index >= State.Lights.size())
    {
        return D3DERR_INVALIDCALL;
    }
    State.Lights[index] = light;
    Changes |= Change::LightBlock;
    return D3D_OK;
}

HRESULT Device::LightEnable(uint32_t index, bool enable)
{
    if (index >= State.Lights.size())
    {
        return D3DERR_INVALIDCALL;
    }
    // Kept apart from the light's values, so SetLight and LightEnable may come in either order.
    State.LightsOn[index] = enable;
    Changes |= Change::LightBlock;
    return D3D_OK;
}

HRESULT Device::SetTexture(uint32_t stage, IDirect3DTexture9* texture)
{
    if (stage >= TextureStageCount)
    {
        return D3DERR_INVALIDCALL;
    }
    if (State.Textures[stage].Get() != texture)
    {
        // The reference keeps the texture alive while it is set, even if the caller lets go of it.
        State.Textures[stage] = Ref(static_cast<Texture*>(texture));
        ChangedTextures |= 1u << stage;
        Changes |= Change::Textures;
    }
    return D3D_OK;
}

HRESULT Device::SetStreamSource(uint32_t stream, IDirect3DVertexBuffer9* buffer, uint32_t offset, uint32_t stride)
{
    if (stream >= StreamCount)
    {
        return D3DERR_INVALIDCALL;
    }
    State.Streams[stream] = {Ref(static_cast<VertexBuffer*>(buffer)), offset, stride};
    Changes |= Change::Vertices;
    return D3D_OK;
}

HRESULT Device::SetIndices(IDirect3DIndexBuffer9* buffer)
{
    State.Indices = Ref(static_cast<IndexBuffer*>(buffer));
    Changes |= Change::Vertices;
    return D3D_OK;
}

HRESULT Device::SetVertexDeclaration(IDirect3DVertexDeclaration9* declaration)
{
    State.Declaration = Ref(static_cast<VertexDeclaration*>(declaration));
    Changes |= Change::Vertices;
    ProgramKey& key = State.Key;
    // A program depends on the declaration only through these two values, so changing between
    // declarations that agree in them sends vertices but no program. A null declaration leaves the
    // key as it was.
    if (State.Declaration && (key.PositionT != uint8_t(State.Declaration->HasPositionT()) ||
                              key.CoordinateSizes != State.Declaration->GetCoordinateSizes()))
    {
        key.PositionT = State.Declaration->HasPositionT();
        key.CoordinateSizes = State.Declaration->GetCoordinateSizes();
        Changes |= Change::Program;
    }
    return D3D_OK;
}

HRESULT Device::SetVertexShader(IDirect3DVertexShader9* shader)
{
    State.VertexShader = Ref(static_cast<GameVertexShader*>(shader));
    // Constants belong to their shader, so another shader brings its own values and they must be
    // sent with it.
    Changes |= Change::Program | Change::VertexConstants;
    return D3D_OK;
}

HRESULT Device::SetPixelShader(IDirect3DPixelShader9* shader)
{
    State.PixelShader = Ref(static_cast<GamePixelShader*>(shader));
    Changes |= Change::Program | Change::PixelConstants;
    return D3D_OK;
}

HRESULT Device::BeginScene()
{
    // The exchange stores true and gives the old value. A second BeginScene fails but leaves the
    // scene open, and an EndScene without a beginning fails and leaves it closed.
    return std::exchange(InScene, true) ? D3DERR_INVALIDCALL : D3D_OK;
}

HRESULT Device::EndScene()
{
    return std::exchange(InScene, false) ? D3D_OK : D3DERR_INVALIDCALL;
}
