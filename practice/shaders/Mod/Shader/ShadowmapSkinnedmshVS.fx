// Models as the light sees them.

// Matrices stand in rows: the dot product with a row gives one coordinate.
//   0 to 3  from the model into the world    10  and on: three for each bone
//   4 to 7  from the world into the light
float4 mData[253];

struct Vertex
{
    float3 Position : POSITION;
    float4 Weights : BLENDWEIGHT;
    float4 Bones : BLENDINDICES; // bytes that arrive as 0 to 1
};

struct Output
{
    float4 Position : POSITION;
    float2 Depth : TEXCOORD0; // z and w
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
        int bone = 10 + 3 * int(bones.x * 255 + 0.5);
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

Output VShade(Vertex vertex)
{
    float4 inWorld = Transform(MoveByBones(float4(vertex.Position, 1), vertex.Weights, vertex.Bones), 0);
    Output output;
    output.Position = Transform(inWorld, 4);
    output.Depth = output.Position.zw;
    return output;
}
