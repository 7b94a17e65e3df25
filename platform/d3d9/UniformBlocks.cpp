#include "platform/d3d9/UniformBlocks.h"

#include <algorithm>
#include <cmath>

namespace
{
// `w` is 1 for a place and 0 for a direction.
Float4 Transform(const D3DVECTOR& v, float w, const D3DMATRIX& matrix)
{
    Float4 result;
    for (int i = 0; i < 4; ++i)
    {
        result[i] = v.x * matrix.m[0][i] + v.y * matrix.m[1][i] + v.z * matrix.m[2][i] + w * matrix.m[3][i];
    }
    return result;
}

Float4 GetDirection(const D3DLIGHT9& light, const D3DMATRIX& view)
{
    Float4 direction = Transform(light.Direction, 0, view);
    float length = std::hypot(direction[0], direction[1], direction[2]);
    for (int i = 0; i < 3 && length > 0; ++i)
    {
        direction[i] /= length;
    }
    direction[3] = light.Range;
    return direction;
}

LightBlock::Light Convert(const D3DLIGHT9& light, const D3DMATRIX& view)
{
    bool spot = light.Type == D3DLIGHT_SPOT;
    LightBlock::Light result;
    result.Diffuse = light.Diffuse;
    result.Position = Transform(light.Position, 1, view);
    result.Position[3] = light.Type == D3DLIGHT_DIRECTIONAL ? 0.0f : 1.0f;
    result.Direction = GetDirection(light, view);
    result.Attenuation = {light.Attenuation0, light.Attenuation1, light.Attenuation2, light.Falloff};
    // Every point lies within the cone of a light that is no spot.
    result.Cone = {spot ? std::cos(light.Theta / 2) : -2.0f, spot ? std::cos(light.Phi / 2) : -3.0f, 0, 0};
    return result;
}
}

void DrawBlock::SetViewport(const D3DVIEWPORT9& viewport)
{
    float width = float(std::max(viewport.Width, 1)); // an empty one shows nothing anyway
    float height = float(std::max(viewport.Height, 1));
    Viewport = {float(viewport.X), float(viewport.Y), width, height};
    // Half a pixel to the right and down, less a trace: edges that run through pixel centres then fall to the side
    // where Direct3D has them, whatever the driver does with a tie.
    constexpr float shift = 1 - 2.0f / 128;
    PixelShift = {shift / width, -shift / height, 0, 0};
}

void DrawBlock::SetFogRange(float start, float end)
{
    FogEnd = end;
    // Without a range everything from there on lies in the fog.
    FogScale = start == end ? 1e30f : 1 / (end - start);
}

void LightBlock::Set(const D3DMATERIAL9& material, D3DCOLOR ambient,
                     const std::array<const D3DLIGHT9*, LightCount>& lights, const D3DMATRIX& view)
{
    Ambient = ToFloats(ambient);
    MaterialDiffuse = material.Diffuse;
    MaterialAmbient = material.Ambient;
    MaterialEmissive = material.Emissive;
    Count = 0;
    for (const D3DLIGHT9* light : lights)
    {
        if (light)
        {
            Lights[Count++] = Convert(*light, view);
        }
    }
}
