/*
 * Checks the store of pictures and fonts through what it hands out and what reaches the screen:
 * one object for each name whatever its case, a substitute for files that can't be read, and a
 * limit on the memory that loaded pictures hold.
 */
#include "engine/gfx/gfxResource.h"
#include "platform/d3d9/DdsFile.h"
#include "tests/gui/draw/CanvasTest.h"

namespace
{
class GUIRenderManagerTest : public CanvasTest
{
protected:
    GUIRenderManagerTest()
    {
        // Blue, so that it can't be taken for the red pictures that the tests write.
        Folder.Write("Localization/zh_cn/UI/Texture/Error.dds", MakeDdsFile(Paint(4, 4, Blue), DdsFormat::Dxt1));
    }

    D3DCOLOR GetColour(const std::string& file)
    {
        Canvas.Clear();
        Canvas.AddQuad(Pictures.LoadTexture(file), Rect(0, 0, 4, 4), Rect(0, 0, 4, 4), {}, Everywhere);
        return ShowAndDraw().At(1, 1);
    }
};
}

TEST_F(GUIRenderManagerTest, SharesPicturesAndFontsUnderAnySpelling)
{
    Folder.Write("Red.dds", MakeDdsFile(Paint(4, 4, Red), DdsFormat::Dxt1));
    EXPECT_EQ(&Pictures.LoadTexture("Red.dds"), &Pictures.LoadTexture("RED.DDS"));
    EXPECT_TRUE(Near(GetColour("rEd.dds"), Red));
    UI::GUIFont& font = Pictures.CreateFont("None.ttf", 12);
    EXPECT_EQ(&Pictures.CreateFont("NONE.ttf", 12), &font);
    EXPECT_NE(&Pictures.CreateFont("None.ttf", 13), &font);
}

TEST_F(GUIRenderManagerTest, ShowsTheErrorPictureForABrokenOne)
{
    EXPECT_TRUE(Near(GetColour("missing.dds"), Blue));
    const std::string whole = MakeDdsFile(Paint(4, 4, Red), DdsFormat::Dxt1);
    for (size_t length = 0; length < whole.size(); ++length)
    {
        const std::string name = Format("cut%d.dds", length);
        // Each length gets a file name of its own, as a name asked for again would give the
        // picture already loaded under it.
        Folder.Write(name, whole.substr(0, length));
        EXPECT_TRUE(Near(GetColour(name), Blue)) << length;
    }
}

// 16 MB each, of which 100 MB may stay.
TEST_F(GUIRenderManagerTest, LetsGoWhatHasNotBeenDrawnForLongest)
{
    const std::vector<std::byte> texels(4096 * 4096);
    const std::vector<std::byte> file = *DdsFile{4096, 4096, D3DFMT_DXT5, {texels}}.Write();
    Folder.Write("Large.dds", {reinterpret_cast<const char*>(file.data()), file.size()});
    const size_t before = QZ3D::GetResourceCount();
    auto use = [&](size_t number)
    {
        Pictures.BeginFrame();
        // The extra slashes make another name for the same file. GetEngineTexture() is what loads
        // the picture and counts as its use in this frame.
        Pictures.LoadTexture(std::string(number, '/') + "Large.dds").GetEngineTexture(); // each has another name
        return QZ3D::GetResourceCount() - before;
    };
    for (size_t i = 0; i < 6; ++i)
    {
        EXPECT_EQ(use(i), i + 1);
    }
    EXPECT_EQ(use(0), 6u);
    // Six pictures take 96 MB and a seventh would make 112. Number 0 was just used again, so
    // number 1 is the oldest and goes.
    EXPECT_EQ(use(6), 6u); // without the second
    EXPECT_EQ(use(0), 6u);
    EXPECT_EQ(use(1), 6u); // comes back for the third

    // A frame that needs more gets it.
    for (size_t i = 0; i < 8; ++i)
    {
        // No BeginFrame() here: all eight belong to one frame, so none may go, though they take
        // 128 MB.
        Pictures.LoadTexture(std::string(i, '/') + "Large.dds").GetEngineTexture();
    }
    EXPECT_EQ(QZ3D::GetResourceCount() - before, 8u);
}
