// The ground and where it lies in the shadow map.

float4x4 gViewProjMatrix;
float4x4 gLightViewProjMatrix;
float3 gViewPosition;
float gFogBeginEnd; // where fog begins, plus a thousandth of where it ends

struct Vertex
{
    float3 Position : POSITION; // in the world
    float4 Colour : COLOR0;
    float2 Layer0 : TEXCOORD0;
    float2 Layer1 : TEXCOORD1;
    float2 Layer2 : TEXCOORD2;
    float2 Layer3 : TEXCOORD3;
};

struct Output
{
    float4 Position : POSITION;
    float4 Colour : COLOR0;
    float2 Layer0 : TEXCOORD0;
    float2 Layer1 : TEXCOORD1;
    float2 Layer2 : TEXCOORD2;
    float2 Layer3 : TEXCOORD3;
    float3 InLight : TEXCOORD4;
    float Fog : FOG; // 0 hides the ground
};

float GetFog(float distance)
{
    float begin = floor(gFogBeginEnd);
    float end = (gFogBeginEnd - begin) * 1000;
    return end > begin ? saturate((end - distance) / (end - begin)) : 1;
}

Output main(Vertex vertex)
{
    float4 position = float4(vertex.Position, 1);
    Output output;
    output.Position = mul(position, gViewProjMatrix);
    output.Colour = vertex.Colour;
    output.Layer0 = vertex.Layer0;
    output.Layer1 = vertex.Layer1;
    output.Layer2 = vertex.Layer2;
    output.Layer3 = vertex.Layer3;
    output.InLight = mul(position, gLightViewProjMatrix).xyz;
    output.Fog = GetFog(length(vertex.Position - gViewPosition));
    return output;
}
