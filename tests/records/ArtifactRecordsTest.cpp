/*
 * Compares the artifact records with the bytes that they must have. In the patterns a number of
 * several bytes begins with its lowest, 00:n stands for n zero bytes, and -n for n bytes to which
 * no value is given.
 */
#include "records/ArtifactRecords.h"
#include "tests/records/RecordBytes.h"

TEST(ArtifactRecords, HaveTheirBytes)
{
    constexpr ArtifactHole hole = {.IsOpen = true, .Level = 50, .Soul = 2, .SoulValue = 3};
    // A hole takes 12 bytes, so the six empty ones before this make 72. Its level of 50 is 0x32,
    // hence 3200.
    ExpectBytes("00:72 01 -1 3200 02000000 03000000", ArtifactNotice{{{{}, {}, {}, {}, {}, {}, hole}}});
    ExpectBytes("0600 -2 01 -1 3200 02000000 03000000", ArtifactHoleChange{6, hole});
    ExpectBytes("01000000 02000000 03000000 04000000 05000000 06000000 07000000 08000000 09000000",
                ArtifactGains{{1, 2, 3, 4, 5, 6, 7, 8, 9}});
    ExpectBytes("01000000", ArtifactPower{1});
    ExpectBytes("01000000 02000000 03000000", CompanionNotice{.Owner = 1, .Soul = 2, .Level = 3});
    ExpectBytes("01000000 0200 03 -1", CompanionSkill{.Owner = 1, .Skill = 2, .Level = 3});
    constexpr ThingPlace first = {ContainerType::NormalBag, 7}, second = {ContainerType::QuestBag, 8};
    ExpectBytes("01 01 0600 01 07 02 08",
                SoulInlaid{.IsTold = true, .IsDone = true, .Hole = 6, .Soul = first, .Aid = second});
    // Here a byte of its own says whether there is an aid, before the two bytes of its place.
    ExpectBytes("01 -1 0600 01 01 07 -1", SoulRemoved{.IsTold = true, .Hole = 6, .HasAid = true, .Aid = first});
    ExpectBytes("01 -1 0600 01 07 -2", HoleRaised{.IsTold = true, .Hole = 6, .Stone = first});
    ExpectBytes("-2 0600 01 07 02 08 03000000", InlaySoulRequest{.Hole = 6, .Soul = first, .Aid = second, .Npc = 3});
    ExpectBytes("-2 0600 01 01 07 -1 03000000", RemoveSoulRequest{.Hole = 6, .HasAid = true, .Aid = first, .Npc = 3});
    ExpectBytes("-2 0600 01 07 -2 03000000", RaiseHoleRequest{.Hole = 6, .Stone = first, .Npc = 3});
}
