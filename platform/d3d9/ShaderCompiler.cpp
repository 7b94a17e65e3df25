#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "platform/d3d9/RunIsolated.h"
#include "platform/d3d9/ShaderTranslator.h"
#include "platform/Files.h"

namespace
{
// The compiler builds tables at its first use. What runs isolated finds them ready.
void StartCompiler()
{
    [[maybe_unused]] static const ShaderCode first =
        TranslateShader("float4 main() : COLOR { return 0; }", "start", "main", ShaderStage::Pixel);
}

// One byte that tells whether it worked, and the code or the messages.
std::vector<std::byte> Compile(const std::string& source, const std::string& file, const std::string& entry,
                               ShaderStage stage)
{
    ByteWriter writer;
    try
    {
        std::vector<std::byte> code = TranslateShader(source, file, entry, stage).Write();
        writer.Write(true);
        writer.WriteBytes(code);
    }
    catch (const std::exception& error)
    {
        writer.Write(false);
        writer.WriteBytes(std::as_bytes(std::span(std::string_view(error.what()))));
    }
    return writer.Take();
}
}

D3DXCompiled D3DXCompileShaderFromFileA(std::string_view path, const char* entry, const char* profile)
{
    std::optional<std::string> source = Files::ReadText(path);
    if (!source)
    {
        return {};
    }
    std::string file(path);
    ShaderStage stage = std::string_view(profile).starts_with("vs_") ? ShaderStage::Vertex : ShaderStage::Pixel;
    StartCompiler();
    auto result = RunIsolated([&] { return Compile(*source, file, entry, stage); });
    if (!result)
    {
        return {{}, file + ": the compiler crashed or could not start"};
    }
    ByteReader reader(*result);
    bool worked = reader.Read<bool>();
    auto rest = reader.ReadBytes(reader.Left());
    if (worked)
    {
        return {{rest.begin(), rest.end()}, {}};
    }
    std::string errors(reinterpret_cast<const char*>(rest.data()), rest.size());
    errors.resize(errors.find_last_not_of('\n') + 1);
    return {{}, errors};
}
