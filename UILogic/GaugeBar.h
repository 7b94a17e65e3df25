#pragma once

#include "gui/widget/ElementRef.h"

#include <algorithm>
#include <cmath>

// A bar of a layout, as wide as a number fills it. Its picture stays where it is.
class GaugeBar
{
public:
    GaugeBar() = default;
    explicit GaugeBar(UI::ElementRef<> bar) : Bar(bar), Full(bar->GetLocalRect()) {}

    // From 0 to 1. Whole pixels, but something is seen as long as there is anything.
    void Show(float part) const
    {
        const float width = std::ceil(Full.GetWidth() * std::clamp(part, 0.0f, 1.0f));
        UI::GUIRect place = Full;
        place.Right = place.Left + width;
        Bar->SetRect(place);
        Bar->SetVisible(width > 0);
    }
    // Nothing of nothing is empty.
    void Show(uint32_t value, uint32_t most) const { Show(most == 0 ? 0.0f : float(double(value) / most)); }

private:
    UI::ElementRef<> Bar;
    UI::GUIRect Full;
};
