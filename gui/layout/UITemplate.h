#pragma once

#include "gui/widget/GUIElementType.h"
#include "gui/widget/GUIFrame.h"
#include "gui/widget/ScriptEvent.h"
#include "Lib_Base/Inc/Color.h"

#include <string>
#include <utility>
#include <vector>

namespace UI
{
class GUIFont;
}

// What a layout says of one widget: all its attributes, with what holds without them. A template is the same under a
// name. Windows read it for the widgets that they make themselves.
struct UITemplate
{
    UI::GUIElementType Type = UI::GUIElementType::Element;
    int32_t Id = -1, CloseId = -1, UserId = -1;
    std::string ParentName;
    std::vector<std::pair<UI::ScriptEvent, std::string>> Handlers;
    std::string OnEvent;
    int32_t HotKey = 0;

    UI::GUIRect Rectangle, MoveRect;
    UI::GUIPoint Scale{1, 1};
    bool Visible = true, Enable = true, AutoSize = false;
    bool CanHovered = false, WindowCanHovered = true; // one attribute, with a different beginning for windows
    bool Modal = false, UseEsc = false;
    int32_t Layer = 0, Phyle = -1;
    std::string Effect;

    std::string Texture; // a path; empty for none
    UI::GUIPoint TexturePos;
    UI::GUIRect TextureRect;
    bool VertexBase = false;
    ColorRecord ImageColor;
    float Rotation = 0;
    UI::GUIPoint RotCenter;
    UI::GUIFrame Frame; // without its texture; corner 0 for none

    std::string TopTexture, MaskTexture, ScrollTexture; // over a button; of a lit row; of a scroll bar
    UI::GUIPoint TopPos, MaskPos, ScrollPos, BtnPos;
    UI::GUIRect TopRect, ScrollRect, BtnRect; // BtnRect: a thumb or a cross

    std::u16string Text;
    const UI::GUIFont* Font = nullptr;
    ColorRecord FontColor;
    UI::GUIRect TextOffset;
    uint32_t TextFormat = 0, TextWeight = 0;
    bool OutLine = false;

    int32_t MaxText = 0;
    bool ResponseMouse = false, Number = false, Password = false, Right = false, Ctrl = false;
    int32_t Height = 0, ItemOffset = 0; // of rows
    bool Horizontal = false;
    int32_t Index = 0;
    uint32_t LastTime = 0; // seconds

    // What it shows of its texture.
    UI::GUIRect GetSource() const { return TextureRect.IsEmpty() ? Rectangle.MovedTo(TexturePos) : TextureRect; }
};
