#include "Lib_Base/Inc/Log.h"
#include "platform/d3d9/Device.h"
#include "platform/d3d9/Software.h"
#include "platform/d3d9/TextureFormat.h"

#include <algorithm>
#include <malloc.h>

namespace
{
constexpr int NeededOpenGl = 45;
constexpr uint32_t MostSamples = 16;
constexpr uint32_t ChoiceOfTheDriver = 1; // a type of multisampling that OpenGL does not have

// OpenGL in software takes some memory for each draw and frees it again. A sixth of the frame would go into handing it
// back to the system and asking for it anew.
void KeepFreedMemory()
{
    constexpr int kept = 256 << 20, largestBlock = 32 << 20;
    mallopt(M_TRIM_THRESHOLD, kept);
    mallopt(M_MMAP_THRESHOLD, largestBlock);
}

// One adapter: the card that OpenGL draws with. It is reached only through a window, so what is asked before a device
// exists is answered by what OpenGL 4.5 can do everywhere.
class Direct3D final : public IDirect3D9
{
public:
    uint32_t GetAdapterCount() const override { return 1; }

    HRESULT GetDeviceCaps(uint32_t adapter, D3DCAPS9& caps) const override
    {
        if (adapter != 0)
        {
            return D3DERR_INVALIDCALL;
        }
        caps = {true, true, 0xFFFE0300, 0xFFFF0300};
        return D3D_OK;
    }

    HRESULT CheckDeviceMultiSampleType(uint32_t adapter, D3DFORMAT format, bool,
                                       uint32_t multiSampleType) const override
    {
        const TextureFormat* found = FindTextureFormat(format);
        bool possible = adapter == 0 && found && found->Allows(D3DUSAGE_RENDERTARGET) &&
                        multiSampleType != ChoiceOfTheDriver && multiSampleType <= MostSamples;
        return possible ? D3D_OK : D3DERR_NOTAVAILABLE;
    }

    HRESULT CheckDeviceFormat(uint32_t adapter, D3DFORMAT, D3DUSAGE usage, D3DFORMAT format) const override
    {
        const TextureFormat* found = FindTextureFormat(format);
        return adapter == 0 && found && found->Allows(usage) ? D3D_OK : D3DERR_NOTAVAILABLE;
    }

    bool DrawsInSoftware(Window& window) const override { return window.MakeContextCurrent() && ::DrawsInSoftware(); }

    Ref<IDirect3DDevice9> CreateDevice(uint32_t adapter, Window& window, D3DCREATE,
                                       const D3DPRESENT_PARAMETERS& parameters) override
    {
        if (adapter != 0 || !window.MakeContextCurrent())
        {
            LogSys("the window has no OpenGL context");
            return nullptr;
        }
        if (epoxy_gl_version() < NeededOpenGl)
        {
            LogSys("OpenGL 4.5 is needed; here is %s", reinterpret_cast<const char*>(glGetString(GL_VERSION)));
            return nullptr;
        }
        if (::DrawsInSoftware())
        {
            KeepFreedMemory();
        }
        return Device::Make(window, parameters);
    }
};

PlayedLoss::Device Played = PlayedLoss::Device::Works;
}

bool DrawsInSoftware()
{
    constexpr std::string_view withoutCard[] = {"llvmpipe", "softpipe", "Software Rasterizer"};
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return std::ranges::any_of(withoutCard, [name](std::string_view one) { return name.find(one) != name.npos; });
}

Ref<IDirect3D9> Direct3DCreate9(uint32_t version)
{
    return version == D3D_SDK_VERSION ? Ref<IDirect3D9>(new Direct3D) : nullptr;
}

void PlayedLoss::Set(Device answer)
{
    Played = answer;
}

PlayedLoss::Device PlayedLoss::Get()
{
    return Played;
}
