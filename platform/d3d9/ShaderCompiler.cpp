/*
 * Has a separate process compile shader files and turns its answer into code or a message. The
 * file is looked for first, and a missing one gives an empty result; then the process must be
 * ready before it is asked. D3DXStartShaderCompiler starts it ahead of that.
 */
#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "platform/d3d9/CompilerProcess.h"
#include "platform/d3d9/ShaderCode.h"
#include "platform/Files.h"

namespace
{
CompilerProcess& GetProcess()
{
    // Made at the first call and shared by all later ones.
    static CompilerProcess process;
    return process;
}

// As the compiler's program reads it.
std::vector<std::byte> MakeQuestion(std::string_view path, std::string_view entry, ShaderStage stage)
{
    // A relative path means something only together with the folder.
    const std::string folder = std::filesystem::current_path();
    ByteWriter writer;
    for (std::string_view text : {std::string_view(folder), path, entry})
    {
        writer.WriteText8(text, text.size() + 1);
    }
    writer.Write(stage);
    return writer.Take();
}
}

void D3DXStartShaderCompiler()
{
    GetProcess().Start();
}

D3DXCompiled D3DXCompileShaderFromFileA(std::string_view path, const char* entry, const char* profile)
{
    if (!Files::Find(path))
    {
        return {};
    }
    if (!GetProcess().IsReady())
    {
        return {{}, "the shader compiler cannot start", true};
    }
    // So vs_2_0 is a vertex shader, and each other profile counts as a pixel shader.
    ShaderStage stage = std::string_view(profile).starts_with("vs_") ? ShaderStage::Vertex : ShaderStage::Pixel;
    auto answer = GetProcess().Ask(MakeQuestion(path, entry, stage));
    if (!answer)
    {
        return {{}, std::string(path) + ": the shader compiler crashes over it or does not come to an end"};
    }
    ByteReader reader(*answer);
    // Tells whether the rest is code or a message.
    bool worked = reader.Read<bool>();
    auto rest = reader.ReadBytes(reader.Left());
    if (worked)
    {
        return {{rest.begin(), rest.end()}, {}};
    }
    return {{}, {reinterpret_cast<const char*>(rest.data()), rest.size()}};
}
