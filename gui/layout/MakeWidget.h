#pragma once

#include "gui/layout/UITemplate.h"

namespace UI
{
class IGUIElement;
}

// Some types are names only.
bool HasWidget(UI::GUIElementType type);
// Elements in the others lie beside them.
bool HoldsChildren(UI::GUIElementType type);

// Makes the widget as it is described, without a name. Null for a type without one, and when the parent cannot hold it:
// rows belong into a list, pages into a tab bar, nodes into a tree. A template that names no type becomes the last one.
UI::IGUIElement* MakeWidget(const UITemplate& look, UI::IGUIElement& parent,
                            UI::GUIElementType otherwise = UI::GUIElementType::Text);
