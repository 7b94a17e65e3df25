#pragma once

#include "engine/gfx/gfxShader.h"
#include "Lib_Base/Inc/Singleton.h"

#include <filesystem>
#include <map>
#include <memory>
#include <string>

namespace QZ3D
{
// Compiles each shader file once and keeps the shader until the process ends. The file alone is the key: whoever asks
// first chooses the entry function.
class ShaderManager : public Singleton<ShaderManager>
{
public:
    // Null when the file is missing or broken; it is compiled again once it has changed.
    gfxVertexShader* LoadVertexShader(const std::string& file, const char* entry);
    gfxPixelShader* LoadPixelShader(const std::string& file, const char* entry);

    // What the compiler said about the last broken file.
    const std::string& GetLastMessage() const { return LastMessage; }

private:
    template <typename Shader, typename Create>
    Shader* Load(std::map<std::string, std::unique_ptr<Shader>>& shaders, const std::string& file, const char* entry,
                 const char* profile, Create create);

    std::map<std::string, std::unique_ptr<gfxVertexShader>> VertexShaders;
    std::map<std::string, std::unique_ptr<gfxPixelShader>> PixelShaders;
    // When broken files had changed last, by file and entry function. Many models ask for the same.
    std::map<std::pair<std::string, std::string>, std::filesystem::file_time_type> Broken;
    std::string LastMessage;
};
}
