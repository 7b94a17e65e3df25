/*
 * Compares the relation records with hand-written bytes, in both directions through ExpectBytes.
 * One full RelationRecord, given once as text and once as a value, goes into the list and the
 * addition; shorter records with small numbers and letters follow. Text and value must change
 * together, since one is checked against the other.
 */
#include "records/RelationRecords.h"
#include "tests/records/RecordBytes.h"

TEST(RelationRecords, HaveTheirBytes)
{
    // Job, race, sex and face stand here as 08 04 02 06, an order other than that of the
    // initializer below. The sizes add up to 184 bytes: 4+1+1+64 to the end of the name, 6 for
    // level, look and state, 100 for the signature, then 4+1+1+2.
    const std::string relation = "02000000 03 -1 43:64 64 08 04 02 06 01 44:100 05000000 06 -1 0700";
    const RelationRecord record{.Role = 2,
                                .Kind = RelationKind::Recent,
                                .Name = u"C",
                                .Level = 100,
                                .Look = {.Sex = 2, .Race = 4, .Job = 8, .Face = 6},
                                .State = RelationState::Hidden,
                                .Signature = u"D",
                                .Friendliness = 5,
                                .Line = 6,
                                .Map = 7};
    // The 01 before the relation is the number of entries; a second record in the list would need
    // 02 and its own 184 bytes.
    ExpectBytes("-4 03 -1 41:100 01 -1 " + relation, RelationList{RelationState::Busy, u"A", {record}});
    ExpectBytes("-4 " + relation, RelationAddition{record});
    ExpectBytes("-4 01000000 02", RelationLineNotice{.Role = 1, .New = 2});
    ExpectBytes("-4 01000000 02", RelationLevelNotice{.Role = 1, .New = 2});
    ExpectBytes("-4 01000000 0200", RelationMapNotice{.Role = 1, .New = 2});
    ExpectBytes("-4 01000000 02", RelationStateNotice{.Role = 1, .New = RelationState::Away});
    ExpectBytes("-4 01000000 42:100", RelationSignature{.Role = 1, .New = u"B"});
    ExpectBytes("-4 01000000 42:100", RelationGuild{.Role = 1, .New = u"B"});
    ExpectBytes("-4 01000000 42:100", RelationTeam{.Role = 1, .New = u"B"});
    ExpectBytes("-4 01000000 03 -3 02000000", RelationFriendliness{.Role = 1, .Kind = RelationKind::Recent, .New = 2});
    ExpectBytes("-4 01000000 0200 0300", RelationPlace{.Role = 1, .Place = {2, 3}});
    ExpectBytes("01000000 -4 03 -3", SetRelationStateRequest{.Role = 1, .New = RelationState::Busy});
    ExpectBytes("01000000 -4 42:100", SetSignatureRequest{.Role = 1, .New = u"B"});
    ExpectBytes("41:64 42:64 03 -3 04000000",
                RelationRequest{.Asker = u"A", .Asked = u"B", .Kind = RelationKind::Recent, .AskerRole = 4});
    ExpectBytes("41:64 42:64 03 -3 04000000 02 -3", RelationAnswer{.Asker = u"A",
                                                                   .Asked = u"B",
                                                                   .Kind = RelationKind::Recent,
                                                                   .AskerRole = 4,
                                                                   .Given = RelationAnswer::Result::Refused});
    ExpectBytes("01000000 02000000 03 -3", RelationRemoval{.Owner = 1, .Role = 2, .Kind = RelationKind::Recent});
}
