#pragma once

#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"

// Of a frame, the widget that shows such a picture: its first child, which most layouts leave to the game.
inline UI::IGUIElement& TakePicture(UI::IGUIElement& frame)
{
    constexpr float rim = 5;
    UI::IGUIElement* picture = frame.GetChild(0);
    return picture ? *picture
                   : UI::GUIManager::Instance().AddText(frame.GetLocalRect().MovedTo({}).WithoutRim(rim), &frame);
}

// The picture of a thing, skill … as its table names it, in the element's size. Without a name there is none.
inline void ShowIcon(UI::IGUIElement& element, std::string_view texture, const UI::GUIRect& source)
{
    element.SetTexture(texture);
    element.SetVertexBase(true);
    element.SetTextureRect(source);
}
