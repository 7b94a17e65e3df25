/*
 * Reads the bytes 0, 1 and 2 as bool; 2 counts as true, too.
 */
#include "Lib_Base/Inc/ByteReader.h"

#include <gtest/gtest.h>

TEST(ByteReader, EachByteIsTrueOrFalse)
{
    constexpr std::byte bytes[] = {std::byte(0), std::byte(1), std::byte(2)};
    ByteReader reader(bytes);
    EXPECT_EQ(reader.Read<bool>(), false);
    EXPECT_EQ(reader.Read<bool>(), true);
    EXPECT_EQ(reader.Read<bool>(), true);
}
