/*
 * Turns an HLSL function into the GLSL that the joint frames. First glslang compiles it to SPIR-V;
 * then SPIRV-Cross writes that as GLSL, with the stage's inputs and outputs renamed. MakeGlobals
 * makes those plain variables and the old main D3dGameMain, and a new main copies the joint's
 * values in, calls it and hands the results back. Inputs or outputs that the joint has no name for
 * end in an exception, except a point size, which is dropped.
 */
#include "platform/d3d9/ShaderTranslator.h"

#include "platform/d3d9/Joint.h"
#include "platform/d3d9/ShaderConstants.h"
#include "platform/d3d9/VertexAttributes.h"

#include <algorithm>
#include <glslang/Public/ResourceLimits.h>
#include <glslang/Public/ShaderLang.h>
#include <glslang/SPIRV/GlslangToSpv.h>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

namespace
{
// Only the position that a vertex shader writes needs its newer name; reading it works with both.
constexpr char VertexPreamble[] = "#define POSITION SV_Position\n#define POSITION0 SV_Position\n";

// Throws the compiler's messages.
std::vector<uint32_t> CompileToSpirv(const std::string& source, const std::string& file, const std::string& entry,
                                     ShaderStage stage)
{
    // glslang must be set up once per process before its first use; the static sees to that.
    [[maybe_unused]] static const bool started = glslang::InitializeProcess();
    EShLanguage language = stage == ShaderStage::Vertex ? EShLangVertex : EShLangFragment;
    auto rules = EShMessages(EShMsgSpvRules | EShMsgReadHlsl | EShMsgHlslDX9Compatible);
    const char* text = source.c_str();
    int length = int(source.size());
    const char* name = file.c_str();

    glslang::TShader shader(language);
    // The shader keeps the pointers, so text, length and name must live until it is parsed.
    shader.setStringsWithLengthsAndNames(&text, &length, &name, 1);
    shader.setEntryPoint(entry.c_str());
    shader.setSourceEntryPoint(entry.c_str());
    shader.setPreamble(stage == ShaderStage::Vertex ? VertexPreamble : "");
    shader.setEnvInput(glslang::EShSourceHlsl, language, glslang::EShClientOpenGL, 100);
    shader.setEnvClient(glslang::EShClientOpenGL, glslang::EShTargetOpenGL_450);
    shader.setEnvTarget(glslang::EShTargetSpv, glslang::EShTargetSpv_1_0);
    shader.setEnvTargetHlslFunctionality1();      // variables carry their semantics
    shader.setAutoMapBindings(true);              // samplers without a register take the free ones in their order,
    shader.setShiftUboBinding(TextureStageCount); // which the constants must not take
    if (!shader.parse(GetDefaultResources(), 100, false, rules))
    {
        throw std::runtime_error(shader.getInfoLog());
    }
    glslang::TProgram program;
    program.addShader(&shader);
    if (!program.link(rules) || !program.mapIO())
    {
        throw std::runtime_error(file + ": function '" + entry + "': " + program.getInfoLog());
    }
    std::vector<uint32_t> words;
    glslang::GlslangToSpv(*program.getIntermediate(language), words);
    return words;
}

// Turns the SPIR-V of one stage into GLSL that reads and writes the names of the joint.
class Translation
{
public:
    Translation(std::vector<uint32_t> words, ShaderStage stage) : Glsl(std::move(words)) { Code.Stage = stage; }

    ShaderCode Run()
    {
        spirv_cross::CompilerGLSL::Options options;
        options.version = 450;
        // With this on, the text would declare gl_PerVertex again, after the frame has already
        // used gl_Position.
        options.separate_shader_objects = false;
        options.enable_row_major_load_workaround = false;
        // Depth stays from 0 to w, as Direct3D has it; the program cache expects a clip control
        // that takes it so.
        options.vertex.fixup_clipspace = false;
        Glsl.set_common_options(options);

        // Leaves out variables that the shader declares but does not use, so they need no
        // counterpart in the joint.
        auto active = Glsl.get_active_interface_variables();
        auto resources = Glsl.get_shader_resources(active);
        Glsl.set_enabled_interface_variables(std::move(active));
        PlaceConstants(Glsl, resources, Code);
        bool vertex = Code.Stage == ShaderStage::Vertex;
        // Must come before compile(), which writes the text with the names set here.
        std::string main = vertex ? MakeVertexMain(resources) : MakePixelMain(resources);
        Code.Text = MakeGlobals(Glsl.compile()) + main;
        return std::move(Code);
    }

private:
    using Variables = spirv_cross::SmallVector<spirv_cross::Resource>;

    // The new main functions hand the frame's values to the translated shader and back.
    std::string MakeVertexMain(const spirv_cross::ShaderResources& resources)
    {
        std::string text = "void main()\n{\n    D3dStart();\n" + ReadInputs(resources.stage_inputs, GetAttribute) +
                           "    D3dGameMain();\n";
        // Without a fog output the factor 1 lets no fog in. The position is not in the list below,
        // since it is gl_Position already.
        std::string fog = "1.0";
        for (const auto& [semantic, value] : NameOutputs(resources.stage_outputs))
        {
            if (semantic == "FOG0")
            {
                fog = value + ".x";
            }
            else if (semantic != "PSIZE0")
            {
                // Clamped at the vertex, before interpolation: a red of 1.8 crosses as 1.0.
                bool colour = semantic.starts_with("COLOR");
                text += "    " + GetCrossing(semantic) + " = " + (colour ? "clamp(" + value + ", 0.0, 1.0)" : value) +
                        ";\n";
            }
        }
        return text + "    D3dFinish(gl_Position.w, " + fog + ");\n}\n";
    }

    std::string MakePixelMain(const spirv_cross::ShaderResources& resources)
    {
        auto outputs = NameOutputs(resources.stage_outputs);
        // The frame has one target, so a second colour has nowhere to go.
        if (outputs.size() != 1 || !outputs.contains("COLOR0"))
        {
            throw std::runtime_error("a pixel shader writes COLOR and nothing else");
        }
        return "void main()\n{\n" + ReadInputs(resources.stage_inputs, GetCrossing) +
               "    D3dGameMain();\n    D3dFinish(" + outputs["COLOR0"] + ");\n}\n";
    }

    // `getSource` gives the frame's name of a semantic.
    std::string ReadInputs(const Variables& inputs, std::string (*getSource)(const std::string&))
    {
        std::string text;
        std::set<std::string> semantics;
        for (const auto& input : inputs)
        {
            std::string semantic = GetSemantic(input, semantics);
            const auto& type = GetType(input);
            // For a float2 with TEXCOORD0 in a pixel shader this makes D3dIn_TEXCOORD0 =
            // vec2(D3dCross_TEXCOORD0.xy); and for an int2 the constructor also turns the floats
            // into whole numbers.
            text += "    " + Rename(input, "D3dIn_" + semantic) + " = " + GetTypeName(type) + "(" +
                    getSource(semantic) + "." + std::string("xyzw").substr(0, type.vecsize) + ");\n";
        }
        return text;
    }

    // The values that the shader writes, with four components, by their semantics.
    std::map<std::string, std::string> NameOutputs(const Variables& outputs)
    {
        // Chosen by the number of components, from 1 to 4: a lone float becomes vec4(D3dOut_FOG0,
        // 0.0, 0.0, 1.0).
        static constexpr const char* Rest[] = {"", ", 0.0, 0.0, 1.0)", ", 0.0, 1.0)", ", 1.0)", ")"};
        std::map<std::string, std::string> values;
        std::set<std::string> semantics;
        for (const auto& output : outputs)
        {
            std::string semantic = GetSemantic(output, semantics);
            values[semantic] = "vec4(" + Rename(output, "D3dOut_" + semantic) + Rest[GetType(output).vecsize];
        }
        return values;
    }

    // With its number, as "TEXCOORD0". The elements of an array come one by one, each with the number of the first.
    std::string GetSemantic(const spirv_cross::Resource& variable, std::set<std::string>& taken)
    {
        std::string semantic = Glsl.get_decoration_string(variable.id, spv::DecorationUserSemantic);
        // HLSL does not tell semantics apart by case, but the joint's names are capitals. So color
        // becomes COLOR0.
        std::ranges::transform(semantic, semantic.begin(), [](unsigned char c) { return char(toupper(c)); });
        if (semantic.empty() || !isdigit(static_cast<unsigned char>(semantic.back())))
        {
            semantic += '0';
        }
        // The newer names go back to the old ones; the preamble has brought SV_Position in for
        // vertex inputs too.
        semantic = semantic == "SV_POSITION0" ? "POSITION0" : semantic == "SV_TARGET0" ? "COLOR0" : semantic;
        // Three array elements that all say TEXCOORD2 become TEXCOORD2, TEXCOORD3 and TEXCOORD4.
        // The set is new for inputs and for outputs, so that the two do not push each other on.
        while (!taken.insert(semantic).second)
        {
            ++semantic.back();
        }
        return semantic;
    }

    std::string Rename(const spirv_cross::Resource& variable, const std::string& name)
    {
        Glsl.set_name(variable.id, name);
        // A plain global may not have a location, and MakeGlobals would not strip it.
        Glsl.unset_decoration(variable.id, spv::DecorationLocation);
        return name;
    }

    const spirv_cross::SPIRType& GetType(const spirv_cross::Resource& variable)
    {
        const auto& type = Glsl.get_type(variable.type_id);
        // The joint carries four floats under each name, so matrices, arrays and other basic types
        // are refused.
        bool number = type.basetype == spirv_cross::SPIRType::Float || type.basetype == spirv_cross::SPIRType::Int;
        if (!number || type.columns > 1 || !type.array.empty())
        {
            throw std::runtime_error("'" + variable.name + "' has a type that no vertex or pixel carries");
        }
        return type;
    }

    static std::string GetTypeName(const spirv_cross::SPIRType& type)
    {
        bool whole = type.basetype == spirv_cross::SPIRType::Int;
        return type.vecsize > 1 ? (whole ? "ivec" : "vec") + std::to_string(type.vecsize) : whole ? "int" : "float";
    }

    static std::string GetAttribute(const std::string& semantic)
    {
        // Refused here, where the message can name the semantic, and not later as an unknown name
        // in GLSL.
        if (VertexAttributes::GetLocation(semantic) < 0)
        {
            throw std::runtime_error("no vertex has an element " + semantic);
        }
        return "D3dVertex_" + semantic;
    }

    static std::string GetCrossing(const std::string& semantic)
    {
        if (!Joint::Crosses(semantic))
        {
            throw std::runtime_error(semantic + " does not go from vertices to pixels");
        }
        return "D3dCross_" + semantic;
    }

    // The variables of the stage become plain ones, and its main a function of another name.
    static std::string MakeGlobals(const std::string& text)
    {
        std::istringstream lines(text);
        std::string result, line;
        std::getline(lines, line); // the version stands in the frame
        while (std::getline(lines, line))
        {
            std::string_view rest = line;
            // In the order in which they can follow one another: flat in int D3dIn_TEXCOORD1;
            // loses flat, then in. Lines inside functions are indented and stay as they are.
            for (std::string_view qualifier : {"flat ", "in ", "out "})
            {
                rest.remove_prefix(rest.starts_with(qualifier) ? qualifier.size() : 0);
            }
            result += rest == "void main()" ? "void D3dGameMain()" : rest;
            result += '\n';
        }
        return result;
    }

    spirv_cross::CompilerGLSL Glsl;
    ShaderCode Code;
};
}

ShaderCode TranslateShader(const std::string& source, const std::string& file, const std::string& entry,
                           ShaderStage stage)
{
    // Outside the try, as its messages already name the file; those from the translation do not.
    std::vector<uint32_t> words = CompileToSpirv(source, file, entry, stage);
    try
    {
        return Translation(std::move(words), stage).Run();
    }
    catch (const std::exception& error)
    {
        throw std::runtime_error(file + ": function '" + entry + "': " + error.what());
    }
}
