/*
 * Checks how text widgets size themselves, break their lines and react to the pointer, in plain
 * texts and in texts with links. Expected positions are measured with the font that the widget
 * uses, so they hold for whatever widths its letters have. Pointer events are then sent to such
 * positions, and the notices and the piece under the pointer are compared.
 */
#include "gui/widget/GUIRichText.h"
#include "gui/widget/GUIWindow.h"
#include "tests/gui/text/FontFolder.h"
#include "tests/gui/widget/WidgetTest.h"

using namespace UI;

namespace
{
class GUITextTest : public WidgetTest
{
protected:
    float GetWidth(std::u16string_view words) const { return float(GetTextWidth(words, *Font)); }

    // Must stand before Font, since members are built in the order of declaration and the font is
    // made from the folder.
    const FontFolder Folder;
    const GUIFont* Font = &Folder.MakeFont(12);
};
}

TEST_F(GUITextTest, FitsItselfToItsLines)
{
    GUIText& text = Manager.AddText(GUIRect::FromEdges(30, 0, 40, 10));
    text.Init("", Font, {});
    text.SetText(u"the wolves");
    EXPECT_EQ(text.GetLocalRect().Right, 40);
    text.SetAuto(true);
    text.AppendLine(u"come");
    EXPECT_EQ(text.GetLocalRect().Right, 30 + GetWidth(u"the wolves"));
    EXPECT_EQ(text.GetLocalRect().Bottom, 2 * Font->GetLineHeight());
    EXPECT_EQ(text.LineAt({31, text.GetLocalRect().Bottom - 1}), 1);
    EXPECT_EQ(text.LineAt({29, 1}), -1);
    text.RemoveFirstLine();
    EXPECT_EQ(text.GetText(), u"come");
    EXPECT_EQ(text.GetLocalRect().Right, 30 + GetWidth(u"come"));

    // Set before the new text, as the widget would otherwise widen to hold "come come" in one
    // line.
    text.SetTextFormat(TextWrap); // keeps the width
    text.SetText(u"come come");
    EXPECT_EQ(text.GetLocalRect().Right, 30 + GetWidth(u"come"));
    EXPECT_EQ(text.GetLineCount(), 2);
}

TEST_F(GUITextTest, ALinkThatWrapsIsOneLink)
{
    GUIWindow& window = Manager.AddWindow(GUIRect::FromEdges(100, 100, 400, 300));
    window.SetEventReceiver(this);
    GUIRichText& text = Manager.AddRichText(GUIRect::FromEdges(0, 0, 290, 190), &window);
    text.Init("", Font, {});
    text.SetText(u"Go to {the gate|12} or {home|c1 2} now.");
    text.SetTextFormat(TextWrap);
    // The first line ends after "Go to the", so the link is cut into "the" and "gate", two widgets
    // with one name. On the screen the text starts at (110, 120).
    text.SetRect(GUIRect::FromEdges(10, 20, 10 + GetWidth(u"Go to the"), 190));
    Click(110 + GetWidth(u"Go to t"), 125);
    IGUIElement* first = Heard.back().second;
    EXPECT_EQ(TakeNotices().back(), GUINotice::TextClicked);
    EXPECT_EQ(first->GetName(), "12");
    EXPECT_EQ(first->GetID(), 12);

    Send(MouseAction::Moved, 500, 500);
    Send(MouseAction::LeftDown, 500, 500); // on the world
    Send(MouseAction::Moved, 110 + GetWidth(u"Go to t"), 125);
    Send(MouseAction::LeftUp, 110 + GetWidth(u"Go to t"), 125);
    EXPECT_EQ(std::ranges::count(TakeNotices(), GUINotice::TextClicked), 0);

    Send(MouseAction::Moved, 112, 125 + float(Font->GetLineHeight()));
    EXPECT_NE(Manager.GetHoverElement(), first);
    EXPECT_EQ(Manager.GetHoverElement()->GetName(), "12");
    // What follows the bar becomes the name, and the id too if it is a number; "c1 2" is none,
    // hence -1.
    EXPECT_EQ(text.FindChild("c1 2")->GetID(), -1);

    // A text that changes within the click on its link ends the link.
    Answer = [&](const GUIEvent& event)
    {
        if (event.Is(GUINotice::TextClicked))
        {
            text.SetText(u"gone");
        }
        return false;
    };
    Click(110 + GetWidth(u"Go to t"), 125);
    EXPECT_TRUE(text.GetChildren().empty());
}

TEST_F(GUITextTest, PiecesWithTheRightKeysReactToThePointer)
{
    GUIText& text = Manager.AddText(GUIRect::FromEdges(0, 0, 300, 20));
    text.Init("", Font, {});
    text.SetEventReceiver(this);
    text.SetCanHover(true);
    text.SetText(u"Bob& and &Eve");
    text.AddSegment({{u"&Eve&"}, {1, 0, 0}});
    // The marks split the text into three pieces and take no width. Entering or leaving the piece
    // with a segment gives an extra notice, moving within it does not, and 500 lies outside the
    // widget, so TextMoved is missing there.
    const std::tuple<float, std::u16string_view, Notices> moves[] = {
        {1, u"", {GUINotice::TextMoved}},
        {GetWidth(u"Bob and E"), u"&Eve&", {GUINotice::SegmentHovered, GUINotice::TextMoved}},
        {GetWidth(u"Bob and Ev"), u"&Eve&", {GUINotice::TextMoved}},
        {1, u"", {GUINotice::SegmentLeft, GUINotice::TextMoved}},
        {GetWidth(u"Bob and E"), u"&Eve&", {GUINotice::SegmentHovered, GUINotice::TextMoved}},
        {500, u"", {GUINotice::SegmentLeft}},
    };
    for (const auto& [x, words, notices] : moves)
    {
        Send(MouseAction::Moved, x, 5);
        EXPECT_EQ(TakeNotices(), notices) << x;
        EXPECT_EQ(text.GetHoverText(), words) << x;
        EXPECT_EQ(text.GetHoveredSegment(), words.empty() ? nullptr : text.GetSegment(0)) << x;
    }
    text.SetText(u"Eve and Bob"); // without a mark all of it is one
    // The words of a segment need only occur in the piece, which here is the whole text.
    text.AddSegment({{u"Bob"}, {1, 0, 0}});
    Send(MouseAction::Moved, 1, 5);
    EXPECT_EQ(text.GetHoverText(), u"&Eve and Bob&");
}
