/*
 * Renders real widgets into a picture and checks single pixels, so that a change to a widget is
 * followed all the way to what the player sees. Each test changes the panel, the label or a widget
 * of its own, and DrawFrame then lets the manager render before the canvas draws. The textures are
 * plain colors, which makes the color of a pixel tell which widget or which frame of a texture
 * covers it.
 */
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "gui/widget/GUIWindow.h"
#include "platform/Clock.h"
#include "tests/CountAllocations.h"
#include "tests/gui/draw/CanvasTest.h"

namespace
{
// A red window at (10, 10) with a green label in it.
class WidgetPictureTest : public CanvasTest
{
protected:
    WidgetPictureTest()
    {
        // The files have to be there before SetTexture names them.
        Folder.Write("Red.dds", MakeDdsFile(Paint(32, 32, Red), DdsFormat::A8R8G8B8));
        Folder.Write("Green.dds", MakeDdsFile(Paint(8, 8, Green), DdsFormat::A8R8G8B8));
        Panel.SetTexture("Red.dds");
        Label.SetTexture("Green.dds");
    }
    ~WidgetPictureTest() override { UI::GUIManager::Destroy(); }

    const Picture& DrawFrame()
    {
        Manager.Render();
        return Draw();
    }

    UI::GUIManager& Manager = UI::GUIManager::BeginAnew();
    UI::GUIWindow& Panel = Manager.AddWindow(Rect(10, 10, 30, 30));
    // Its place counts from the panel's corner, so it covers (14, 14) to (22, 22) of the picture.
    UI::GUIText& Label = Manager.AddText(Rect(4, 4, 12, 12), &Panel);
};
}

TEST_F(WidgetPictureTest, AFrameWithoutChangesAllocatesNothing)
{
    const Picture first = DrawFrame();
    EXPECT_TRUE(Near(first.At(11, 11), Red));
    EXPECT_TRUE(Near(first.At(15, 15), Green));
    // Counted only after a first frame has been rendered, since that one may still have to set
    // things up.
    EXPECT_EQ(CountAllocations([this] { Manager.Render(); }), 0u);
    EXPECT_EQ(Draw().Pixels, first.Pixels);
}

TEST_F(WidgetPictureTest, ShowsWhatHasChanged)
{
    DrawFrame();
    Label.SetPosition({0, 0});
    EXPECT_TRUE(Near(DrawFrame().At(11, 11), Green));
    Panel.SetPosition({40, 10});
    const Picture& moved = DrawFrame();
    EXPECT_TRUE(Near(moved.At(11, 11), SkyWithoutMap));
    EXPECT_TRUE(Near(moved.At(41, 11), Green));
    EXPECT_TRUE(Near(moved.At(55, 25), Red));
    Panel.SetVisible(false);
    EXPECT_TRUE(Near(DrawFrame().At(41, 11), SkyWithoutMap));
}

TEST_F(WidgetPictureTest, ACheckBoxShowsWhetherItIsTickedUnlessItIsDisabled)
{
    PracticeImage frames = Paint(8, 24, Red);
    // 128 pixels are 16 rows of 8: rows 8 to 15 turn green for ticked, rows 16 to 23 blue for
    // disabled, and the red above them stands for unticked.
    for (uint32_t i = 0; i < 128; ++i)
    {
        frames.At(i % 8, 8 + i / 8) = i < 64 ? glm::vec4(0, 1, 0, 1) : glm::vec4(0, 0, 1, 1);
    }
    Folder.Write("Frames.dds", MakeDdsFile(frames, DdsFormat::A8R8G8B8));
    UI::GUICheckBox& box = Manager.AddCheckBox(Rect(40, 10, 48, 18));
    box.SetTexture("Frames.dds");
    for (const auto& [enabled, checked, color] :
         {std::tuple(true, false, Red), {true, true, Green}, {false, true, Blue}, {false, false, Blue}})
    {
        box.SetEnable(enabled);
        box.SetChecked(checked);
        EXPECT_TRUE(Near(DrawFrame().At(44, 14), color)) << enabled << checked;
    }
}

TEST_F(WidgetPictureTest, APictureInATextMoves)
{
    PracticeImage frames = Paint(32, 8, Red);
    for (uint32_t i = 0; i < 64; ++i)
    {
        frames.At(8 + i % 8, i / 8) = {0, 0, 1, 1};
    }
    Folder.Write("Frames.dds", MakeDdsFile(frames, DdsFormat::A8R8G8B8));
    Folder.AddFont();
    const UI::TextPicture face{.Length = 1,
                               .Texture = &Pictures.LoadTexture("Frames.dds"),
                               .Source = Rect(0, 0, 8, 8),
                               .Frames = 2,
                               .FrameTime = 100,
                               .NextFrame = {8, 0}};
    Clock::SetByHand(1000, 0);
    Label.SetFont(&Pictures.CreateFont("Font.ttf", 4));
    Label.SetRules({.FindPicture = [=](std::u16string_view) { return face; }});
    Label.SetText(u"x");
    EXPECT_TRUE(Near(DrawFrame().At(18, 18), Red));
    // The first frame lasts from 1000 until just before 1100, so 99 still shows red and one more
    // shows blue. After another 100 both frames have had their turn and red comes back.
    Clock::Advance(99);
    EXPECT_TRUE(Near(DrawFrame().At(18, 18), Red));
    Clock::Advance(1);
    EXPECT_TRUE(Near(DrawFrame().At(18, 18), Blue));
    Clock::Advance(100);
    EXPECT_TRUE(Near(DrawFrame().At(18, 18), Red));
    // The clock is shared, so a test that runs later would find it standing still.
    Clock::RunByItself();
}
