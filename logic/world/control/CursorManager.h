#pragma once

#include "core/config/FrameInfo.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "platform/CursorShape.h"

#include <array>
#include <glm/vec3.hpp>
#include <memory>

enum class GameCursor
{
    Normal,
    Attack,
    PickUp,
    Appraise, // and to gather
    Talk,
    Unreachable,
    StillMove,
    Link,
    Trade
};
constexpr size_t GameCursorCount = 9;

// The mouse cursor says what a click would do. Nobody sets it: it follows from what lies below the mouse in each frame,
// and a PickMode has its own.
class CursorManager final : public GameManager, public Singleton<CursorManager>
{
public:
    CursorManager();

    void SetUp() override { Show(GameCursor::Normal); }
    void Update() override;
    void Release() override;

    GameCursor GetCursor() const { return Shown; }

    // The mouse in the picture, and the ground below it; 0, 0, 0 where there is none.
    Window::Point GetMousePos() const { return CurrentFrame.CursorPos; }
    glm::vec3 GetMouseWorldPos() const;

private:
    void Show(GameCursor cursor);

    std::array<std::shared_ptr<const CursorShape>, GameCursorCount> Shapes; // null for that of the desktop
    GameCursor Shown = GameCursor::Normal;
};
