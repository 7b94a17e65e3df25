/*
 * Finds, compiles and keeps shaders, with the template Load behind both kinds. Load looks among
 * the finished shaders, then among the files known to be broken, and compiles only when neither
 * gives an answer. A failure is logged, noted in the game window and usually remembered with the
 * time of the file, so that repeated requests stay cheap until the file changes. Pixel shaders
 * also need the renderer, because the limits of its device choose the profile.
 */
#include "engine/gfx/ShaderManager.h"

#include "engine/gfx/gfxRenderer.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"
#include "platform/Window.h"

namespace QZ3D
{
// By the newest pixel shaders that the device runs.
static const char* PixelProfile(uint32_t version)
{
    // A device that reports 0xFFFF0101 gets ps_1_1, one with 0xFFFF0104 gets ps_1_4, and one with
    // 0xFFFF0300 still gets ps_2_0.
    constexpr uint32_t version14 = 0xFFFF0104;
    constexpr uint32_t version20 = 0xFFFF0200;
    if (version < version14)
    {
        return "ps_1_1";
    }
    return version < version20 ? "ps_1_4" : "ps_2_0";
}

// Those that are named without a folder lie in the game folder or with the others.
static std::string FindPath(const std::string& file)
{
    const std::string withOthers = "./Mod/Shader/" + file;
    // The name as given wins when both places have the file. It also comes back when neither has,
    // so the compiler is then asked for that name.
    return !Files::Find(file) && Files::Find(withOthers) ? withOthers : file;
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
    const std::string path = FindPath(file);
    const auto changed = GetChangeTime(path);
    // Any different time, older or newer, lets the file be compiled again. The entry function is
    // part of the key because one may fail where another in the same file compiles.
    if (auto broken = Broken.find({path, entry}); broken != Broken.end() && broken->second == changed)
    {
        return nullptr;
    }
    D3DXCompiled compiled = D3DXCompileShaderFromFileA(path, entry, profile);
    if (!compiled.Code.empty())
    {
        return shaders.emplace(file, create(compiled.Code)).first->second.get();
    }
    if (compiled.Errors.empty())
    {
        LogSys("no shader file %s", file.c_str());
    }
    else if (compiled.Errors != LastMessage) // both functions of a file may meet the same fault
    {
        LogSys("no shader: %s", compiled.Errors.c_str());
        LastMessage = compiled.Errors;
    }
    if (Window* window = GameWindow::Get())
    {
        window->NoteFlaw();
    }
    // A failure that may pass by itself leaves no mark, so the next request compiles again.
    if (!compiled.TryAgain)
    {
        Broken[{path, entry}] = changed;
    }
    return nullptr;
}

gfxVertexShader* ShaderManager::LoadVertexShader(const std::string& file, const char* entry)
{
    return Load(VertexShaders, file, entry, "vs_1_1", CreateVertexShader);
}

gfxVertexShader* ShaderManager::LoadVertexShader(const std::string& file, const char* entry,
                                                 const std::vector<std::byte>& plain)
{
    if (gfxVertexShader* shader = LoadVertexShader(file, entry))
    {
        return shader;
    }
    // Kept apart from VertexShaders, so that each later request still tries the file first and
    // gets the real shader once it compiles.
    std::unique_ptr<gfxVertexShader>& shader = PlainShaders[file];
    if (!shader)
    {
        shader = CreateVertexShader(plain);
    }
    return shader.get();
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
