#pragma once

#include <algorithm>
#include <cmath>

namespace UI
{
struct GUIPoint
{
    float X = 0, Y = 0;

    bool operator==(const GUIPoint&) const = default;
    friend GUIPoint operator+(GUIPoint a, GUIPoint b) { return {a.X + b.X, a.Y + b.Y}; }
    friend GUIPoint operator-(GUIPoint a, GUIPoint b) { return {a.X - b.X, a.Y - b.Y}; }
};

// To a whole pixel, as pictures and letters are blurred between two.
inline GUIPoint Floor(GUIPoint point)
{
    return {std::floor(point.X), std::floor(point.Y)};
}

// In pixels. Its four edges are inside.
struct GUIRect
{
    constexpr GUIRect() = default;
    // The order of layouts. There is no other way to make one, as some callers think of the top first.
    static constexpr GUIRect FromEdges(float left, float top, float right, float bottom)
    {
        GUIRect rect;
        rect.Left = left;
        rect.Top = top;
        rect.Right = right;
        rect.Bottom = bottom;
        return rect;
    }

    // As a clip, it cuts nothing.
    static constexpr GUIRect Everywhere()
    {
        constexpr float far = 100'000;
        return FromEdges(-far, -far, far, far);
    }

    float Left = 0, Top = 0, Right = 0, Bottom = 0;

    constexpr float GetWidth() const { return Right - Left; }
    constexpr float GetHeight() const { return Bottom - Top; }
    GUIPoint GetPosition() const { return {Left, Top}; }
    bool Contains(GUIPoint point) const
    {
        return Left <= point.X && point.X <= Right && Top <= point.Y && point.Y <= Bottom;
    }

    GUIRect MovedBy(GUIPoint delta) const
    {
        return FromEdges(Left + delta.X, Top + delta.Y, Right + delta.X, Bottom + delta.Y);
    }
    GUIRect MovedTo(GUIPoint position) const { return MovedBy(position - GetPosition()); }
    GUIRect WithoutRim(float width) const
    {
        return FromEdges(Left + width, Top + width, Right - width, Bottom - width);
    }
    // Each edge moves by that of the other one.
    GUIRect WithOffset(const GUIRect& offset) const
    {
        return FromEdges(Left + offset.Left, Top + offset.Top, Right + offset.Right, Bottom + offset.Bottom);
    }
    // Empty (no width or no height) when they do not overlap.
    GUIRect CutTo(const GUIRect& other) const
    {
        GUIRect cut = FromEdges(std::max(Left, other.Left), std::max(Top, other.Top), std::min(Right, other.Right),
                                std::min(Bottom, other.Bottom));
        cut.Right = std::max(cut.Left, cut.Right);
        cut.Bottom = std::max(cut.Top, cut.Bottom);
        return cut;
    }
    bool IsEmpty() const { return !(Left < Right && Top < Bottom); }

    bool operator==(const GUIRect&) const = default;
};
}
