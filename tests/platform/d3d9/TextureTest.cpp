/*
 * Draws textures of many formats into a render target that has alpha, reads the pixels back and
 * compares them with colours worked out by hand. In the usual path a test makes a texture or loads
 * one from the game folder, writes its levels through LockRect, and calls Show, which draws a quad
 * and copies the target. The size of that quad picks the mip level: a 6x4 texture over 3x2 pixels
 * shows level 1, so a test can look at one level at a time. The DDS tests save, load and damage
 * files in the fixture's folder.
 */
#include "Lib_Base/Inc/ByteReader.h"
#include "platform/Files.h"
#include "practice/formats/DdsFile.h"
#include "tests/GameFolder.h"
#include "tests/platform/d3d9/DrawingTest.h"

#include <random>

namespace
{
using Bytes = std::vector<uint8_t>;

class TextureTest : public DrawingTest
{
protected:
    void SetUp() override
    {
        Open();
        // The target keeps eight bits of alpha, so a texture's alpha can be checked as well as its
        // colour, and each pixel reads back as one D3DCOLOR.
        D3DXCreateTexture(*Device, Width, Height, 1, D3DUSAGE_RENDERTARGET, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT, Target);
        Device->SetRenderTarget(0, Target->GetSurfaceLevel(0).Get());
    }

    // What the texture shows when it covers the first pixels of a target with alpha.
    Picture Show(IDirect3DTexture9& texture, int width = 1, int height = 1)
    {
        ShowTexture(&texture);
        DrawQuad(0, 0, width, height, White);
        const auto* pixels = static_cast<const D3DCOLOR*>(Target->LockRect(0, nullptr));
        // The pixels are copied before UnlockRect, since the pointer holds only while the level is
        // locked. Rows are taken to follow each other without padding, Width pixels each.
        Picture picture{Width, Height, std::vector(pixels, pixels + Width * Height)};
        Target->UnlockRect(0);
        return picture;
    }

    // The bytes go in with a single copy, so they must cover the level exactly as the format lays
    // it out, with no gaps between rows. A compressed level is given as whole blocks.
    void Fill(IDirect3DTexture9& texture, uint32_t level, const Bytes& texels)
    {
        std::memcpy(texture.LockRect(level, nullptr), texels.data(), texels.size());
        texture.UnlockRect(level);
    }

    Ref<IDirect3DTexture9> Load(const char16_t* path, uint32_t levels = D3DX_FROM_FILE)
    {
        return D3DXCreateTextureFromFileExW(*Device, path, levels, D3DUSAGE_NONE, D3DPOOL_MANAGED);
    }

    Ref<IDirect3DTexture9> Target;
    GameFolder Folder;
};

// A block of one colour: both end colours are it, and alpha is full.
Bytes BlockOf(D3DFORMAT format, uint16_t rgb565)
{
    // Both end colours are stored low byte first, and the four zero bytes are indices that pick
    // the first one for all 16 texels. For 0x07E0 this gives E0 07 E0 07 00 00 00 00.
    Bytes colour = {uint8_t(rgb565), uint8_t(rgb565 >> 8), uint8_t(rgb565), uint8_t(rgb565 >> 8), 0, 0, 0, 0};
    // DXT1 has no alpha block, so a block is 8 bytes. DXT3 stores four bits of alpha for each
    // texel, here all ones. DXT5 stores two end alphas and indices, and zero indices pick the
    // first end, 0xFF. Both come to 16 bytes, with alpha in front of colour.
    Bytes alpha = format == D3DFMT_DXT1   ? Bytes{}
                  : format == D3DFMT_DXT3 ? Bytes(8, 0xFF)
                                          : Bytes{0xFF, 0xFF, 0, 0, 0, 0, 0, 0};
    alpha.insert(alpha.end(), colour.begin(), colour.end());
    return alpha;
}

TEST_F(TextureTest, EachFormatShowsItsChannels)
{
    struct Case
    {
        D3DFORMAT Format;
        Bytes Texel;
        D3DCOLOR Seen;
    };
    // Texel bytes are in memory order, lowest first. {0x21, 0x43} is the word 0x4321, so A4R4G4B4
    // has alpha 4, red 3, green 2 and blue 1, and repeating each digit gives 0x44332211. In the
    // half floats 0x3C00 is 1 and 0x3800 is 0.5, which shows as 0x80. Formats with red alone show
    // the absent channels as one, A8 shows black, and the X formats show full alpha whatever their
    // spare byte holds.
    const Case cases[] = {
        {D3DFMT_L8, {0x40}, 0xFF404040},
        {D3DFMT_L16, {0x00, 0x40}, 0xFF404040},
        {D3DFMT_A8, {0x40}, 0x40000000},
        {D3DFMT_A4L4, {0x4C}, 0x44CCCCCC},
        {D3DFMT_A8L8, {0x40, 0x80}, 0x80404040},
        {D3DFMT_R5G6B5, {0x00, 0xF8}, Red},
        {D3DFMT_A4R4G4B4, {0x21, 0x43}, 0x44332211},
        {D3DFMT_A1R5G5B5, {0x1F, 0x80}, Blue},
        {D3DFMT_R8G8B8, {0x10, 0x20, 0x30}, 0xFF302010},
        {D3DFMT_A8R8G8B8, {0x10, 0x20, 0x30, 0x40}, 0x40302010},
        {D3DFMT_A8B8G8R8, {0x10, 0x20, 0x30, 0x40}, 0x40102030},
        {D3DFMT_A2R10G10B10, {0xFF, 0x03, 0x00, 0xC0}, Blue},
        {D3DFMT_A2B10G10R10, {0xFF, 0x03, 0x00, 0xC0}, Red},
        {D3DFMT_A16B16G16R16F, {0, 0x3C, 0, 0, 0, 0x38, 0, 0x3C}, 0xFFFF0080},
        {D3DFMT_A32B32G32R32F, {0, 0, 0x80, 0x3F, 0, 0, 0, 0, 0, 0, 0, 0x3F, 0, 0, 0x80, 0x3F}, 0xFFFF0080},
        {D3DFMT_X8R8G8B8, {0x10, 0x20, 0x30, 0xFF}, 0xFF302010},
        {D3DFMT_X8B8G8R8, {0x10, 0x20, 0x30, 0xFF}, 0xFF102030},
        {D3DFMT_A16B16G16R16, {0, 0x10, 0, 0x20, 0, 0x30, 0, 0x40}, 0x40102030},
        {D3DFMT_R3G3B2, {0xE0}, Red},
        {D3DFMT_R16F, {0, 0x38}, 0xFF80FFFF},
        {D3DFMT_R32F, {0, 0, 0, 0x3F}, 0xFF80FFFF},
        {D3DFMT_DXT1, BlockOf(D3DFMT_DXT1, 0x07E0), Green},
        {D3DFMT_DXT3, BlockOf(D3DFMT_DXT3, 0x07E0), Green},
        {D3DFMT_DXT5, BlockOf(D3DFMT_DXT5, 0x07E0), Green},
    };
    for (const Case& one : cases)
    {
        // One texel is enough for the plain formats, but a compressed 1x1 texture still takes a
        // whole 4x4 block, hence BlockOf in the table.
        Ref<IDirect3DTexture9> texture = MakeTexture(1, 1, one.Format, std::as_bytes(std::span(one.Texel)));
        ASSERT_TRUE(texture) << one.Format;
        EXPECT_TRUE(Near(Show(*texture).At(0, 0), one.Seen)) << one.Format;
        // What was written is read again.
        const auto* kept = static_cast<const uint8_t*>(texture->LockRect(0, nullptr));
        EXPECT_EQ(Bytes(kept, kept + one.Texel.size()), one.Texel) << one.Format;
        texture->UnlockRect(0);
    }
    Ref<IDirect3DTexture9> none;
    // An unknown format and an impossible width must both give an error and leave the reference
    // empty.
    EXPECT_NE(D3DXCreateTexture(*Device, 1, 1, 1, D3DUSAGE_NONE, D3DFMT_UNKNOWN, D3DPOOL_MANAGED, none), D3D_OK);
    EXPECT_NE(D3DXCreateTexture(*Device, 1 << 30, 1, 1, D3DUSAGE_NONE, D3DFMT_L8, D3DPOOL_MANAGED, none), D3D_OK);
    EXPECT_FALSE(none);
}

TEST_F(TextureTest, LockingAPartKeepsTheRest)
{
    std::vector<D3DCOLOR> texels(Width * Height, Red);
    Ref<IDirect3DTexture9> texture =
        MakeTexture(Width, Height, D3DFMT_A8R8G8B8, std::as_bytes(std::span<const D3DCOLOR>(texels)));
    // Right and bottom are exclusive: the part covers columns 3 and 4 of rows 2 and 3. The other
    // rectangle reaches one column past the edge and must be refused.
    constexpr D3DRECT part = {3, 2, 5, 4}, outside = {3, 2, Width + 1, 4};
    auto* rows = static_cast<D3DCOLOR*>(texture->LockRect(0, &part));
    EXPECT_FALSE(texture->LockRect(0, nullptr)) << "it is locked already";
    rows[0] = rows[1] = Green;
    // The pointer starts at texel (3, 2), but the step to the next row is that of the whole level,
    // so index Width is (3, 3). Texel (4, 3) is left alone and has to stay red.
    rows[Width] = Blue;
    EXPECT_EQ(texture->UnlockRect(0), D3D_OK);
    // A second unlock has no lock to end and must report an error.
    EXPECT_NE(texture->UnlockRect(0), D3D_OK);
    EXPECT_FALSE(texture->LockRect(0, &outside));
    EXPECT_FALSE(texture->LockRect(1, nullptr));

    Picture picture = Show(*texture, Width, Height);
    for (int i = 0; i < Width * Height; ++i)
    {
        int x = i % Width, y = i / Width;
        D3DCOLOR expected = y == 2 && (x == 3 || x == 4) ? Green : y == 3 && x == 3 ? Blue : Red;
        EXPECT_EQ(picture.At(x, y), expected) << x << ", " << y;
    }
}

TEST_F(TextureTest, TheDeviceMakesLowerLevels)
{
    // Columns alternate between black and white, so each 2x2 box averages to mid grey and both
    // lower levels are 0x80 throughout. Level 0 has no grey texel, so grey on screen proves that a
    // lower level was made and used.
    std::vector<D3DCOLOR> texels;
    for (int i = 0; i < 16; ++i)
    {
        texels.push_back(i % 2 ? White : Black);
    }
    Device->SetSamplerState(0, D3DSAMP_MIPFILTER, D3DTEXF_POINT);
    Ref<IDirect3DTexture9> automatic;
    D3DXCreateTexture(*Device, 4, 4, 0, D3DUSAGE_AUTOGENMIPMAP, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED, automatic);
    // A texture with automatic levels reports one level, because the others belong to the device
    // and can't be locked.
    EXPECT_EQ(automatic->GetLevelCount(), 1u);
    std::memcpy(automatic->LockRect(0, nullptr), texels.data(), 64);
    automatic->UnlockRect(0);
    EXPECT_TRUE(Near(Show(*automatic).At(0, 0), 0xFF808080));

    Ref<IDirect3DTexture9> asked;
    D3DXCreateTexture(*Device, 4, 4, 0, D3DUSAGE_NONE, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED, asked);
    // Zero levels asks for the full chain: 4x4, 2x2 and 1x1. Without the automatic flag the lower
    // ones get their content from the explicit GenerateMipSubLevels call.
    EXPECT_EQ(asked->GetLevelCount(), 3u);
    std::memcpy(asked->LockRect(0, nullptr), texels.data(), 64);
    asked->UnlockRect(0);
    asked->GenerateMipSubLevels();
    EXPECT_TRUE(Near(Show(*asked).At(0, 0), 0xFF808080));
}

// As long as it lives, OpenGL draws with what has this name.
class RendererName
{
public:
    // The replacement has to be a plain function pointer, so the lambda can't capture and its
    // state is static. Hence one object at a time: a second would store the replacement itself as
    // Real. The name isn't copied and must outlive the object.
    explicit RendererName(const char* name)
    {
        Name = name;
        Real = std::exchange(epoxy_glGetString, [](GLenum which)
                             { return which == GL_RENDERER ? reinterpret_cast<const GLubyte*>(Name) : Real(which); });
    }
    ~RendererName() { epoxy_glGetString = Real; }

private:
    static inline const char* Name;
    static inline PFNGLGETSTRINGPROC Real;
};

// Whether OpenGL unpacks the texels of the last draw for each pixel.
bool WasDrawnPacked()
{
    GLint packed = 0;
    // This asks about whatever is bound to unit 0, so it has to directly follow the Show call it
    // is meant for.
    glActiveTexture(GL_TEXTURE0);
    glGetTexLevelParameteriv(GL_TEXTURE_2D, 0, GL_TEXTURE_COMPRESSED, &packed);
    return packed;
}

TEST_F(TextureTest, InSoftwareTexelsAreUnpackedOnceAndLookTheSame)
{
    // Linear filtering within and between levels makes each pixel depend on several texels, so a
    // difference in any of them is likelier to show.
    for (D3DSAMPLERSTATETYPE filter : {D3DSAMP_MINFILTER, D3DSAMP_MAGFILTER, D3DSAMP_MIPFILTER})
    {
        Device->SetSamplerState(0, filter, D3DTEXF_LINEAR);
    }
    for (D3DFORMAT format : {D3DFMT_DXT1, D3DFMT_DXT3, D3DFMT_DXT5})
    {
        Ref<IDirect3DTexture9> packed, unpacked;
        for (auto [renderer, texture] : {std::pair("A card", &packed), std::pair("llvmpipe", &unpacked)})
        {
            // The name is in force just while the texture is created; all later writes and draws
            // see the real renderer. The checks below expect the first texture to stay compressed
            // in OpenGL and the second not to.
            RendererName name(renderer);
            // The odd size gives levels of 13x7, 6x3, 3x1 and 1x1, which take 8, 2, 1 and 1
            // blocks. Most have edges that cut through a block.
            D3DXCreateTexture(*Device, 13, 7, 0, D3DUSAGE_NONE, format, D3DPOOL_MANAGED, *texture);
        }
        auto write = [&](uint32_t level, const D3DRECT* part, size_t size)
        {
            for (const Ref<IDirect3DTexture9>& texture : {packed, unpacked})
            {
                // A fresh generator for each texture gives both the same bytes. One is added
                // because this generator treats seed 0 as 1, which would make levels 0 and 1 start
                // alike.
                std::minstd_rand random(level + 1);
                std::generate_n(static_cast<uint8_t*>(texture->LockRect(level, part)), size, random);
                texture->UnlockRect(level);
            }
        };
        auto expectAlike = [&](const char* step)
        {
            // The sizes cover magnifying, one texel to a pixel, a blend of levels 0 and 1, and a
            // blend of levels 1 and 2.
            for (auto [width, height] : {std::pair(16, 8), std::pair(13, 7), std::pair(9, 4), std::pair(5, 2)})
            {
                const Picture expected = Show(*packed, width, height);
                EXPECT_TRUE(WasDrawnPacked());
                EXPECT_EQ(Show(*unpacked, width, height).Pixels, expected.Pixels) << format << step << width;
                EXPECT_FALSE(WasDrawnPacked());
            }
        };
        const size_t block = BlockOf(format, 0).size();
        write(0, nullptr, 8 * block);
        write(1, nullptr, 2 * block);
        write(2, nullptr, block);
        write(3, nullptr, block);
        expectAlike(" written ");
        // One block in the middle of level 0. It starts on a block edge and its bottom is the
        // texture's own edge, which is why 7 is allowed though it is no multiple of four.
        constexpr D3DRECT part = {4, 4, 8, 7};
        write(0, &part, block);
        expectAlike(" changed in a part ");
        packed->GenerateMipSubLevels();
        unpacked->GenerateMipSubLevels();
        expectAlike(" with levels of the device ");
        for (uint32_t level = 0; level < 4; ++level)
        {
            // Locking must return compressed blocks from the unpacked texture too, byte for byte
            // the same, even for levels that the device has made.
            const size_t size = level == 0 ? 8 * block : level == 1 ? 2 * block : block;
            EXPECT_EQ(std::memcmp(packed->LockRect(level, nullptr), unpacked->LockRect(level, nullptr), size), 0)
                << format << " " << level;
        }
    }
}

TEST_F(TextureTest, DdsFilesKeepAllLevels)
{
    // Each level has its own colour, so the colour on screen tells which level was drawn.
    constexpr D3DCOLOR colours[] = {Red, Green, Blue};
    constexpr uint16_t packed[] = {0xF800, 0x07E0, 0x001F};
    for (D3DFORMAT format : {D3DFMT_DXT1, D3DFMT_DXT3, D3DFMT_DXT5, D3DFMT_A8R8G8B8, D3DFMT_X8R8G8B8})
    {
        Ref<IDirect3DTexture9> written;
        D3DXCreateTexture(*Device, 6, 4, 0, D3DUSAGE_NONE, format, D3DPOOL_MANAGED, written);
        ASSERT_EQ(written->GetLevelCount(), 3u);
        for (uint32_t level = 0; level < 3; ++level)
        {
            D3DSURFACE_DESC size = written->GetLevelDesc(level);
            Bytes texels;
            bool compressed = format < D3DFMT_X8R8G8B8 && format != D3DFMT_A8R8G8B8;
            // No level is more than four texels high, so its blocks form a single row: widths 6, 3
            // and 1 need 2, 1 and 1.
            uint32_t parts = compressed ? (size.Width + 3) / 4 : size.Width * size.Height;
            for (uint32_t i = 0; i < parts; ++i)
            {
                D3DCOLOR c = colours[level];
                Bytes part = compressed ? BlockOf(format, packed[level])
                                        : Bytes{uint8_t(c), uint8_t(c >> 8), uint8_t(c >> 16), uint8_t(c >> 24)};
                texels.insert(texels.end(), part.begin(), part.end());
            }
            Fill(*written, level, texels);
        }
        ASSERT_EQ(D3DXSaveTextureToFileA("Mod/Picture.dds", *written), D3D_OK);

        // Other case and a backslash must still find the file just saved.
        Ref<IDirect3DTexture9> read = Load(u"mod\\picture.DDS");
        ASSERT_TRUE(read) << format;
        EXPECT_EQ(read->GetLevelDesc(0).Format, format);
        EXPECT_EQ(read->GetLevelDesc(0).Width, 6u);
        EXPECT_EQ(read->GetLevelCount(), 3u);
        // Point filtering takes the nearest level unblended, so quads of 6x4, 3x2 and 1x1 show
        // pure red, green and blue.
        Device->SetSamplerState(0, D3DSAMP_MIPFILTER, D3DTEXF_POINT);
        EXPECT_EQ(Show(*read, 6, 4).At(5, 3), Red) << format;
        EXPECT_EQ(Show(*read, 3, 2).At(1, 1), Green) << format;
        EXPECT_EQ(Show(*read, 1, 1).At(0, 0), Blue) << format;
    }
}

// Of an image that is red and nearly clear.
TEST_F(TextureTest, DdsFilesOfEachFormat)
{
    // Alpha 0.2 is 51 of 255, or 0x33. With one bit it rounds to 0, and with two bits 0.6 rounds
    // to 1 of 3, or 0x55. Red has a luminance of 0.299, which is 0x4C in eight bits and 4 of 15,
    // or 0x44, in four. Formats without alpha show it as full.
    constexpr std::pair<DdsFormat, D3DCOLOR> cases[] = {
        {DdsFormat::Dxt1, 0xFFFF0000},        {DdsFormat::Dxt3, 0x33FF0000},
        {DdsFormat::Dxt5, 0x33FF0000},        {DdsFormat::L8, 0xFF4C4C4C},
        {DdsFormat::L16, 0xFF4C4C4C},         {DdsFormat::A8, 0x33000000},
        {DdsFormat::A4L4, 0x33444444},        {DdsFormat::A8L8, 0x334C4C4C},
        {DdsFormat::R5G6B5, 0xFFFF0000},      {DdsFormat::A4R4G4B4, 0x33FF0000},
        {DdsFormat::A1R5G5B5, 0x00FF0000},    {DdsFormat::R8G8B8, 0xFFFF0000},
        {DdsFormat::A8R8G8B8, 0x33FF0000},    {DdsFormat::A8B8G8R8, 0x33FF0000},
        {DdsFormat::A2R10G10B10, 0x55FF0000}, {DdsFormat::A2B10G10R10, 0x55FF0000},
        {DdsFormat::X8R8G8B8, 0xFFFF0000},    {DdsFormat::X8B8G8R8, 0xFFFF0000},
        {DdsFormat::R3G3B2, 0xFFFF0000},      {DdsFormat::A16B16G16R16, 0x33FF0000},
        {DdsFormat::R16F, 0xFFFFFFFF},        {DdsFormat::A16B16G16R16F, 0x33FF0000},
        {DdsFormat::R32F, 0xFFFFFFFF},        {DdsFormat::A32B32G32R32F, 0x33FF0000}};
    for (auto [format, seen] : cases)
    {
        Folder.Write("Made.dds", MakeDdsFile(PracticeImage(5, 3, {1, 0, 0, 0.2f}), format));
        Ref<IDirect3DTexture9> read = Load(u"Made.dds");
        ASSERT_TRUE(read) << int(format);
        EXPECT_EQ(read->GetLevelCount(), 3u);
        EXPECT_TRUE(Near(Show(*read, 5, 3).At(4, 2), seen)) << int(format);
        ASSERT_EQ(D3DXSaveTextureToFileA("Saved.dds", *read), D3D_OK);
        // Saving must keep the format that loading chose, without converting it.
        EXPECT_EQ(Load(u"Saved.dds")->GetLevelDesc(0).Format, read->GetLevelDesc(0).Format) << int(format);
    }
}

// The lower levels are made when the file has none.
TEST_F(TextureTest, DdsFileGetsAFullChainWhenItIsAskedFor)
{
    for (D3DFORMAT format : {D3DFMT_DXT1, D3DFMT_A8R8G8B8})
    {
        Ref<IDirect3DTexture9> written;
        D3DXCreateTexture(*Device, 4, 4, 1, D3DUSAGE_NONE, format, D3DPOOL_MANAGED, written);
        Fill(*written, 0, format == D3DFMT_DXT1 ? BlockOf(format, 0x07E0) : Bytes(64, 0xFF));
        D3DXSaveTextureToFileA("One.dds", *written);
        // The file holds one level, yet a 4x4 texture over one pixel is drawn from level 2, so the
        // colour below comes from a level made on loading.
        Ref<IDirect3DTexture9> read = Load(u"One.dds", D3DX_FULL_CHAIN);
        ASSERT_EQ(read->GetLevelCount(), 3u);
        Device->SetSamplerState(0, D3DSAMP_MIPFILTER, D3DTEXF_POINT);
        EXPECT_TRUE(Near(Show(*read).At(0, 0), format == D3DFMT_DXT1 ? Green : White));
    }
}

TEST_F(TextureTest, DdsFilesMayLackFlagsButNothingElse)
{
    Ref<IDirect3DTexture9> written;
    D3DXCreateTexture(*Device, 8, 4, 0, D3DUSAGE_NONE, D3DFMT_DXT5, D3DPOOL_MANAGED, written);
    D3DXSaveTextureToFileA("Whole.dds", *written);
    const std::string whole = *Files::ReadText("Whole.dds");
    ASSERT_TRUE(Load(u"Whole.dds"));
    std::string withoutFlags = whole;
    // In a DDS file these are the header's size and flags, and at 76 the same two fields of the
    // pixel format. The level count and the format code stay in place and must be used even so.
    withoutFlags.replace(4, 8, 8, '\0'); // as some writers leave them
    withoutFlags.replace(76, 8, 8, '\0');
    Folder.Write("WithoutFlags.dds", withoutFlags);
    ASSERT_TRUE(Load(u"WithoutFlags.dds"));
    EXPECT_EQ(Load(u"WithoutFlags.dds")->GetLevelCount(), 4u);
    EXPECT_FALSE(Load(u"Missing.dds"));
    // Every shorter length has to fail, from the empty file to one that lacks just the last byte
    // of the smallest level.
    for (size_t length = 0; length < whole.size(); ++length)
    {
        Folder.Write("Cut.dds", std::string_view(whole).substr(0, length));
        EXPECT_FALSE(Load(u"Cut.dds")) << length;
    }
    constexpr size_t height = 12, width = 16, levels = 28, code = 84, moreCaps = 112;
    for (size_t field : {height, width, levels, code, moreCaps})
    {
        // Repeated over four bytes these give a huge positive number and one with all bits set,
        // which is -1 when read as signed. Sizes computed from them can overflow, so the loader
        // has to refuse them first.
        for (uint8_t value : {uint8_t(0x7F), uint8_t(0xFF)})
        {
            std::string absurd = whole;
            absurd.replace(field, 4, 4, char(value));
            Folder.Write("Absurd.dds", absurd);
            EXPECT_FALSE(Load(u"Absurd.dds")) << field;
        }
    }
    std::string flat = whole;
    // A height of zero needs no texel data, so a check for missing bytes alone would not catch it.
    flat.replace(height, 4, 4, '\0');
    Folder.Write("Flat.dds", flat);
    EXPECT_FALSE(Load(u"Flat.dds"));
}
}
