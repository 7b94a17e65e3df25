/*
 * Lays blue decals on a field of grass and looks for them in the drawn picture. The fixture
 * prepares the patch and the map, then opens the view; the tests call Update on decals and then
 * Draw, and count or place the pixels that IsLit takes for blue.
 */
#include "Show/decal/HVDecalSystem.h"
#include "tests/Show/WorldTest.h"

using namespace QZ3D;

namespace
{
class HVDecalSystemTest : public WorldTest
{
protected:
    HVDecalSystemTest()
    {
        PracticeImage patch(16, 16, {0, 0, 0, 1}); // its rim goes on over the rest of the ground
        for (uint32_t i = 0; i < 14 * 14; ++i)
        {
            // White fills columns and rows 1 to 14 and leaves a black rim one pixel wide. The
            // decal is added to the ground, so black changes nothing.
            patch.At(1 + i % 14, 1 + i / 14) = glm::vec4(1.0f);
        }
        Folder.Write("Mod/Halo/Patch.dds", MakeDdsFile(patch, DdsFormat::Dxt1));
        Write("Field.map", MakeField(40, 80, 0.3f));
        StartView(0, 0);
        View().LoadSceneMap("Field");
    }

    static std::unique_ptr<CHVDecal> Make(const char* picture)
    {
        auto decal = HVDecalSystem::Instance().CreateDecal(picture, gfxBlend::One, gfxBlend::One);
        decal->Size = 8;
        decal->Colour = 0xFF0000FF;
        return decal;
    }
    size_t CountLit() { return size_t(std::ranges::count_if(Draw().Pixels, IsLit)); }
    // The grass has no blue, and the sky has red as well.
    static bool IsLit(D3DCOLOR colour) { return (colour & 0xFF) > 0x80 && (colour >> 16 & 0xFF) < 0x40; }
};
}

TEST_F(HVDecalSystemTest, ADecalCoversItsSquareOfTheGround)
{
    std::unique_ptr<CHVDecal> decal = Make("Patch.dds");
    decal->Position = {2, 0, 1};
    decal->Update();
    const Picture& picture = Draw();
    for (int i = 0; i < picture.Width * picture.Height; ++i)
    {
        const glm::vec3 ground = View().ScreenToWorld({i % picture.Width, i / picture.Width});
        const float distance = std::max(std::abs(ground.x - 2), std::abs(ground.z - 1)); // from the middle
        // The decal reaches 4 from its middle, its white part 8 * 14 / 16 / 2 = 3.5. Pixels
        // between 2.8 and 4.4 are left out because the edge is blurred there, as are those for
        // which ScreenToWorld gives zero.
        if (ground != glm::vec3(0.0f) && std::abs(distance - 3.6f) > 0.8f)
        {
            EXPECT_EQ(IsLit(picture.Pixels[size_t(i)]), distance < 4) << ground.x << ", " << ground.z;
        }
    }
}

TEST_F(HVDecalSystemTest, ADecalIsSeenAsLongAsItIsLaid)
{
    std::unique_ptr<CHVDecal> first = Make("Patch.dds"), second = Make("Patch.dds"), missing = Make("Nothing.dds");
    auto layAndCount = [&](std::initializer_list<CHVDecal*> decals)
    {
        for (CHVDecal* decal : decals)
        {
            decal->Update();
        }
        return CountLit();
    };
    // The squares are 8 wide, so from -16 to -8 and from -4 to 4 they do not overlap and their
    // pixels add up.
    second->Position = {-12, 0, 0};
    const size_t one = layAndCount({first.get()});
    EXPECT_GT(one, 50u);
    EXPECT_GT(layAndCount({first.get(), second.get()}), one + 50);
    // Neither of the other two was updated for this picture, so they are gone as well: an update
    // lasts for one drawing.
    EXPECT_EQ(layAndCount({missing.get()}), 0u);
    first->Update();
    // A decal that is destroyed between its update and the drawing must not be drawn.
    first.reset();
    EXPECT_EQ(CountLit(), 0u);
}
