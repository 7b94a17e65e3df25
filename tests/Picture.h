/*
 * Compares two packed colours byte by byte, alpha included, so that tests can accept small
 * deviations while a failure still shows both whole values in hexadecimal.
 */
#pragma once

#include "host/Picture.h"
#include "platform/d3d9/D3d9Types.h"

#include <cmath>
#include <gtest/gtest.h>

// Each channel may differ by that much of 255.
inline testing::AssertionResult Near(D3DCOLOR seen, D3DCOLOR expected, int tolerance = 2)
{
    for (int shift = 0; shift < 32; shift += 8)
    {
        if (std::abs(int(seen >> shift & 0xFF) - int(expected >> shift & 0xFF)) > tolerance)
        {
            return testing::AssertionFailure() << std::hex << "seen " << seen << ", expected " << expected;
        }
    }
    return testing::AssertionSuccess();
}
