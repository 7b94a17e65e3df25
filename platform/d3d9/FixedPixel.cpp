/*
 * Writes the GLSL main function that stands in for a pixel shader, from the texture stages in the
 * program key. The colour starts as the diffuse one and passes through the stages in order, each
 * reading current and writing next, which then becomes current. The surrounding text must declare
 * D3dDraw, the D3dCross names and D3dFinish.
 */
#include "platform/d3d9/FixedPixel.h"

namespace
{
// By D3DTEXTUREOP, of the arguments a and b; the same text serves colours and alpha.
constexpr std::string_view Operations[] = {"",
                                           "a",
                                           "b",
                                           "a * b",
                                           "a * b * 2.0",
                                           "a * b * 4.0",
                                           "a + b",
                                           "a + b - 0.5",
                                           "a + b - a * b",
                                           "a - b",
                                           "mix(b, a, diffuse.a)",
                                           "mix(b, a, texel.a)",
                                           "mix(b, a, current.a)",
                                           "mix(b, a, D3dDraw.TextureFactor.a)",
                                           "4.0 * dot(a - 0.5, b - 0.5)"};

std::string GetArgument(uint8_t argument)
{
    switch (argument)
    {
    case D3DTA_DIFFUSE: return "diffuse";
    case D3DTA_TEXTURE: return "texel";
    case D3DTA_TFACTOR: return "D3dDraw.TextureFactor";
    // Other arguments also read the result of the stage before, which in stage 0 is the diffuse
    // colour.
    default: return "current";
    }
}

// The coordinate of a stage, divided by its last component when it is projected.
std::string GetCoordinate(const std::string& number, const TextureStageKey& stage)
{
    std::string coordinate = "D3dCross_TEXCOORD" + number;
    if (!stage.Projected)
    {
        return coordinate + ".xy";
    }
    // A count of 2, 3 or 4 picks y, z or w as the divisor, so a count of 3 gives xy / z. Without
    // such a count it is w.
    bool hasCount = stage.TransformCount >= D3DTTFF_COUNT2 && stage.TransformCount <= D3DTTFF_COUNT4;
    return coordinate + ".xy / " + coordinate + "." + "yzw"[hasCount ? stage.TransformCount - D3DTTFF_COUNT2 : 2];
}

std::string MakeOperation(std::string_view type, std::string_view channels, uint8_t operation, uint8_t argument1,
                          uint8_t argument2)
{
    // No text means that next keeps the channels it was given from current.
    if (operation == D3DTOP_DISABLE || operation >= std::size(Operations))
    {
        return {};
    }
    std::string name(type);
    std::string part(channels);
    // The braces let colour and alpha each declare their own a and b. The type around the
    // operation spreads the single number of a dot product over three channels. Clamping comes in
    // each stage, so 0.8 + 0.7 goes on as 1.0.
    return "    {\n        " + name + " a = " + GetArgument(argument1) + part + ";\n        " + name +
           " b = " + GetArgument(argument2) + part + ";\n        next" + part + " = clamp(" + name + "(" +
           std::string(Operations[operation]) + "), 0.0, 1.0);\n    }\n";
}

std::string MakeStage(size_t index, const TextureStageKey& stage)
{
    std::string number = std::to_string(index);
    std::string text =
        "    texel = texture(D3dStage" + number + ", " + GetCoordinate(number, stage) + ");\n" +
        "    next = current;\n" +
        MakeOperation("vec3", ".rgb", stage.ColourOperation, stage.ColourArgument1, stage.ColourArgument2);
    // The dot product is the one operation that writes all four channels.
    text += stage.ColourOperation == D3DTOP_DOTPRODUCT3
                ? "    next.a = next.r;\n"
                : MakeOperation("float", ".a", stage.AlphaOperation, stage.AlphaArgument1, stage.AlphaArgument2);
    return text + "    current = next;\n";
}
}

std::string MakeFixedPixelStage(const ProgramKey& key)
{
    std::string samplers;
    std::string chain;
    // The first stage with its colour operation disabled ends the chain, even if later ones are
    // set. The binding is the stage's number, the same unit that Device::SendTextures binds.
    for (size_t i = 0; i < key.Stages.size() && key.Stages[i].ColourOperation != D3DTOP_DISABLE; ++i)
    {
        std::string number = std::to_string(i);
        samplers += "layout(binding = " + number + ") uniform sampler2D D3dStage" + number + ";\n";
        chain += MakeStage(i, key.Stages[i]);
    }
    return samplers + "void main()\n{\n    vec4 diffuse = D3dCross_COLOR0;\n    vec4 current = diffuse;\n" +
           "    vec4 texel;\n    vec4 next;\n" + chain + "    D3dFinish(current);\n}\n";
}
