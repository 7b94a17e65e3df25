#pragma once

#include "engine/gfx/Codes.h"
#include "gui/draw/GUIRect.h"
#include "Lib_Base/Inc/Color.h"

#include <cstdint>
#include <vector>

namespace UI
{
class GUITexture;

// What a window shows, kept until something in it changes. Positions count from the window's corner, so a window that
// moves keeps its canvas. All pictures lie below all letters.
class GUICanvas
{
public:
    void Clear();

    // Shows a part of the texture, in texels, at that place, as far as it lies inside the clip. A place of another size
    // stretches it.
    void AddQuad(GUITexture& texture, const GUIRect& place, const GUIRect& source, const ColorRecord& colour,
                 const GUIRect& clip);

    // Turns the quads that follow around a point, clockwise; nothing cuts them then. Angle 0 ends it.
    void SetRotation(float radians, GUIPoint centre);
};
}
