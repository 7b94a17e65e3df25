#include "logic/route/RouteBlockMap.h"

#include <algorithm>
#include <cstring>

namespace
{
// Corners are passed at this distance at least, in cells: the steps of a walker add up what they round.
constexpr double Margin = 0.01;

// In cells: columns run with x, rows against z.
struct Place
{
    explicit Place(glm::vec2 point)
        : Column(RouteBlockMap::Side / 2 + point.x * 2.0), Row(RouteBlockMap::Side / 2 - point.y * 2.0)
    {
    }

    double Column, Row;
};
}

void RouteBlockMap::Read(std::span<const std::byte> cells)
{
    std::memcpy(Cells.data(), cells.data(), Size);
}

bool RouteBlockMap::IsOnMap(glm::vec2 point)
{
    const Place place(point);
    return place.Column >= 0 && place.Column < Side && place.Row >= 0 && place.Row < Side;
}

size_t RouteBlockMap::CellAt(glm::vec2 point)
{
    const Place place(point);
    return size_t(place.Row) * Side + size_t(place.Column);
}

bool RouteBlockMap::HasLineOfSight(glm::vec2 from, glm::vec2 to) const
{
    if (!IsOnMap(from) || !IsOnMap(to))
    {
        return false;
    }
    const auto [top, bottom] =
        std::minmax({Place(from), Place(to)}, [](const Place& one, const Place& other) { return one.Row < other.Row; });
    const auto [left, right] = std::minmax({top.Column, bottom.Column});
    const double slope = top.Row == bottom.Row ? 0 : (bottom.Column - top.Column) / (bottom.Row - top.Row);
    double enter = top.Column;
    for (int row = int(top.Row); row <= int(bottom.Row); ++row)
    {
        const double leave = row < int(bottom.Row) ? top.Column + (row + 1 - top.Row) * slope : bottom.Column;
        // A line along the border between two columns is in one of them only.
        const auto begin = Cells.begin() + row * Side + int(std::max(std::min(enter, leave) - Margin, left));
        const auto end = Cells.begin() + row * Side + int(std::min(std::max(enter, leave) + Margin, right)) + 1;
        if (std::find(begin, end, Blocked) != end)
        {
            return false;
        }
        enter = leave;
    }
    return true;
}
