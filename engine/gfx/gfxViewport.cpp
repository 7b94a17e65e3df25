/*
 * Turns the floating-point edges of a viewport into a pixel rectangle.
 */
#include "engine/gfx/gfxViewport.h"

#include <cmath>

namespace QZ3D
{
Rect gfxViewport::GetRect() const
{
    // By default a half goes to the even number: 2.5 becomes 2.
    auto round = [](float value) { return int32_t(std::nearbyint(value)); };
    return {round(Left), round(Top), round(Right), round(Bottom)};
}
}
