/*
 * Checks how the game reads activity records from the server: at which offset each field stands,
 * how short a record may be, and how a list of counts ends. Test records are filled so that a
 * field's value tells the offset it was read from. Each one is also cut short at every length from
 * the header on, and a cut one must give nothing. Only the list of counts may be shorter, as it
 * ends where its bytes end.
 */
#include "logic/activity/ActivitiesManager.h"
#include "logic/activity/AddictionSystem.h"
#include "logic/activity/DoubleExpManager.h"
#include "logic/activity/LostTreasuryMng.h"
#include "logic/activity/RookieGiftManager.h"
#include "practice/server/Record.h"
#include "tests/Damage.h"

#include <gtest/gtest.h>

namespace
{
// Bytes after the header, of which each tells where it stands.
std::string MakeBytes(uint16_t identifier, uint8_t size)
{
    PracticeRecord record(identifier);
    // Starts after the four bytes of the header. A four-byte field at offset 8 thus reads
    // 0x0B0A0908, lowest byte first.
    for (uint8_t at = 4; at < size; ++at)
    {
        record.At(at).Write(at);
    }
    const auto bytes = record.Finish();
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// Nobody hears of a shorter one.
template <typename Kind>
const Kind& ReadWhole(uint8_t size)
{
    const std::string bytes = MakeBytes(Kind::Identifier, size);
    for (size_t length = NetMessage::HeaderSize; length < size; ++length)
    {
        EXPECT_FALSE(NetMessage(CutShort(bytes, length)).As<Kind>()) << Kind::Identifier << ", " << length;
    }
    // Static, so that the returned reference outlives the call. A second call for the same Kind
    // replaces the message and ends the earlier reference.
    static std::optional<NetMessage> whole;
    whole.emplace(AsBytes(bytes));
    return *whole->As<Kind>();
}
}

TEST(ActivityRecordsTest, FieldsStandWhereTheServerWritesThem)
{
    const auto& gift = ReadWhole<RookieGiftState>(16);
    EXPECT_TRUE(gift.IsWaiting);
    EXPECT_EQ(gift.Number, 0x0B0A0908u);
    EXPECT_EQ(gift.Seconds, 0x0F0E0D0Cu);
    EXPECT_TRUE(ReadWhole<RookieGiftAnswer>(5).IsGiven);
    const auto& time = ReadWhole<DoubleExpState>(16);
    EXPECT_TRUE(time.IsOn);
    EXPECT_EQ(time.UserSeconds, 0x0B0A0908);
    EXPECT_EQ(time.SystemSeconds, 0x0F0E0D0C);
    EXPECT_EQ(ReadWhole<DigAnswer>(5).Result, 4);
    EXPECT_EQ(ReadWhole<PlayTimeNotice>(8).Stage, 0x07060504u);
}

TEST(ActivityRecordsTest, CountsEndWithTheRecord)
{
    // The count is free to disagree with the three entries that always follow, 8 + 3 * 8 = 32
    // bytes in all.
    const auto make = [](uint32_t count)
    {
        PracticeRecord record(ActivityCounts::Identifier);
        record.At(4).Write(count);
        size_t at = 8;
        for (const auto& [activity, times] : {std::pair(7u, 65535), {UINT32_MAX, 2}, {7u, 3}})
        {
            record.At(at).Write(activity);
            record.At(at + 4).Write(uint16_t(times));
            at += 8;
        }
        const auto bytes = record.Finish(at);
        return std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    };
    const std::map<uint32_t, uint16_t> all{{7, 3}, {UINT32_MAX, 2}};
    // Activity 7 comes first with 65535 and then with 3, and the later one counts.
    EXPECT_EQ(NetMessage(AsBytes(make(3))).As<ActivityCounts>()->Counts, all) << "one of them twice";
    EXPECT_TRUE(NetMessage(AsBytes(make(0))).As<ActivityCounts>()->Counts.empty());
    for (const uint32_t count : {4u, UINT32_MAX})
    {
        EXPECT_EQ(NetMessage(AsBytes(make(count))).As<ActivityCounts>()->Counts, all) << count;
    }
    for (size_t length = 4; length < 32; ++length)
    {
        const NetMessage message = NetMessage(CutShort(make(3), length));
        const auto* counts = message.As<ActivityCounts>();
        ASSERT_EQ(counts != nullptr, length >= 8) << length;
        // An entry counts only when it is whole: 31 bytes leave (31 - 8) / 8 = 2 of them. Below 8
        // bytes even the count is missing, and there is no record.
        EXPECT_TRUE(!counts || counts->Counts.size() == (length - 8) / 8) << length;
    }
}
