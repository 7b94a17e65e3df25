// Four layers, each over the one before, in the light that the map has painted on the ground.

sampler2D Layer0 : register(s0);
sampler2D Layer1 : register(s1);
sampler2D Layer2 : register(s2);
sampler2D Layer3 : register(s3);

struct Input
{
    float4 Colour : COLOR0;
    float2 Layer0 : TEXCOORD0;
    float2 Layer1 : TEXCOORD1;
    float2 Layer2 : TEXCOORD2;
    float2 Layer3 : TEXCOORD3;
};

float3 Cover(float3 below, float4 layer)
{
    return lerp(below, layer.rgb, layer.a);
}

float4 main(Input input) : COLOR
{
    float3 colour = tex2D(Layer0, input.Layer0).rgb;
    colour = Cover(colour, tex2D(Layer1, input.Layer1));
    colour = Cover(colour, tex2D(Layer2, input.Layer2));
    colour = Cover(colour, tex2D(Layer3, input.Layer3));
    return float4(colour * input.Colour.rgb, 1);
}
