// Four layers, each over the one before, in the light that the map has painted on the ground, and the shadows of what
// stands there.

sampler2D Layer0 : register(s0);
sampler2D Layer1 : register(s1);
sampler2D Layer2 : register(s2);
sampler2D Layer3 : register(s3);
sampler2D ShadowMap : register(s4); // how far the light reaches

float gTextureDim; // texels along each side of the shadow map

struct Input
{
    float4 Colour : COLOR0;
    float2 Layer0 : TEXCOORD0;
    float2 Layer1 : TEXCOORD1;
    float2 Layer2 : TEXCOORD2;
    float2 Layer3 : TEXCOORD3;
    float3 InLight : TEXCOORD4;
};

float3 Cover(float3 below, float4 layer)
{
    return lerp(below, layer.rgb, layer.a);
}

// 1 where the light passes the texel.
float Reaches(float2 texel, float depth)
{
    return depth <= tex2D(ShadowMap, (texel + 0.5) / gTextureDim).r + 0.0005 ? 1 : 0;
}

// Soft at its edges: from the four texels around the place.
float GetLight(float3 inLight)
{
    if (any(abs(inLight.xy) > 1))
    {
        return 1;
    }
    float2 place = (inLight.xy * float2(0.5, -0.5) + 0.5) * gTextureDim; // texels are drawn around whole numbers
    float2 texel = floor(place);
    float2 part = place - texel;
    float top = lerp(Reaches(texel, inLight.z), Reaches(texel + float2(1, 0), inLight.z), part.x);
    float bottom = lerp(Reaches(texel + float2(0, 1), inLight.z), Reaches(texel + 1, inLight.z), part.x);
    return lerp(0.5, 1, lerp(top, bottom, part.y));
}

float4 main(Input input) : COLOR
{
    float3 colour = tex2D(Layer0, input.Layer0).rgb;
    colour = Cover(colour, tex2D(Layer1, input.Layer1));
    colour = Cover(colour, tex2D(Layer2, input.Layer2));
    colour = Cover(colour, tex2D(Layer3, input.Layer3));
    return float4(colour * input.Colour.rgb * GetLight(input.InLight), 1);
}
