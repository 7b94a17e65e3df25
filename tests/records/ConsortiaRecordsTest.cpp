/*
 * Pins the byte layout of the records about guilds, their alliances and their villages. A check
 * pairs a string with a record built in place, and the checks share no state, so their order is
 * free. In the strings, plain hex pairs are bytes with the lowest byte of a number first, 43:64 is
 * a room of 64 bytes that begins with 43, and -3 stands for three bytes whose values the string
 * does not spell out. Fields mostly get different small numbers, so that two swapped fields or a
 * wrong width change the string.
 */
#include "records/BuildingRecords.h"
#include "records/UnionRecords.h"
#include "tests/records/RecordBytes.h"

namespace
{
// A building is written as two bytes, its kind and then its number, so this one appears as "ff 02"
// in the strings below.
constexpr BuildingId Shrine{BuildingKind(255), 2};
}

TEST(ConsortiaRecords, HaveTheirBytes)
{
    ExpectBytes("01000000", ConsortiaRequest{1});
    // The leading 01000000 is the count of entries. The order of the bytes is not that of the
    // initializer: the union's number and name (04, 45) come before the chairman's name (46),
    // although ChairmanName is set first.
    ExpectBytes("01000000 -1 02000000 43:64 04000000 45:64 46:64 07 08 09 0a000000 0b000000 0c000000 0d000000 0e000000 "
                "0f000000 10000000 11000000 12000000",
                ConsortiaList{{{.Id = 2,
                                .Name = u"C",
                                .ChairmanName = u"F",
                                .Union = 4,
                                .UnionName = u"E",
                                .Level = 7,
                                .MemberCount = 8,
                                .SeniorCount = 9,
                                .Values = {10, 11, 12, 13, 14},
                                .Resources = {15, 16, 17, 18}}}});
    ExpectBytes("01000000 02000000 03 04",
                PlayerConsortiaInfo{.Role = 1, .Guild = 2, .Duty = ConsortiaDuty::Chairman, .Title = 4});
    // Text goes out with its length in bytes before it: D, the line break, E and a closing zero
    // are four UTF-16 units of two bytes, hence 0800. The zero counts, so a length taken from the
    // text alone would be 6 and too small.
    const ConsortiaWords words{.Id = 1, .Writer = 2, .What = ConsortiaWords::Kind::UnionNotice, .Text = u"D\nE"};
    ExpectBytes("01000000 02000000 02 0800 4400 0a00 4500 0000", words);
    // The request carries the same bytes as the words themselves and one more at the end.
    ExpectBytes("01000000 02000000 02 0800 4400 0a00 4500 0000 -1", WriteWordsRequest{words});

    ConsortiaMember member;
    member.Role = 3;
    member.Name = u"D";
    member.Level = 5;
    member.Look.Job = 8;
    member.Look.Race = 4;
    member.Duty = ConsortiaDuty::Chairman;
    member.Title = 6;
    member.Gifts = 7;
    member.Merit = 9;
    member.Tasks = 10;
    member.MostTasks = 11;
    member.IsPresent = true;
    // Guild and count both happen to be 1 here. Job (08) goes before race (04), and the duty (03)
    // and title (06) follow the role's level and look rather than its name.
    ExpectBytes("01000000 01000000 -1 03000000 44:64 05 08 04 03 06 07000000 09000000 0a000000 0b000000 -4 01",
                ConsortiaMemberList{1, {member}});
    ExpectBytes("01000000 02000000 09 -3 03000000",
                ConsortiaMemberChange{1, 2, ConsortiaMemberChange::What::IsPresent, 3});
    ExpectBytes("01000000 02000000 03000000", ConsortiaMemberLeft{.Guild = 1, .By = 2, .Role = 3});
    ExpectBytes("01000000 02000000 03000000 44:64",
                ConsortiaChairmanChange{.Guild = 1, .Before = 2, .New = 3, .Name = u"D"});
    ExpectBytes("01000000 02000000 03000000 03 -3",
                ConsortiaDutyChange{.Guild = 1, .By = 2, .Role = 3, .New = ConsortiaDuty::Chairman});
    // ffff comes from the record itself, since the initializer names no field for it.
    // UnionFounding below has its Slot at the same place, between Npc and Given.
    ExpectBytes("01000000 02000000 ffff 04 -1 43:64",
                ConsortiaFounding{.Founder = 1, .Npc = 2, .Given = ConsortiaResult::NameHasLines, .Name = u"C"});
    // ConsortiaResult(4) gives the same byte 04 as NameHasLines above; the cast just puts a number
    // into the field, whatever it means for an invitation.
    ExpectBytes("01000000 42:64 03000000 04 -3",
                ConsortiaInvitation{.Inviter = 1, .Name = u"B", .Guild = 3, .Given = ConsortiaResult(4)});
    ExpectBytes("01000000 02000000 43:64 04000000 1a -3",
                ConsortiaInvitationAnswer{
                    .Inviter = 1, .Invited = 2, .Name = u"C", .Guild = 4, .Given = ConsortiaResult::InvitationRefused});
    ExpectBytes("01000000 42:64 03000000 04 -3",
                ConsortiaApplication{.Applicant = 1, .Name = u"B", .Guild = 3, .Given = ConsortiaResult(4)});
    ExpectBytes("01000000 42:64 03000000 04000000 2c -3",
                ConsortiaApplicationAnswer{
                    .By = 1, .Name = u"B", .Applicant = 3, .Guild = 4, .Given = ConsortiaResult::ApplicationRefused});
    // These five values, and the four resources in the next check, are the same groups that close
    // an entry of ConsortiaList, here after a single leading number.
    ExpectBytes("01000000 02000000 03000000 04000000 05000000 06000000", ConsortiaValues{1, {2, 3, 4, 5, 6}});
    ExpectBytes("01000000 02000000 03000000 04000000 05000000", ConsortiaResources{1, {2, 3, 4, 5}});
    ExpectBytes("01000000", ConsortiaEnded{1});
}

TEST(ConsortiaRecords, OfAlliancesHaveTheirBytes)
{
    ExpectBytes("01000000", UnionRequest{1});
    // Unlike an entry of ConsortiaList, this one has a byte between the name and the number after
    // it, so that Leader starts 4 + 64 + 1 bytes into the entry.
    ExpectBytes("01000000 -1 02000000 43:64 -1 05000000", UnionList{{{.Id = 2, .Name = u"C", .Leader = 5}}});
    ExpectBytes("01000000 02000000 03000000", UnionGuildLeft{.Union = 1, .Guild = 2, .By = 3});
    ExpectBytes("01000000 02000000 0300 04 -1 43:64",
                UnionFounding{.Founder = 1, .Npc = 2, .Slot = 3, .Given = ConsortiaResult(4), .Name = u"C"});
    ExpectBytes("01000000 02000000 03000000 -4 04 -3",
                UnionApplication{.Applicant = 1, .Guild = 2, .Union = 3, .Given = ConsortiaResult(4)});
    ExpectBytes(
        "01000000 02000000 03000000 04000000 60 -3",
        UnionApplicationAnswer{
            .By = 1, .Applicant = 2, .Guild = 3, .Union = 4, .Given = ConsortiaResult::UnionApplicationRefused});
    // The 64 bytes after the inviter are as wide as a name elsewhere in these records, but no
    // field of the initializer fills them. Without that gap Guild and Union would be read from the
    // wrong place.
    ExpectBytes("01000000 -64 02000000 03000000 -4 04 -3",
                UnionInvitation{.Inviter = 1, .Guild = 2, .Union = 3, .Given = ConsortiaResult(4)});
    ExpectBytes(
        "01000000 -4 02000000 03000000 4c -3",
        UnionInvitationAnswer{.Inviter = 1, .Guild = 2, .Union = 3, .Given = ConsortiaResult::GuildInvitationRefused});
}

// In the construction notice the two counts (02 slots, 01 waiting) stand together before the
// lists. The slots have fixed room for eight: two times and 24 bytes make 8 * 4, and two entries
// of eight bytes and 48 more make 8 * 8. The waiting entry thus starts at the same offset however
// many slots are in use.
TEST(ConsortiaRecords, OfVillagesHaveTheirBytes)
{
    // The times stand twice.
    ExpectBytes("01000000 02 02 01 -1 07000000 0a000000 -24 1e 06 -2 07000000 1f 09 -2 0a000000 -48 20 0c -2 0d000000",
                ConstructionNotice{.Guild = 1,
                                   .Reason = 2,
                                   .Slots = {{{{BuildingKind::Wood, 6}, false, 7}, {{BuildingKind::Ore, 9}, true, 10}}},
                                   .Waiting = {{{BuildingKind::Crystal, 12}, false, 13}}});
    // The second 01000000 is the count of buildings, and it precedes the reason (05), although the
    // initializer gives the reason before the list.
    ExpectBytes("01000000 01000000 05 1e 04 06",
                BuildingLevels{1, BuildingLevels::Reason::Upgraded, {{{BuildingKind::Wood, 4}, 6}}});
    // Two notices share this layout and differ just in the number that is their template argument,
    // which is not among these bytes. The count 02 is one byte, and an entry takes five: a byte
    // and a four-byte number, without a gap.
    const std::string shrine = "01000000 ff 02 03000000 02 0c 04000000 0b 05000000";
    ExpectBytes(shrine, ShrineNotice<24611>{1, Shrine, 3, {{12, 4}, {11, 5}}});
    ExpectBytes(shrine, ShrineNotice<24617>{1, Shrine, 3, {{12, 4}, {11, 5}}});
    ExpectBytes("-8 01000000 -3 02 0c 02000000 0b 03000000", ShrineCandidate{1, {{12, 2}, {11, 3}}});
    ExpectBytes("01000000 03000000 ff 02 -2", ShrineCandidatesRequest{.Guild = 1, .Role = 3, .Shrine = Shrine});
    ExpectBytes("01000000 03000000 ff 02 -2", ShrineRenewalRequest{.Guild = 1, .Role = 3, .Shrine = Shrine});
    ExpectBytes("01000000 03000000 ff 02 -2 04000000 05 -3",
                ShrineOwnerChange{.Guild = 1, .By = 3, .Shrine = Shrine, .Owner = 4, .Given = ConsortiaResult(5)});
    ExpectBytes("01000000 03000000 ff 02 04 -1",
                ShrineStepDown{.Guild = 1, .Owner = 3, .Shrine = Shrine, .Given = ConsortiaResult(4)});
    // Upgrading and building have one layout, so they share the string. The ffff between the
    // building and the result is not set by either initializer; it is what the records hold there
    // by default.
    const std::string order = "01000000 02000000 1e 04 ffff 05 -3";
    ExpectBytes(order,
                UpgradeOrder{.By = 1, .Guild = 2, .Building = {BuildingKind::Wood, 4}, .Given = ConsortiaResult(5)});
    ExpectBytes(order,
                BuildOrder{.By = 1, .Guild = 2, .Building = {BuildingKind::Wood, 4}, .Given = ConsortiaResult(5)});
    ExpectBytes("01000000 02000000 0300 3b00 04 05 -6",
                HurryOrder{.By = 1, .Guild = 2, .Thing = 3, .Slot = 59, .Count = 4, .Given = ConsortiaResult(5)});
    ExpectBytes("01000000 02000000 1e 04 02 05", OrderCancellation{.By = 1,
                                                                   .Guild = 2,
                                                                   .Building = {BuildingKind::Wood, 4},
                                                                   .Where = OrderCancellation::Place::Line,
                                                                   .Given = ConsortiaResult(5)});
    // The 01 after the guild has no counterpart in the initializer, so the record supplies it.
    // From 0300 on, the thing, slot, count and result stand as in HurryOrder, but with two bytes
    // at the end instead of six.
    ExpectBytes("01000000 02000000 01 -7 0300 3b00 04 05 -2",
                SiteOrder{.By = 1, .Guild = 2, .Thing = 3, .Slot = 59, .Count = 4, .Given = ConsortiaResult(5)});
}
