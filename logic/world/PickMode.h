#pragma once

#include "core/message/MessageObserver.h"
#include "gui/input/TakenPress.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/CursorManager.h"

#include <functional>

class GameObject;

// The player chooses something with the mouse, as whom to trade with. A left click on an object chooses it, any other
// click nothing; it does nothing else, and ends the mode.
class PickMode final : public MessageObserver, public Singleton<PickMode>
{
public:
    using OnObject = std::function<void(GameObject& object)>;

    // Ends the one before. What the function holds lives as long as the mode.
    void Begin(GameCursor cursor, OnObject onObject);
    void End() { Choose = {}; }

    bool IsOn() const { return bool(Choose); }
    GameCursor GetCursor() const { return Cursor; }

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

private:
    GameCursor Cursor{};
    OnObject Choose;
    TakenPress Press; // that has ended the mode
};
