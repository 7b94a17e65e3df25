/*
 * Checks the layer of images and buttons by the pixels it draws, the events it reports and the
 * window messages it claims to have handled. MoveTo, Send and DrawAt play the pointer, its button
 * and the passing of a frame. The color under the pointer tells a button's state: red at rest,
 * green with the pointer on it, blue while pressed.
 */
#include "core/config/FrameInfo.h"
#include "gui/world/ImageUIManager.h"
#include "platform/WindowMessages.h"
#include "tests/gui/draw/CanvasTest.h"

namespace
{
using Kind = ImageUIEvent::Kind;

// Two buttons that overlap, of three frames each: red, green and blue.
class ImageUIManagerTest : public CanvasTest, protected IReceiver
{
protected:
    ImageUIManagerTest()
    {
        PracticeImage frames(8, 24);
        for (uint32_t i = 0; i < 8 * 24; ++i)
        {
            frames.At(i % 8, i / 8) = glm::vec4(i / 64 == 0, i / 64 == 1, i / 64 == 2, 1);
        }
        Folder.Write("Frames.dds", MakeDdsFile(frames, DdsFormat::A8R8G8B8));
    }
    ~ImageUIManagerTest() override
    {
        ImageUIManager::Destroy();
        // CurrentFrame is global, and the next test would begin with this one's cursor.
        CurrentFrame = {};
    }

    void OnReceive(const ImageUIEvent& event) override
    {
        Heard.push_back(event.What);
        if (event.What == Kind::Clicked && RemoveWhenClicked)
        {
            // This runs while the layer is still delivering the click of that very element, so
            // removal must not free it at once.
            Layer.RemoveElement(*event.Sender);
        }
    }

    ImageUIButton& AddButton(float left)
    {
        ImageUIButton& button = Layer.CreateButton("Frames.dds", Rect(0, 0, 8, 8), {left, 10}, "Font.ttf", 9);
        button.SetReceiver(this);
        return button;
    }

    D3DCOLOR DrawAt(int x)
    {
        Layer.EndUpdate();
        return Draw().At(x, 12);
    }
    // Only stores the position. The change of color shows in the DrawAt that follows, which ends
    // the update.
    void MoveTo(int x) { CurrentFrame.CursorPos = {x, 12}; }
    bool Send(uint32_t message, int x) { return Layer.OnWindowMessage(message, 0, PackWords(x, 12)); }

    ImageUIManager& Layer = ImageUIManager::BeginAnew();
    std::vector<Kind> Heard;
    bool RemoveWhenClicked = false;
};
}

TEST_F(ImageUIManagerTest, AButtonShowsItsStateAndTellsOfClicks)
{
    AddButton(10);
    EXPECT_TRUE(Near(DrawAt(12), Red));
    MoveTo(12);
    EXPECT_TRUE(Near(DrawAt(12), Green));
    EXPECT_FALSE(Send(WM_LBUTTONUP, 12)) << "it went down elsewhere";
    EXPECT_TRUE(Send(WM_LBUTTONDOWN, 12));
    EXPECT_TRUE(Near(DrawAt(12), Blue));
    EXPECT_TRUE(Send(WM_LBUTTONUP, 12));
    EXPECT_TRUE(Near(DrawAt(12), Green));
    MoveTo(40);
    EXPECT_TRUE(Near(DrawAt(12), Red));
    EXPECT_FALSE(Send(WM_LBUTTONDOWN, 40));
    // Entered comes a second time because the button goes back to that state when it is let go
    // with the pointer still on it.
    EXPECT_EQ(Heard, (std::vector{Kind::Entered, Kind::Pressed, Kind::Clicked, Kind::Entered, Kind::Left}));
}

TEST_F(ImageUIManagerTest, TheUpperOneTakesTheClickAndMayRemoveItself)
{
    AddButton(10);
    ImageUIButton& upper = AddButton(14);
    // It covers the upper button exactly, but being hidden it must not take the click.
    Layer.CreateImage("Frames.dds", Rect(0, 8, 8, 16), {14, 10}).SetVisible(false);
    RemoveWhenClicked = true;
    MoveTo(16);
    DrawAt(16);
    Send(WM_LBUTTONDOWN, 16);
    Send(WM_LBUTTONUP, 16);
    EXPECT_EQ(upper.GetRect().Left, 14) << "its memory stays until the next frame";
    EXPECT_TRUE(Near(DrawAt(16), Green)) << "the lower one is under the pointer now";
    EXPECT_TRUE(Near(DrawAt(20), SkyWithoutMap));
}
