#pragma once

#include "gui/draw/GUICanvas.h"

#include <cstdint>

namespace UI
{
class GUITexture;

// A frame of nine pieces around and behind an element: corners keep their size, and what lies between them is one pixel
// of the texture, stretched.
struct GUIFrame
{
    GUITexture* Texture = nullptr; // null for no frame
    int32_t Corner = 0, Border = 3;
    // Places in the texture.
    GUIPoint TopLeft, Top, TopRight, Left, Body, Right, BottomLeft, Bottom, BottomRight;

    int32_t GetPieceCount() const { return Texture ? 9 : 0; }
    void Render(GUICanvas& canvas, const GUIRect& place, const ColorRecord& color, const GUIRect& clip) const;
};
}
