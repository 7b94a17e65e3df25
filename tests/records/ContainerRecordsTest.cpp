/*
 * Pins the byte layout of the records that move, split, merge and describe things in containers,
 * and of two about money. The things are built by MakeItem and MakePiece, which fill fields with
 * rising numbers that match ItemBytes and PieceBytes; a change to a helper needs the same change
 * in its string. In the checked pairs of request and answer, the answer starts with a byte for
 * refusal, which is set to true here so that it shows as 01.
 */
#include "records/ContainerRecords.h"
#include "records/MoneyRecords.h"
#include "tests/records/RecordBytes.h"

namespace
{
constexpr auto Rewards = ContainerType::RewardStorage, Worn = ContainerType::Worn, BuyBack = ContainerType::BuyBack;
// Both ends name the same container, and the records write it once: "05 01 02" is the container
// and then the two places. TransferRequest, which goes between two containers, writes both.
constexpr ThingWay OneToTwo{{Rewards, 1}, {Rewards, 2}};

// The first byte tells what kind of thing follows: 01 for an item, 02 for a piece of equipment. Up
// to the Guid, the two layouts are alike.
const std::string ItemBytes = "01 01000000 01 0200000000000000 03000000 04000000 05000000 06000000 "
                              "0700 08000000 09000000 ";
// The slots of a piece are written by column, not slot by slot. The first numbers of the five
// slots are 0b to 0f, before the name; the second ones are 1c to 20, one byte each; the third and
// fourth ones, 2100 to 2500 and 2600 to 2a00, take two bytes each and close the record.
const std::string PieceBytes = "02 01000000 01 0200000000000000 03000000 04000000 05000000 06000000 07 08 09 0a "
                               "0b 0c 0d 0e 0f 50:34 10 11 12 13 14 15 16 17 1800 1900 1a00 1b00 "
                               "1c 1d 1e 1f 20 2100 2200 2300 2400 2500 2600 2700 2800 2900 2a00 ";

// Sets what items and equipment have in common, which is why their strings agree from the second
// byte to the end of the Guid.
template <typename Kind>
Kind MakeThing()
{
    Kind thing;
    thing.Id = 1;
    thing.IsBound = true;
    thing.ExpiredTime = 2;
    thing.Guid = {3, 4, 5, 6};
    return thing;
}

ItemRecord MakeItem()
{
    auto item = MakeThing<ItemRecord>();
    item.Count = 7;
    item.ServerFlag = 8;
    item.SpecialFlag = 9;
    return item;
}

EquipmentRecord MakePiece()
{
    auto piece = MakeThing<EquipmentRecord>();
    piece.MaxConso = 7;
    piece.Conso = 8;
    piece.Quality = 9;
    piece.SlotNum = 0x0A;
    // A row is one slot, and its numbers jump (0x0B, 0x1C, 0x21, 0x26) because they follow the
    // order of the bytes, where the columns lie apart.
    piece.Slots = {{{0x0B, 0x1C, 0x21, 0x26},
                    {0x0C, 0x1D, 0x22, 0x27},
                    {0x0D, 0x1E, 0x23, 0x28},
                    {0x0E, 0x1F, 0x24, 0x29},
                    {0x0F, 0x20, 0x25, 0x2A}}};
    piece.Name = u"P";
    piece.MaxDurable = 0x10;
    piece.CurrentDurable = 0x11;
    piece.AppraisalAttriType = {0x12, 0x13, 0x14, 0x15, 0x16, 0x17};
    piece.StarPoint = 0x18;
    piece.AppraisalScores = 0x19;
    piece.Fraction = 0x1A;
    piece.Energy = 0x1B;
    return piece;
}
}

TEST(ContainerRecords, HaveTheirBytes)
{
    ExpectBytes("07 01 " + ItemBytes, ThingAdded{{BuyBack, 1}, MakeItem()});
    ExpectBytes("-1 05 01 -1 02000000", DestroyRequest{.Place = {Rewards, 1}, .Keeper = 2});
    ExpectBytes("01 07 02", ThingRemoved{.IsRefused = true, .Place = {BuyBack, 2}});
    ExpectBytes("-1 05 01 02 03000000", MoveRequest{.Way = OneToTwo, .Keeper = 3});
    ExpectBytes("01 05 01 02", ThingMoved{.IsRefused = true, .Way = OneToTwo});
    ExpectBytes("-1 05 01 02 03000000", ExchangeRequest{.Way = OneToTwo, .Keeper = 3});
    ExpectBytes("01 05 01 02", ThingsExchanged{.IsRefused = true, .Way = OneToTwo});
    // A split request has no byte before the container, unlike those for moving, exchanging and
    // merging, and its count is a single byte.
    ExpectBytes("05 01 02 03 04000000", SplitRequest{.Way = OneToTwo, .Count = 3, .Keeper = 4});
    ExpectBytes("01 05 01 02 03 -3 04000000 05000000 06000000 07000000",
                ThingSplit{.IsRefused = true, .Way = OneToTwo, .Count = 3, .Guid = {4, 5, 6, 7}});
    ExpectBytes("-1 05 01 02 -4 03000000", MergeRequest{.Way = OneToTwo, .Keeper = 3});
    ExpectBytes("01 05 01 02 0300 0400",
                ThingsMerged{.IsRefused = true, .Way = OneToTwo, .FromCount = 3, .ToCount = 4});
    ExpectBytes("05 50", ContainerCapacity{.Container = Rewards, .Slots = 80});
    ExpectBytes("06 01 " + PieceBytes, ThingRenewed{{Worn, 1}, MakePiece()});
    // 03 counts the places and 0200 is the first of them. An empty place still takes part in the
    // count, but is just the byte 00, so the item after it begins one byte later.
    ExpectBytes(
        "07 01 03 0200 " + PieceBytes + "00 " + ItemBytes,
        ContainerContent{.Container = BuyBack, .IsPart = true, .First = 2, .Things = {MakePiece(), {}, MakeItem()}});
    ExpectBytes("-1 05 4f 02 3b -3 01000000",
                TransferRequest{.Stored = {Rewards, 79}, .Carried = {ContainerType::QuestBag, 59}, .Keeper = 1});
    ExpectBytes("01 05 4f 02 3b",
                ThingTransferred{.IsRefused = true, .Stored = {Rewards, 79}, .Carried = {ContainerType::QuestBag, 59}});
    ExpectBytes("-1 05 -2 01000000", TidyRequest{.Container = Rewards, .Keeper = 1});
    ExpectBytes("01 05", ContainerTidied{.IsRefused = true, .Container = Rewards});
    ExpectBytes("06 01 -2 0200000000000000", ThingTimeRenewed{.Place = {Worn, 1}, .ExpiredTime = 2});
}

TEST(MoneyRecords, HaveTheirBytes)
{
    ExpectBytes("0b -3 01000000", BalanceNotice{.Kind = Currency::BindCrystal, .Balance = 1});
    ExpectBytes("01 -3 02000000 03000000", MoveMoneyRequest{.IsDeposit = true, .Keeper = 2, .Amount = 3});
}
