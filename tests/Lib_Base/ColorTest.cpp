/*
 * Packs every alpha value to show that floats lose none, then looks up two numbered colours.
 */
#include "Lib_Base/Inc/Color.h"

#include <gtest/gtest.h>

TEST(Color, BytesSurviveAsFloats)
{
    for (int byte = 0; byte < 256; ++byte)
    {
        EXPECT_EQ(ColorRecord::FromBytes(1, 2, 3, byte).Packed(), uint32_t(byte) << 24 | 0x010203);
    }
    EXPECT_EQ(GetColorRecord(3).Packed(), 0xFFFF7F00);
    EXPECT_EQ(GetColorRecord(7), ColorRecord());
}
