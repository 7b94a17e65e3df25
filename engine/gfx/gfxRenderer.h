#pragma once

#include "engine/gfx/Codes.h"
#include "engine/gfx/gfxRendererCaps.h"
#include "engine/gfx/gfxRenderState.h"
#include "engine/gfx/gfxSwapChain.h"
#include "engine/gfx/gfxTextureStage.h"
#include "engine/gfx/gfxViewport.h"
#include "engine/gfx/qzRenderOp.h"

#include <array>
#include <memory>

class Window;

namespace QZ3D
{
class gfxMesh;
class gfxPixelShader;
class gfxVertexShader;

// Bits of Clear.
enum gfxClear : uint32_t
{
    ClearColour = 1,
    ClearDepth = 2,
    ClearStencil = 4
};

// Bits of SetMaterial: what comes from the vertex in place of the material.
enum gfxColourSource : uint32_t
{
    AmbientFromDiffuse = 1,
    DiffuseFromDiffuse = 2,
    SpecularFromSpecular = 4,
    EmissiveFromDiffuse = 8
};

// Draws meshes on the one device. Logic thread only. States stay as they are set until they are set again; a device
// that was reset starts with the values that stand here in brackets.
class gfxRenderer
{
public:
    static constexpr uint32_t StageCount = 8;

    gfxRenderer(const gfxRenderer&) = delete;
    gfxRenderer& operator=(const gfxRenderer&) = delete;

    // Recorded: the next Draw hands the device what differs from what it holds.

    void SetCullMode(gfxCull mode);      // [CounterClockwise]
    void SetFillMode(gfxFillMode mode);  // [Solid]
    void SetLightingEnable(bool enable); // [on]
    void SetAmbient(D3DCOLOR colour);    // [black]
    // Copies the light; null switches it off. Index 0 to 7.
    void SetLight(uint32_t index, const gfxLight* light);
    void SetFog(gfxFogMode mode, D3DCOLOR colour, float density, float start, float end); // [off]
    void SetBlend(gfxBlend source, gfxBlend target);                                      // [One, Zero: no blending]
    void SetBlendFactor(D3DCOLOR colour);         // also the texture argument BlendFactor [white]
    void SetZEnable(bool enable);                 // [on]
    void SetZWrite(bool enable);                  // [on]
    void SetZFunc(gfxCompare compare);            // [LessEqual]
    void SetStencilEnable(bool enable);           // [off]
    void SetStencilFunc(gfxCompare compare);      // [Always]
    void SetStencilRef(uint32_t value);           // [0]
    void SetStencilMask(uint32_t mask);           // [all]
    void SetStencilFail(gfxStencilOp operation);  // [Keep]
    void SetStencilZFail(gfxStencilOp operation); // [Keep]
    void SetStencilPass(gfxStencilOp operation);  // [Keep]
    // Draws texels whose alpha (0 to 255) compares so with the reference; Never means no test.
    void SetAlphaTest(gfxCompare compare, uint32_t reference); // [Always, 0]
    void SetMultisampleAA(bool enable);                        // [on]
    // The clip rectangle takes the place of the viewport: 3D geometry is squeezed into it, pixel positions are cut.
    void SetClipRectEnable(bool enable); // [off]
    void SetClipRect(const Rect& rectangle);

    // Stages 0 to 7; any other is ignored.
    void SetTexture(uint32_t stage, const gfxTexture* texture);                         // [none]
    void SetTextureAddress(uint32_t stage, gfxAddress u, gfxAddress v, gfxAddress w);   // [Wrap]
    void SetTextureFilter(uint32_t stage, gfxFilter min, gfxFilter mag, gfxFilter mip); // [Point, Point, None]
    void SetMaxAnisotropy(uint32_t stage, uint32_t samples);                            // [1]
    void SetTexCoordGen(uint32_t stage, gfxTexCoordGen generation);                     // [Vertex]
    void SetTexCoordIndex(uint32_t stage, uint32_t index);                              // [0]
    // The first so many coordinates go through the matrix; 0 leaves them as they are. A pair (u, v) enters as
    // (u, v, 1, 0), so a shift stands in the third row. [0]
    void SetTextureTransform(uint32_t stage, uint32_t coordinateCount, const glm::mat4& matrix);
    // [stage 0: Modulate the texture with the diffuse colour, alpha of the texture; others: Disable]
    void SetColorOp(uint32_t stage, gfxTextureOp operation, gfxTextureArgument first, gfxTextureArgument second);
    void SetAlphaOp(uint32_t stage, gfxTextureOp operation, gfxTextureArgument first, gfxTextureArgument second);

    // Done at once; false when the device refuses.

    // Null: the fixed functions.
    bool SetVertexShader(const gfxVertexShader* shader);
    bool SetPixelShader(const gfxPixelShader* shader);
    // The alpha of the colours counts as 255.
    bool SetMaterial(D3DCOLOR ambient, D3DCOLOR diffuse, D3DCOLOR specular, D3DCOLOR emissive, float power,
                     uint32_t colourSources);
    // The whole of a new target becomes the viewport; the current one again changes nothing. A target without depth
    // leaves the depth surface of the one before.
    bool SetRenderTarget(const gfxRenderTarget* target);
    bool SetViewport(const gfxViewport& viewport);
    bool SetWorldTransform(const glm::mat4& matrix);
    bool SetViewTransform(const glm::mat4& matrix);
    bool SetProjectionTransform(const glm::mat4& matrix);

    bool Clear(uint32_t flags, D3DCOLOR colour, float z = 1.0f, const Rect* rectangle = nullptr, uint32_t stencil = 0);
    // False without a mesh, or when the device refuses it.
    bool Draw(const qzRenderOp& op);
    // Pairs that do not match are ignored.
    void BeginScene();
    void EndScene();

    // False for a lost device: call RecoverDevice before the next frame.
    bool IsDeviceOk() const;

    const gfxRendererCaps& GetCaps() const { return Caps; }
    gfxSwapChain& GetSwapChain() { return SwapChain; }
    IDirect3DDevice9& GetDevice() { return *Device; }

    // Takes what is about to end out of every memory of what the device holds.
    void Forget(const gfxMesh& mesh);
    void Forget(const gfxTexture& texture);
    void Forget(const gfxRenderTarget& target);
    void Forget(const gfxVertexShader& shader);
    void Forget(const gfxPixelShader& shader);

private:
    friend gfxRenderer* CreateRenderer(uint32_t adapter, Window& window, bool fullScreen, uint32_t antialiased,
                                       Ref<IDirect3D9> direct3D);
    friend bool RecoverDevice();
    gfxRenderer(Window& window, Ref<IDirect3DDevice9> device, const D3DPRESENT_PARAMETERS& parameters,
                const gfxRendererCaps& caps);

    gfxTextureStage* Change(uint32_t stage);
    bool BindTarget(const gfxRenderTarget& target);
    bool BindMesh(gfxMesh& mesh);
    void UnbindMesh();

    bool Recover();
    bool ResetDevice();
    bool WaitUntilResettable();
    void UnbindEverything();
    void StartAnew();

    Window& DeviceWindow;
    Ref<IDirect3DDevice9> Device;
    D3DPRESENT_PARAMETERS Parameters;
    gfxRendererCaps Caps;
    gfxSwapChain SwapChain;
    bool InScene = false;
    bool WaitedInVain = false;

    gfxRenderState State;
    std::array<gfxTextureStage, StageCount> Stages{0, 1, 2, 3, 4, 5, 6, 7};
    bool StagesChanged = false;

    // What the device holds.
    const gfxMesh* BoundMesh = nullptr;
    uint32_t BoundStreams = 0;
    const gfxVertexShader* BoundVertexShader = nullptr;
    const gfxPixelShader* BoundPixelShader = nullptr;
    const gfxRenderTarget* BoundTarget = nullptr;
};

// Null when there is a renderer already, or no device for that adapter and window. `antialiased` is the player's
// setting: the number of samples, or 0. It counts where a graphics card draws.
gfxRenderer* CreateRenderer(uint32_t adapter, Window& window, bool fullScreen, uint32_t antialiased,
                            Ref<IDirect3D9> direct3D = Direct3DCreate9(D3D_SDK_VERSION));
// Resources that still live stay with their owners, but no longer draw. `dump` prints a list of them, and
// `freeResources` makes them give up what they hold of the device.
void DestroyRenderer(bool freeResources, bool dump);

// Null before CreateRenderer and after DestroyRenderer.
gfxRenderer* GetRenderer();

// Brings a lost device back, with every registered resource. False when it does not come back in time: try again in the
// next frame.
bool RecoverDevice();
}
