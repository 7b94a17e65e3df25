/*
 * Looks sines up in a table of 3600 entries filled once at startup, rounding the angle in radians
 * to the nearest entry.
 */
#include "engine/math/FastSin.h"

#include <array>
#include <cmath>
#include <cstdint>

namespace QZ3D
{
constexpr int32_t EntriesPerTurn = 3600;
constexpr float EntriesPerRadian = 572.9578f;
constexpr float RadiansPerDegree = 0.017453293f;

static const auto SineTable = []
{
    std::array<float, EntriesPerTurn> table;
    for (int32_t i = 0; i < EntriesPerTurn; ++i)
    {
        table[i] = std::sin(float(i) / 10.0f * RadiansPerDegree);
    }
    return table;
}();

float FastSin(float angle)
{
    float entry = std::nearbyint(std::abs(angle) * EntriesPerRadian);
    // Written as a negation so that NaN also ends here, before the conversion to an integer.
    if (!(entry < float(INT32_MAX)))
    {
        return 0.0f; // a float that large has no tenths of a degree left
    }
    float sine = SineTable[int32_t(entry) % EntriesPerTurn];
    // The lookup used the absolute angle, and sine is odd: -HalfPi finds entry 900 and returns -1.
    return angle > 0.0f ? sine : -sine;
}
}
