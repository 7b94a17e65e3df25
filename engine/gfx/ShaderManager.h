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
// first chooses the entry function. What is not in the game folder is looked for in "Mod/Shader/".
class ShaderManager : public Singleton<ShaderManager>
{
public:
    // Null when the file is missing or broken; it is compiled again once it has changed. The log then says why, and the
    // window learns that the picture is not whole.
    gfxVertexShader* LoadVertexShader(const std::string& file, const char* entry);
    gfxPixelShader* LoadPixelShader(const std::string& file, const char* entry);
    // The same, with a shader of ready code in place of null.
    gfxVertexShader* LoadVertexShader(const std::string& file, const char* entry, const std::vector<std::byte>& plain);

    // What the compiler said about the last broken file.
    const std::string& GetLastMessage() const { return LastMessage; }

private:
    template <typename Shader, typename Create>
    Shader* Load(std::map<std::string, std::unique_ptr<Shader>>& shaders, const std::string& file, const char* entry,
                 const char* profile, Create create);

    std::map<std::string, std::unique_ptr<gfxVertexShader>> VertexShaders;
    std::map<std::string, std::unique_ptr<gfxPixelShader>> PixelShaders;
    std::map<std::string, std::unique_ptr<gfxVertexShader>> PlainShaders; // by the file that they stand for
    // When broken files had changed last, by file and entry function. Many models ask for the same.
    std::map<std::pair<std::string, std::string>, std::filesystem::file_time_type> Broken;
    std::string LastMessage;
};
}
