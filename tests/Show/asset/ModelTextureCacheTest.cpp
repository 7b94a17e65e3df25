/*
 * Writes small pictures of one colour into a folder and checks when the cache shares, keeps,
 * reuses or reloads their textures. Pointers tell whether two names got the same texture, and
 * IsRed tells which picture is in it. A texture counts as idle once no ModelTexture holds it, so
 * the order in which the tests keep and drop them decides what the cache may do.
 */
#include "practice/formats/DdsFile.h"
#include "Show/asset/ModelTextureCache.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/GameFolder.h"

namespace
{
class ModelTextureCacheTest : public RendererTest
{
protected:
    void Write(const char* file, uint32_t size, float red, DdsFormat format = DdsFormat::Dxt1)
    {
        Folder.Write(file, MakeDdsFile(PracticeImage(size, size, {red, 0, 0, 1}), format));
    }

    // The first block begins with its two colours, of which red has the highest bits.
    static bool IsRed(QZ3D::gfxTexture& texture)
    {
        auto* block = static_cast<const uint16_t*>(texture.Lock(0));
        // The top five bits run from 0 to 31, so above 15 is the upper half. This fits Dxt1 alone,
        // as a Dxt5 block begins with its alpha.
        bool isRed = block && block[0] >> 11 > 15;
        texture.Unlock(0);
        return isRed;
    }

    GameFolder Folder;
    ModelTextureCache& Cache = ModelTextureCache::Instance();
};

TEST_F(ModelTextureCacheTest, SharesATextureAndKeepsItWhenIdle)
{
    Write("A.dds", 16, 1);
    ModelTexture first = Cache.Acquire("A.dds"), second = Cache.Acquire("A.dds");
    ASSERT_TRUE(first);
    EXPECT_EQ(first, second);
    // 16, 8, 4, 2 and 1.
    EXPECT_EQ(first->GetLevelCount(), 5u);
    EXPECT_TRUE(IsRed(*first));
    QZ3D::gfxTexture* texture = first.get();
    first.reset();
    second.reset();
    Folder.Write("A.dds", "");
    EXPECT_EQ(Cache.Acquire("A.dds").get(), texture) << "not read again";
}

TEST_F(ModelTextureCacheTest, GivesAnIdleTextureToAnotherPictureLikeIt)
{
    Write("Old.dds", 16, 1);
    Write("Larger.dds", 32, 0);
    Write("Other.dds", 16, 0, DdsFormat::Dxt5);
    Write("New.dds", 16, 0);
    // The handle dies at the end of this line, so the texture is idle from here on and the plain
    // pointer serves for comparing.
    QZ3D::gfxTexture* old = Cache.Acquire("Old.dds").get();
    ModelTexture larger = Cache.Acquire("Larger.dds"), other = Cache.Acquire("Other.dds");
    EXPECT_NE(larger.get(), old);
    EXPECT_NE(other.get(), old);

    std::string oneLevel = MakeDdsFile(PracticeImage(16, 16), DdsFormat::Dxt1);
    // Byte 28 of a DDS file begins the number of its levels. Size and format still match the old
    // texture, so the level count alone keeps it from being reused.
    oneLevel[28] = 1;
    Folder.Write("OneLevel.dds", oneLevel);
    ModelTexture flat = Cache.Acquire("OneLevel.dds");
    EXPECT_NE(flat.get(), old);

    ModelTexture reused = Cache.Acquire("New.dds");
    ASSERT_EQ(reused.get(), old);
    EXPECT_FALSE(IsRed(*reused));
    // Its texture now holds the new picture and is in use, so the file has to be read into another
    // one.
    ModelTexture again = Cache.Acquire("Old.dds");
    EXPECT_NE(again, reused);
    EXPECT_TRUE(IsRed(*again));
}

TEST_F(ModelTextureCacheTest, TriesAMissingFileAgainOnceNobodyHoldsIt)
{
    Folder.Write("A.dds", "DDS ");
    ModelTexture missing = Cache.Acquire("A.dds");
    EXPECT_FALSE(missing);
    Write("A.dds", 16, 1);
    // The null handle still counts as held, so the failure is remembered although the file is good
    // by now.
    EXPECT_FALSE(Cache.Acquire("A.dds"));
    missing.reset();
    EXPECT_TRUE(Cache.Acquire("A.dds"));
}

TEST_F(ModelTextureCacheTest, FillsOnlyWhatIsLikeThePicture)
{
    Write("Red.dds", 16, 1);
    Write("Black.dds", 16, 0);
    Write("Black5.dds", 16, 0, DdsFormat::Dxt5);
    Write("Larger.dds", 32, 0);
    ModelTexture texture = Cache.Acquire("Red.dds");
    for (const char* other : {"Black5.dds", "Larger.dds"})
    {
        EXPECT_FALSE(FillTexture(*texture, *ReadTextureFile(other).Picture)) << other;
        // A refused picture must leave the old one untouched.
        EXPECT_TRUE(IsRed(*texture));
    }
    EXPECT_TRUE(FillTexture(*texture, *ReadTextureFile("Black.dds").Picture));
    EXPECT_FALSE(IsRed(*texture));
}
}
