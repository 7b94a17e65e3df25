/*
 * Tells how OpenGL stores and reads each Direct3D texture format it knows. FindTextureFormat hands
 * out entries of one constant table, so its pointers hold for the whole run, and a Texture can
 * keep a reference to its entry. Allows decides from an entry whether a use is possible.
 */
#include "platform/d3d9/TextureFormat.h"

#include <algorithm>
#include <bit>

namespace
{
using Channels = std::array<GLint, 4>;
constexpr Channels Plain = {GL_RED, GL_GREEN, GL_BLUE, GL_ALPHA};
// Luminance is stored in red; reading red three times makes it grey again.
constexpr Channels Luminance = {GL_RED, GL_RED, GL_RED, GL_ONE};
constexpr Channels LuminanceAlpha = {GL_RED, GL_RED, GL_RED, GL_GREEN};
// The alpha is stored in red too, and a program reads it together with black.
constexpr Channels Alpha = {GL_ZERO, GL_ZERO, GL_ZERO, GL_RED};
constexpr Channels RedOnly = {GL_RED, GL_ONE, GL_ONE, GL_ONE};

constexpr GLenum Dxt1 = GL_COMPRESSED_RGBA_S3TC_DXT1_EXT;
constexpr GLenum Dxt3 = GL_COMPRESSED_RGBA_S3TC_DXT3_EXT;
constexpr GLenum Dxt5 = GL_COMPRESSED_RGBA_S3TC_DXT5_EXT;

// DXT2 and DXT3 lay out their blocks alike, as do DXT4 and DXT5, so each pair shares a storage.
// The X8 formats take 4 bytes in memory but have a storage without alpha, which therefore reads as
// 1.
constexpr TextureFormat Formats[] = {
    {D3DFMT_L8, GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1, 1, Luminance},
    {D3DFMT_L16, GL_R16, GL_RED, GL_UNSIGNED_SHORT, 1, 2, Luminance},
    {D3DFMT_A8, GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1, 1, Alpha},
    {D3DFMT_A4L4, GL_RG8, GL_RG, GL_UNSIGNED_BYTE, 1, 1, LuminanceAlpha}, // Texture::Send splits the byte
    {D3DFMT_A8L8, GL_RG8, GL_RG, GL_UNSIGNED_BYTE, 1, 2, LuminanceAlpha},
    {D3DFMT_R5G6B5, GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5, 1, 2, Plain},
    {D3DFMT_A4R4G4B4, GL_RGBA4, GL_BGRA, GL_UNSIGNED_SHORT_4_4_4_4_REV, 1, 2, Plain},
    {D3DFMT_A1R5G5B5, GL_RGB5_A1, GL_BGRA, GL_UNSIGNED_SHORT_1_5_5_5_REV, 1, 2, Plain},
    {D3DFMT_R8G8B8, GL_RGB8, GL_BGR, GL_UNSIGNED_BYTE, 1, 3, Plain},
    {D3DFMT_A8R8G8B8, GL_RGBA8, GL_BGRA, GL_UNSIGNED_BYTE, 1, 4, Plain},
    {D3DFMT_A8B8G8R8, GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 1, 4, Plain},
    {D3DFMT_A2R10G10B10, GL_RGB10_A2, GL_BGRA, GL_UNSIGNED_INT_2_10_10_10_REV, 1, 4, Plain},
    {D3DFMT_A2B10G10R10, GL_RGB10_A2, GL_RGBA, GL_UNSIGNED_INT_2_10_10_10_REV, 1, 4, Plain},
    {D3DFMT_DXT1, Dxt1, 0, 0, 4, 8, Plain},
    {D3DFMT_DXT2, Dxt3, 0, 0, 4, 16, Plain},
    {D3DFMT_DXT3, Dxt3, 0, 0, 4, 16, Plain},
    {D3DFMT_DXT4, Dxt5, 0, 0, 4, 16, Plain},
    {D3DFMT_DXT5, Dxt5, 0, 0, 4, 16, Plain},
    {D3DFMT_A16B16G16R16F, GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 1, 8, Plain},
    {D3DFMT_A32B32G32R32F, GL_RGBA32F, GL_RGBA, GL_FLOAT, 1, 16, Plain},
    {D3DFMT_X8R8G8B8, GL_RGB8, GL_BGRA, GL_UNSIGNED_BYTE, 1, 4, Plain},
    {D3DFMT_X8B8G8R8, GL_RGB8, GL_RGBA, GL_UNSIGNED_BYTE, 1, 4, Plain},
    {D3DFMT_A16B16G16R16, GL_RGBA16, GL_RGBA, GL_UNSIGNED_SHORT, 1, 8, Plain},
    {D3DFMT_R3G3B2, GL_R3_G3_B2, GL_RGB, GL_UNSIGNED_BYTE_3_3_2, 1, 1, Plain},
    {D3DFMT_R16F, GL_R16F, GL_RED, GL_HALF_FLOAT, 1, 2, RedOnly},
    {D3DFMT_R32F, GL_R32F, GL_RED, GL_FLOAT, 1, 4, RedOnly},
};
}

bool TextureFormat::Allows(D3DUSAGE usage) const
{
    if (usage & D3DUSAGE_RENDERTARGET)
    {
        // The channel order takes effect when a texture is read, not when it is drawn into, so
        // formats with one of the luminance or alpha orders are refused.
        return !IsCompressed() && (Channels == Plain || Channels == RedOnly);
    }
    return !(usage & D3DUSAGE_AUTOGENMIPMAP) || !IsCompressed();
}

const TextureFormat* FindTextureFormat(D3DFORMAT format)
{
    const auto* found = std::ranges::find(Formats, format, &TextureFormat::Format);
    return found == std::end(Formats) ? nullptr : found;
}

uint32_t FullChainOf(uint32_t width, uint32_t height)
{
    // Each level halves the longer side, rounding down: 300 x 64 has bit_width(300) = 9 levels,
    // with widths 300, 150, 75, 37, 18, 9, 4, 2 and 1.
    return uint32_t(std::bit_width(std::max(width, height)));
}
