#include "platform/d3d9/ShaderTranslator.h"

#include "platform/d3d9/Joint.h"
#include "platform/d3d9/UniformBlocks.h"
#include "platform/d3d9/VertexAttributes.h"

#include <algorithm>
#include <glslang/Public/ResourceLimits.h>
#include <glslang/Public/ShaderLang.h>
#include <glslang/SPIRV/GlslangToSpv.h>
#include <set>
#include <spirv_cross/spirv_glsl.hpp>
#include <stdexcept>

namespace
{
constexpr uint32_t RegisterBytes = 16;

// Only the position that a vertex shader writes needs its newer name; reading it works with both.
constexpr char VertexPreamble[] = "#define POSITION SV_Position\n#define POSITION0 SV_Position\n";

// Throws the compiler's messages.
std::vector<uint32_t> CompileToSpirv(const std::string& source, const std::string& file, const std::string& entry,
                                     ShaderStage stage)
{
    [[maybe_unused]] static const bool started = glslang::InitializeProcess();
    const EShLanguage language = stage == ShaderStage::Vertex ? EShLangVertex : EShLangFragment;
    const auto rules = EShMessages(EShMsgSpvRules | EShMsgReadHlsl | EShMsgHlslDX9Compatible);
    const char* text = source.c_str();
    const int length = int(source.size());
    const char* name = file.c_str();

    glslang::TShader shader(language);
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
        options.separate_shader_objects = false;
        options.enable_row_major_load_workaround = false;
        options.vertex.fixup_clipspace = false;
        Glsl.set_common_options(options);

        auto active = Glsl.get_active_interface_variables();
        auto resources = Glsl.get_shader_resources(active);
        Glsl.set_enabled_interface_variables(std::move(active));
        for (const auto& block : resources.uniform_buffers)
        {
            LayOutConstants(block);
        }
        for (const auto& sampler : resources.sampled_images)
        {
            DescribeSampler(sampler);
        }
        std::string main = MakeMain(resources);
        Code.Text = MakeGlobals(Glsl.compile()) + main;
        return std::move(Code);
    }

private:
    // Each constant begins a register of its own, whatever the source asks for.
    void LayOutConstants(const spirv_cross::Resource& block)
    {
        bool vertex = Code.Stage == ShaderStage::Vertex;
        Glsl.set_name(block.id, "D3dConstants");
        Glsl.set_name(block.base_type_id, vertex ? "D3dVertexConstants" : "D3dPixelConstants");
        Glsl.set_decoration(block.id, spv::DecorationBinding, vertex ? VertexConstantBinding : PixelConstantBinding);

        std::set<uint32_t> used;
        for (const auto& range : Glsl.get_active_buffer_ranges(block.id))
        {
            used.insert(range.index);
        }
        const auto& type = Glsl.get_type(block.base_type_id);
        uint32_t next = 0;
        for (uint32_t i = 0; i < type.member_types.size(); ++i)
        {
            D3DXCONSTANT_DESC constant = Describe(type, i);
            constant.RegisterIndex = next;
            Glsl.set_member_decoration(type.self, i, spv::DecorationOffset, next * RegisterBytes);
            next += constant.RegisterCount;
            if (used.contains(i))
            {
                Code.Constants.push_back(std::move(constant));
            }
        }
        Code.ConstantBytes = next * RegisterBytes;
    }

    D3DXCONSTANT_DESC Describe(const spirv_cross::SPIRType& block, uint32_t member)
    {
        const auto& type = Glsl.get_type(block.member_types[member]);
        D3DXCONSTANT_DESC constant = {};
        constant.Name = Glsl.get_member_name(block.self, member);
        constant.Elements = 1;
        for (uint32_t size : type.array)
        {
            constant.Elements *= size;
        }
        constant.Rows = 1;
        constant.Columns = type.vecsize;
        uint32_t registers = 1; // of one element
        if (type.basetype == spirv_cross::SPIRType::Struct)
        {
            constant.Class = D3DXPC_STRUCT;
            uint32_t bytes = uint32_t(Glsl.get_declared_struct_member_size(block, member));
            registers = (bytes / constant.Elements + RegisterBytes - 1) / RegisterBytes;
        }
        else if (type.columns > 1)
        {
            // SPIR-V counts rows and columns the other way round.
            bool columnMajor = Glsl.has_member_decoration(block.self, member, spv::DecorationRowMajor);
            constant.Class = columnMajor ? D3DXPC_MATRIX_COLUMNS : D3DXPC_MATRIX_ROWS;
            constant.Rows = type.columns;
            registers = columnMajor ? constant.Columns : constant.Rows;
        }
        else
        {
            constant.Class = type.vecsize > 1 ? D3DXPC_VECTOR : D3DXPC_SCALAR;
        }
        SetType(constant, type.basetype);
        constant.RegisterCount = registers * constant.Elements;
        constant.Bytes = constant.Rows * constant.Columns * constant.Elements * 4;
        return constant;
    }

    static void SetType(D3DXCONSTANT_DESC& constant, spirv_cross::SPIRType::BaseType type)
    {
        switch (type)
        {
        case spirv_cross::SPIRType::Float:
            constant.Type = D3DXPT_FLOAT;
            constant.RegisterSet = D3DXRS_FLOAT4;
            break;
        case spirv_cross::SPIRType::Int:
            constant.Type = D3DXPT_INT;
            constant.RegisterSet = D3DXRS_INT4;
            break;
        case spirv_cross::SPIRType::UInt: // what a bool becomes in a block
            constant.Type = D3DXPT_BOOL;
            constant.RegisterSet = D3DXRS_BOOL;
            break;
        default: constant.Type = D3DXPT_VOID; constant.RegisterSet = D3DXRS_FLOAT4;
        }
    }

    void DescribeSampler(const spirv_cross::Resource& sampler)
    {
        Glsl.unset_decoration(sampler.id, spv::DecorationLocation);
        D3DXCONSTANT_DESC constant = {};
        constant.Name = Glsl.get_name(sampler.id);
        constant.RegisterSet = D3DXRS_SAMPLER;
        constant.RegisterIndex = Glsl.get_decoration(sampler.id, spv::DecorationBinding);
        constant.RegisterCount = constant.Rows = constant.Columns = constant.Elements = 1;
        constant.Class = D3DXPC_OBJECT;
        constant.Type = D3DXPT_SAMPLER;
        constant.Bytes = 4;
        if (constant.RegisterIndex >= TextureStageCount)
        {
            throw std::runtime_error("sampler '" + constant.Name + "' lies behind the last texture stage");
        }
        // Both stages of a program may have a sampler of that name, on different registers.
        Glsl.set_name(sampler.id, (Code.Stage == ShaderStage::Vertex ? "D3dVertex_" : "D3dPixel_") + constant.Name);
        Code.Constants.push_back(std::move(constant));
    }

    // The function that hands the frame's values to the translated shader and back.
    std::string MakeMain(const spirv_cross::ShaderResources& resources)
    {
        bool vertex = Code.Stage == ShaderStage::Vertex;
        std::string text = vertex ? "void main()\n{\n    D3dStart();\n" : "void main()\n{\n";
        std::set<std::string> semantics;
        for (const auto& input : resources.stage_inputs)
        {
            std::string semantic = Name(input, "D3dIn_", semantics);
            text += "    D3dIn_" + semantic + " = " +
                    Convert(input, vertex ? GetAttribute(semantic) : GetCrossing(semantic)) + ";\n";
        }
        text += "    D3dGameMain();\n";
        semantics.clear();
        std::string fog = "1.0";
        std::string colour;
        for (const auto& output : resources.stage_outputs)
        {
            std::string semantic = Name(output, "D3dOut_", semantics);
            std::string value = Widen("D3dOut_" + semantic, Glsl.get_type(output.type_id).vecsize);
            if (!vertex)
            {
                colour = semantic == "COLOR0" ? value : colour;
            }
            else if (semantic == "FOG0")
            {
                fog = value + ".x";
            }
            else if (semantic.starts_with("COLOR"))
            {
                text += "    " + GetCrossing(semantic) + " = clamp(" + value + ", 0.0, 1.0);\n";
            }
            else if (semantic != "PSIZE0")
            {
                text += "    " + GetCrossing(semantic) + " = " + value + ";\n";
            }
        }
        if (!vertex && colour.empty())
        {
            throw std::runtime_error("the pixel shader writes no COLOR");
        }
        return text +
               (vertex ? "    D3dFinish(gl_Position.w, " + fog + ");\n}\n" : "    D3dFinish(" + colour + ");\n}\n");
    }

    // Names a variable after its semantic, which it also gives, as "TEXCOORD1". The elements of an array follow each
    // other.
    std::string Name(const spirv_cross::Resource& variable, const std::string& prefix, std::set<std::string>& semantics)
    {
        std::string semantic = Glsl.get_decoration_string(variable.id, spv::DecorationUserSemantic);
        std::ranges::transform(semantic, semantic.begin(), [](unsigned char c) { return char(toupper(c)); });
        size_t digits = semantic.find_last_not_of("0123456789") + 1;
        unsigned long index = digits < semantic.size() ? std::stoul(semantic.substr(digits)) : 0;
        semantic.resize(digits);
        semantic = semantic == "SV_POSITION" ? "POSITION" : semantic == "SV_TARGET" ? "COLOR" : semantic;
        while (!semantics.insert(semantic + std::to_string(index)).second)
        {
            ++index;
        }
        semantic += std::to_string(index);
        Glsl.set_name(variable.id, prefix + semantic);
        Glsl.unset_decoration(variable.id, spv::DecorationLocation);
        return semantic;
    }

    static std::string GetAttribute(const std::string& semantic)
    {
        int location = VertexAttributes::GetLocation(semantic);
        if (location < 0)
        {
            throw std::runtime_error("no vertex has an element " + semantic);
        }
        return "D3dAttribute" + std::to_string(location);
    }

    static std::string GetCrossing(const std::string& semantic)
    {
        if (!Joint::Crosses(semantic))
        {
            throw std::runtime_error("nothing of the semantic " + semantic + " goes from vertices to pixels");
        }
        return "D3dCross_" + semantic;
    }

    // A value of the frame, four floats, as the variable wants it.
    std::string Convert(const spirv_cross::Resource& variable, const std::string& value)
    {
        const auto& type = Glsl.get_type(variable.type_id);
        bool whole = type.basetype == spirv_cross::SPIRType::Int;
        if ((!whole && type.basetype != spirv_cross::SPIRType::Float) || type.columns > 1 || !type.array.empty())
        {
            throw std::runtime_error("'" + variable.name + "' has a type that no vertex or pixel carries");
        }
        std::string name =
            type.vecsize > 1 ? (whole ? "ivec" : "vec") + std::to_string(type.vecsize) : (whole ? "int" : "float");
        return name + "(" + value + "." + std::string("xyzw").substr(0, type.vecsize) + ")";
    }

    static std::string Widen(const std::string& value, uint32_t size)
    {
        static constexpr const char* Rest[] = {"", ", 0.0, 0.0, 1.0)", ", 0.0, 1.0)", ", 1.0)", ")"};
        return "vec4(" + value + Rest[size];
    }

    // The variables of the stage become plain ones, and its main a function of another name.
    static std::string MakeGlobals(const std::string& text)
    {
        std::string result;
        for (size_t begin = text.find('\n') + 1; begin < text.size();) // the frame has the version line
        {
            size_t end = std::min(text.find('\n', begin), text.size() - 1) + 1;
            std::string_view line(text.data() + begin, end - begin);
            for (std::string_view qualifier : {"flat ", "in ", "out "})
            {
                line.remove_prefix(line.starts_with(qualifier) ? qualifier.size() : 0);
            }
            result += line == "void main()\n" ? "void D3dGameMain()\n" : line;
            begin = end;
        }
        return result;
    }

    spirv_cross::CompilerGLSL Glsl;
    ShaderCode Code;
};
}

TranslatedShader TranslateShader(const std::string& source, const std::string& file, const std::string& entry,
                                 ShaderStage stage)
{
    std::string place;
    try
    {
        std::vector<uint32_t> words = CompileToSpirv(source, file, entry, stage);
        place = file + ": function '" + entry + "': ";
        return {Translation(std::move(words), stage).Run(), {}};
    }
    catch (const std::exception& error)
    {
        std::string message = place + error.what();
        message.resize(message.find_last_not_of('\n') + 1);
        return {std::nullopt, message};
    }
}
