/*
 * Puts widgets that scroll, stack or swap their content under a manager, sends them pointer events
 * and compares positions, hits and notices with figures worked out by hand. The fixture is itself
 * the receiver of the notices, so a test must register it with SetEventReceiver before it can read
 * them with TakeNotices. Steps within a test build on each other: scroll positions, the chosen row
 * and removals carry over to the next line.
 */
#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUITabBar.h"
#include "gui/widget/GUIText.h"
#include "gui/widget/GUITree.h"
#include "tests/gui/widget/WidgetTest.h"

#include <cmath>

using namespace UI;

using ScrollTest = WidgetTest;
using TabBarTest = WidgetTest;

TEST_F(ScrollTest, TheThumbFollowsThePointerAndThePositionStaysWithinItsBounds)
{
    GUIScrollBar& bar = Manager.AddScrollBar(GUIRect::FromEdges(0, 0, 10, 100));
    bar.SetScrollPos(0.5f);
    EXPECT_EQ(bar.GetScrollPos(), 0) << "without a thumb";
    bar.Init("", false);
    bar.SetThumbSize(GUIRect::FromEdges(0, 0, 10, 20));
    bar.SetEventReceiver(this);

    // The thumb is 20 high in a bar of 100, which leaves 80 to travel, so position 0.5 puts its
    // top at 40. 7 is held at 1, and NAN is not taken up: the 1 of the step before stays.
    const std::tuple<float, float, float> positions[] = {{0.5f, 0.5f, 40}, {7, 1, 80}, {NAN, 1, 80}, {-1, 0, 0}};
    for (auto [asked, position, top] : positions)
    {
        bar.SetScrollPos(asked);
        EXPECT_EQ(bar.GetScrollPos(), position) << asked;
        EXPECT_EQ(bar.GetThumb()->GetPosition().Y, top) << asked;
    }
    TakeNotices();
    Send(MouseAction::LeftDown, 5, 5); // on the thumb, which stays
    // The drag goes on though 300 is far outside the bar. The thumb started at 0, and 45 - 5 = 40
    // of the 80 it can travel gives 0.5.
    Send(MouseAction::Moved, 300, 45);
    EXPECT_EQ(bar.GetScrollPos(), 0.5f);
    Send(MouseAction::LeftUp, 300, 45);
    Send(MouseAction::Wheel, 5, 5, 2);
    EXPECT_FLOAT_EQ(bar.GetScrollPos(), 0.4f);
    EXPECT_EQ(TakeNotices(), (Notices{GUINotice::Scrolled, GUINotice::Scrolled}));
}

TEST_F(ScrollTest, AListShowsTheRowsThatFitAndTakesClicksThere)
{
    GUIListBox& list = Manager.AddListBox(GUIRect::FromEdges(0, 0, 110, 100));
    list.Init("", "", 17);
    list.GetScrollBar().SetRect(GUIRect::FromEdges(100, 0, 110, 100));
    list.SetItemOffset(3);
    for (int32_t id = 0; id < 12; ++id) // 237 high, of which 137 do not fit
    {
        list.AddItem().SetID(id);
    }
    for (int32_t row : {0, 6, 11})
    {
        EXPECT_EQ(list.GetListItem(row)->GetRect().Right, 100) << row << " is beside the scroll bar";
    }
    list.SetEventReceiver(this);
    // Rows stand 20 apart, 17 of height and 3 of gap. At 0.5 the rows have moved up by about 68,
    // half of 137, so y 12 is just past 80, where row 4 begins. At 1, y 99 is 236 and in row 11,
    // and y 3 is 140, the top of row 7.
    const std::tuple<float, float, int32_t> clicks[] = {{0, 1, 0}, {0, 95, 4}, {0.5f, 12, 4}, {1, 99, 11}, {1, 3, 7}};
    for (auto [position, y, id] : clicks)
    {
        list.GetScrollBar().SetScrollPos(position);
        Click(50, y);
        EXPECT_EQ(list.GetActiveId(), id) << position << " " << y;
    }
    Click(50, 3);
    EXPECT_EQ(TakeNotices().back(), GUINotice::RowClickedAgain);
    list.ScrollTo(2);
    EXPECT_EQ(list.GetListItem(2)->GetRect().Top, 0);
    EXPECT_FALSE(list.GetListItem(9)->IsOnScreen());
    list.SetBottomAligned(true);
    list.ScrollTo(7);
    EXPECT_EQ(list.GetListItem(7)->GetRect().Bottom, 100);
    list.ScrollTo(99);
    EXPECT_EQ(list.GetListItem(11)->GetRect().Bottom, 100);
    list.AddItemToFront();
    EXPECT_EQ(list.GetActiveId(), 7) << "the row stays chosen";
    EXPECT_EQ(list.GetActiveList(), 8);
    list.ClearItem();
    // The bottom alignment outlives ClearItem, so the single row of 17 begins at 100 - 17 = 83.
    EXPECT_EQ(list.AddItem().GetRect(), GUIRect::FromEdges(0, 83, 110, 100)) << "the scroll bar is gone";
}

TEST_F(ScrollTest, AContainerMovesAndCutsWhatIsInIt)
{
    GUIContainer& area = Manager.AddContainer(GUIRect::FromEdges(0, 0, 100, 50));
    GUIButton& button = Manager.AddButton(GUIRect::FromEdges(0, 80, 20, 100), &area);
    EXPECT_EQ(Manager.HitTest({10, 90}), &Manager);
    area.GetScrollBar().Init("", false);
    // The content is 100 high and 50 of it fit, so the button can move by 50 at most, from 80 to
    // 30.
    EXPECT_TRUE(Send(MouseAction::Wheel, 10, 10, -1));
    EXPECT_EQ(button.GetRect().Top, 30);
    EXPECT_EQ(Manager.HitTest({10, 40}), &button);
    area.GetScrollBar().SetRect(GUIRect::FromEdges(90, 0, 100, 50));
    Send(MouseAction::Wheel, 95, 10, 1);
    EXPECT_EQ(button.GetRect().Top, 80) << "as far over the scroll bar";

    // Two that stand beside each other, and one that has to go below them.
    std::vector<IGUIElement*> flowing;
    for (float left : {0.0f, 30.0f, 0.0f})
    {
        flowing.push_back(&Manager.AddButton(GUIRect::FromEdges(left, 7, left + 30, 27), &area));
    }
    button.Close();
    area.Auto();
    EXPECT_EQ(flowing[0]->GetPosition(), (GUIPoint{0, 0}));
    EXPECT_EQ(flowing[1]->GetPosition(), (GUIPoint{30, 0}));
    EXPECT_EQ(flowing[2]->GetPosition(), (GUIPoint{0, 20}));
}

TEST_F(ScrollTest, ATreeOpensAndClosesItsRows)
{
    GUITree& tree = Manager.AddTree(GUIRect::FromEdges(0, 0, 100, 100));
    tree.SetEventReceiver(this);
    GUITreeNode& a = tree.AddNode(nullptr, 100, 20);
    GUITreeNode& a1 = tree.AddNode(&a, 100, 16);
    GUITreeNode& a2 = tree.AddNode(&a, 100, 16);
    GUITreeNode& b = tree.AddNode(nullptr, 100, 20);
    a.SetUserID(3);
    a2.SetUserID(7);
    EXPECT_EQ(b.GetPosition().Y, 20);
    Click(5, 5);
    EXPECT_EQ(a1.GetPosition().Y, 20);
    EXPECT_EQ(b.GetPosition().Y, 52);
    // With a open, a2 reaches from 36 to 52. The path starts at the chosen node and goes up to its
    // root, and a node without children gives NodeToggled too.
    Click(5, 40);
    EXPECT_EQ(tree.GetSelectedPath(), (std::vector<int32_t>{7, 3}));
    EXPECT_EQ(TakeNotices(), (Notices{GUINotice::NodeToggled, GUINotice::NodeToggled}));

    a.Close(); // with what hangs below it
    EXPECT_EQ(b.GetPosition().Y, 0);
    EXPECT_TRUE(a2.IsReleased());
    EXPECT_TRUE(tree.GetSelectedPath().empty());
}

TEST_F(TabBarTest, OnePageIsShownAndItsButtonCannotBePressed)
{
    GUITabBar& bar = Manager.AddTabBar(GUIRect::FromEdges(0, 0, 100, 100));
    bar.SetEventReceiver(this);
    for (int32_t i = 0; i < 3; ++i)
    {
        Manager.AddText(GUIRect::FromEdges(0, 20, 10, 30), &bar.AddTab("", 100 + i));
        bar.GetTabButton(i)->SetRect(GUIRect::FromEdges(float(20 * i), 0, float(20 * i + 19), 10));
    }
    auto isShown = [&](int32_t index) { return bar.GetTab(index)->GetChild(0)->IsOnScreen(); };
    EXPECT_TRUE(isShown(0) && !isShown(1) && !isShown(2));
    Click(45, 5);
    Click(45, 5);
    EXPECT_TRUE(!isShown(0) && !isShown(1) && isShown(2));
    EXPECT_EQ(TakeNotices(), Notices{GUINotice::TabChanged});
    EXPECT_EQ(bar.GetTabButton(2)->GetState(), GUIButton::State::Pressed);

    // Disabling a tab only holds off the pointer. SelectTab still goes to tab 1, but refuses 3
    // because the indices end at 2.
    bar.SetTabEnable(1, false);
    Click(25, 5);
    EXPECT_EQ(bar.GetCurrentTab(), 2);
    EXPECT_FALSE(bar.SelectTab(3));
    EXPECT_TRUE(bar.SelectTab(1));
    EXPECT_EQ(bar.GetTabButton(1)->GetState(), GUIButton::State::Disabled) << "it stays out of the player's reach";
    bar.SetTabEnable(1, true);
    EXPECT_EQ(bar.GetTabButton(1)->GetState(), GUIButton::State::Pressed);
    bar.SetTabEnable(1, false);
    bar.SelectTab(0);
    EXPECT_EQ(bar.GetTabButton(1)->GetState(), GUIButton::State::Disabled);

    // Closing the shown page takes its button along and moves the later pages down by one, so the
    // former page 1 is now index 0 and shown.
    bar.GetTab(0)->Close();
    EXPECT_TRUE(isShown(0) && !isShown(1));
    EXPECT_EQ(bar.GetChildren().size(), 4u) << "two pages and their buttons";
}
