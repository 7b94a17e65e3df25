/*
 * Keeps at most one renderer, in `Current`, and takes its Direct3D 9 device from creation through
 * resets to the end. Recovery releases resources, lets go of the swap chain and all bindings,
 * waits until the device can be reset, resets it, and only then restores the resources.
 * Construction and a successful reset both end in StartAnew, so the renderer's records start out
 * the same either way.
 */
#include "engine/gfx/gfxRenderer.h"
#include "engine/gfx/gfxResource.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Clock.h"
#include "platform/Window.h"
#include "platform/WindowMessages.h"

#include <utility>

// How the device is made, comes back after it was lost, and ends.
namespace QZ3D
{
static gfxRenderer* Current = nullptr;

constexpr uint32_t RetryMilliseconds = 33;
// With pauses of 33 ms, this allows about 61 of them before the wait is given up.
constexpr uint32_t PatienceMilliseconds = 2000;
constexpr int ResetAttempts = 3;

gfxRenderer* GetRenderer()
{
    return Current;
}

static D3DPRESENT_PARAMETERS ChooseParameters(const IDirect3D9& direct3D, uint32_t adapter, Window& window,
                                              bool fullScreen, uint32_t antialiased)
{
    // The remainder keeps a request within 0 to 16: 8 stays 8, 17 becomes 0 and 20 becomes 3.
    constexpr uint32_t sampleTypes = 17; // none, "as the device likes", 2 to 16
    Window::Point size = window.ClientSize();
    D3DPRESENT_PARAMETERS parameters{
        .BackBufferWidth = uint32_t(size.X),
        .BackBufferHeight = uint32_t(size.Y),
        .BackBufferFormat = D3DFMT_A8R8G8B8,
        .MultiSampleType = antialiased % sampleTypes,
        .MultiSampleQuality = 0,
        .Windowed = !fullScreen,
        .EnableAutoDepthStencil = true,
        .AutoDepthStencilFormat = D3DFMT_D24S8,
    };
    // In software, it would take half of each frame.
    if (direct3D.DrawsInSoftware(window) ||
        direct3D.CheckDeviceMultiSampleType(adapter, parameters.BackBufferFormat, parameters.Windowed,
                                            parameters.MultiSampleType) != D3D_OK)
    {
        parameters.MultiSampleType = 0;
    }
    return parameters;
}

static D3DCREATE ChooseVertexProcessing(const D3DCAPS9& caps)
{
    // The major version lies in the byte above the minor one, so later versions compare greater:
    // 2.0 is 0xFFFE0200.
    constexpr uint32_t version11 = 0xFFFE0101;
    bool hardware = caps.HardwareTransformAndLight && caps.VertexShaderVersion >= version11;
    PrintLine("%s vertex processing.", hardware ? "Hardware" : "Software");
    return hardware ? D3DCREATE_HARDWARE_VERTEXPROCESSING : D3DCREATE_SOFTWARE_VERTEXPROCESSING;
}

gfxRenderer* CreateRenderer(uint32_t adapter, Window& window, bool fullScreen, uint32_t antialiased,
                            Ref<IDirect3D9> direct3D)
{
    // A second renderer is refused until DestroyRenderer has run.
    if (Current || !direct3D || adapter >= direct3D->GetAdapterCount())
    {
        return nullptr;
    }
    auto parameters = ChooseParameters(*direct3D, adapter, window, fullScreen, antialiased);
    gfxRendererCaps caps(direct3D, adapter);
    Ref<IDirect3DDevice9> device =
        direct3D->CreateDevice(adapter, window, ChooseVertexProcessing(caps.GetDeviceCaps()), parameters);
    if (!device)
    {
        PrintLine("CreateDevice failed!");
        return nullptr;
    }
    // `Current` is set after the constructor has finished, so GetRenderer still gives null while
    // StartAnew runs in there.
    Current = new gfxRenderer(window, device, parameters, caps);
    return Current;
}

void DestroyRenderer(bool freeResources, bool dump)
{
    if (dump)
    {
        // The dump comes first, to list the resources before they are released.
        DumpResources();
    }
    if (freeResources)
    {
        ReleaseAllResources();
    }
    ClearResources();
    // `Current` is null before the destructor starts. Without a renderer this deletes null, which
    // does nothing.
    delete std::exchange(Current, nullptr);
}

gfxRenderer::gfxRenderer(Window& window, Ref<IDirect3DDevice9> device, const D3DPRESENT_PARAMETERS& parameters,
                         const gfxRendererCaps& caps)
    : DeviceWindow(window), Device(device), Parameters(parameters), Caps(caps)
{
    StartAnew();
}

bool RecoverDevice()
{
    return Current && Current->Recover();
}

bool gfxRenderer::Recover()
{
    // The window gets 0 before each try and 1 only after a success, so several zeros may come in a
    // row.
    DeviceWindow.Send(WM_DEVICE_RESET, 0, 0);
    // Direct3D 9 refuses a reset while resources in its default pool still exist.
    ReleaseResourcesForReset();
    if (!ResetDevice())
    {
        return false;
    }
    RestoreResources();
    DeviceWindow.Send(WM_DEVICE_RESET, 1, 0);
    return true;
}

bool gfxRenderer::ResetDevice()
{
    SwapChain.Release();
    UnbindEverything();
    if (!WaitUntilResettable())
    {
        return false;
    }
    for (int attempt = 0; attempt < ResetAttempts; ++attempt)
    {
        // The pause also comes before the first attempt, so three failures take at least 99 ms.
        Clock::Sleep(RetryMilliseconds);
        if (Device->Reset(Parameters) == D3D_OK)
        {
            // A reset puts the device's states back to their defaults, and the renderer's records
            // have to follow.
            StartAnew();
            return true;
        }
    }
    return false;
}

// A device that was waited for in vain is only asked once in each later frame, so the game goes on meanwhile.
bool gfxRenderer::WaitUntilResettable()
{
    uint64_t start = Clock::Milliseconds();
    // Only a device that is still lost is waited for. Any other answer, such as
    // D3DERR_DEVICENOTRESET, goes on to the reset.
    while (Device->TestCooperativeLevel() == D3DERR_DEVICELOST)
    {
        if (WaitedInVain || Clock::Milliseconds() - start >= PatienceMilliseconds)
        {
            WaitedInVain = true;
            return false;
        }
        Clock::Sleep(RetryMilliseconds);
    }
    // The next loss gets the full patience again.
    WaitedInVain = false;
    return true;
}

void gfxRenderer::UnbindEverything()
{
    Device->SetRenderTarget(0, nullptr);
    Device->SetDepthStencilSurface(nullptr);
    BoundTarget = nullptr;
    UnbindMesh();
    for (uint32_t stage = 0; stage < StageCount; ++stage)
    {
        // A bound texture is held by the device, which could keep it alive into the reset.
        Device->SetTexture(stage, nullptr);
    }
}

// With the back buffer, and all states as a new device has them.
void gfxRenderer::StartAnew()
{
    State = {};
    for (uint32_t stage = 0; stage < StageCount; ++stage)
    {
        Stages[stage] = gfxTextureStage(stage);
    }
    BoundVertexShader = nullptr;
    BoundPixelShader = nullptr;
    // The swap chain has to take the back buffer before its render target can be bound;
    // ResetDevice had released it.
    SwapChain.TakeFrom(*Device);
    SetRenderTarget(&SwapChain.GetRenderTarget());
}
}
