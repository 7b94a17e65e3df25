/*
 * Takes a function of an HLSL file the whole way to checked GLSL. The source text is read and
 * rewritten once; then TranslateText compiles the function to SPIR-V, lets Translation turn that
 * into GLSL and has the result parsed inside its frame. Translation gives the inputs and outputs
 * names made from their semantics and writes a new main, which copies values in, calls the old
 * main and copies values out. PrepareTranslator has to come first, as it starts up the compiler
 * library.
 */
#include "platform/d3d9/compiler/ShaderTranslator.h"

#include "Lib_Base/Inc/Strings.h"
#include "platform/d3d9/compiler/EffectText.h"
#include "platform/d3d9/compiler/ShaderConstants.h"
#include "platform/d3d9/compiler/SpirvCompiler.h"
#include "platform/d3d9/Joint.h"
#include "platform/d3d9/VertexAttributes.h"

#include <algorithm>
#include <glslang/Public/ShaderLang.h>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

namespace
{
// Where GLSL leaves a result open, Direct3D 9 does not: roots, logarithms and powers take a number without its sign,
// and a vector without a length keeps none.
constexpr std::string_view NumberRules = R"(
#define D3D_FUNCTIONS(T) \
    T D3dRoot(T x) { return min(inversesqrt(abs(x)), T(1e38)); } \
    T D3dLog(T x) { return max(log2(abs(x)), T(-1e38)); } \
    T D3dPower(T x, T y) { return exp2(y * D3dLog(x)); } \
    T D3dUnit(T v) { return v * D3dRoot(dot(v, v)); }
D3D_FUNCTIONS(float)
D3D_FUNCTIONS(vec2)
D3D_FUNCTIONS(vec3)
D3D_FUNCTIONS(vec4)
#define sqrt(x) sqrt(abs(x))
#define inversesqrt D3dRoot
#define log(x) (D3dLog(x) * 0.693147)
#define log2 D3dLog
#define pow D3dPower
#define normalize D3dUnit
)";

// Turns the SPIR-V of one stage into GLSL that reads and writes the names of the joint.
class Translation
{
public:
    Translation(std::vector<uint32_t> words, ShaderStage stage) : Glsl(std::move(words)) { Code.Stage = stage; }

    // Good for one call, as it moves the result out.
    ShaderCode Run()
    {
        spirv_cross::CompilerGLSL::Options options;
        options.version = 450;
        options.separate_shader_objects = false;
        options.enable_row_major_load_workaround = false;
        // The compiler would otherwise add a line that stretches the depth from the range 0 to w
        // to that of -w to w.
        options.vertex.fixup_clipspace = false;
        Glsl.set_common_options(options);

        // Only what the shader reaches counts from here on. An unused input would otherwise need a
        // source in the frame, and an unused sampler a texture stage.
        auto active = Glsl.get_active_interface_variables();
        auto resources = Glsl.get_shader_resources(active);
        Glsl.set_enabled_interface_variables(std::move(active));
        PlaceConstants(Glsl, resources, Code);
        bool vertex = Code.Stage == ShaderStage::Vertex;
        // Before compile(), as this renames the inputs and outputs and takes off their locations.
        std::string main = vertex ? MakeVertexMain(resources) : MakePixelMain(resources);
        // The rules come first, as macros act only on the text behind them.
        Code.Text = std::string(NumberRules) + MakeGlobals(Glsl.compile()) + main;
        return std::move(Code);
    }

private:
    using Variables = spirv_cross::SmallVector<spirv_cross::Resource>;

    // The new main functions hand the frame's values to the translated shader and back.
    std::string MakeVertexMain(const spirv_cross::ShaderResources& resources)
    {
        std::string text =
            "void main()\n{\n    D3dStart();\n" + ReadInputs(resources.stage_inputs) + "    D3dGameMain();\n";
        std::string fog = "1.0";
        auto outputs = NameOutputs(resources.stage_outputs);
        Glsl.update_active_builtins();
        // The position may also come as the built-in gl_Position, which the translated shader then
        // writes itself, so there is nothing to copy.
        if (!outputs.contains("POSITION0") && !Glsl.has_active_builtin(spv::BuiltInPosition, spv::StorageClassOutput))
        {
            throw std::runtime_error("a vertex shader writes POSITION");
        }
        for (const auto& [semantic, value] : outputs)
        {
            // Fog and point size do not cross as registers: fog goes to D3dFinish, as 1.0 when the
            // shader writes none, and the size is dropped.
            if (semantic == "FOG0")
            {
                fog = value + ".x";
            }
            else if (semantic != "PSIZE0")
            {
                bool colour = semantic.starts_with("COLOR");
                text += "    " + (semantic == "POSITION0" ? "gl_Position" : GetCrossing(semantic)) + " = " +
                        (colour ? "clamp(" + value + ", 0.0, 1.0)" : value) + ";\n";
            }
        }
        return text + "    D3dFinish(gl_Position.w, " + fog + ");\n}\n";
    }

    // Further colours are for further targets, which the device does not have.
    std::string MakePixelMain(const spirv_cross::ShaderResources& resources)
    {
        auto outputs = NameOutputs(resources.stage_outputs);
        if (!outputs.contains("COLOR0"))
        {
            throw std::runtime_error("a pixel shader writes COLOR");
        }
        std::string text = "void main()\n{\n" + ReadInputs(resources.stage_inputs) + "    D3dGameMain();\n";
        for (const auto& [semantic, value] : outputs)
        {
            if (semantic == "DEPTH0")
            {
                text += "    gl_FragDepth = " + value + ".x;\n";
            }
            else if (!semantic.starts_with("COLOR"))
            {
                // Not reached for COLOR1 and higher, which are left out without an error.
                throw std::runtime_error("a pixel shader does not write " + semantic);
            }
        }
        return text + "    D3dFinish(" + outputs["COLOR0"] + ");\n}\n";
    }

    // What one register carries between the stages: up to four numbers, as the translated text calls them.
    struct Register
    {
        std::string Semantic;
        std::vector<std::string> Numbers;
    };

    // Writes one assignment for every number, such as "D3dIn_TEXCOORD0[0] =
    // float(D3dCross_TEXCOORD0[0]);". The set of taken names is its own, as an output may have the
    // same semantic as an input.
    std::string ReadInputs(const Variables& inputs)
    {
        std::string text;
        std::set<std::string> taken;
        for (const auto& input : inputs)
        {
            // GLSL turns no float into an int by itself, so the cast is written out.
            std::string type = GetNumberType(input);
            for (const Register& one : GetRegisters(input, "D3dIn_", taken))
            {
                std::string source = GetSource(one.Semantic);
                for (size_t i = 0; i < one.Numbers.size(); ++i)
                {
                    text += "    " + one.Numbers[i] + " = " + type + "(" + source + "[" + std::to_string(i) + "]);\n";
                }
            }
        }
        return text;
    }

    // The values that the shader writes, with four components, by their semantics.
    std::map<std::string, std::string> NameOutputs(const Variables& outputs)
    {
        // Chosen by how many numbers there are: two give "vec4(a, b, 0.0, 1.0)". Missing ones
        // become 0, but the fourth becomes 1.
        static constexpr const char* Rest[] = {"", ", 0.0, 0.0, 1.0)", ", 0.0, 1.0)", ", 1.0)", ")"};
        std::map<std::string, std::string> values;
        std::set<std::string> taken;
        for (const auto& output : outputs)
        {
            for (const Register& one : GetRegisters(output, "D3dOut_", taken))
            {
                std::string value;
                for (const std::string& number : one.Numbers)
                {
                    value += (value.empty() ? "vec4(" : ", ") + number;
                }
                values[one.Semantic] = value + Rest[one.Numbers.size()];
            }
        }
        return values;
    }

    // A matrix takes one for each of its columns, and an array goes on where an element ends.
    std::vector<Register> GetRegisters(const spirv_cross::Resource& variable, const char* prefix,
                                       std::set<std::string>& taken)
    {
        constexpr uint32_t most = 16;
        const auto& type = Glsl.get_type(variable.type_id);
        const uint32_t elements = type.array.empty() ? 1 : type.array.front();
        // A float4x3 arrives with columns 4 and vecsize 3. It gives three registers, one for each
        // column of the source, with four numbers apiece.
        const uint32_t columns = type.columns > 1 ? type.vecsize : 1; // SPIR-V counts them the other way round
        const uint32_t rows = type.columns > 1 ? type.columns : type.vecsize;
        if (type.array.size() > 1 || elements > most)
        {
            throw std::runtime_error("'" + variable.name + "' has a type that no vertex or pixel carries");
        }
        std::vector<Register> registers;
        for (uint32_t i = 0; i < elements * columns; ++i)
        {
            // Added before front() is asked for, so the first round finds its own semantic there.
            // The later registers share that name, as GLSL has a single variable for them.
            Register& one = registers.emplace_back(Register{TakeSemantic(variable, taken), {}});
            std::string name = prefix + registers.front().Semantic;
            name += type.array.empty() ? "" : "[" + std::to_string(i / columns) + "]";
            for (uint32_t row = 0; row < rows; ++row)
            {
                // In an array of two float4x3, i = 4 is column 1 of element 1, so its numbers are
                // name[1][0][1] to name[1][3][1].
                one.Numbers.push_back(name + (rows > 1 ? "[" + std::to_string(row) + "]" : "") +
                                      (columns > 1 ? "[" + std::to_string(i % columns) + "]" : ""));
            }
        }
        Glsl.set_name(variable.id, prefix + registers.front().Semantic);
        // A location would put "layout(...)" at the head of the line, where MakeGlobals looks for
        // "in" and "out".
        Glsl.unset_decoration(variable.id, spv::DecorationLocation);
        return registers;
    }

    // With its number, as "TEXCOORD0". The next number when that is taken.
    std::string TakeSemantic(const spirv_cross::Resource& variable, std::set<std::string>& taken)
    {
        std::string semantic = Glsl.get_decoration_string(variable.id, spv::DecorationUserSemantic);
        std::ranges::transform(semantic, semantic.begin(), [](unsigned char c) { return char(toupper(c)); });
        // One behind the last sign that is no digit; without such a sign, npos + 1 gives 0. For
        // "COLOR1" it is 5, which leaves COLOR and 1.
        size_t digits = semantic.find_last_not_of("0123456789") + 1;
        int number = ToInt(std::string_view(semantic).substr(digits));
        semantic.resize(digits);
        // With COLOR1 taken, a second COLOR1 becomes COLOR2.
        while (!taken.insert(semantic + std::to_string(number)).second)
        {
            ++number;
        }
        return semantic + std::to_string(number);
    }

    std::string GetNumberType(const spirv_cross::Resource& variable)
    {
        switch (Glsl.get_type(variable.type_id).basetype)
        {
        case spirv_cross::SPIRType::Float: return "float";
        case spirv_cross::SPIRType::Int: return "int";
        case spirv_cross::SPIRType::UInt: return "uint";
        default: throw std::runtime_error("'" + variable.name + "' has a type that no vertex or pixel carries");
        }
    }

    // What the frame has for an input. Structures often hold what only another stage uses.
    std::string GetSource(const std::string& semantic) const
    {
        bool vertex = Code.Stage == ShaderStage::Vertex;
        // Asked first, so that the zeros below serve only an input that no vertex attribute feeds.
        if (vertex && VertexAttributes::GetLocation(semantic) >= 0)
        {
            return "D3dVertex_" + semantic;
        }
        if (semantic == "POSITION0" || semantic == "FOG0" || semantic == "PSIZE0")
        {
            return "vec4(0.0)";
        }
        return vertex ? throw std::runtime_error("no vertex has an element " + semantic) : GetCrossing(semantic);
    }

    // Used from both sides, so the vertex stage writes exactly the names that the pixel stage
    // reads.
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
            // The order matters, as "flat in int x;" has to lose both words, one after the other.
            // Lines within functions are indented and so keep theirs. The inputs must become plain
            // because GLSL allows no assignment to an "in" variable.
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

ShaderCode TranslateText(const std::string& text, const std::string& file, const std::string& entry, ShaderStage stage)
{
    // Outside the try block, as its messages name the file already.
    SpirvStage spirv = CompileToSpirv(text, file, entry, stage);
    try
    {
        ShaderCode code = Translation(std::move(spirv.Words), stage).Run();
        // Checked here so that a function that GLSL refuses counts as one that does not fit, and
        // TranslateShader goes on to the next.
        CheckGlsl(code);
        for (D3DXCONSTANT_DESC& constant : code.Constants)
        {
            constant.DefaultValue = spirv.FirstValues[constant.Name];
        }
        return code;
    }
    catch (const std::exception& error)
    {
        throw std::runtime_error(file + ": function '" + entry + "': " + error.what());
    }
}
}

ShaderCode TranslateShader(const std::string& file, const std::string& entry, ShaderStage stage)
{
    const std::string text = TranslateEffects(ReadShaderFile(file));
    // The shaders of both stages may have the same name. The first one that fits is taken.
    for (size_t number = 0;; ++number)
    {
        try
        {
            return TranslateText(*ChooseFunction(text, entry, number), file, entry, stage);
        }
        catch (const std::exception&)
        {
            // With a vertex and a pixel function both called "main", number 0 may fail and number
            // 1 succeed, and then no error is seen. When none fits, the error of the last one
            // leaves.
            if (!ChooseFunction(text, entry, number + 1))
            {
                throw;
            }
        }
    }
}

void PrepareTranslator()
{
    // The library must be started before a TShader exists. The tiny shader then runs through
    // everything from CompileToSpirv to CheckGlsl, so that the first real one does not have to
    // wait for the tables.
    glslang::InitializeProcess();
    TranslateText("float4 main() : COLOR { return 0; }", "start", "main", ShaderStage::Pixel);
}
