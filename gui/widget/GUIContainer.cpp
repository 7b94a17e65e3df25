/*
 * Places flowing children in rows and measures how far down the content reaches. Auto settles each
 * child's own layout before reading its rectangle, since the row depends on the result. Both
 * methods pass over scroll bars and hidden children, so neither takes up room.
 */
#include "gui/widget/GUIContainer.h"

#include <algorithm>

namespace UI
{
void GUIContainer::Auto()
{
    float rowTop = 0, rowBottom = 0, rowRight = 0;
    for (IGUIElement* child : GetChildren())
    {
        if (IsScrollBar(*child) || !child->IsVisible())
        {
            continue;
        }
        child->SetAuto(true);
        const GUIRect& place = child->GetLocalRect();
        // With the last child ending at 100, one at 110 stays in the row, and one at 0 starts
        // below the lowest bottom so far.
        if (place.Left < rowRight)
        {
            rowTop = rowBottom;
        }
        child->SetPosition({place.Left, rowTop});
        rowBottom = std::max(rowBottom, child->GetLocalRect().Bottom);
        rowRight = child->GetLocalRect().Right;
    }
}

float GUIContainer::GetContentHeight() const
{
    float height = 0;
    for (const IGUIElement* child : GetChildren())
    {
        height = child->IsVisible() && !IsScrollBar(*child) ? std::max(height, child->GetLocalRect().Bottom) : height;
    }
    return height;
}
}
