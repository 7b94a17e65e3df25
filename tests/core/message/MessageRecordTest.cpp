/*
 * Checks that a MessageRecord finishes with the size that belongs to its identifier, which stands
 * in the header, and that bytes nobody wrote are zero.
 */
#include "core/message/MessageRecord.h"
#include "Lib_Base/Inc/ByteReader.h"

#include <gtest/gtest.h>

TEST(MessageRecord, HasTheSizeOfItsIdentifier)
{
    struct Case
    {
        uint16_t Identifier;
        size_t Written, Size;
    };
    // The size includes the header of 4 bytes. 20800 has 32 although nothing is written, while
    // 23100 grows with its content: 84 + 100 * 12 + 4 = 1288.
    constexpr Case cases[] = {
        {10011, 0, 4},    {22102, 10, 14}, {20800, 0, 32}, {23100, 84, 88}, {23100, 84 + 100 * 12, 1288},
        {24605, 300, 304}};
    for (const Case& c : cases)
    {
        MessageRecord record(c.Identifier);
        for (size_t i = 0; i < c.Written; ++i)
        {
            record.Write(uint8_t(i + 1));
        }
        auto data = record.Finish();
        ASSERT_EQ(data.size(), c.Size);
        ByteReader reader(data);
        EXPECT_EQ(reader.Read<uint16_t>(), c.Size);
        EXPECT_EQ(reader.Read<uint16_t>(), c.Identifier);
        for (size_t i = 0; i < c.Size - 4; ++i)
        {
            EXPECT_EQ(reader.Read<uint8_t>(), i < c.Written ? uint8_t(i + 1) : 0);
        }
    }
}
