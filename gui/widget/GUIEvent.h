#pragma once

#include "gui/draw/GUIRect.h"

#include <cstdint>

namespace UI
{
class IGUIElement;

enum class GUIEventKind : int32_t
{
    Notice,
    Mouse,
    Key,
    WindowMoved = 5 // the game's own window
};

// What a widget tells its window.
enum class GUINotice : int32_t
{
    FocusLost, // without an element
    FocusGot,
    Hovered,
    Left,
    WindowReleased, // the mouse button that does not drag
    Clicked,
    DragStarted,
    Dropped, // the element is the one under the pointer
    RightClicked,
    Scrolled,
    Checked,
    RowClicked = 12,
    RowClickedAgain,
    FirstAnswer,
    SecondAnswer,
    TextChanged,
    TabChanged,
    TextMoved, // the pointer, over a text
    TextClicked,
    SegmentHovered,
    SegmentLeft,
    Shown = 23,
    Hidden,
    WindowDragged,
    NodeToggled,
    Held, // with each slow tick
    None
};

enum class MouseAction : int32_t
{
    LeftDown = 1,
    RightDown,
    MiddleDown,
    LeftUp,
    RightUp,
    MiddleUp,
    Moved,
    Wheel = 9,
    LeftDouble,
    RightDouble,
    MiddleDouble,
    None
};

// What happened to a widget, or on its way to one. Only the fields of its kind count; the others keep what earlier
// input has left there.
struct GUIEvent
{
    GUIEventKind Kind = GUIEventKind::Notice;

    IGUIElement* Element = nullptr;
    GUINotice Notice = GUINotice::None;

    int32_t MouseX = 0, MouseY = 0; // in the picture; of a moved window, its place
    int32_t WheelSteps = 0;         // positive away from the player
    MouseAction Mouse = MouseAction::None;

    char16_t Character = 0;
    uint32_t Key = 255; // virtual key code, or that of the character
    bool IsCharacter = false;
    bool IsDown = false;
    bool Repeats = false; // the player holds the key
    bool Shift = false, Ctrl = false, Alt = false;

    int32_t Type = 99999; // for scripts; none

    GUIPoint GetPoint() const { return {float(MouseX), float(MouseY)}; }
    bool Is(GUINotice notice) const { return Kind == GUIEventKind::Notice && Notice == notice; }
    bool Is(MouseAction action) const { return Kind == GUIEventKind::Mouse && Mouse == action; }
    bool IsRelease(uint32_t key) const { return Kind == GUIEventKind::Key && !IsCharacter && !IsDown && Key == key; }
};

class IEventReceiver
{
public:
    // True when it is dealt with.
    virtual bool OnEvent(const GUIEvent& event) = 0;

protected:
    ~IEventReceiver() = default;
};
}
