// Models: bones, a moving texture, a colour and fog. What follows the vertices is left to the fixed functions.

// Matrices stand in rows: the dot product with a row gives one coordinate.
//   0 to 3  from the model into the world     8, 9  texture coordinates
//   4 to 7  from the world onto the screen    10    eye; w: where fog begins, plus a thousandth of where it ends
//   11      colour                            12    and on: three for each bone
float4 mData[255];

struct Vertex
{
    float3 Position : POSITION;
    float4 Colour : COLOR0;
    float4 Weights : BLENDWEIGHT;
    float4 Bones : BLENDINDICES; // bytes that arrive as 0 to 1
    float2 Coordinates : TEXCOORD0;
};

struct Output
{
    float4 Position : POSITION;
    float4 Colour : COLOR0;
    float2 Coordinates : TEXCOORD0;
    float Fog : FOG; // 0 hides the vertex
};

// Most vertices follow one or two bones: the others would cost as much, and have no weight.
float4 MoveByBones(float4 position, float4 weights, float4 bones)
{
    float3 moved = 0;
    weights = weights.zyxw; // as colours, the bytes of the file come in this order
    bones = bones.zyxw;
    int count = weights.w > 0 ? 4 : weights.z > 0 ? 3 : weights.y > 0 ? 2 : 1;
    do
    {
        int bone = 12 + 3 * int(bones.x * 255 + 0.5);
        moved += weights.x *
                 float3(dot(mData[bone], position), dot(mData[bone + 1], position), dot(mData[bone + 2], position));
        weights = weights.yzww;
        bones = bones.yzww;
    } while (--count > 0);
    return float4(moved, 1);
}

float4 Transform(float4 position, int row)
{
    return float4(dot(mData[row], position), dot(mData[row + 1], position), dot(mData[row + 2], position),
                  dot(mData[row + 3], position));
}

float GetFog(float distance)
{
    float begin = floor(mData[10].w);
    float end = (mData[10].w - begin) * 1000;
    return end > begin ? saturate((end - distance) / (end - begin)) : 1;
}

Output VShade(Vertex vertex)
{
    float4 inWorld = Transform(MoveByBones(float4(vertex.Position, 1), vertex.Weights, vertex.Bones), 0);
    float4 coordinates = float4(vertex.Coordinates, 1, 0);
    Output output;
    output.Position = Transform(inWorld, 4);
    output.Colour = vertex.Colour * mData[11];
    output.Coordinates = float2(dot(mData[8], coordinates), dot(mData[9], coordinates));
    output.Fog = GetFog(length(inWorld.xyz - mData[10].xyz));
    return output;
}
