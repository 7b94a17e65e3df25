/*
 * Pins the byte layout of the records for entering and changing maps, for objects that come, walk
 * and leave, and for death and revival. Positions and speeds are 32-bit floats with the lowest
 * byte first, and the chosen numbers are exact in binary, so 0.75 (0x3f400000) is 0000403f without
 * rounding. What a player wears comes from LookBytes and MakeLook, which must stay in step with
 * each other.
 */
#include "records/DeathRecords.h"
#include "records/ObjectRecords.h"
#include "tests/records/LookBytes.h"
#include "tests/records/RecordBytes.h"

TEST(ObjectRecords, HaveTheirBytes)
{
    ExpectBytes(
        "01000000 02000000 0000403f 0000803f 0000a03f 0600 " + LookBytes + "01",
        WorldEntry{
            .PlayerId = 1, .RoleId = 2, .Place = {0.75f, 1, 1.25f}, .Map = 6, .Parts = MakeLook(), .IsPrologue = true});
    // A transfer gives two coordinates, whereas WorldEntry and MapPlacement give three. The map
    // number is two bytes in these records.
    ExpectBytes("01000000 0200 -2 0000403f 0000803f", MapTransfer{.PlayerId = 1, .Map = 2, .Place = {0.75f, 1}});
    ExpectBytes("-4 0000803e 0000003f 0000403f -2 0400", MapPlacement{.Place = {0.25f, 0.5f, 0.75f}, .Map = 4});
    ExpectBytes("0100", MapReadyRequest{1});
    ExpectBytes("-2", MapDescribed());
    // An empty string means that the record has no content at all, unlike MapDescribed, which
    // still takes two bytes.
    ExpectBytes("", MapChangeBegun());
    ExpectBytes("", MapChangeEnded());
    ExpectBytes("", PrologueEnded());

    // The look is not written in one run: sex (02) comes first, then the level (64, which is 100),
    // and after one more byte job, race and face (08 04 06). PKMode is the 10 and PKValue the
    // 1300, as 16 and 19 are given in decimal below.
    ExpectBytes("41:64 02000000 03000000 -4 05000000 06000000 07000000 08000000 00001040 00002040 00003040 00004040 "
                "-8 02 64 -1 08 04 06 -2 10 -1 1300 " +
                    LookBytes,
                PlayerArrival{.Name = u"A",
                              .Id = 2,
                              .RoleId = 3,
                              .HP = 5,
                              .MaxHP = 6,
                              .MP = 7,
                              .MaxMP = 8,
                              .Place = {2.25f, 2.5f, 2.75f},
                              .Speed = 3,
                              .Level = 100,
                              .Look = {.Sex = 2, .Race = 4, .Job = 8, .Face = 6},
                              .PKMode = 16,
                              .PKValue = 19,
                              .Parts = MakeLook()});
    ExpectBytes(
        "01000000 02000000 0000403f 0000803f 0000a03f 0000c03f 0700 08 -1",
        NPCArrival{.TypeId = 1, .Id = 2, .Place = {0.75f, 1, 1.25f}, .Direction = 1.5f, .Marks = 7, .Level = 8});
    ExpectBytes("01000000 02000000 03000000 04000000 0000a03f 0000c03f 0000e03f 00000040 0900 64 -1 01 -1",
                MonsterArrival{.TypeId = 1,
                               .Id = 2,
                               .HP = 3,
                               .MaxHP = 4,
                               .Place = {1.25f, 1.5f, 1.75f},
                               .Direction = 2,
                               .Marks = 9,
                               .Level = 100,
                               .Rank = MonsterArrival::Kind::Boss});
    ExpectBytes("01000000", ObjectLeft{1});
    // The count is two bytes with two more after it, so the numbers of the objects start at a
    // multiple of four.
    ExpectBytes("0200 -2 01000000 02000000", ObjectsLeft{{1, 2}});
    ExpectBytes("01000000 0000003f 0000403f", WalkNotice{.Id = 1, .Place = {0.5f, 0.75f}});
    ExpectBytes("-4 0000803e 0000003f", WalkReport{{0.25f, 0.5f}});
    ExpectBytes("01000000 03 -1 43:64", OwnerNotice{.Id = 1, .Owner = OwnerNotice::Kind::Guild, .Name = u"C"});
}

TEST(DeathRecords, HaveTheirBytes)
{
    // HasKiller takes four bytes like its neighbours, and the value 2 shows that it is passed on
    // as a number and not reduced to 0 or 1.
    ExpectBytes("01000000 02000000 03000000 04000000 05000000",
                DeathNotice{.Object = 1, .HasKiller = 2, .Killer = 3, .CountHere = 4, .CountHereStronger = 5});
    ExpectBytes("02 -3 03000000", RevivalCount{.Mode = ReviveMode::HereStronger, .Count = 3});
    ExpectBytes("01000000 02 -3", RevivalRequest{.Player = 1, .Mode = ReviveMode::HereStronger});
    ExpectBytes("", OwnRevival());
    ExpectBytes("01000000 0000003f 0000403f", Revival{.Object = 1, .Place = {0.5f, 0.75f}});
    ExpectBytes("-4 01000000 02000000 03000000", EnergyGain{.Foe = 1, .Energy = 2, .Winner = 3});
}
