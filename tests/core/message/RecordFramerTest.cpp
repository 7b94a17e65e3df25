#include "core/message/RecordFramer.h"
#include "tests/core/message/Records.h"

#include <gtest/gtest.h>

TEST(RecordFramer, CutsAStreamThatComesInPiecesOfAnySize)
{
    std::vector<std::vector<std::byte>> records;
    std::vector<std::byte> stream;
    for (size_t size : {4, 5, 300, 65535, 4, 65535, 65534, 200, 40000, 40000, 17})
    {
        records.push_back(MakeRecord(uint16_t(records.size()), size));
        stream.insert(stream.end(), records.back().begin(), records.back().end());
    }

    for (size_t piece : {1, 3, 4, 1000, 65536, 1000000})
    {
        for (bool keep : {false, true})
        {
            SCOPED_TRACE(testing::Message() << "pieces of " << piece << (keep ? ", records kept" : ""));
            RecordFramer framer;
            std::vector<NetMessage> kept;
            size_t count = 0;
            for (std::span<const std::byte> left = stream; !left.empty();)
            {
                std::span<std::byte> room = framer.GetRoom();
                size_t size = std::min({piece, room.size(), left.size()});
                ASSERT_GT(size, 0u);
                std::ranges::copy(left.first(size), room.begin());
                framer.Received(size);
                left = left.subspan(size);
                while (auto record = framer.Pop())
                {
                    ASSERT_LT(count, records.size());
                    EXPECT_TRUE(std::ranges::equal(record->GetData(), records[count++]));
                    if (keep)
                    {
                        kept.push_back(*record);
                    }
                }
            }
            EXPECT_EQ(count, records.size());
            EXPECT_EQ(framer.GetRest(), 0u);
            EXPECT_FALSE(framer.IsBroken());
            for (size_t i = 0; i < kept.size(); ++i)
            {
                EXPECT_TRUE(std::ranges::equal(kept[i].GetData(), records[i]));
            }
        }
    }
}
