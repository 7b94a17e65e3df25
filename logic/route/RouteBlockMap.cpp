#include "logic/route/RouteBlockMap.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace
{
// In cells: columns run with x, rows against z.
struct Point
{
    explicit Point(glm::vec2 point) : Column(point.x * 2.0 + Middle), Row(Middle - point.y * 2.0) {}

    bool IsOnMap() const
    {
        return Column >= 0 && Column < RouteBlockMap::Side && Row >= 0 && Row < RouteBlockMap::Side;
    }

    static constexpr double Middle = RouteBlockMap::Side / 2;
    double Column, Row;
};

// Corners are passed at this distance at least, in cells: the steps of a walker add up what they round.
constexpr double Margin = 0.1;
}

void RouteBlockMap::Read(std::span<const std::byte> cells)
{
    std::memcpy(Cells.data(), cells.data(), Size);
}

bool RouteBlockMap::IsBlocked(glm::vec2 point) const
{
    const Point place(point);
    return !place.IsOnMap() || IsBlocked(int(place.Column), int(place.Row));
}

bool RouteBlockMap::HasLineOfSight(glm::vec2 from, glm::vec2 to) const
{
    Point top(from), bottom(to);
    if (!top.IsOnMap() || !bottom.IsOnMap())
    {
        return false;
    }
    if (top.Row > bottom.Row)
    {
        std::swap(top, bottom);
    }
    const auto [left, right] = std::minmax({top.Column, bottom.Column});
    const double slope = top.Row == bottom.Row ? 0 : (bottom.Column - top.Column) / (bottom.Row - top.Row);
    for (int row = int(top.Row); row <= int(bottom.Row); ++row)
    {
        // Where the line enters and leaves the row.
        double begin = top.Column + (std::max(double(row), top.Row) - top.Row) * slope;
        double end =
            top.Row == bottom.Row ? bottom.Column : top.Column + (std::min(row + 1.0, bottom.Row) - top.Row) * slope;
        if (begin > end)
        {
            std::swap(begin, end);
        }
        const int last = int(std::min(end + Margin, right));
        for (int column = int(std::max(begin - Margin, left)); column <= last; ++column)
        {
            if (IsBlocked(column, row))
            {
                return false;
            }
        }
    }
    return true;
}
