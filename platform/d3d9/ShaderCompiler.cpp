#include "platform/d3d9/ShaderTranslator.h"
#include "platform/Files.h"

D3DXCompiled D3DXCompileShaderFromFileA(std::string_view path, const char* entry, const char* profile)
{
    std::optional<std::string> source = Files::ReadText(path);
    if (!source)
    {
        return {};
    }
    ShaderStage stage = std::string_view(profile).starts_with("vs_") ? ShaderStage::Vertex : ShaderStage::Pixel;
    TranslatedShader shader = TranslateShader(*source, std::string(path), entry, stage);
    return shader.Code ? D3DXCompiled{shader.Code->Write(), {}} : D3DXCompiled{{}, std::move(shader.Errors)};
}
