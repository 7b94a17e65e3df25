#pragma once

#include <cstddef>
#include <cstdint>

// What materials, content files and the render stages call device states by. Files carry these numbers, so a value may
// lie outside its list; the renderer then takes the first one.
namespace QZ3D
{
// The winding, as seen on the screen, that is not drawn.
enum class gfxCull : uint32_t
{
    None,
    Clockwise,
    CounterClockwise
};

enum class gfxFillMode : uint32_t
{
    Point = 1,
    Wireframe,
    Solid
};

// Both kinds grow linearly from start to end.
enum class gfxFogMode : uint32_t
{
    Off,
    PerVertex,
    PerPixel
};

enum class gfxBlend : uint32_t
{
    Zero,
    One,
    SourceColour,
    InverseSourceColour,
    SourceAlpha,
    InverseSourceAlpha,
    TargetAlpha,
    InverseTargetAlpha,
    TargetColour,
    InverseTargetColour,
    Factor,
    InverseFactor
};

enum class gfxCompare : uint32_t
{
    Never, // as an alpha test: no test
    Less,
    Equal,
    LessEqual,
    Greater,
    NotEqual,
    GreaterEqual,
    Always
};

enum class gfxStencilOp : uint32_t
{
    Keep,
    Zero,
    Replace,
    IncreaseToLimit,
    DecreaseToLimit,
    Invert,
    Increase,
    Decrease
};

enum class gfxAddress : uint32_t
{
    Wrap,
    Mirror,
    Clamp
};

enum class gfxFilter : uint32_t
{
    None, // for mip levels: only the largest is used
    Point,
    Linear,
    Anisotropic
};

// How a texture stage combines its two arguments. The first stage that is disabled ends the chain.
enum class gfxTextureOp : uint32_t
{
    SelectArgument1,
    SelectArgument2,
    Modulate,
    Modulate2X,
    Modulate4X,
    Add,
    AddSigned,
    AddSmooth,
    Subtract,
    BlendDiffuseAlpha,
    BlendTextureAlpha,
    BlendCurrentAlpha,
    BlendFactorAlpha,
    DotProduct3,
    Disable
};

enum class gfxTextureArgument : uint32_t
{
    Current, // what the stage before gave; the diffuse colour in the first
    Texture,
    Diffuse,
    BlendFactor = 4
};

// Where the texture coordinates of a stage come from.
enum class gfxTexCoordGen : uint32_t
{
    Vertex,
    SphereMap,
    Reflection = 3,
    CameraNormal,
    CameraPosition // projected: divided by the last component
};

enum class gfxPrimitive : uint32_t
{
    PointList,
    LineList,
    LineStrip,
    TriangleList,
    TriangleStrip,
    TriangleFan
};

enum class gfxFormat : uint32_t
{
    Unknown,
    L8,
    L16,
    A8,
    A4L4,
    A8L8,
    R5G6B5,
    A4R4G4B4 = 8,
    A1R5G5B5,
    R8G8B8,
    A8R8G8B8 = 12,
    A8B8G8R8,
    A2R10G10B10 = 15,
    A2B10G10R10,
    DXT1,
    DXT2,
    DXT3,
    DXT4,
    DXT5,
    A16B16G16R16F = 23,
    A32B32G32R32F = 25,
    X8R8G8B8,
    X8B8G8R8,
    A16B16G16R16 = 30,
    R3G3B2,
    R16F,
    R32F
};

enum class gfxTextureKind : uint32_t
{
    Managed,
    Dynamic,
    RenderTarget // a lost device takes the picture with it, and the owner draws it again
};

enum class gfxBufferKind : uint32_t
{
    Dynamic, // written often; a lost device takes the contents with it, and the owner writes them again
    Static,
    SystemMemory
};

// The entry of a code in its table.
template <typename Code, typename Entry, size_t Count>
constexpr const Entry& Translate(const Entry (&table)[Count], Code code)
{
    return table[size_t(code) < Count ? size_t(code) : 0];
}
}
