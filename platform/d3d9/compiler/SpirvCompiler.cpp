/*
 * Drives the glslang library in three steps that a translation calls in turn. ReadShaderFile runs
 * the preprocessor over a file and its includes, CompileToSpirv parses such text as HLSL and
 * generates SPIR-V, and CheckGlsl parses the finished GLSL. When the library refuses a text, one
 * line of its log leaves as an exception. The library must have been initialised before.
 */
#include "platform/d3d9/compiler/SpirvCompiler.h"

#include "Lib_Base/Inc/Strings.h"
#include "platform/d3d9/compiler/EffectText.h"
#include "platform/d3d9/compiler/ShaderFiles.h"
#include "platform/d3d9/Joint.h"
#include "platform/d3d9/ProgramKey.h"

#include <glslang/Public/ResourceLimits.h>
#include <glslang/SPIRV/GlslangToSpv.h>
#include <spirv_cross/spirv.hpp>
#include <stdexcept>

namespace
{
constexpr int Version = 100; // the oldest one
constexpr auto Rules = EShMessages(EShMsgSpvRules | EShMsgReadHlsl | EShMsgHlslDX9Compatible);

// An HLSL text, which outlives it.
class HlslInput
{
public:
    HlslInput(const std::string& text, const std::string& file, EShLanguage language)
        : Shader(language), Start(text.c_str()), Name(file.c_str()), Length(int(text.size()))
    {
        // The library keeps these pointers and reads behind them only when it parses, so they
        // point to members and the object must stay in its place.
        Shader.setStringsWithLengthsAndNames(&Start, &Length, &Name, 1);
        Shader.setEnvInput(glslang::EShSourceHlsl, language, glslang::EShClientOpenGL, Version);
        Shader.setEnvClient(glslang::EShClientOpenGL, glslang::EShTargetOpenGL_450);
        Shader.setEnvTarget(glslang::EShTargetSpv, glslang::EShTargetSpv_1_0);
    }

    glslang::TShader Shader;

private:
    const char* Start;
    const char* Name;
    int Length;
};

// The first error of the compiler's log, as others follow from it.
std::string FindError(std::string_view log)
{
    // "ERROR: a.fx:3: bad" becomes "a.fx:3: bad", and "ERROR: Linking vertex stage: bad" becomes
    // "bad". A mark that is missing takes nothing away.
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
    // The first word of an instruction has its length in the upper half and its kind in the lower.
    // A length of zero counts as one, or the loop would stay there for ever.
    for (size_t i = headWords; i < words.size(); i += std::max(words[i] >> spv::WordCountShift, 1u))
    {
        if ((words[i] & spv::OpCodeMask) == spv::OpFMod)
        {
            // Both kinds take the same operands, so nothing else changes. For -5.5 and 2, the old
            // one gives 0.5 and the new one -1.5.
            words[i] = (words[i] & ~spv::OpCodeMask) | spv::OpFRem;
        }
    }
}
}

std::string ReadShaderFile(const std::string& file)
{
    ShaderFiles files;
    std::string text;
    try
    {
        text = files.Read(file);
    }
    catch (const std::exception& error)
    {
        // Read does not name the file, while the preprocessor's own messages do.
        throw std::runtime_error(file + ": " + error.what());
    }
    HlslInput input(text, file, EShLangFragment);
    std::string whole;
    if (!input.Shader.preprocess(GetDefaultResources(), Version, ENoProfile, false, false, Rules, &whole, files))
    {
        throw std::runtime_error(FindError(input.Shader.getInfoLog()));
    }
    return whole;
}

SpirvStage CompileToSpirv(const std::string& text, const std::string& file, const std::string& entry, ShaderStage stage)
{
    EShLanguage language = stage == ShaderStage::Vertex ? EShLangVertex : EShLangFragment;
    // The compiler calls the function it is asked for "main".
    const std::string preamble = (entry == "main" ? "" : "#define main OtherMain\n") + EffectPreamble;

    HlslInput input(text, file, language);
    glslang::TShader& shader = input.Shader;
    shader.setEntryPoint(entry.c_str());
    shader.setSourceEntryPoint(entry.c_str());
    shader.setPreamble(preamble.c_str());
    shader.setEnvTargetHlslFunctionality1();      // variables carry their semantics
    shader.setAutoMapBindings(true);              // samplers without a register take the free ones in their order,
    shader.setShiftUboBinding(TextureStageCount); // which the constants must not take
    if (!shader.parse(GetDefaultResources(), Version, false, Rules))
    {
        throw std::runtime_error(FindError(shader.getInfoLog()));
    }
    SpirvStage result;
    result.FirstValues = ReadFirstValues(*shader.getIntermediate());

    // Declared behind the shader and so destroyed before it, as it keeps a pointer to it.
    glslang::TProgram program;
    program.addShader(&shader);
    // mapIO gives the samplers the bindings that PlaceSampler reads, and works on the linked
    // program, hence the order.
    if (!program.link(Rules) || !program.mapIO())
    {
        throw std::runtime_error(file + ": function '" + entry + "': " + FindError(program.getInfoLog()));
    }
    glslang::GlslangToSpv(*program.getIntermediate(language), result.Words);
    MendRemainders(result.Words);
    return result;
}

void CheckGlsl(const ShaderCode& code)
{
    // Counts only for a text without a #version line.
    constexpr int newestVersion = 450;
    const bool isVertex = code.Stage == ShaderStage::Vertex;
    const std::string text = isVertex ? Joint::FrameVertexStage(code.Text, {}) : Joint::FramePixelStage(code.Text, {});
    const char* start = text.c_str();
    glslang::TShader shader(isVertex ? EShLangVertex : EShLangFragment);
    shader.setStrings(&start, 1);
    if (!shader.parse(GetDefaultResources(), newestVersion, false, EShMsgDefault))
    {
        throw std::runtime_error("in OpenGL, " + FindError(shader.getInfoLog()));
    }
}
