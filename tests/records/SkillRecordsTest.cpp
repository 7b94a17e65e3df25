/*
 * Checks the bytes of skill, status and PK records, one test for each group. The skill test shares
 * one list of hits between a cast and a report, as text and as values. Floats are chosen to be
 * exact in binary, so that their bytes can be written by hand: 1.25 is 0000a03f.
 */
#include "records/PKRecords.h"
#include "records/SkillRecords.h"
#include "records/StatusRecords.h"
#include "tests/records/RecordBytes.h"

TEST(SkillRecords, HaveTheirBytes)
{
    // The 02 counts the hits; each then takes 13 bytes. The second has a negative value, -15,
    // which is f1ffffff, so reading it without a sign would show.
    const std::string hits = "02 09 0a000000 03 -1 0b 0c000000 01 08 0d000000 02 -1 0e f1ffffff 00";
    const std::vector<HitRecord> readHits = {
        {.Manifest = 9, .Target = 10, .What = HitKind::Immune, .DamageType = 11, .Value = 12, .Dies = true},
        {.Manifest = 8, .Target = 13, .What = HitKind::Missed, .DamageType = 14, .Value = -15}};
    ExpectBytes(
        "01000000 02000000 0300 64 01 -8 0000a03f 0000c03f",
        SkillStart{.Caster = 1, .Target = 2, .Skill = 3, .Level = 100, .TakesEffect = true, .Place = {1.25f, 1.5f}});
    // The targets have a fixed block of 20 bytes, room for five: two are given and 00:12 fills the
    // other three. The count 02 before them tells how many are meant.
    ExpectBytes(
        "01000000 02 02000000 03000000 00:12 0700 64 00000040 00001040 " + hits,
        SkillCast{.Caster = 1, .Targets = {2, 3}, .Skill = 7, .Level = 100, .Place = {2, 2.25f}, .Hits = readHits});
    ExpectBytes("01000000 0200 " + hits, HitReport{.Attacker = 1, .Skill = 2, .Hits = readHits});
    const std::vector<KnownSkill> skills = {{.Skill = 2, .Level = 100, .CoolDown = 3}, {4, 99, 5}};
    // Here the number of skills takes two bytes, not one as for hits; each skill follows in five
    // bytes without gaps.
    ExpectBytes("01000000 0200 0200 64 0300 0400 63 0500", SkillUpdate{1, skills});
    ExpectBytes("01000000 0200 0200 64 0300 0400 63 0500", SkillList{1, skills});
    ExpectBytes("0100", SkillLevelGained{1});
    ExpectBytes("01000000", ChantBreak{1});
    ExpectBytes(
        "01000000 02000000 0300 64 -1 0000803f 0000a03f 0000c03f 0000e03f",
        UseSkillRequest{.Player = 1, .Target = 2, .Skill = 3, .Level = 100, .Place = {1, 1.25f}, .Aim = {1.5f, 1.75f}});
    ExpectBytes("01000000", BreakChantRequest{1});
    ExpectBytes("0100", LearnSkillRequest{1});
    ExpectBytes("8c13 -6", SpecialSkillRequest{5004});
}

TEST(StatusRecords, HaveTheirBytes)
{
    // In the list the seconds come before the level. In StatusAdded and StatusRenewed below, the
    // level comes first, with an unread byte behind it.
    ExpectBytes("01000000 02 0200 03000000 64 0400 05000000 63",
                StatusList{1, {{.Status = 2, .Level = 100, .Seconds = 3}, {.Status = 4, .Level = 99, .Seconds = 5}}});
    ExpectBytes("01000000 0200 64 -1 03000000", StatusAdded{1, {.Status = 2, .Level = 100, .Seconds = 3}});
    ExpectBytes("01000000 0200 64 -1 03000000", StatusRenewed{1, {.Status = 2, .Level = 100, .Seconds = 3}});
    ExpectBytes("01000000 0200 -2", StatusRemoved{1, 2});
    ExpectBytes("01000000 0200 -2", CancelStatusRequest{1, 2});
    // Kind 49 is 31 in hexadecimal, and 0.75 is 0000403f.
    ExpectBytes("01000000 0200 64 31 0000403f",
                StatusNumber{.Object = 1, .Status = 2, .Level = 100, .Kind = 49, .Value = 0.75f});
}

TEST(PKRecords, HaveTheirBytes)
{
    ExpectBytes("10 -1", PKModeRequest{PKMode::Secure});
    ExpectBytes("10 04", PKModeAnswer{PKMode::Secure, PKModeAnswer::Result::RefusedByRegion});
    ExpectBytes("01 01 04", ProtectionNotice{1, 1, ProtectionNotice::Reason::Region});
    ExpectBytes("01000000 02000000", DeathPenalty{.Exp = 1, .Money = 2});
    ExpectBytes("41:64 02000000", KillNotice{u"A", 2});
    ExpectBytes("01000000", StatusHitNotice{1});
}
