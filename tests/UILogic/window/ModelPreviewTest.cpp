/*
 * Draws model figures into GUI widgets over a running world and judges them by the colours of the
 * finished picture. Each ModelPreview belongs to one widget and takes a stage in the render
 * manager for as long as it lives. DrawAll renders the interface first and the scene after it; the
 * tests then look at single pixels or count those of a colour. The figures are plain boxes of one
 * colour, so their size in the picture can be worked out.
 */
#include "gui/widget/GUIManager.h"
#include "tests/Show/object/BoxFigures.h"
#include "tests/Show/WorldTest.h"
#include "UILogic/window/ModelPreview.h"

using namespace QZ3D;

namespace
{
class ModelPreviewTest : public WorldTest
{
protected:
    ModelPreviewTest()
    {
        StartView(0, 0);
        View().LoadSceneMap("Field");
        // Made after the view and as small as 64 by 48, so the coordinates in the tests are pixels
        // of a tiny picture.
        UI::GUIManager::BeginAnew().SetRect(UI::GUIRect::FromEdges(0, 0, 64, 48));
    }
    // Runs before the base class is taken down, so the widgets go first.
    ~ModelPreviewTest() override { UI::GUIManager::Destroy(); }

    static UI::IGUIElement& AddWidget(float left, float right)
    {
        return UI::GUIManager::Instance().Add<UI::IGUIElement>(UI::GUIRect::FromEdges(left, 0, right, 48));
    }
    const Picture& DrawAll()
    {
        UI::GUIManager::Instance().Render();
        return Draw();
    }
    static size_t Count(const Picture& picture, D3DCOLOR colour)
    {
        return size_t(
            std::ranges::count_if(picture.Pixels, [&](D3DCOLOR each) { return bool(Near(each, colour, 12)); }));
    }
    // The first free priority from 7 on, less 7: with 7 and 8 taken it finds 9 and gives 2. This
    // holds as long as the previews take theirs without a gap.
    static int32_t CountStages() { return View().GetPipeline()->GetRenderManager().FindFreePriorities(7, 1) - 7; }

    static constexpr D3DCOLOR Red = 0xFFFF0000, Blue = 0xFF0000FF, Ground = 0xFF0F1515;
    static HVObjectDesc WriteBox(const char* name, D3DCOLOR colour)
    {
        return BoxFigures::WriteMonster(name, BoxFigures::MakeBox({-0.5f, 0, -0.25f}, {0.5f, 3, 0.25f}, colour));
    }
    // Members are made before the constructor's body runs, so both model files are written before
    // the view starts.
    HVObjectDesc RedBox = WriteBox("red", Red), BlueBox = WriteBox("blue", Blue);
};
}

TEST_F(ModelPreviewTest, SeveralFiguresStandInWindowsWhileTheWorldGoesOn)
{
    UI::IGUIElement& left = AddWidget(0, 20);
    {
        ModelPreview first(left), second(AddWidget(44, 64));
        first.Show(RedBox);
        second.Show(BlueBox, 0.5f, 1.0f);
        const Picture& picture = DrawAll();
        EXPECT_TRUE(Near(picture.At(10, 30), Red));
        EXPECT_TRUE(Near(picture.At(54, 30), Blue));
        EXPECT_TRUE(Near(picture.At(2, 24), Ground));
        const size_t red = Count(picture, Red);
        // At half the size the figure covers a quarter of the area; a twelfth of the red count is
        // allowed for its edges.
        EXPECT_NEAR(double(Count(picture, Blue)), double(red) / 4, double(red) / 12);

        first.SetAngle(HalfPi);
        EXPECT_LT(Count(DrawAll(), Red), red * 3 / 4) << "it is half as deep as it is wide";
        first.Show(BlueBox);
        EXPECT_EQ(Count(DrawAll(), Red), 0u);
        first.Clear();
        EXPECT_TRUE(Near(DrawAll().At(10, 30), Ground));
        // Clear takes the figure away but not the stage, which is given back when the preview is
        // destroyed.
        EXPECT_EQ(CountStages(), 2);
    }
    EXPECT_EQ(CountStages(), 0);
    EXPECT_EQ(Count(DrawAll(), Blue), 0u);
}

// It divides by the way through the fog, and its alpha says how bright something is.
TEST_F(ModelPreviewTest, AnyShaderOfModelsLeavesTheFigureSolidAndClear)
{
    // Red gets an alpha of 0.3 here, so a figure blended by it would look thin. The fog's begin
    // and end share one number: 50.2 means 50 and 200, while 0 makes both 0 and the division has
    // no result.
    Folder.Write("skinnedmesh.fx", R"(
float4 mData[256] : register(c0);
struct VS_OUTPUT { float4 Pos : POSITION; float4 Diffuse : COLOR0; float2 Tex : TEXCOORD0; float Fog : FOG; };
VS_OUTPUT VShade(float4 Pos : POSITION, float4 Diffuse : COLOR0, float2 Tex : TEXCOORD0)
{
    VS_OUTPUT Out;
    float4x4 World = { mData[0], mData[1], mData[2], mData[3] };
    float4x4 ViewProj = { mData[4], mData[5], mData[6], mData[7] };
    float4 WorldPos = mul(World, Pos);
    Out.Pos = mul(ViewProj, WorldPos);
    Out.Diffuse = float4(Diffuse.rgb, dot(Diffuse.rgb, 0.3));
    Out.Tex = Tex;
    float Begin = floor(mData[10].w), End = frac(mData[10].w) * 1000;
    Out.Fog = (End - distance(WorldPos.xyz, mData[10].xyz)) / (End - Begin);
    return Out;
})");
    PracticeMesh box = BoxFigures::MakeBox({-0.5f, 0, -0.25f}, {0.5f, 3, 0.25f}, Red);
    ModelPreview preview(AddWidget(0, 20));
    preview.Show(BoxFigures::WriteMonster("solid", box));
    EXPECT_TRUE(Near(DrawAll().At(10, 30), Red));

    box.Subsets.front().BlendMode = PracticeMesh::Blend::Add;
    preview.Show(BoxFigures::WriteMonster("light", box));
    // Added to the ground, red gives 0xFFFF1515: the red part is full and the ground's green and
    // blue remain.
    EXPECT_TRUE(Near(DrawAll().At(10, 30), Red | Ground)) << "light falls on the ground";
}

TEST_F(ModelPreviewTest, IsDrawnWhileItsWidgetIsSeen)
{
    UI::IGUIElement& widget = AddWidget(0, 20);
    ModelPreview preview(widget);
    preview.Show(RedBox);
    const size_t red = Count(DrawAll(), Red);
    widget.SetVisible(false);
    // Given while the widget is hidden: nothing is drawn, but the figure is there as soon as the
    // widget is seen.
    preview.Show(BlueBox);
    EXPECT_EQ(Count(DrawAll(), Red), 0u);
    widget.SetVisible(true);
    EXPECT_EQ(Count(DrawAll(), Blue), red);

    widget.SetRect(UI::GUIRect::FromEdges(0, 0, 40, 48)); // wider: the figure stays as it is
    // The picture right after the change of size is not judged, only the next one.
    DrawAll();
    EXPECT_NEAR(double(Count(DrawAll(), Blue)), double(red), double(red) / 8);

    // A copy, because it is compared with a picture drawn after the device was lost and reset.
    const Picture before = DrawAll();
    PlayedLoss::Set(PlayedLoss::Device::Lost);
    DrawAll();
    PlayedLoss::Set(PlayedLoss::Device::CanBeReset);
    DrawAll();
    UI::GUIManager::Instance().RebuildAll(); // as the window's message asks
    EXPECT_EQ(DrawAll().Pixels, before.Pixels);

    // The widget goes before its preview, which must then draw nothing.
    widget.Close();
    EXPECT_EQ(Count(DrawAll(), Blue), 0u);
    // The preview is still alive here and has to end without a graphics manager.
    GraphicsManager::Destroy(); // some windows live on
}
