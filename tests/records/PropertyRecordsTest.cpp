/*
 * Pins the byte layout of the records that tell of changes in health, attributes, experience and
 * looks. The attributes are an array of 32-bit numbers in memory, but four of them are sent as 16
 * bits, which is why they get a second test with a negative value. MakeAttributes and
 * AttributeBytes belong together: both count from 1 to 36 in the order of the array.
 */
#include "records/PropertyRecords.h"
#include "tests/records/LookBytes.h"
#include "tests/records/RecordBytes.h"

#include <numeric>

namespace
{
// Four of them are shorter.
const std::string AttributeBytes =
    "01000000 02000000 03000000 04000000 05000000 06000000 07000000 08000000 09000000 0a00 0b00 0c00 0d00 0e000000 "
    "0f000000 10000000 11000000 12000000 13000000 14000000 15000000 16000000 17000000 18000000 19000000 1a000000 "
    "1b000000 1c000000 1d000000 1e000000 1f000000 20000000 21000000 22000000 23000000 24000000";

PlayerAttributes MakeAttributes()
{
    PlayerAttributes attributes{};
    // The attribute at index i becomes i + 1. The last of the 36 is thus 0x24, and the short ones,
    // 0a00 to 0d00, are those at the indices 9 to 12.
    std::iota(attributes.begin(), attributes.end(), 1);
    return attributes;
}
}

TEST(PropertyRecords, HaveTheirBytes)
{
    ExpectBytes("01000000 02000000 03000000", HealthChange{.Object = 1, .HP = 2, .MP = 3});
    ExpectBytes("01000000 02000000", HPChange{1, 2});
    ExpectBytes("01000000 02000000", MPChange{1, 2});
    ExpectBytes("01000000 02000000", SPChange{1, 2});
    ExpectBytes("01000000 02000000", GaugeChange{1, 2});
    ExpectBytes("01000000 10", PKModeChange{1, 16});
    ExpectBytes("01000000 0200", PKValueChange{1, 2});
    ExpectBytes("01000000 01", PKFlagChange{1, 1});
    ExpectBytes("01000000 0000003f", SpeedChange{1, 0.5f});
    ExpectBytes("01000000 " + LookBytes, AppearanceChange{1, MakeLook()});
    ExpectBytes(AttributeBytes, OwnAttributes{MakeAttributes()});
    ExpectBytes("01000000 02000000 03000000 04000000 " + AttributeBytes,
                AttributesChange{.Object = 1, .HP = 2, .MP = 3, .SP = 4, .Attributes = MakeAttributes()});
    // 35 is the index of the last attribute, since they are counted from zero; it takes one byte,
    // and the value after it has the full four.
    ExpectBytes("01000000 23 -3 02000000", AttributeChange{.Object = 1, .Index = 35, .Value = 2});
    ExpectBytes("41:64 01000000 02000000 03000000 04000000 05000000 06000000 07000000 08000000 09000000 0a000000 "
                "0b000000 0c000000 0d000000 00006040 -4",
                PlayerNumbers{.Name = u"A",
                              .Exp = 1,
                              .NextExp = 2,
                              .ExpSum = 3,
                              .Gauge = 4,
                              .MaxGauge = 5,
                              .Energy = 6,
                              .MaxEnergy = 7,
                              .HP = 8,
                              .MP = 9,
                              .SP = 10,
                              .MaxHP = 11,
                              .MaxMP = 12,
                              .MaxSP = 13,
                              .Speed = 3.5f});
    // The order differs from PlayerNumbers: here a maximum directly precedes its current value,
    // while there HP, MP and SP come first and the three maxima follow. The level takes four
    // bytes.
    ExpectBytes("01000000 64000000 02000000 03000000 04000000 05000000 06000000 07000000 08000000 09000000 0a000000 "
                "0b000000 0c000000",
                LevelUp{.Object = 1,
                        .Level = 100,
                        .ExpSum = 2,
                        .NextExp = 3,
                        .Exp = 4,
                        .MaxHP = 5,
                        .HP = 6,
                        .MaxMP = 7,
                        .MP = 8,
                        .MaxSP = 9,
                        .SP = 10,
                        .MaxGauge = 11,
                        .MaxEnergy = 12});
    ExpectBytes("", LevelUpRequest());
    ExpectBytes("02000000 03000000 01", ExperienceGain{.Gain = 2, .Exp = 3, .IsOfOthers = true});
}

TEST(PropertyRecords, KeepAttributesBelowZero)
{
    PlayerAttributes attributes{};
    // Index 9 is the first attribute that is sent in 16 bits. As a 32-bit number -5 is 0xfffffffb,
    // and its lower half 0xfffb, read as a signed 16-bit number, is -5 again.
    attributes[9] = uint32_t(-5);
    // Nine attributes of four bytes come before it, which makes 36. After it come three short ones
    // and 23 long ones, 3 * 2 + 23 * 4 = 98 bytes.
    ExpectBytes("00:36 fbff 00:98", OwnAttributes{attributes});
}
