#pragma once

#include <cstdint>

namespace UI
{
// When a widget runs a script of its layout. Scripts name these numbers.
enum class ScriptEvent : int32_t
{
    Load,
    Click,
    RightClick,
    Checked,
    Selected = 5,
    Update,
    Enter,
    Change,
    TabChange,
    Open,
    Close,
    TextSelect,
    TextHovered,
    TextLeft,
    Hovered,
    Left,
    HotKey,
    Sound
};
}
