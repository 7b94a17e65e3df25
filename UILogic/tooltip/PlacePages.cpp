#include "UILogic/tooltip/PlacePages.h"

#include <algorithm>

using UI::GUIRect;

std::vector<GUIRect> PlacePages(std::vector<GUIRect> pages, const GUIRect& anchor, bool staysOffRows,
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
    const bool isBeside = isLeft || anchor.Right + width <= screen.Right;
    const bool sharesRows = isBeside && !staysOffRows;
    const float bottom = sharesRows ? anchor.Bottom : anchor.Top - gap;
    float top = sharesRows ? anchor.Top : anchor.Bottom + gap;
    if (bottom - height >= screen.Top)
    {
        top = bottom - (sharesRows ? pages[0].GetHeight() : height);
    }
    top = std::max(std::min(top, screen.Bottom - height), screen.Top);

    float edge = isLeft ? anchor.Left : isBeside ? anchor.Right : screen.Left; // where the next one begins
    for (GUIRect& page : pages)
    {
        page = page.MovedTo({isLeft ? edge - gap - page.GetWidth() : edge + gap, top});
        edge = isLeft ? page.Left : page.Right;
    }
    return pages;
}
