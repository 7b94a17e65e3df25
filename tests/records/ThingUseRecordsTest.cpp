/*
 * Checks the bytes of records for using and wearing things, for drops and for shortcuts, one test
 * for each group. ExpectBytes does the comparing; the values here are picked so that places, slots
 * and actions differ.
 */
#include "records/DropRecords.h"
#include "records/ShortcutRecords.h"
#include "records/ThingUseRecords.h"
#include "tests/records/RecordBytes.h"

namespace
{
constexpr auto QuestBag = ContainerType::QuestBag;
}

TEST(ThingUseRecords, HaveTheirBytes)
{
    ExpectBytes("-1 02 01 -5", UseRequest{.Place = {QuestBag, 1}});
    ExpectBytes("01 02 03", ItemUseAnswer{.IsOver = true, .Place = {QuestBag, 3}});
    ExpectBytes("02 01 -2 03000000", ItemUsed{.Place = {QuestBag, 1}, .Thing = 3});
    ExpectBytes("-1 02 01 0c 03 -1",
                EquipRequest{.InBag = {QuestBag, 1}, .WornSlot = 12, .Action = EquipAction::Exchange});
    ExpectBytes("01 02 03 0c 02 -1", EquipAnswer{true, {QuestBag, 3}, 12, EquipAction::TakeOff});
    ExpectBytes("42 00", BoxText{.Text = "B"});
    ExpectBytes("-1 02 01 -1 03000000", OpenBoxRequest{.Box = {QuestBag, 1}, .Parameter = 3});
    ExpectBytes("01 02 03", BoxAnswer{.IsRefused = true, .Box = {QuestBag, 3}});
}

TEST(DropRecords, HaveTheirBytes)
{
    ExpectBytes("01000000 01 01 -2 02000000 03000000 0000803f 0000a03f 0000c03f 07 08 -2 -168",
                DropNotice{.Dropper = 1,
                           .CanPick = true,
                           .Things = {{.Id = 2, .Thing = 3, .Position = {1, 1.25f, 1.5f}, .Kind = 7, .Look = 8}}});
    ExpectBytes("01000000", PickRequest{.Drop = 1});
    ExpectBytes("01000000", DropRelease{.Object = 1});
    // Id is the one field set here. The 0100 in the bytes below is therefore the default count of
    // 1, and 00:25 covers the bound flag, the expiry time and the Guid: 1+8+16.
    ItemRecord item;
    item.Id = 3;
    ExpectBytes("01000000 02000000 00 01 03000000 00:25 0100 00:8 -78",
                PickAnswer{.Picker = 1, .Receiver = 2, .Result = PickResult::Done, .Thing = item});
    // A thing has room for 118 bytes, 40 for the item above and 78 unread. Without success none of
    // them count: they are 0xFF on reading, and Thing must stay empty.
    ExpectBytes("01000000 02000000 01 -118",
                PickAnswer{.Picker = 1, .Receiver = 2, .Result = PickResult::BagFull, .Thing = {}});
}

TEST(ShortcutRecords, HaveTheirBytes)
{
    // A shortcut takes 8 bytes. Groups[1][11] is number 23 from the start with 12 to a group, so
    // 22 empty ones, 176 bytes, lie between the two that are set.
    ShortcutNotice notice;
    notice.Groups[0][0] = {ShortcutKind::Thing, 2};
    notice.Groups[1][11] = {ShortcutKind::Skill, 3};
    ExpectBytes("01 -3 02000000 00:176 02 -3 03000000", notice);
}
