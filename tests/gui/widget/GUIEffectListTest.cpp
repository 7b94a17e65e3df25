/*
 * Draws a small scene of windows frame by frame and checks, by the colour of pixels, where an
 * effect lies between them and when it ends. Time reaches the effects through CurrentFrame, which
 * DrawFrame sets for the length of one Render. The fixture itself listens for effects that finish,
 * so the tests can tell an ending that is reported from one that is not.
 */
#include "core/config/FrameInfo.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "gui/widget/GUIWindow.h"
#include "tests/gui/draw/CanvasTest.h"
#include "tests/Show/effect/CardEffect.h"

namespace
{
// A red window near the lower edge of the world, where the ground is close, and a blue one that covers a part of it.
// The red one has a label whose effect is a white square for two frames.
class GUIEffectListTest : public CanvasTest, protected UI::IGUIEffectEvent
{
protected:
    GUIEffectListTest()
    {
        WriteCardEffect("Card.eff", std::vector<PracticeAnimation::Frame>(2));
        Folder.Write("Red.dds", MakeDdsFile(Paint(32, 32, Red), DdsFormat::A8R8G8B8));
        Folder.Write("Blue.dds", MakeDdsFile(Paint(32, 32, Blue), DdsFormat::A8R8G8B8));
        Manager.SetRect(Rect(0, 0, 64, 48));
        Panel.SetTexture("Red.dds");
        Manager.AddWindow(Rect(25, 24, 45, 46)).SetTexture("Blue.dds");
        Label.SetEffectName("Card.eff");
        Manager.GetEffects().Listeners.Add(this);
    }
    // The manager has been given this fixture as a listener, so it must not outlive it.
    ~GUIEffectListTest() override { UI::GUIManager::Destroy(); }
    void SetUp() override
    {
        CanvasTest::SetUp();
        View().LoadSceneMap("Field");
    }

    const Picture& DrawFrame(uint32_t elapsed = 0)
    {
        CurrentFrame.Elapsed = elapsed;
        Manager.Render();
        // Set back before Draw, so that the time passes just once per frame.
        CurrentFrame.Elapsed = 0;
        return Draw();
    }
    void OnEffectFinished(UI::IGUIElement& element) override
    {
        EXPECT_EQ(&element, &Label);
        ++EndCount;
    }

    UI::GUIManager& Manager = UI::GUIManager::BeginAnew();
    UI::GUIWindow& Panel = Manager.AddWindow(Rect(10, 24, 30, 46));
    UI::GUIText& Label = Manager.AddText(Rect(8, 8, 18, 16), &Panel); // its middle is at (23, 36)
    int EndCount = 0;
};
}

TEST_F(GUIEffectListTest, AnEffectLiesBetweenItsWindowAndTheNext)
{
    Label.BindEffect(0.3f);
    const Picture& picture = DrawFrame();
    EXPECT_TRUE(Near(picture.At(12, 36), Red));
    EXPECT_TRUE(Near(picture.At(23, 36), White));
    EXPECT_TRUE(Near(picture.At(26, 36), Blue));
    // The label's middle moves along with its window, from (23, 36) to (13, 12).
    Panel.SetPosition({0, 0});
    EXPECT_TRUE(Near(DrawFrame().At(13, 12), White));
    Label.UnbindEffect();
    EXPECT_TRUE(Near(DrawFrame().At(13, 12), Red));
    EXPECT_EQ(EndCount, 0);
}

TEST_F(GUIEffectListTest, EndsWithItsTimeAndWithWhatItIsOn)
{
    Label.BindEffect(0.3f, false);
    DrawFrame(66);
    EXPECT_TRUE(Near(DrawFrame().At(23, 36), Red));
    EXPECT_EQ(EndCount, 1);

    Label.BindEffect(0.3f);
    EXPECT_TRUE(Near(DrawFrame(660).At(23, 36), White)); // goes on and on
    // Hiding the window ends even a repeating effect and reports it, and showing the window again
    // does not bring it back. Closing the label, further down, ends its effect without a report.
    Panel.SetVisible(false);
    DrawFrame();
    EXPECT_EQ(EndCount, 2);
    Panel.SetVisible(true);
    EXPECT_TRUE(Near(DrawFrame().At(23, 36), Red));

    Label.BindEffect(0.3f);
    Label.Close();
    EXPECT_TRUE(Near(DrawFrame().At(23, 36), Red));
    EXPECT_TRUE(Manager.GetEffects().IsEmpty());
    EXPECT_EQ(EndCount, 2);
}
