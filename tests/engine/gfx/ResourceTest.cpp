/*
 * Checks how textures, buffers, render targets and the texture cache are made, filled, locked and
 * released, and which requests are refused with null or false. Several tests compare
 * GetResourceCount before and after, so a refused or dropped object that stayed counted would
 * show. The last test works on a vertex format alone and needs no renderer.
 */
#include "engine/gfx/gfxResourceCache.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/GameFolder.h"

using namespace QZ3D;

namespace
{
using ResourceTest = RendererTest;

TEST_F(ResourceTest, TexturesOfEachKind)
{
    const struct
    {
        gfxFormat Format;
        gfxTextureKind Kind;
        // With 0 the whole chain is made: 16x8, 8x4, 4x2, 2x1 and 1x1 are five levels. A render
        // target gets one level even when five are asked for.
        int32_t Levels;
        uint32_t LevelsMade; // 0: refused
    } cases[] = {
        {gfxFormat::A8R8G8B8, gfxTextureKind::Managed, 0, 5},
        {gfxFormat::A8R8G8B8, gfxTextureKind::Managed, MipmapsByDevice, 1}, // the device keeps the others to itself
        {gfxFormat::DXT3, gfxTextureKind::Managed, MipmapsByDevice, 1},
        {gfxFormat::DXT5, gfxTextureKind::Dynamic, 1, 1},
        {gfxFormat::R32F, gfxTextureKind::RenderTarget, 5, 1},
        {gfxFormat(7), gfxTextureKind::Managed, 1, 0},
        {gfxFormat::A8R8G8B8, gfxTextureKind(3), 1, 0},
    };
    for (const auto& [format, kind, levels, levelsMade] : cases)
    {
        SCOPED_TRACE(testing::Message() << "format " << uint32_t(format) << ", levels " << levels);
        size_t before = GetResourceCount();
        auto texture = CreateTexture(16, 8, format, kind, false, levels);
        // A fatal check, since the table's remaining expectations make sense just when creation
        // went as foretold.
        ASSERT_EQ(texture != nullptr, levelsMade != 0);
        // The comparison adds 1 for a texture that was made and 0 for a refused one, which must
        // leave the count as it was.
        EXPECT_EQ(GetResourceCount(), before + (texture != nullptr));
        if (texture)
        {
            EXPECT_EQ(texture->GetLevelCount(), levelsMade);
            EXPECT_EQ(texture->GetFormat(), format);
            EXPECT_EQ(texture->GetWidth(), 16u);
            EXPECT_EQ(texture->GetHeight(), 8u);
            // Levels count from 0, so this asks for the one just past the last.
            EXPECT_EQ(texture->Lock(levelsMade), nullptr);
        }
    }
}

// A fill that would cross an edge is refused whole, not cut to fit. In 32 bits 0xFFFFFFFF + 2
// wraps to 1, as does 2 + ~0u, so a plain test of the sum against 16 would let those cases
// through. An empty rectangle may stand at 16, 16 but not start at 17.
TEST_F(ResourceTest, FillStaysInsideTheTexture)
{
    const std::vector<D3DCOLOR> texels(16 * 16, 0xFF112233);
    auto texture = CreateTexture(16, 16, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    const struct
    {
        uint32_t X, Y, Width, Height;
        bool Done;
    } cases[] = {
        {14, 0, 4, 1, false},  {0, 15, 1, 2, false}, {17, 0, 0, 1, false}, {0xFFFFFFFF, 0, 2, 1, false},
        {0, 2, 1, ~0u, false}, {12, 14, 4, 2, true}, {16, 16, 0, 0, true},
    };
    for (const auto& [x, y, width, height, done] : cases)
    {
        EXPECT_EQ(texture->Fill(texels.data(), x, y, width, height), done) << x << ", " << y;
    }
    // Row 15 is the last one, reached by stepping over 15 rows of 16 texels. The accepted fill
    // covers columns 12 to 15 of rows 14 and 15, so column 11 must still be zero.
    auto* row = static_cast<D3DCOLOR*>(texture->Lock(0)) + 15 * 16;
    EXPECT_EQ(row[11], 0u);
    EXPECT_EQ(row[12], 0xFF112233);
    EXPECT_EQ(row[15], 0xFF112233);
    texture->Unlock(0);

    // These formats take fewer than four bytes a texel, so copying 32-bit colours for the full
    // size would run past their memory.
    for (gfxFormat smaller : {gfxFormat::A8, gfxFormat::R5G6B5, gfxFormat::DXT5})
    {
        auto other = CreateTexture(16, 16, smaller, gfxTextureKind::Managed);
        EXPECT_FALSE(other->Fill(texels.data(), 0, 0, 16, 16)) << uint32_t(smaller);
    }
}

TEST_F(ResourceTest, TexturesComeFromFilesAndGoThere)
{
    GameFolder folder;
    auto texture = CreateTexture(2, 2, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    const D3DCOLOR texels[] = {1, 2, 3, 4};
    texture->Fill(texels, 0, 0, 2, 2);
    EXPECT_TRUE(texture->SaveToFile("Saved.dds"));

    // The name differs from the saved one in case and has a leading "./", yet must lead to the
    // same file.
    auto loaded = CreateTextureFromFile(u"./saved.DDS", gfxTextureKind::Dynamic);
    ASSERT_TRUE(loaded);
    auto* data = static_cast<D3DCOLOR*>(loaded->Lock(0));
    EXPECT_TRUE(std::equal(data, data + 4, texels));
    loaded->Unlock(0);

    // Starts with the right letters but ends before a header could be complete; loading has to
    // give null just as for a missing file.
    folder.Write("Broken.dds", "DDS and nothing else");
    EXPECT_EQ(CreateTextureFromFile(u"Broken.dds"), nullptr);
    EXPECT_EQ(CreateTextureFromFile(u"Missing.dds"), nullptr);
}

TEST_F(ResourceTest, OnlyRenderTargetTexturesAreDrawnTo)
{
    auto texture = CreateTexture(8, 8, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    size_t before = GetResourceCount();
    EXPECT_EQ(CreateRenderTarget(*texture, true), nullptr);
    // The refused target must not stay behind in the count.
    EXPECT_EQ(GetResourceCount(), before);
}

TEST_F(ResourceTest, TheCacheKeepsTheFirstOfEachKey)
{
    size_t before = GetResourceCount();
    auto make = [] { return CreateTexture(8, 8, gfxFormat::A8R8G8B8, gfxTextureKind::Managed); };
    gfxTextureCache& cache = gfxTextureCache::Instance();
    gfxTexture* first = cache.Add(7, make());
    EXPECT_NE(first, nullptr);
    // The key is taken, so the new texture is turned away and released; the count below rises by
    // one, not two.
    EXPECT_EQ(cache.Add(7, make()), nullptr);
    // Null is not stored, so key 8 stays unknown to Find.
    EXPECT_EQ(cache.Add(8, nullptr), nullptr);
    EXPECT_EQ(cache.Find(7), first);
    EXPECT_EQ(cache.Find(8), nullptr);
    EXPECT_EQ(GetResourceCount(), before + 1);
    // The cache owns its textures: destroying it brings the count back, and the pointer in first
    // is dead from here on.
    gfxTextureCache::Destroy();
    EXPECT_EQ(GetResourceCount(), before);
}

TEST_F(ResourceTest, BuffersLockOnceAndKeepWhatIsStatic)
{
    // Four vertices of 8 bytes make 32 bytes, so data[7] is the last four, at offset 28.
    auto buffer = CreateVertexBuffer(8, gfxBufferKind::Static, 4);
    auto* data = static_cast<uint32_t*>(buffer->Lock());
    // A second lock is refused while the first is held.
    EXPECT_EQ(buffer->Lock(), nullptr);
    data[7] = 77;
    buffer->Unlock();
    // One Unlock too many has to be harmless.
    buffer->Unlock();
    EXPECT_EQ(*static_cast<uint32_t*>(buffer->Lock(28, 4, gfxLock::Read)), 77u);
    buffer->Unlock();
    // 28 + 8 is 36, past the end at 32.
    EXPECT_EQ(buffer->Lock(28, 8), nullptr);
    EXPECT_NE(buffer->Lock(), nullptr); // a lock that failed leaves none behind

    EXPECT_EQ(CreateVertexBuffer(8, gfxBufferKind(3), 4), nullptr);
    EXPECT_EQ(CreateVertexBuffer(0x10000, gfxBufferKind::Static, 0x10000), nullptr); // more than 32 bits of bytes
    EXPECT_EQ(CreateIndexBuffer(0, gfxBufferKind::Static), nullptr);
}

TEST(VertexFormat, CountsBytesAndCoordinates)
{
    gfxVertexFormat format{{gfxElementType::Float3, gfxElementUsage::Position},
                           {gfxElementType::Colour, gfxElementUsage::Diffuse}};
    // Three floats are 12 bytes and a colour 4. Float2 then adds 8 to make 24, while the Float4
    // marked 1 is counted apart, as 16.
    EXPECT_EQ(format.GetVertexSize(), 16u);
    format.AddElement({gfxElementType::Float2, gfxElementUsage::TexCoord});
    format.AddElement({gfxElementType::Float4, gfxElementUsage::TexCoord, 1});
    EXPECT_EQ(format.GetVertexSize(), 24u);
    EXPECT_EQ(format.GetVertexSize(1), 16u);
}
}
