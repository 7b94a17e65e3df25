/*
 * Numbers the kinds of widgets and gives the name of each for layouts.
 */
#pragma once

#include <cstdint>
#include <string_view>

namespace UI
{
// The values run from 0 without gaps and serve as places in the table of names: CheckBox is 3, as
// is its name. A new kind must go into both at the same place.
enum class GUIElementType : int32_t
{
    Element,
    Text,
    Button,
    CheckBox,
    MultilineEditBox,
    EditBox,
    ListItem,
    ListBox,
    ScrollBar,
    Tab,
    TabBar,
    Container,
    Window,
    MessageBox,
    ModalScreen,
    HyperLink,
    UIManager,
    ChatEditBoxEx,
    IEWindow,
    RichText,
    TreeControl,
    TreeNode,
    ButtonEx,
    Null
};

// As layouts write it.
constexpr std::string_view GUIElementTypeNames[] = {
    "Element",   "Text",          "Button",   "CheckBox",  "MultilineEditBox", "EditBox",    "ListItem",    "ListBox",
    "ScrollBar", "Tab",           "TabBar",   "Container", "Window",           "MessageBox", "ModalScreen", "HyperLink",
    "UIManager", "ChatEditBoxEx", "IEWindow", "RichText",  "TreeControl",      "TreeNode",   "ButtonEx",    "Null"};
}
