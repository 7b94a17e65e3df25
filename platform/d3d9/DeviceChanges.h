#pragma once

#include <cstdint>

// Kinds of states that are sent together, one bit each, in the order in which they are sent.
namespace Change
{
enum Bits : uint32_t
{
    Target = 1 << 0,
    Viewport = 1 << 1,
    Culling = 1 << 2,
    Filling = 1 << 3,
    Blending = 1 << 4,
    DepthTest = 1 << 5,
    StencilTest = 1 << 6,
    Multisampling = 1 << 7,
    Samplers = 1 << 8,
    Textures = 1 << 9,
    Vertices = 1 << 10,
    Program = 1 << 11,
    DrawBlock = 1 << 12,
    TextureBlock = 1 << 13,
    LightBlock = 1 << 14,
    VertexConstants = 1 << 15,
    PixelConstants = 1 << 16,
};
constexpr uint32_t Blocks = DrawBlock | TextureBlock | LightBlock | VertexConstants | PixelConstants;
constexpr uint32_t All = (1 << 17) - 1;
}
