#include "gui/input/ShowLevelMessage.h"
#include "platform/WindowMessages.h"
#include "tests/Show/WorldTest.h"

namespace
{
class ShowLevelMessageTest : public WorldTest, protected ShowLayerEvent
{
protected:
    void OnMouseObject(MouseButton action, uint32_t, const glm::vec3&) override { Heard = action; }

    std::optional<MouseButton> Heard;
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
        Heard.reset();
        EXPECT_FALSE(ShowLevelMessage::Instance().OnWindowMessage(message, 0, PackWords(5, 5)));
        EXPECT_EQ(Heard, action) << message;
    }
    ShowLevelMessage::Destroy();
}
