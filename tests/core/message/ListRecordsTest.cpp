/*
 * Sends each kind of record that carries a list with a count larger than its bytes allow. The
 * table says where a record has its count and its entries, and Count reads the record through the
 * game's own struct. The entries that are whole must be kept, the cut one dropped, and the damage
 * reported on stderr.
 */
#include "logic/drop/CDropManager.h"
#include "records/ActivityRecords.h"
#include "records/BuildingRecords.h"
#include "records/ConsortiaRecords.h"
#include "records/GuideRecords.h"
#include "records/LoginRecords.h"
#include "records/PetRecords.h"
#include "records/QuestRecords.h"
#include "records/RelationRecords.h"
#include "records/RoleRecord.h"
#include "records/SessionRecords.h"
#include "records/SkillRecords.h"
#include "records/StallRecords.h"
#include "tests/records/RawRecord.h"

#include <gtest/gtest.h>

namespace
{
// How many entries the game reads.
template <typename Kind, auto List>
size_t Count(const NetMessage& message)
{
    // A record that the struct refuses altogether counts as no entries, so it fails the comparison
    // with 3 and does not crash the test.
    const Kind* record = message.As<Kind>();
    return record ? (record->*List).size() : 0;
}

// Places are bytes from the record's beginning, header included. In 26200 the count is at 5, one
// byte behind the header of four, and the first pet at 8. Count is the instance that fits the
// record's struct and its list.
struct ListRecord
{
    uint16_t Identifier;
    size_t CountPlace, First, EntrySize;
    size_t (*Count)(const NetMessage&);
};
constexpr ListRecord Lists[] = {
    {7, 0x44, 0x4C, 2, Count<ServerGroupRecord, &ServerGroupRecord::Lines>},
    {10002, 4, 6, 114, Count<RoleList, &RoleList::Roles>},
    {10501, 5, 12, 2, Count<LineList, &LineList::Lines>},
    {20610, 9, 12, 24, Count<DropNotice, &DropNotice::Things>},
    {20900, 110, 112, 184, Count<RelationList, &RelationList::Relations>},
    {21003, 8, 10, 5, Count<SkillList, &SkillList::Skills>},
    {21007, 10, 11, 13, Count<HitReport, &HitReport::Hits>},
    {23121, 8, 12, 76, Count<VisitedStallSales, &VisitedStallSales::Sales>},
    {23900, 4, 5, 33, Count<QuestList, &QuestList::Quests>},
    {23901, 8, 9, 9, Count<GivenQuests, &GivenQuests::Quests>},
    {23909, 4, 6, 33, Count<QuestListUpdate, &QuestListUpdate::Quests>},
    {24607, 8, 13, 94, Count<ConsortiaMemberList, &ConsortiaMemberList::Entries>},
    {24609, 10, 108, 8, Count<ConstructionNotice, &ConstructionNotice::Waiting>},
    {24610, 8, 13, 3, Count<BuildingLevels, &BuildingLevels::Entries>},
    {26200, 5, 8, 356, Count<PetListNotice, &PetListNotice::Pets>},
    {27500, 4, 8, 8, Count<GuideList, &GuideList::Chains>},
    {28801, 4, 8, 8, Count<ActivityCounts, &ActivityCounts::Counts>},
};
}

// Three entries and a bit, of which the record says that they are two hundred.
TEST(ListRecords, ACountThatIsTooHighCostsOnlyWhatLacks)
{
    for (const ListRecord& list : Lists)
    {
        RawRecord record(list.Identifier);
        record.At(list.CountPlace).Write(uint8_t(200));
        for (uint8_t i = 0; i < 3; ++i)
        {
            record.At(list.First + i * list.EntrySize).Write(uint8_t(i + 1));
        }
        testing::internal::CaptureStderr();
        // For 23900 this makes 5 + 3 * 33 + 1 = 105 bytes: three whole quests and the first byte
        // of a fourth.
        EXPECT_EQ(list.Count(NetMessage(record.Finish(list.First + 3 * list.EntrySize + 1))), 3u) << list.Identifier;
        EXPECT_NE(testing::internal::GetCapturedStderr(), "") << list.Identifier;
    }
}
