/*
 * Checks what the world hears of the mouse. The fixture is itself a listener of the view and notes
 * the last button and the object below the cursor. Window messages lead to the first, Update() to
 * the second, and a widget under the cursor hides the object.
 */
#include "core/config/FrameInfo.h"
#include "gui/input/ShowLevelMessage.h"
#include "gui/widget/GUIManager.h"
#include "platform/WindowMessages.h"
#include "tests/Show/object/BoxFigures.h"
#include "tests/Show/WorldTest.h"

namespace
{
class ShowLevelMessageTest : public WorldTest, protected ShowLayerEvent
{
protected:
    void OnMouseObject(MouseButton action, uint32_t, const glm::vec3&) override { Heard = action; }
    void OnHoverObject(uint32_t object) override { Below = object; }

    std::optional<MouseButton> Heard;
    uint32_t Below = NoObject;
};
}

TEST_F(ShowLevelMessageTest, ButtonsReachTheListenersOfTheView)
{
    StartView(0, 0);
    ShowLayerEventList::Instance().Add(this);
    const std::pair<uint32_t, std::optional<MouseButton>> cases[] = {
        {WM_LBUTTONDOWN, MouseButton::LeftDown},  {WM_LBUTTONUP, MouseButton::LeftUp},
        {WM_RBUTTONDOWN, MouseButton::RightDown}, {WM_RBUTTONUP, MouseButton::RightUp},
        {WM_LBUTTONDBLCLK, std::nullopt},         {WM_MOUSEMOVE, std::nullopt}};
    for (const auto& [message, action] : cases)
    {
        // Without this, a message that should tell the listener nothing would still show the
        // button of the case before.
        Heard.reset();
        // False even for buttons that were heard: the message is not used up and may go on to
        // others.
        EXPECT_FALSE(ShowLevelMessage::Instance().OnWindowMessage(message, 0, PackWords(5, 5)));
        EXPECT_EQ(Heard, action) << message;
    }
    Heard.reset();
    ShowLevelMessage::Instance().OnWindowMessage(WM_LBUTTONDOWN, 0, PackWords(-5, 5));
    EXPECT_EQ(Heard, std::nullopt) << "beside the picture";
    ShowLevelMessage::Destroy();
}

TEST_F(ShowLevelMessageTest, AFigureIsBelowTheMouseUntilItWalksAwayOrAWidgetComes)
{
    StartView(0, 0);
    ShowLayerEventList::Instance().Add(this);
    View().LoadSceneMap("Field");
    HVObjectPtr figure = View().CreateObject(1);
    figure->Create(BoxFigures::WriteMonster("box", BoxFigures::MakeBox({-1.5f, 0, -1.5f}, {1.5f, 3, 1.5f}, ~0u)));
    // Moves the figure while the cursor stays, draws a frame with it and only then updates, so
    // Below tells about the new place.
    auto lookBelow = [&](float x)
    {
        figure->SetGroundPosition({x, 0, 0});
        Draw();
        ShowLevelMessage::Instance().Update();
        return Below;
    };
    figure->SetGroundPosition({});
    const glm::vec2 feet = figure->GetScreenPosition().value();
    // The cursor rests on the feet at x = 0. With the figure at x = 8 its box spans 6.5 to 9.5 and
    // has left that spot.
    CurrentFrame.CursorPos = {int32_t(feet.x), int32_t(feet.y)};
    EXPECT_EQ(lookBelow(0), 1u);
    EXPECT_EQ(lookBelow(8), NoObject);
    EXPECT_EQ(lookBelow(0), 1u);

    UI::GUIManager& widgets = UI::GUIManager::Instance();
    widgets.SetRect(UI::GUIRect::FromEdges(0, 0, 64, 48));
    widgets.Add<UI::IGUIElement>(widgets.GetLocalRect());
    UI::GUIEvent move;
    move.Kind = UI::GUIEventKind::Mouse;
    // The widget covers the whole view, but the manager has to get a mouse event before it knows
    // that the mouse is over one.
    widgets.OnInputEvent(move);
    EXPECT_EQ(lookBelow(0), NoObject);
    UI::GUIManager::Destroy();
    ShowLevelMessage::Destroy();
}
