/*
 * Checks that a thousand damaged records of one kind leave only four lines on stderr, the last
 * with their total.
 */
#include "core/message/NetMessage.h"
#include "tests/core/message/Records.h"

#include <algorithm>
#include <gtest/gtest.h>

TEST(NetMessage, AFloodOfDamagedRecordsIsCounted)
{
    const NetMessage message(MakeRecord(10007, 6));
    ByteReader reader = message.GetReader();
    // A record of 6 bytes has 2 behind its header; skipping 3 makes the reader fail.
    reader.Skip(3);
    testing::internal::CaptureStderr();
    for (int i = 0; i < 1000; ++i)
    {
        EXPECT_FALSE(CheckWhole(message, reader));
    }
    std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::ranges::count(log, '\n'), 4) << log;
    EXPECT_TRUE(log.ends_with("A record 10007 of 6 bytes is damaged; 1000 until now\n")) << log;
}
