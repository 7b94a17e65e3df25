/*
 * Keeps Direct3D textures in OpenGL and lets the caller write them through memory. LockRect has
 * Fetch fill a level's copy and returns a pointer into it; UnlockRect has Send carry the changed
 * rows to the card and may then drop the copy or rebuild the smaller levels. Where Unpacked
 * exists, a change to Name must be followed by Unpack, or the drawn picture stays old. LockedPart,
 * OnCard and Fetched hold a level's state between these calls.
 */
#include "platform/d3d9/Texture.h"

#include "platform/d3d9/Software.h"
#include "platform/d3d9/Surface.h"

#include <algorithm>

namespace
{
// Empties OpenGL's queue of errors, so a call before an operation discards older ones and a call
// after it sees only new ones.
bool RanOutOfMemory()
{
    bool exhausted = false;
    while (GLenum error = glGetError())
    {
        exhausted |= error == GL_OUT_OF_MEMORY;
    }
    return exhausted;
}

// A level of a texture that is drawn into.
class TextureSurface final : public Surface
{
public:
    TextureSurface(Texture& texture, uint32_t level)
        : Surface(texture.GetLevelDesc(level)), Owner(&texture), Level(level)
    {
    }

    void AttachTo(GLuint framebuffer, GLenum attachment) const override
    {
        glNamedFramebufferTexture(framebuffer, attachment, Owner->GetName(), GLint(Level));
    }

private:
    Ref<Texture> Owner;
    uint32_t Level;
};

// OpenGL has no texels of four bits luminance and four bits alpha: it gets a byte for each.
std::vector<std::byte> SplitA4L4(const std::byte* texels, size_t count)
{
    std::vector<std::byte> split(count * 2);
    for (size_t i = 0; i < count; ++i)
    {
        // Times 17 spreads 0 to 15 evenly over 0 to 255: the byte 0xA3 gives luminance 3 * 17 = 51
        // and alpha 10 * 17 = 170. JoinA4L4 gets both back from the upper four bits, as 51 is 0x33
        // and 170 is 0xAA.
        split[i * 2] = std::byte(uint32_t(texels[i] & std::byte(15)) * 17);
        split[i * 2 + 1] = std::byte(uint32_t(texels[i] >> 4) * 17);
    }
    return split;
}

void JoinA4L4(const std::vector<std::byte>& split, std::byte* texels)
{
    for (size_t i = 0; i < split.size() / 2; ++i)
    {
        texels[i] = (split[i * 2] >> 4) | (split[i * 2 + 1] & std::byte(0xF0));
    }
}
}

HRESULT Texture::Make(uint32_t width, uint32_t height, uint32_t levels, D3DUSAGE usage, D3DFORMAT format,
                      Ref<Texture>& texture)
{
    const TextureFormat* found = FindTextureFormat(format);
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    if (!found || width == 0 || height == 0 || std::max(width, height) > uint32_t(largest) || !found->Allows(usage))
    {
        return D3DERR_INVALIDCALL;
    }
    uint32_t all = FullChainOf(width, height);
    RanOutOfMemory();
    Ref made(new Texture(width, height, levels == 0 ? all : std::min(levels, all), usage, *found));
    if (RanOutOfMemory())
    {
        return D3DERR_OUTOFVIDEOMEMORY;
    }
    texture = made;
    return D3D_OK;
}

Texture::Texture(uint32_t width, uint32_t height, uint32_t levels, D3DUSAGE usage, const TextureFormat& format)
    : Format(format), Usage(usage)
{
    for (uint32_t i = 0; i < levels; ++i)
    {
        // A side that reaches 1 stays there: 16 x 4 goes on with 8 x 2, 4 x 1, 2 x 1 and 1 x 1.
        Levels.push_back({std::max(width >> i, 1u), std::max(height >> i, 1u), {}});
    }
    glCreateTextures(GL_TEXTURE_2D, 1, &Name);
    glTextureStorage2D(Name, GLsizei(levels), format.Storage, GLsizei(width), GLsizei(height));
    glTextureParameteriv(Name, GL_TEXTURE_SWIZZLE_RGBA, format.Channels.data());
    if (format.IsCompressed() && DrawsInSoftware())
    {
        glCreateTextures(GL_TEXTURE_2D, 1, &Unpacked);
        glTextureStorage2D(Unpacked, GLsizei(levels), GL_RGBA8, GLsizei(width), GLsizei(height));
    }
}

Texture::~Texture()
{
    glDeleteTextures(1, &Name);
    glDeleteTextures(1, &Unpacked);
}

uint32_t Texture::GetLevelCount() const
{
    // Generated levels are hidden from the caller; LockRect and GetSurfaceLevel go by this count,
    // so only the first can be reached.
    return Usage & D3DUSAGE_AUTOGENMIPMAP ? 1 : uint32_t(Levels.size());
}

D3DSURFACE_DESC Texture::GetLevelDesc(uint32_t level) const
{
    if (level >= Levels.size())
    {
        return {};
    }
    return {Format.Format, Usage, 0, 0, Levels[level].Width, Levels[level].Height};
}

Ref<IDirect3DSurface9> Texture::GetSurfaceLevel(uint32_t level)
{
    if (level >= GetLevelCount())
    {
        return nullptr;
    }
    return Ref<IDirect3DSurface9>(new TextureSurface(*this, level));
}

void* Texture::LockRect(uint32_t index, const D3DRECT* rectangle)
{
    if (index >= GetLevelCount())
    {
        return nullptr;
    }
    Level& level = Levels[index];
    D3DRECT whole = {0, 0, int32_t(level.Width), int32_t(level.Height)};
    const D3DRECT& part = rectangle ? *rectangle : whole;
    // A part that passes has Left of at least 0 and Right beyond it, so its Right is never 0 and
    // can mark the level as locked. A second lock before the unlock gets null.
    if (level.LockedPart.Right != 0 || part.Left < 0 || part.Top < 0 || part.Left >= part.Right ||
        part.Top >= part.Bottom || part.Right > whole.Right || part.Bottom > whole.Bottom)
    {
        return nullptr;
    }
    Fetch(index);
    level.LockedPart = part;
    // Offsets count blocks: in a DXT1 level 64 texels wide, a row of blocks has 16 * 8 = 128
    // bytes, so Left 8 and Top 4 give 128 * 1 + 2 * 8 = 144.
    return level.Copy.data() + Format.RowBytes(level.Width) * (uint32_t(part.Top) / Format.BlockSize) +
           size_t(uint32_t(part.Left) / Format.BlockSize) * Format.BlockBytes;
}

HRESULT Texture::UnlockRect(uint32_t index)
{
    if (index >= Levels.size() || Levels[index].LockedPart.Right == 0)
    {
        return D3DERR_INVALIDCALL;
    }
    Level& level = Levels[index];
    D3DRECT part = std::exchange(level.LockedPart, {});
    // The first part brings the zeros around it along.
    uint32_t firstRow = level.OnCard ? uint32_t(part.Top) / Format.BlockSize : 0;
    // Rounds up, so that blocks touched in part are sent whole: with blocks of 4, Top 6 and Bottom
    // 10 give firstRow 1 and endRow 3.
    uint32_t endRow = Format.RowsOf(level.OnCard ? uint32_t(part.Bottom) : level.Height);
    Send(index, firstRow, endRow - firstRow);
    bool whole = part.Right - part.Left == int32_t(level.Width) && part.Bottom - part.Top == int32_t(level.Height);
    // A level written once as a whole needs no copy. If it is locked again, Fetch reads it back
    // and sets Fetched, and from then on unlocking keeps the copy.
    if (whole && !level.Fetched)
    {
        level.Copy = {};
    }
    if (Usage & D3DUSAGE_AUTOGENMIPMAP)
    {
        GenerateMipSubLevels();
    }
    return D3D_OK;
}

void Texture::GenerateMipSubLevels()
{
    for (size_t i = 1; i < Levels.size(); ++i)
    {
        // The card is about to hold these levels, so the next Fetch must read them and not start
        // from zeros. A locked level keeps its copy, because the caller still has a pointer into
        // it.
        Levels[i].OnCard = true;
        if (Levels[i].LockedPart.Right == 0)
        {
            Levels[i].Copy = {};
        }
    }
    if (Levels.size() > 1)
    {
        glGenerateTextureMipmap(Name);
    }
    for (uint32_t i = 1; i < Levels.size(); ++i)
    {
        Unpack(i, 0, GLsizei(Levels[i].Height));
    }
}

// Fills the copy in main memory with what the card holds.
void Texture::Fetch(uint32_t index)
{
    Level& level = Levels[index];
    bool isTarget = Usage & D3DUSAGE_RENDERTARGET;
    // Drawing changes a render target without touching the copy, so it is read anew at each lock.
    if (!level.Copy.empty() && !isTarget)
    {
        return;
    }
    level.Copy.resize(Format.Bytes(level.Width, level.Height));
    // Nothing was written yet, so the zeros from resize stand for the level.
    if (!level.OnCard && !isTarget)
    {
        return;
    }
    level.Fetched = true;
    GLsizei size = GLsizei(level.Copy.size());
    if (Format.IsCompressed())
    {
        glGetCompressedTextureImage(Name, GLint(index), size, level.Copy.data());
    }
    else if (Format.Format == D3DFMT_A4L4)
    {
        std::vector<std::byte> split(level.Copy.size() * 2);
        glGetTextureImage(Name, GLint(index), Format.Layout, Format.Type, size * 2, split.data());
        JoinA4L4(split, level.Copy.data());
    }
    else
    {
        glGetTextureImage(Name, GLint(index), Format.Layout, Format.Type, size, level.Copy.data());
    }
}

// Whole rows, since they lie together in the copy. Rows of compressed textures are rows of blocks.
void Texture::Send(uint32_t index, uint32_t firstRow, uint32_t rows)
{
    Level& level = Levels[index];
    level.OnCard = true;
    size_t rowBytes = Format.RowBytes(level.Width);
    const std::byte* texels = level.Copy.data() + firstRow * rowBytes;
    GLint top = GLint(firstRow * Format.BlockSize);
    GLsizei width = GLsizei(level.Width);
    // The last block may reach past the edge: a level 2 texels high has one row of blocks, whose 4
    // texels are cut to 2.
    GLsizei height = GLsizei(std::min(rows * Format.BlockSize, level.Height - uint32_t(top)));
    if (Format.IsCompressed())
    {
        glCompressedTextureSubImage2D(Name, GLint(index), 0, top, width, height, Format.Storage,
                                      GLsizei(rows * rowBytes), texels);
        Unpack(index, top, height);
        return;
    }
    std::vector<std::byte> split;
    if (Format.Format == D3DFMT_A4L4)
    {
        split = SplitA4L4(texels, rows * rowBytes);
        texels = split.data();
    }
    glTextureSubImage2D(Name, GLint(index), 0, top, width, height, Format.Layout, Format.Type, texels);
}

// Has OpenGL decode these rows from Name and stores them in Unpacked as four bytes for each texel.
// Callers pass a `top` that lies on a block's edge.
void Texture::Unpack(uint32_t index, GLint top, GLsizei height)
{
    if (!Unpacked)
    {
        return;
    }
    const auto width = GLsizei(Levels[index].Width);
    std::vector<std::byte> texels(size_t(width) * size_t(height) * 4);
    glGetTextureSubImage(Name, GLint(index), 0, top, 0, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                         GLsizei(texels.size()), texels.data());
    glTextureSubImage2D(Unpacked, GLint(index), 0, top, width, height, GL_RGBA, GL_UNSIGNED_BYTE, texels.data());
}
