/*
 * Keeps the block map and answers whether a point, a line or a square of cells is free. Points in
 * world units become fractional cell numbers through Place, and the static functions and the line
 * test all start from there, while IsFree is given cell numbers directly. The line test goes
 * through the map row by row and looks only at the columns that the line crosses in each.
 */
#include "logic/route/RouteBlockMap.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace
{
// A line as near to a corner as this touches it, in cells: the steps of a walker are rounded.
constexpr double Touch = 0.01;

// In cells: columns run with x, rows against z.
struct Place
{
    // The map's middle is cell 512, and z turns round: {0.25, -1} is column 512.5, row 514. So x =
    // -256 is column 0 and still on the map, while x = 256 is column 1024 and off it.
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

// Only for a point that IsOnMap() accepts: a negative column or row has no meaning as size_t.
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
    // A line that misses a corner by Touch in height misses it by slope times as much in width, so
    // flat lines need the wider margin.
    const double margin = Touch * (1 + std::abs(slope));
    double enter = top.Column;
    for (int row = int(top.Row); row <= int(bottom.Row); ++row)
    {
        // Where the line goes over into the next row. From column 10.5, row 3.5 to column 12.5,
        // row 5.5 the slope is 1 and the margin 0.02: row 3 is left at column 11, so cells 10 and
        // 11 are looked at, and row 4 begins at cell 10 again because of the margin.
        const double leave = row < int(bottom.Row) ? top.Column + (row + 1 - top.Row) * slope : bottom.Column;
        // A line along the border between two columns is in one of them only.
        const auto begin = Cells.begin() + row * Side + int(std::max(std::min(enter, leave) - margin, left));
        const auto end = Cells.begin() + row * Side + int(std::min(std::max(enter, leave) + margin, right)) + 1;
        if (std::find(begin, end, Blocked) != end)
        {
            return false;
        }
        enter = leave;
    }
    return true;
}

bool RouteBlockMap::IsFree(int column, int row, int width) const
{
    const uint8_t* cell = &Cells[size_t(row * Side + column)];
    if (width == 1)
    {
        return *cell != Blocked;
    }
    for (const uint8_t* end = cell + width * Side; cell != end; cell += Side)
    {
        if (std::any_of(cell, cell + width, [](uint8_t mark) { return mark != 0; }))
        {
            return false;
        }
    }
    return true;
}
