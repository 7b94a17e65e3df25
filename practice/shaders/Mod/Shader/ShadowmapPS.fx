// How far the light reaches, from 0 to 1.
float4 PShade(float2 depth : TEXCOORD0) : COLOR
{
    return depth.x / depth.y;
}
