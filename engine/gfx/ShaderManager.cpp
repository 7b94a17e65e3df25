#include "engine/gfx/ShaderManager.h"

#include "engine/gfx/gfxRenderer.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"

namespace QZ3D
{
// By the newest pixel shaders that the device runs.
static const char* PixelProfile(uint32_t version)
{
    constexpr uint32_t version14 = 0xFFFF0104;
    constexpr uint32_t version20 = 0xFFFF0200;
    if (version < version14)
    {
        return "ps_1_1";
    }
    return version < version20 ? "ps_1_4" : "ps_2_0";
}

// Earlier than any other time for a missing file.
static std::filesystem::file_time_type GetChangeTime(const std::string& file)
{
    std::error_code error;
    auto place = Files::Find(file);
    return place ? std::filesystem::last_write_time(*place, error) : std::filesystem::file_time_type::min();
}

template <typename Shader, typename Create>
Shader* ShaderManager::Load(std::map<std::string, std::unique_ptr<Shader>>& shaders, const std::string& file,
                            const char* entry, const char* profile, Create create)
{
    if (auto found = shaders.find(file); found != shaders.end())
    {
        return found->second.get();
    }
    const auto changed = GetChangeTime(file);
    if (auto broken = Broken.find({file, entry}); broken != Broken.end() && broken->second == changed)
    {
        return nullptr;
    }
    D3DXCompiled compiled = D3DXCompileShaderFromFileA(file, entry, profile);
    if (compiled.Code.empty())
    {
        LogSys("Shader %s: %s", file.c_str(), compiled.Errors.empty() ? "missing" : compiled.Errors.c_str());
        if (!compiled.Errors.empty())
        {
            LastMessage = compiled.Errors;
        }
        Broken[{file, entry}] = changed;
        return nullptr;
    }
    return shaders.emplace(file, create(compiled.Code)).first->second.get();
}

gfxVertexShader* ShaderManager::LoadVertexShader(const std::string& file, const char* entry)
{
    return Load(VertexShaders, file, entry, "vs_1_1", CreateVertexShader);
}

gfxPixelShader* ShaderManager::LoadPixelShader(const std::string& file, const char* entry)
{
    gfxRenderer* renderer = GetRenderer();
    if (!renderer)
    {
        return nullptr;
    }
    const char* profile = PixelProfile(renderer->GetCaps().GetDeviceCaps().PixelShaderVersion);
    return Load(PixelShaders, file, entry, profile, CreatePixelShader);
}
}
