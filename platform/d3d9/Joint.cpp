/*
 * Builds the whole GLSL text of a stage by putting shared text before the stage's own. Defines
 * come first, then the draw block, the crossing variables and a D3dFinish for that stage. The fog
 * and alpha choices of the key enter as defines, so keys that agree on them and on the stage's
 * text give equal results, which lets the program cache compile such a text once.
 */
#include "platform/d3d9/Joint.h"

#include "platform/d3d9/UniformBlocks.h"
#include "platform/d3d9/VertexAttributes.h"

#include <algorithm>

namespace
{
constexpr std::string_view CrossingSemantics[] = {"COLOR0",    "COLOR1",    "TEXCOORD0", "TEXCOORD1", "TEXCOORD2",
                                                  "TEXCOORD3", "TEXCOORD4", "TEXCOORD5", "TEXCOORD6", "TEXCOORD7"};

// By std140 the matrices lie at 0 and 64, the four vectors from 128 to 191 and the floats at 192,
// 196 and 200; the buffer behind the block must agree. The fog factor falls with distance: an end
// of 100 and a scale of 0.02 give 0.5 at depth 75.
constexpr std::string_view DrawBlockText = R"(
layout(std140, binding = D3D_DRAW_BINDING) uniform D3dDrawBlock
{
    mat4 WorldView;
    mat4 Projection;
    vec4 Viewport;
    vec4 PixelShift;
    vec4 FogColour;
    vec4 TextureFactor;
    float FogEnd;
    float FogScale;
    float AlphaReference;
} D3dDraw;

float D3dFogFactor(float depth)
{
    return clamp((D3dDraw.FogEnd - depth) * D3dDraw.FogScale, 0.0, 1.0);
}
)";

// The shift is multiplied by w because the division by w comes later: a shift of 0.25 at w 4 adds
// 1, which ends as 0.25 again.
constexpr std::string_view VertexFrame = R"(
out float D3dCross_Fog;

void D3dFinish(float depth, float fog)
{
#if D3D_FOG == D3D_FOG_VERTEX
    D3dCross_Fog = clamp(fog, 0.0, 1.0);
#elif D3D_FOG == D3D_FOG_TABLE
    D3dCross_Fog = depth;
#endif
    gl_Position.xy += D3dDraw.PixelShift.xy * gl_Position.w;
}
)";

// Colours are clamped before the mix, so that an overbright one cannot outshine the fog. Alpha is
// tested in whole steps from 0 to 255, so 0.5 becomes 128 and equality can hold exactly; the
// reference needs the same scale.
constexpr std::string_view PixelFrame = R"(
in float D3dCross_Fog;
layout(location = 0) out vec4 D3dTarget;

void D3dFinish(vec4 colour)
{
#if D3D_FOG == D3D_FOG_VERTEX
    colour.rgb = mix(D3dDraw.FogColour.rgb, clamp(colour.rgb, 0.0, 1.0), D3dCross_Fog);
#elif D3D_FOG == D3D_FOG_TABLE
    colour.rgb = mix(D3dDraw.FogColour.rgb, clamp(colour.rgb, 0.0, 1.0), D3dFogFactor(D3dCross_Fog));
#endif
#ifdef D3D_ALPHA_PASSES
    float alpha = floor(clamp(colour.a, 0.0, 1.0) * 255.0 + 0.5);
    if (!(D3D_ALPHA_PASSES))
    {
        discard;
    }
#endif
    D3dTarget = colour;
}
)";

// By D3DCMPFUNC
constexpr std::string_view AlphaTests[] = {"false",
                                           "alpha < D3dDraw.AlphaReference",
                                           "alpha == D3dDraw.AlphaReference",
                                           "alpha <= D3dDraw.AlphaReference",
                                           "alpha > D3dDraw.AlphaReference",
                                           "alpha != D3dDraw.AlphaReference",
                                           "alpha >= D3dDraw.AlphaReference"};

std::string Define(std::string_view name, std::string_view value)
{
    return "#define " + std::string(name) + " " + std::string(value) + "\n";
}

std::string Start(const ProgramKey& key)
{
    // GLSL wants the version before all else. The fog kinds go in as numbers because the
    // preprocessor knows no enums.
    return "#version 450\n" + Define("D3D_DRAW_BINDING", std::to_string(DrawBinding)) +
           Define("D3D_TEXTURE_BINDING", std::to_string(TextureBinding)) +
           Define("D3D_LIGHT_BINDING", std::to_string(LightBinding)) +
           Define("D3D_FOG_VERTEX", std::to_string(int(FogKind::Vertex))) +
           Define("D3D_FOG_TABLE", std::to_string(int(FogKind::Table))) +
           Define("D3D_FOG", std::to_string(int(key.Fog)));
}

std::string DeclareCrossing(std::string_view direction)
{
    std::string text;
    for (std::string_view semantic : CrossingSemantics)
    {
        text += std::string(direction) + " vec4 D3dCross_" + std::string(semantic) + ";\n";
    }
    return text;
}

// What a vertex shader does not write arrives as white or zero.
std::string StartFunction()
{
    std::string text = "void D3dStart()\n{\n";
    for (std::string_view semantic : CrossingSemantics)
    {
        // An output left unwritten would be undefined. Only the first colour becomes vec4(1.0);
        // COLOR1 and the coordinates become vec4(0.0).
        text += "    D3dCross_" + std::string(semantic) + " = vec4(" + (semantic == "COLOR0" ? "1.0" : "0.0") + ");\n";
    }
    return text + "}\n";
}

std::string DeclareAttributes()
{
    std::string text;
    for (int i = 0; i < VertexAttributes::Count; ++i)
    {
        text += "layout(location = " + std::to_string(i) + ") in vec4 D3dVertex_" +
                std::string(VertexAttributes::GetSemantic(i)) + ";\n";
    }
    return text;
}
}

bool Joint::Crosses(std::string_view semantic)
{
    return std::ranges::find(CrossingSemantics, semantic) != std::end(CrossingSemantics);
}

std::string Joint::FrameVertexStage(std::string_view text, const ProgramKey& key)
{
    std::string result = Start(key);
    result += DrawBlockText;
    result += DeclareAttributes();
    result += DeclareCrossing("out");
    result += StartFunction();
    result += VertexFrame;
    result += text;
    return result;
}

std::string Joint::FramePixelStage(std::string_view text, const ProgramKey& key)
{
    std::string result = Start(key);
    if (key.AlphaFunction < std::size(AlphaTests))
    {
        // Must stand before the pixel frame, whose #ifdef leaves out the test without it.
        result += Define("D3D_ALPHA_PASSES", AlphaTests[key.AlphaFunction]);
    }
    result += DrawBlockText;
    result += DeclareCrossing("in");
    result += PixelFrame;
    result += text;
    return result;
}
