#pragma once

#include "gui/widget/ElementRef.h"

#include <algorithm>
#include <cmath>

// A bar of a layout, as wide as a number fills it. Its picture stays where it is.
class GaugeBar
{
public:
    enum class Edge
    {
        Left,
        Right
    };
    GaugeBar() = default;
    // It keeps that edge.
    explicit GaugeBar(UI::ElementRef<> bar, Edge fixed = Edge::Left)
        : Bar(bar), Full(bar->GetLocalRect()), Picture(bar->GetTextureRect()), Fixed(fixed)
    {
    }

    // From 0 to 1. Whole pixels, but something is seen as long as there is anything.
    void Show(float part) const
    {
        const float whole = std::max(Full.GetWidth(), 1.0f);
        const float seen = std::ceil(whole * std::clamp(part, 0.0f, 1.0f)) / whole;
        Bar->SetRect(Cut(Full, seen));
        Bar->SetTextureRect(Cut(Picture, seen));
        Bar->SetVisible(seen > 0);
    }
    // Nothing of nothing is empty.
    void Show(uint32_t value, uint32_t most) const { Show(most == 0 ? 0.0f : float(double(value) / most)); }

private:
    UI::GUIRect Cut(UI::GUIRect rect, float part) const
    {
        const float width = rect.GetWidth() * part;
        Fixed == Edge::Left ? rect.Right = rect.Left + width : rect.Left = rect.Right - width;
        return rect;
    }

    UI::ElementRef<> Bar;
    UI::GUIRect Full, Picture;
    Edge Fixed = Edge::Left;
};
