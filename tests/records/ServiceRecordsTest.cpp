/*
 * Checks the bytes of requests and answers about strengthening, gems, mending, storage and similar
 * services. The two helpers build places in two different bags, and ExpectBytes writes each
 * record, compares it with the text and reads it back. A place is two bytes, container before
 * slot, except where a record keeps containers and slots apart. Gaps differ from record to record,
 * even between similar requests, so none can be copied from a neighbour.
 */
#include "records/ServiceRecords.h"
#include "tests/records/RecordBytes.h"

namespace
{
// NormalBag is written as 01, so InBag(4) gives 01 04.
constexpr ThingPlace InBag(int32_t slot)
{
    return {ContainerType::NormalBag, slot};
}
// QuestBag is written as 02, so InQuestBag(3) gives 02 03. With both bags in one request, two
// swapped places show in the container byte as well.
constexpr ThingPlace InQuestBag(int32_t slot)
{
    return {ContainerType::QuestBag, slot};
}
}

TEST(ServiceRecords, HaveTheirBytes)
{
    ExpectBytes("-1 02 01 -5", StrengthenRequest{.Piece = InQuestBag(1)});
    ExpectBytes("01", StrengthenAnswer{.IsDone = true});
    ExpectBytes("-1 02 03 01 04 -3 05000000",
                RaiseLimitRequest{.Piece = InQuestBag(3), .Material = InBag(4), .Npc = 5});
    ExpectBytes("01", RaiseLimitAnswer{.IsDone = true});
    ExpectBytes("-1 02 01 -1 03000000 04000000", ImportEnergyRequest{.Boxes = InQuestBag(1), .Count = 3, .Npc = 4});
    ExpectBytes("01", ImportEnergyAnswer{.IsDone = true});
    ExpectBytes("-1 02 03 -1 01000000 04000000", ExportEnergyRequest{.Boxes = InQuestBag(3), .Npc = 4});
    ExpectBytes("01", ExportEnergyAnswer{.IsDone = true});
    // The two settings share one container byte: 02 for the quest bag, 02 for their count, then
    // the 5, and their slots 06 07 at the end. Places from different bags would not fit this form.
    ExpectBytes(
        "-1 02 03 01 01 04 02 02 05000000 06 07",
        SetGemRequest{
            .Piece = InQuestBag(3), .Hole = 1, .Gem = InBag(4), .Settings = {{InQuestBag(6), InQuestBag(7)}, 5}});
    ExpectBytes("01", SetGemAnswer{.IsDone = true});
    ExpectBytes("-1 02 04 03 01 02 05000000 06 07",
                RemoveGemRequest{.Piece = InQuestBag(4), .Hole = 3, .Tongs = {{InBag(6), InBag(7)}, 5}});
    ExpectBytes("01", RemoveGemAnswer{.IsDone = true});
    ExpectBytes("-1 02 04 01 02 05000000 06 07",
                DrillRequest{.Piece = InQuestBag(4), .Drills = {{InBag(6), InBag(7)}, 5}});
    ExpectBytes("02 01 03", DrillAnswer{.Given = DrillAnswer::Result::Failed, .Piece = InBag(3)});
    ExpectBytes("-1 02 03 01 04 -3 05000000", RenewSoulRequest{.Piece = InQuestBag(3), .Material = InBag(4), .Npc = 5});
    ExpectBytes("01", RenewSoulAnswer{.IsDone = true});
    // Unlike in RemoveGemRequest, four unread bytes stand between the 5 and the slots.
    ExpectBytes("-1 02 04 03 01 02 05000000 -4 06 07",
                ExtendGemRequest{.Thing = InQuestBag(4), .Hole = 3, .Material = {{InBag(6), InBag(7)}, 5}});
    ExpectBytes("02 -9 03000000", ExtendGemAnswer{.Given = ExtendGemAnswer::Result::NewValue, .Value = 3});
    // The length depends on the result: Done ends after its one byte, while NewValue goes on to
    // the value behind nine unread bytes.
    ExpectBytes("01", ExtendGemAnswer{.Given = ExtendGemAnswer::Result::Done});
    // The five gems are split into columns, first the containers 02 01 02 01 02, then the slots 05
    // to 09. Alternating bags make a mix-up of the two columns visible.
    ExpectBytes("-1 02 03 01 01 04 02 01 02 01 02 05 06 07 08 09 0a000000",
                BlendRequest{.Formula = InQuestBag(3),
                             .HasFlux = true,
                             .Flux = InBag(4),
                             .Gems = {InQuestBag(5), InBag(6), InQuestBag(7), InBag(8), InQuestBag(9)},
                             .Npc = 10});
    ExpectBytes("01", BlendAnswer{.IsDone = true});
    // Slots 3 and 4 begin a run of 60 bytes: 03 is one, 04:59 the other 59 with zeros behind the
    // 4.
    ExpectBytes("-1 01 02 03 04:59 02 05000000", AppraiseRequest{.Pieces = {{InQuestBag(3), InQuestBag(4)}}, .Npc = 5});
    ExpectBytes("01 -1 02 03 04:59 02 -4", AppraisalAnswer{.IsDone = true, .Pieces = {{InQuestBag(3), InQuestBag(4)}}});
    ExpectBytes("-1 02 01 06 03 -1", ReelRequest{.Reel = InQuestBag(1), .Piece = {ContainerType::Worn, 3}});
    ExpectBytes("01 02 04 06 03 -1", ReelAnswer{true, {ContainerType(2), 4}, {ContainerType::Worn, 3}});
    ExpectBytes("-1 06 01 -1 02000000", MendRequest{.Piece = {ContainerType::Worn, 1}, .Npc = 2});
    ExpectBytes("01 06 02 -5", MendAnswer{.IsDone = true, .Thing = {ContainerType::Worn, 2}});
    ExpectBytes("-4 01000000", MendAllRequest{.Npc = 1});
    ExpectBytes("01", MendAllAnswer{.IsDone = true});
    ExpectBytes("-1 02 01 -1 03000000", ReadMapRequest{.Thing = InQuestBag(1), .Npc = 3});
    ExpectBytes("01 02 03 -5", ReadMapAnswer{.IsDone = true, .Thing = InQuestBag(3)});
    ExpectBytes("04 02", EnlargeCount{.Container = ContainerType::NormalStorage, .Count = 2});
    ExpectBytes("-1 04 02 -1 01000000",
                EnlargeRequest{.Container = ContainerType::NormalStorage, .Slots = 2, .Npc = 1});
    ExpectBytes("01 04 02", EnlargeAnswer{.IsDone = true, .Container = ContainerType::NormalStorage, .Slots = 2});
    ExpectBytes("-1 02 01 -1 03000000", UseSackRequest{.Thing = InQuestBag(1), .Npc = 3});
    ExpectBytes("01 02 03 -5", UseSackAnswer{.IsDone = true, .Thing = InQuestBag(3)});
}
