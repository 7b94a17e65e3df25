/*
 * Builds the shader's bytes at the first call and keeps them for later ones. The stage sums each
 * vertex over four weighted bones, moves it by the world rows and then by the view rows, and works
 * out colour, texture coordinates and fog. One number holds both fog distances: 20.05 begins at 20
 * and ends at about 50, so a distance of 35 gives 0.5.
 */
#include "engine/scene/animation/PlainSkinShader.h"

#include "engine/scene/animation/qzSkeleton.h"
#include "engine/scene/animation/SMShaderConstListener.h"
#include "platform/d3d9/ShaderCode.h"
#include "platform/d3d9/UniformBlocks.h"

#include <string>

namespace QZ3D
{
namespace
{
constexpr uint32_t FirstBone = SMShaderConstListener::FirstBone;
// With 81 bones this is 12 + 3 * 81 = 255; the stage limits a bone to COUNT - 3, here 252, so that
// its three rows stay inside.
constexpr uint32_t RegisterCount = FirstBone + 3 * MaxBones;

// As the device's joint has it.
constexpr char Stage[] = R"(
layout(std140, binding = BINDING) uniform D3dVertexConstants
{
    vec4 mData[COUNT];
};

vec3 Move(vec4 place, int row)
{
    return vec3(dot(mData[row], place), dot(mData[row + 1], place), dot(mData[row + 2], place));
}

void main()
{
    D3dStart();
    vec3 posed = vec3(0.0);
    for (int i = 0; i < 4; ++i)
    {
        int bone = FIRST_BONE + 3 * int(D3dVertex_BLENDINDICES0[i] * 255.0 + 0.5);
        posed += D3dVertex_BLENDWEIGHT0[i] * Move(vec4(D3dVertex_POSITION0.xyz, 1.0), min(bone, COUNT - 3));
    }
    vec4 inWorld = vec4(Move(vec4(posed, 1.0), 0), 1.0);
    gl_Position = vec4(Move(inWorld, 4), dot(mData[7], inWorld));
    D3dCross_COLOR0 = clamp(D3dVertex_COLOR0 * mData[11], 0.0, 1.0);
    D3dCross_TEXCOORD0.xy = Move(vec4(D3dVertex_TEXCOORD0.xy, 1.0, 0.0), 8).xy;

    float fogBegin = floor(mData[10].w);
    float fogEnd = (mData[10].w - fogBegin) * 1000.0;
    float distance = length(inWorld.xyz - mData[10].xyz);
    D3dFinish(gl_Position.w, fogEnd > fogBegin ? (fogEnd - distance) / (fogEnd - fogBegin) : 1.0);
}
)";
}

const std::vector<std::byte>& GetPlainSkinShader()
{
    static const std::vector<std::byte> code = []
    {
        auto define = [](const char* name, uint32_t value)
        { return "#define " + std::string(name) + " " + std::to_string(value) + "\n"; };
        ShaderCode shader;
        // The defines stand before the stage, whose text uses their names. COUNT must agree with
        // the table of constants below.
        shader.Text = define("BINDING", VertexConstantBinding) + define("COUNT", RegisterCount) +
                      define("FIRST_BONE", FirstBone) + Stage;
        shader.Constants = {{"mData", 0, RegisterCount, D3DXPC_VECTOR, D3DXPT_FLOAT, 1, 4, RegisterCount, {}}};
        shader.ConstantBytes = RegisterCount * RegisterBytes;
        return shader.Write();
    }();
    return code;
}
}
