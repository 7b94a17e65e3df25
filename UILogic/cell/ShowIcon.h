#pragma once

#include "gui/widget/IGUIElement.h"

// The picture of a thing, skill … as its table names it, in the element's size. Without a name there is none.
inline void ShowIcon(UI::IGUIElement& element, std::string_view texture, const UI::GUIRect& source)
{
    element.SetTexture(texture);
    element.SetVertexBase(true);
    element.SetTextureRect(source);
}
