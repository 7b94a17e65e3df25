/*
 * Plays a game in a window with a server of its own, and checks where a skill for an area is aimed
 * when its key is pressed. The test moves the pointer, presses the key, and compares the aim in
 * the request with the ground below the pointer, or with the hero's place when the pointer is over
 * the bar.
 */
#include "logic/shortcut/Shortcut.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/GraphicsManager.h"
#include "tests/EmptyOpenGl.h"
#include "tests/GlWindow.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/hud/BottomBarUI.h"

#include <atomic>
#include <glm/geometric.hpp>

namespace
{
// The player looks at the meadow, and his pointer is where the test says.
struct Screen
{
    struct PointedWindow final : GlWindow
    {
        using GlWindow::GlWindow;
        Point CursorPosition() const override { return Pointer; }
        Point Pointer{};
    };

    // This runs before Window is destroyed, which the graphics were set up with.
    ~Screen() { GraphicsManager::Destroy(); }

    PointedWindow Window{1024, 768};
};

// Screen comes first, so it is built before the game and outlives it.
class ShortcutTest : public Screen, public InterfaceGame
{
};
}

// Nobody means the ground behind a window.
TEST_F(ShortcutTest, ASkillForAnAreaMeetsTheGroundBelowThePointer)
{
    constexpr uint16_t ice = 103;
    ASSERT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
    const EmptyOpenGl empty;
    EnterWorld();
    GameObject& hero = GameObjectManager::Instance().GetMainPlayer();
    PlayUntil([&] { return hero.CanAct() && BottomBarUI::Instance().GetShortcut(1, 0).Id != 0; });
    Server.Send(SkillUpdate{hero.GetId(), {{.Skill = ice, .Level = 1}}});
    PlayUntil([] { return SkillMgr::Instance().GetSkillLevel(ice) != 0; });
    BottomBarUI::Instance().SetShortcut(1, 0, {ShortcutKind::Skill, ice});

    std::atomic<glm::vec2> asked;
    Server.On<UseSkillRequest>([&](const UseSkillRequest& request) { asked = request.Aim; });
    const UI::GUIRect cell = BottomBarUI::Instance().FindCell(5)->GetRect();
    const struct
    {
        Window::Point Pointer;
        bool IsOnGround;
    } cases[] = {{{int32_t(cell.Left) + 9, int32_t(cell.Top) + 9}, false}, {{290, 200}, true}, {{380, 260}, true}};
    for (const auto& [pointer, isOnGround] : cases)
    {
        // Zero stands for no request yet, so the wait below needs an aim that is not exactly zero.
        asked = glm::vec2();
        Screen::Window.Pointer = pointer;
        Machine.OnMessage(WM_MOUSEMOVE, 0, PackWords(pointer.X, pointer.Y));
        PlayFor(300);
        const glm::vec3 ground = GraphicsManager::Instance().ScreenToWorld(pointer);
        PressKey('1');
        PlayUntil([&] { return asked.load() != glm::vec2(); });
        // The plane of the ground is x and z; y is the height.
        const glm::vec2 expected = isOnGround ? glm::vec2(ground.x, ground.z) : hero.GetGroundPosition();
        EXPECT_LT(glm::distance(asked.load(), expected), 0.01f) << pointer.X;
    }
}
