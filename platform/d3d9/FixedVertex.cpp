/*
 * Writes the GLSL vertex stage for draws without a vertex shader by joining fixed pieces of text
 * with lines chosen from the program key. Vertices already in pixels get one main function and all
 * others another, with lighting added only when the key asks for it. Both mains are left open, and
 * the colours, the coordinates and the closing call of D3dFinish are appended inside them. The
 * appended lines use the variables that the main before them declares.
 */
#include "platform/d3d9/FixedVertex.h"

namespace
{
// The inverse transpose keeps normals upright on their surface when the world matrix scales its
// axes unequally. SphereMap puts a reflection straight back at the camera in the middle: (0, 0,
// -1) gives a size of 2 * 2 = 4 and the coordinate (0.5, 0.5).
constexpr std::string_view Helpers = R"(
layout(std140, binding = D3D_TEXTURE_BINDING) uniform D3dTextureBlock
{
    mat4 Transforms[8];
} D3dTextures;

vec3 Normal()
{
    return transpose(inverse(mat3(D3dDraw.WorldView))) * D3dVertex_NORMAL0.xyz;
}

vec4 SphereMap(vec3 reflection)
{
    float size = 2.0 * length(reflection - vec3(0.0, 0.0, 1.0));
    return vec4(reflection.xy / size + 0.5, 0.0, 1.0);
}
)";

constexpr std::string_view LightText = R"(
struct Light
{
    vec4 Diffuse;
    vec4 Position;
    vec4 Direction;
    vec4 Attenuation;
    vec4 Cone;
};

layout(std140, binding = D3D_LIGHT_BINDING) uniform D3dLightBlock
{
    vec4 Ambient;
    vec4 MaterialDiffuse;
    vec4 MaterialAmbient;
    vec4 MaterialEmissive;
    Light Lights[8];
    uint Count;
} D3dLights;

vec3 Shine(Light light, vec3 place, vec3 normal)
{
    if (light.Position.w == 0.0)
    {
        return light.Diffuse.rgb * max(dot(normal, -light.Direction.xyz), 0.0);
    }
    vec3 way = light.Position.xyz - place;
    float far = length(way);
    if (far > light.Direction.w || far == 0.0)
    {
        return vec3(0.0);
    }
    way /= far;
    float weakening = dot(light.Attenuation.xyz, vec3(1.0, far, far * far));
    float inside = dot(-way, light.Direction.xyz);
    float cone = inside >= light.Cone.x ? 1.0
               : inside <= light.Cone.y ? 0.0
               : pow((inside - light.Cone.y) / (light.Cone.x - light.Cone.y), light.Attenuation.w);
    return light.Diffuse.rgb * (max(dot(normal, way), 0.0) * cone / max(weakening, 1e-6));
}

vec4 Illuminate(vec3 place, vec3 normal, vec4 diffuse, vec4 ambient, vec4 emissive)
{
    vec3 sum = vec3(0.0);
    for (uint i = 0u; i < D3dLights.Count; ++i)
    {
        sum += Shine(D3dLights.Lights[i], place, normal);
    }
    return vec4(sum * diffuse.rgb + D3dLights.Ambient.rgb * ambient.rgb + emissive.rgb, diffuse.a);
}
)";

// Turns pixels back into clip space. In a viewport of 800 x 600 at the origin, the point (400,
// 150) gives the parts 0.5 and 0.25 and so lands at (0, 0.5). The vertex brings 1 / w; multiplying
// by w cancels OpenGL's own division but keeps textures in perspective.
constexpr std::string_view TransformedMain = R"(
void main()
{
    D3dStart();
    vec4 place = D3dVertex_POSITION0;
    float w = place.w == 0.0 ? 1.0 : 1.0 / place.w;
    vec2 part = (place.xy - D3dDraw.Viewport.xy) / D3dDraw.Viewport.zw;
    gl_Position = vec4(part.x * 2.0 - 1.0, 1.0 - part.y * 2.0, place.z, 1.0) * w;
    D3dCross_COLOR0 = D3dVertex_COLOR0;
    D3dCross_COLOR1 = D3dVertex_COLOR1;
)";

// The matrices arrive with Direct3D's rows as columns, so the vector stands on the right.
constexpr std::string_view Main = R"(
void main()
{
    D3dStart();
    vec4 camera = D3dDraw.WorldView * vec4(D3dVertex_POSITION0.xyz, 1.0);
    gl_Position = D3dDraw.Projection * camera;
)";

std::string GetColourSource(uint8_t source, std::string_view material)
{
    switch (source)
    {
    // Direct3D counts these two colours from 1, the attributes from 0.
    case D3DMCS_COLOR1: return "D3dVertex_COLOR0";
    case D3DMCS_COLOR2: return "D3dVertex_COLOR1";
    default: return "D3dLights." + std::string(material);
    }
}

std::string MakeColours(const ProgramKey& key)
{
    if (!key.Lighting)
    {
        return "    D3dCross_COLOR0 = D3dVertex_COLOR0;\n    D3dCross_COLOR1 = D3dVertex_COLOR1;\n";
    }
    // Several lights can add up to more than 1, hence the clamp. This text needs LightText before
    // it.
    return "    D3dCross_COLOR0 = clamp(Illuminate(camera.xyz, Normal(), " +
           GetColourSource(key.DiffuseSource, "MaterialDiffuse") + ", " +
           GetColourSource(key.AmbientSource, "MaterialAmbient") + ", " +
           GetColourSource(key.EmissiveSource, "MaterialEmissive") + "), 0.0, 1.0);\n";
}

// Vertices in pixels are never transformed.
bool IsTransformed(const ProgramKey& key, const TextureStageKey& stage)
{
    return stage.TransformCount && !key.PositionT;
}

// A coordinate of the vertex. With a transform, the component behind the last one is 1, so that a shift stands in that
// row of the matrix.
std::string GetVertexCoordinate(const ProgramKey& key, const TextureStageKey& stage)
{
    // A set that the key has no size for reads no attribute at all.
    if (stage.CoordinateSet >= key.CoordinateSizes.size())
    {
        return "vec4(0.0)";
    }
    std::string attribute = "D3dVertex_TEXCOORD" + std::to_string(stage.CoordinateSet);
    if (!IsTransformed(key, stage))
    {
        return attribute;
    }
    switch (key.CoordinateSizes[stage.CoordinateSet])
    {
    case 1: return "vec4(" + attribute + ".x, 1.0, 0.0, 0.0)";
    // With a third row of (0.1, 0) in an otherwise plain matrix, (0.25, 0.5) becomes (0.35, 0.5).
    case 2: return "vec4(" + attribute + ".xy, 1.0, 0.0)";
    default: return attribute;
    }
}

std::string GetCoordinate(const ProgramKey& key, const TextureStageKey& stage)
{
    // Text for generated coordinates would name camera, which TransformedMain doesn't declare.
    if (key.PositionT)
    {
        return GetVertexCoordinate(key, stage);
    }
    // Generation holds the upper half of the Direct3D value, so 2 becomes 0x20000, the position in
    // camera space.
    switch (stage.Generation << 16)
    {
    case D3DTSS_TCI_CAMERASPACENORMAL: return "vec4(Normal(), 1.0)";
    case D3DTSS_TCI_CAMERASPACEPOSITION: return "vec4(camera.xyz, 1.0)";
    case D3DTSS_TCI_CAMERASPACEREFLECTIONVECTOR: return "vec4(reflect(normalize(camera.xyz), Normal()), 1.0)";
    case D3DTSS_TCI_SPHEREMAP: return "SphereMap(reflect(normalize(camera.xyz), Normal()))";
    default: return GetVertexCoordinate(key, stage);
    }
}

std::string MakeCoordinates(const ProgramKey& key)
{
    std::string text;
    for (size_t i = 0; i < key.Stages.size(); ++i)
    {
        std::string number = std::to_string(i);
        // The matrix goes by the stage and the attribute by its CoordinateSet, so two stages can
        // move the same coordinates differently.
        text += "    D3dCross_TEXCOORD" + number + " = " +
                (IsTransformed(key, key.Stages[i]) ? "D3dTextures.Transforms[" + number + "] * " : std::string()) +
                GetCoordinate(key, key.Stages[i]) + ";\n";
    }
    return text;
}
}

std::string MakeFixedVertexStage(const ProgramKey& key)
{
    std::string text(Helpers);
    if (key.PositionT)
    {
        text += TransformedMain;
        // Vertices on the screen have no distance for vertex fog.
        return text + MakeCoordinates(key) + "    D3dFinish(w, 1.0);\n}\n";
    }
    // GLSL needs functions declared before their use, so this comes ahead of Main.
    if (key.Lighting)
    {
        text += LightText;
    }
    text += Main;
    return text + MakeColours(key) + MakeCoordinates(key) + "    D3dFinish(camera.z, D3dFogFactor(camera.z));\n}\n";
}
