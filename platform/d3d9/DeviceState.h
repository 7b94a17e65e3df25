#pragma once

#include "platform/d3d9/Buffer.h"
#include "platform/d3d9/GameShader.h"
#include "platform/d3d9/RenderStates.h"
#include "platform/d3d9/SamplerCache.h"
#include "platform/d3d9/Surface.h"
#include "platform/d3d9/Texture.h"
#include "platform/d3d9/UniformBlocks.h"
#include "platform/d3d9/VertexDeclaration.h"

constexpr D3DMATRIX IdentityMatrix = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

struct Stream
{
    Ref<VertexBuffer> Buffer;
    uint32_t Offset = 0, Stride = 0;
};

// All that callers have set. A new one is what a new device has, and one that was reset.
struct DeviceState
{
    RenderStates Render;
    // Stage states stand here; what the key takes from elsewhere is filled in before a draw.
    ProgramKey Key;
    std::array<SamplerStates, TextureStageCount> Samplers;
    std::array<Ref<Texture>, TextureStageCount> Textures;

    D3DMATRIX World = IdentityMatrix, View = IdentityMatrix, Projection = IdentityMatrix;
    TextureBlock TextureTransforms;
    D3DMATERIAL9 Material{};
    std::array<D3DLIGHT9, LightBlock::LightCount> Lights{};
    std::array<bool, LightBlock::LightCount> LightsOn{};

    std::array<Stream, StreamCount> Streams;
    Ref<IndexBuffer> Indices;
    Ref<VertexDeclaration> Declaration;
    Ref<GameVertexShader> VertexShader;
    Ref<GamePixelShader> PixelShader;

    Ref<Surface> Target, Depth;
    D3DVIEWPORT9 Viewport{};

    DeviceState() { TextureTransforms.Transforms.fill(IdentityMatrix); }
};
