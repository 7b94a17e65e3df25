/*
 * Tries out a CellGroup on a small layout of its own, with two buttons and two check boxes as
 * frames. The fixture plays the owner: the group asks it what a cell shows and what can be taken
 * or dropped there, and tells it of clicks. Events of the shelf come to the fixture first, which
 * hands them on to the group.
 */
#include "gui/layout/UILoader.h"
#include "gui/widget/GUICheckBox.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/cell/CellGroup.h"

namespace
{
// Frames as layouts have them: of any size, with and without a picture of their own, to be clicked or ticked.
constexpr char Layout[] = R"(
    <Shelf ID="1" Type="Window" Rectangle="100,100,400,300">
        <Drawer ID="10" Type="Button" Rectangle="0,0,46,46"/>
        <Drawer ID="11" Type="Button" Rectangle="50,0,110,80"><Picture Type="Text" Rectangle="2,4,52,60"/></Drawer>
        <Drawer ID="12" Type="CheckBox" Rectangle="120,0,150,30"/>
        <Drawer ID="13" Type="CheckBox" Rectangle="160,0,190,30"/>
    </Shelf>)";

class CellGroupTest : public InterfaceGame, protected ICellOwner, private UI::IEventReceiver
{
protected:
    CellGroupTest()
    {
        Machine.SetState(&Machine.GetLogoState());
        // The file has to be in the folder before the loader is asked for it, and the widgets
        // exist only after that.
        Folder.Write("Localization/zh_cn/UI/XML/Shelf.xml", Layout);
        UILoader::Instance().Load("UI/XML/Shelf.xml");
        Widget(1).SetEventReceiver(this);
        for (const int32_t id : {10, 11, 12, 13})
        {
            Cells.Add(Widget(id));
        }
    }

    // All cells look alike except for the chosen one, so a difference in ticks comes from Chosen
    // alone.
    CellView GetCell(int32_t id) const override
    {
        return {.Icon = "UI/Icon/Icons.dds", .Count = 7, .IsCovered = true, .IsChosen = id == Chosen};
    }
    HandSource GetHandSource(int32_t id) const override { return {.Kind = HandKind::Skill, .Index = id}; }
    HandTarget GetHandTarget(int32_t id) const override
    {
        Targets.push_back(id);
        return {};
    }
    void OnCellClick(int32_t id, bool rightButton) override
    {
        // A refused cell leaves the choice as it was. The refresh follows even then, so that a box
        // ticked by the click itself is set back.
        Chosen = id == Refused ? Chosen : id;
        RightClicks += rightButton;
        Cells.RefreshAll();
    }
    bool OnEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }

    bool IsTicked(int32_t id) { return UI::As<UI::GUICheckBox>(&Widget(id))->IsChecked(); }

    // No frame has the number 0, so at first nothing is chosen and nothing refused.
    int32_t Chosen = 0, Refused = 0, RightClicks = 0;
    mutable std::vector<int32_t> Targets; // of what he has dropped
    CellGroup Cells{*this};
};
}

TEST_F(CellGroupTest, PicturesAndCoversFitIntoEachFrame)
{
    // A frame without a picture of its own gets one set in by 5 on each side: 46 wide gives 5 to
    // 41, and 30 wide gives 5 to 25. Frame 11 brings its own rectangle, which is kept.
    const std::pair<int32_t, UI::GUIRect> pictures[] = {{10, UI::GUIRect::FromEdges(5, 5, 41, 41)},
                                                        {11, UI::GUIRect::FromEdges(2, 4, 52, 60)},
                                                        {12, UI::GUIRect::FromEdges(5, 5, 25, 25)}};
    for (const auto& [id, place] : pictures)
    {
        const UI::IGUIElement &frame = Widget(id), &picture = *frame.GetChild(0), &cover = *frame.GetChild(1);
        EXPECT_TRUE(picture.IsOnScreen() && picture.GetTexture() && cover.IsOnScreen());
        EXPECT_EQ(picture.GetLocalRect(), place);
        EXPECT_EQ(picture.GetText(), u"7");
        EXPECT_TRUE(picture.GetFont());
        EXPECT_EQ(cover.GetLocalRect(), frame.GetLocalRect().MovedTo({}));
        // Picture and cover lie over the frame but must let the mouse through, or the frame would
        // get no clicks.
        EXPECT_EQ(Interface.HitTest(Middle(frame)), &frame);
    }
}

TEST_F(CellGroupTest, TheChosenOneAloneIsTicked)
{
    Click(Widget(12));
    EXPECT_TRUE(IsTicked(12));
    Click(Widget(13));
    EXPECT_TRUE(IsTicked(13) && !IsTicked(12));
    // A second click would untick an ordinary check box, but the chosen cell has to stay ticked.
    Click(Widget(13));
    EXPECT_TRUE(IsTicked(13));
    for (const uint32_t message : {WM_MOUSEMOVE, WM_RBUTTONDOWN, WM_RBUTTONUP})
    {
        Mouse(message, Middle(Widget(12)));
    }
    EXPECT_TRUE(IsTicked(12) && RightClicks == 1);
    // The right click has left 12 chosen, so 13 is chosen again before 12 is refused.
    Click(Widget(13));
    Refused = 12;
    Click(Widget(12));
    EXPECT_TRUE(IsTicked(13) && !IsTicked(12));
}

TEST_F(CellGroupTest, NothingIsDroppedOnACellThatIsOff)
{
    Widget(11).SetEnable(false);
    Drag(Middle(Widget(10)), Middle(Widget(11)));
    // The cell that is off is not even asked for its target, and the thing stays in the hand until
    // the click on 12 drops it.
    EXPECT_TRUE(HandShow::Instance().IsHolding());
    ClickAt(Middle(Widget(12)));
    EXPECT_EQ(Targets, std::vector{12});
}
