/*
 * Compares the records of mounts, of automatic fighting and of repetitions with their expected
 * bytes. The patterns also fix the gaps between the fields, so a field that moves or changes its
 * size is noticed.
 */
#include "records/AutomationRecords.h"
#include "records/MountRecords.h"
#include "records/RepetitionRecords.h"
#include "tests/records/RecordBytes.h"

TEST(MountRecords, HaveTheirBytes)
{
    constexpr MountGrid grid = {.Mount = 1, .Level = 2, .IsOpen = true};
    // A grid takes 4 bytes, so the nine empty ones before the last make 36.
    ExpectBytes("00:36 0100 02 01", MountGridList{{{{}, {}, {}, {}, {}, {}, {}, {}, {}, grid}}});
    ExpectBytes("09 -1 0100 02 01", MountGridChange{9, grid});
    ExpectBytes("09 18", MountStrengthened{9, 24});
    ExpectBytes("09 01", MountEquipped{9, 1});
    ExpectBytes("09 0c", MountFreed{9, 12});
    ExpectBytes("23", RidingPrompt{35});
    ExpectBytes("38", StablePrompt{56});
    ExpectBytes("09 -1", StrengthenMountRequest{9});
    ExpectBytes("09 -1", EquipMountRequest{9});
    ExpectBytes("09 -1", AbandonMountRequest{9});
}

TEST(AutomationRecords, HaveTheirBytes)
{
    ExpectBytes("01 -1", AutoFightState{true});
    ExpectBytes("01000000", AutoFightCost{1});
    AutoFightOptions options = {.UsesSkills = true,
                                .UsesEnergyItem = true,
                                .UsesIntervals = false,
                                .ReturnsToAnchor = true,
                                .EnergyThreshold = 1,
                                .Radius = 30,
                                .Skills = {2, 3, 4, 5},
                                .Intervals = {6, 7, 8, 9},
                                .EnergyItem = 10};
    ExpectBytes("01 01 00 01 0100 1e00 0200 0300 0400 0500 0600 0700 0800 0900 0a00", options);
    // This needs more than 16 bits, and the field has only two bytes. It is written as 0, and not
    // as its lower half, which would be 1 and so another item.
    options.EnergyItem = 0x10001;
    ExpectBytes("01 01 00 01 0100 1e00 0200 0300 0400 0500 0600 0700 0800 0900 0000", options);
    BattleHelpUnits units{};
    units[1] = {.IsEnabled = true, .Interval = 3, .Percent = 100, .Item = 4};
    // A unit takes 16 bytes: one is empty, the second is filled, and the 64 zeros after it are
    // four more, six in all.
    ExpectBytes("00:16 01 -3 03000000 64000000 04000000 00:64", BattleHelpSettings{units});
    ExpectBytes("01000000 02000000", BattleHelpService{1, 2});
    ExpectBytes("3b000000", BattleHelpServiceRequest{59});
}

TEST(RepetitionRecords, HaveTheirBytes)
{
    ExpectBytes("01000000", RepetitionExclusion{1});
    ExpectBytes("-4 01000000", RepetitionClosing{1});
    ExpectBytes("-2 01", RepetitionResult{true});
    // The state is a single byte after a gap of seven, and Waits is written as 3.
    ExpectBytes("-7 03 04000000", RepetitionSync{RepetitionSync::State::Waits, 4});
    ExpectBytes("-6 01", RepetitionPrompt{1});
    ExpectBytes("-8 01000000 02000000", RepetitionProgress{1, 2});
    // The request is given only 1 and 2; the 200 in c800 comes from the record itself.
    ExpectBytes("01000000 02000000 c800 -14", RepetitionRequest{1, 2});
}
