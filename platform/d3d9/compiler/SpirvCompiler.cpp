#include "platform/d3d9/compiler/SpirvCompiler.h"

#include "Lib_Base/Inc/Strings.h"
#include "platform/d3d9/compiler/EffectText.h"
#include "platform/d3d9/ProgramKey.h"

#include <glslang/Public/ResourceLimits.h>
#include <glslang/SPIRV/GlslangToSpv.h>
#include <spirv_cross/spirv.hpp>
#include <stdexcept>

namespace
{
// The first error of the compiler's log, as others follow from it.
std::string FindError(std::string_view log)
{
    for (std::string_view mark : {"ERROR: ", " stage: "})
    {
        size_t at = log.find(mark);
        log.remove_prefix(at == log.npos ? 0 : at + mark.size());
    }
    std::string_view line = TakeLine(log);
    return std::string(line.substr(0, line.find_last_not_of(' ') + 1));
}

// Remainders have the sign of the dividend. The compiler writes those of the other kind, which HLSL does not have.
void MendRemainders(std::vector<uint32_t>& words)
{
    constexpr size_t headWords = 5;
    for (size_t i = headWords; i < words.size(); i += std::max(words[i] >> spv::WordCountShift, 1u))
    {
        if ((words[i] & spv::OpCodeMask) == spv::OpFMod)
        {
            words[i] = (words[i] & ~spv::OpCodeMask) | spv::OpFRem;
        }
    }
}
}

SpirvStage CompileToSpirv(const std::string& text, const std::string& file, const std::string& entry, ShaderStage stage,
                          ShaderFiles& files)
{
    [[maybe_unused]] static const bool started = glslang::InitializeProcess();
    EShLanguage language = stage == ShaderStage::Vertex ? EShLangVertex : EShLangFragment;
    auto rules = EShMessages(EShMsgSpvRules | EShMsgReadHlsl | EShMsgHlslDX9Compatible);
    const char* start = text.c_str();
    int length = int(text.size());
    const char* name = file.c_str();
    // The compiler calls the function it is asked for "main".
    const std::string preamble = (entry == "main" ? "" : "#define main OtherMain\n") + EffectPreamble;

    glslang::TShader shader(language);
    shader.setStringsWithLengthsAndNames(&start, &length, &name, 1);
    shader.setEntryPoint(entry.c_str());
    shader.setSourceEntryPoint(entry.c_str());
    shader.setPreamble(preamble.c_str());
    shader.setEnvInput(glslang::EShSourceHlsl, language, glslang::EShClientOpenGL, 100);
    shader.setEnvClient(glslang::EShClientOpenGL, glslang::EShTargetOpenGL_450);
    shader.setEnvTarget(glslang::EShTargetSpv, glslang::EShTargetSpv_1_0);
    shader.setEnvTargetHlslFunctionality1();      // variables carry their semantics
    shader.setAutoMapBindings(true);              // samplers without a register take the free ones in their order,
    shader.setShiftUboBinding(TextureStageCount); // which the constants must not take
    if (!shader.parse(GetDefaultResources(), 100, false, rules, files))
    {
        throw std::runtime_error(FindError(shader.getInfoLog()));
    }
    SpirvStage result;
    result.FirstValues = ReadFirstValues(*shader.getIntermediate());

    glslang::TProgram program;
    program.addShader(&shader);
    if (!program.link(rules) || !program.mapIO())
    {
        throw std::runtime_error(file + ": function '" + entry + "': " + FindError(program.getInfoLog()));
    }
    glslang::GlslangToSpv(*program.getIntermediate(language), result.Words);
    MendRemainders(result.Words);
    return result;
}
