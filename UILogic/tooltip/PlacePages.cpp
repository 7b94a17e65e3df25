#include "UILogic/tooltip/PlacePages.h"

#include <algorithm>

using UI::GUIRect;

namespace
{
// Where it begins, moved so that it ends in time or, when it is too long, shows its beginning.
float KeepInside(float place, float size, float begin, float end)
{
    return std::max(std::min(place, end - size), begin);
}
}

std::vector<GUIRect> PlacePages(std::vector<GUIRect> pages, const GUIRect& anchor, bool keepsRowFree,
                                const GUIRect& screen)
{
    constexpr float gap = 1;
    float width = 0, height = 0;
    for (const GUIRect& page : pages)
    {
        width += page.GetWidth() + gap;
        height = std::max(height, page.GetHeight());
    }
    const bool isLeft = anchor.Left - width >= screen.Left;
    const bool isRight = !isLeft && anchor.Right + width <= screen.Right;

    const bool isInRow = (isLeft || isRight) && !keepsRowFree;
    const float bottom = isInRow ? anchor.Bottom : anchor.Top - gap;
    float top = isInRow ? anchor.Top : anchor.Bottom + gap;
    // The player's life stands at the top, and a text covers it only where there is no other place.
    const bool fitsBelow = top + height <= screen.Bottom;
    const float highest = keepsRowFree && fitsBelow ? screen.Top + screen.GetHeight() / 8 : screen.Top;
    if (bottom - height >= highest)
    {
        top = bottom - (isInRow ? pages[0].GetHeight() : height);
    }
    top = KeepInside(top, height, screen.Top, screen.Bottom);

    float edge = isLeft    ? anchor.Left
                 : isRight ? anchor.Right
                           : KeepInside(anchor.Left, width, screen.Left, screen.Right);
    for (GUIRect& page : pages)
    {
        page = page.MovedTo({isLeft ? edge - gap - page.GetWidth() : edge + gap, top});
        edge = isLeft ? page.Left : page.Right;
    }
    return pages;
}
