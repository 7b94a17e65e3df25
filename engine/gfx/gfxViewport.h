#pragma once

#include "engine/math/Geometry.h"

namespace QZ3D
{
// The part of a render target that the picture fills.
struct gfxViewport
{
    float Left = 0.0f, Top = 0.0f, Right = 0.0f, Bottom = 0.0f;

    // Rounded to whole pixels.
    Rect GetRect() const;
};
}
