#pragma once

#include <algorithm>
#include <cmath>
#include <random>
#include <string>

// A block map with round lakes anywhere, the largest with that radius. It counts in cells: with 0 they are single ones.
inline std::string MakeLakes(std::mt19937& random, int count, float largest)
{
    constexpr int side = 1024;
    std::string cells(side * side, '\0');
    std::uniform_real_distribution<float> place(0, side), size(largest / 4, largest);
    for (; count != 0; --count)
    {
        const float column = place(random), row = place(random), radius = size(random);
        for (int y = std::max(0, int(row - radius)); y <= std::min(side - 1, int(row + radius)); ++y)
        {
            const float away = float(y) + 0.5f - row, width = std::sqrt(std::max(0.0f, radius * radius - away * away));
            const int first = std::max(0, int(column - width)), last = std::min(side - 1, int(column + width));
            std::fill(&cells[size_t(y * side + first)], &cells[size_t(y * side + last)] + 1, '\1');
        }
    }
    return cells;
}
