/*
 * Checks the bytes of the records for trades between players, stalls, shops, the mall and
 * auctions. An item and a page of goods are used by several tests, each as text and as a function
 * that builds the same value, and both forms must change together. Most records go through
 * ExpectBytes in both directions. One test builds its message itself, because it needs bytes that
 * the writer would not produce.
 */
#include "records/AuctionRecords.h"
#include "records/GoodsRecords.h"
#include "records/StallRecords.h"
#include "records/TradeRecords.h"
#include "tests/records/RecordBytes.h"

namespace
{
// An item and a piece of equipment, as they stand in lists of any length.
const std::string Item = "01 31000000 01 3200000000000000 33000000 34000000 35000000 36000000 3700 38000000 39000000",
                  Nothing = "00";

// Counts from 0x31 to 0x39 in the order of the bytes, so a swapped field shows. With the leading
// 01 for an item it takes 40 bytes: 1+4+1+8+16+2+4+4.
ThingRecord MakeItem()
{
    ItemRecord item;
    item.Id = 0x31;
    item.IsBound = true;
    item.ExpiredTime = 0x32;
    item.Guid = {0x33, 0x34, 0x35, 0x36};
    item.Count = 0x37;
    item.ServerFlag = 0x38;
    item.SpecialFlag = 0x39;
    return item;
}

// Two goods, the second without a thing. In the bytes that thing is still there, as the single 00
// of Nothing.
GoodsPage MakePage()
{
    GoodsPage page;
    page.Add(4, 0x0E, MakeItem());
    page.Add(5, 0x0F, {});
    return page;
}
// A page is written in columns with room for ten goods: ten bytes of currencies, ten prices of
// four bytes, then the things one after another. Places that are not used stay zero. The blanks at
// both ends keep these strings apart from what they are joined to.
const std::string Currencies = " 04 05 00 00 00 00 00 00 00 00 ",
                  Prices =
                      " 0e000000 0f000000 00000000 00000000 00000000 00000000 00000000 00000000 00000000 00000000 ";
}

TEST(TradeRecords, HaveTheirBytes)
{
    constexpr ThingPlace place{ContainerType::NormalBag, 1};
    ExpectBytes("01000000 02000000 -4", TradeRequest{.Asker = 1, .Asked = 2});
    // Refused is 03 here but 02 in TradeReply and TradeResult, so the enumerations cannot stand in
    // for one another.
    ExpectBytes("01000000 02000000 03 -3",
                TradeInvitation{.Asker = 1, .Asked = 2, .Given = TradeInvitation::Result::Refused});
    ExpectBytes("01000000 02000000 02 -3", TradeReply{.Asker = 1, .Asked = 2, .Given = TradeReply::Refused});
    // Nothing to tell, yet two bytes follow the header, unlike in TradeCompletion, which has none.
    ExpectBytes("-2", CancelTradeRequest());
    ExpectBytes("-2", LockTradeRequest());
    ExpectBytes("-2", ConfirmTradeRequest());
    ExpectBytes("01 -1", TradeCancelled{.IsOther = true});
    ExpectBytes("01 -1", TradeLocked{.IsOther = true});
    ExpectBytes("01 -1", TradeConfirmed{.IsOther = true});
    ExpectBytes("", TradeCompletion());
    ExpectBytes("66 -1", TradeFailure{.Reason = 102});
    ExpectBytes("01 01 04 -1", OfferThingRequest{.Place = place, .Slot = 4});
    ExpectBytes("01 01 04 02", TradeThingAnswer{.Place = place, .Slot = 4, .Given = TradeResult::Refused});
    ExpectBytes("04 -1", TakeThingBackRequest{.Slot = 4});
    ExpectBytes("04 02", TradeRemovalAnswer{.Slot = 4, .Given = TradeResult::Refused});
    ExpectBytes("04 " + Item, TradeThingNotice{.Slot = 4, .Thing = MakeItem()});
    ExpectBytes("04", TradeThingRemoval{.Slot = 4});
    ExpectBytes("01000000 -4", OfferMoneyRequest{.Amount = 1});
    ExpectBytes("01000000 02 -3", TradeMoneyAnswer{.Amount = 1, .Given = TradeResult::Refused});
    ExpectBytes("01000000", TradeMoneyNotice{.Amount = 1});
    ExpectBytes("-4 02000000 01000000", OfferPetRequest{.Slot = 2, .Pet = 1});
    ExpectBytes("-4 02000000 01000000", TakePetBackRequest{.Slot = 2, .Pet = 1});
    ExpectBytes("01 -3 02000000 03000000", PetOffered{.IsDone = true, .Slot = 2, .Pet = 3});
    ExpectBytes("01 -3 02000000 03000000", PetTakenBack{.IsDone = true, .Slot = 2, .Pet = 3});
    ListedPet pet;
    pet.Id = 1;
    // One field of 704 digits, that is 352 zero bytes. They are given as values and not with a
    // minus, which would turn them into 0xFF on reading and so fill the other fields of the pet.
    ExpectBytes("02000000 01000000 " + std::string(2 * 352, '0'), TradePetNotice{.Slot = 2, .Pet = pet});
    ExpectBytes("02000000", TradePetRemoval{.Slot = 2});
}

// The player would see the first one, and get both or none.
TEST(TradeRecords, OfferOneThingAtATime)
{
    std::vector<std::byte> bytes = WriteRecord(TradeThingNotice{.Slot = 4, .Thing = MakeItem()});
    // One more zero byte behind the item, which is what an empty second thing would look like.
    bytes.resize(bytes.size() + 1);
    const NetMessage message(bytes);
    const auto* notice = message.As<TradeThingNotice>();
    ASSERT_TRUE(notice);
    // The record itself is still read, but its thing is dropped; taking the first and ignoring the
    // rest would fail here.
    EXPECT_FALSE(notice->Thing);
}

TEST(StallRecords, HaveTheirBytes)
{
    constexpr StallOffer thing{.Cell = 24, .Count = 2, .Slot = 59, .Price = 1};
    // Cell and Count are left out, and in the bytes of OpenStallRequest they are zero: 01 00 0000,
    // then slot 4 and price 5.
    constexpr StallOffer pet{.Kind = StallKind::Pet, .Slot = 4, .Price = 5};
    OwnStallEntry entry;
    entry.Kind = StallKind::Pet;
    entry.Cell = 24;
    entry.Count = 2;
    entry.Slot = 4;
    entry.Price = 5;
    entry.Id = 6;
    const std::string offered = "00 18 0200 3b000000 01000000",
                      told = "01 18 0200 14 -3 04000000 05000000 0600000000000000";
    // An offer has 12 bytes and no gaps: kind, cell, count, slot and price. Cell 24 is 18 and slot
    // 59 is 3b in hexadecimal.
    ExpectBytes("41:80 02 -3 " + offered + " 01 00 0000 04000000 05000000", OpenStallRequest{u"A", {thing, pet}});
    ExpectBytes("41:80 0000003f 0000403f 01 01 -2 " + told,
                StallOpened{.Name = u"A", .Place = {0.5f, 0.75f}, .Entries = {entry}});
    // No entries and a result of its own tell the two bytes apart: the count 00 comes first, then
    // the result 05.
    ExpectBytes("41:80 0000003f 0000403f 00 05 -2",
                StallOpened{.Name = u"A", .Place = {0.5f, 0.75f}, .Result = StallOpened::NotNow, .Entries = {}});
    ExpectBytes("-4", CloseStallRequest());
    ExpectBytes("01000000 0a", StallClosed{.Owner = 1});
    ExpectBytes(offered, PutIntoStallRequest{thing});
    // Success is not 01 in the stall answers. It is 14 here, 28 when a thing is taken and 3c when
    // a price is changed, so a plain bool would write the wrong byte.
    ExpectBytes("14 -3 " + told, StallThingPut{.IsDone = true, .Entry = entry});
    ExpectBytes("-4 0100000000000000", TakeFromStallRequest{.Id = 1});
    ExpectBytes("28 -3 0200000000000000", StallThingTaken{.IsDone = true, .Id = 2});
    ExpectBytes("0200 -2 01000000 -4 0200000000000000", StallPriceRequest{.Count = 2, .Price = 1, .Id = 2});
    // Both identifiers have eight bytes, the old one first; after a change of price the entry goes
    // by the new one.
    ExpectBytes("3c -1 0200 02000000 -4 0300000000000000 0400000000000000",
                StallPriceChanged{.IsDone = true, .Count = 2, .Price = 2, .OldId = 3, .Id = 4});
    ExpectBytes("41:80", RenameStallRequest{u"A"});
    ExpectBytes("01000000 50 -1 44:80", StallRenamed{.Owner = 1, .Name = u"D"});
    ExpectBytes("01000000 0200 -6 0200000000000000", BuyFromStallRequest{.Owner = 1, .Count = 2, .Id = 2});
    ExpectBytes("01000000 64 -1 0200 -4 0300000000000000", StallPurchase{.Owner = 1, .Count = 2, .Id = 3});
    ExpectBytes("01000000 43:80", StallSeen{.Owner = 1, .Name = u"C"});
    ExpectBytes("01000000 -4", VisitStallRequest{.Owner = 1});
    ExpectBytes("01000000", StallShown{.Owner = 1});
    // The item takes 40 bytes and 78 unread ones fill the room for a thing up to 118.
    ExpectBytes("01000000 18 -3 02000000 0300000000000000 " + Item + " -78",
                VisitedStallEntry{.Owner = 1, .Cell = 24, .Price = 2, .Id = 3, .Thing = MakeItem()});
    // The 01 counts the sales. A sale itself begins with two unread bytes and takes 76:
    // 2+1+5+4+64.
    ExpectBytes("-4 01 -3 -2 02 -5 01000000 42:64",
                VisitedStallSales{{VisitedStallSales::Sale{.Count = 2, .Price = 1, .Name = u"B"}}});
    ExpectBytes("-4 0100000000000000 -4", OwnStallSale{.Id = 1});
}

TEST(GoodsRecords, HaveTheirBytes)
{
    constexpr ThingPlace place{ContainerType::QuestBag, 2};
    ExpectBytes("01000000", ShopGoodsRequest{.Npc = 1});
    // Between currencies and prices lie 20 bytes that nobody reads. MallGoods below has the same
    // columns without this gap.
    ExpectBytes("01000000 02 02 -2 0300 01" + Currencies + "-20" + Prices + Item + " " + Nothing,
                ShopGoods{.Npc = 1, .Tab = 2, .Version = 3, .IsLast = true, .Page = MakePage()});
    ExpectBytes("01000000", ShopVersionRequest{.Npc = 1});
    ExpectBytes("01000000 0200", ShopVersion{.Npc = 1, .Version = 2});
    ExpectBytes("01000000 0200 03 -1 0400 0200",
                ShopBuyRequest{.Npc = 1, .Version = 2, .Tab = 3, .Index = 4, .Count = 2});
    ExpectBytes("01000000 0200", ShopPurchase{.Thing = 1, .Count = 2});
    // The count has two bytes here, as in ShopBuyRequest, while the place before it has one byte
    // each for container and slot.
    ExpectBytes("-4 01000000 02 02 0200", ShopSellRequest{.Npc = 1, .Place = place, .Count = 2});
    ExpectBytes("-8 02 02 -2", ShopSellAnswer{.Place = place});
    ExpectBytes("01000000 0200", ShopSale{.Thing = 1, .Count = 2});
    ExpectBytes("01000000 05 -3", BuyBackRequest{.Npc = 1, .Index = 5});

    ExpectBytes("02 -7", MallVersionRequest{MallType::Welfare});
    ExpectBytes("02 -3 0100 -2", MallVersion{.Mall = MallType::Welfare, .Version = 1});
    ExpectBytes("02 -1", MallGoodsRequest{MallType::Welfare});
    ExpectBytes(
        "02 01 02 0200 0300 01" + Currencies + Prices + Item + " " + Nothing,
        MallGoods{.Mall = MallType::Welfare, .Tab = 1, .First = 2, .Version = 3, .IsLast = true, .Page = MakePage()});
    // Tab and index differ in size: the tab is one byte with a gap behind it, the index two bytes.
    ExpectBytes("02 -1 0100 02 -1 0300 0200",
                MallBuyRequest{.Mall = MallType::Welfare, .Version = 1, .Tab = 2, .Index = 3, .Count = 2});
    ExpectBytes("01000000 0200", MallPurchase{.Thing = 1, .Count = 2});
    ExpectBytes("-4 01000000", ConversionRequest{.Crystals = 1});
    ExpectBytes("01 -3 02000000", ConversionAnswer{.IsDone = true, .Crystals = 2});
}

TEST(AuctionRecords, HaveTheirBytes)
{
    const std::string key = "01000000 02000000 03000000 04000000";
    // Four different numbers of four bytes each, 16 bytes in all, so that a swap within the key
    // shows in the records below.
    constexpr AuctionLotKey lot{1, 2, 3, 4};
    ExpectBytes(
        "-1 02 01 02 02 -3 02000000 03000000",
        AuctionSaleRequest{.Place = {ContainerType::QuestBag, 1}, .Count = 2, .Duration = 2, .Price = 2, .Npc = 3});
    ExpectBytes("01", LotOffered{true});
    // Buying and stopping have eight unread bytes before the Npc, retrieving and collecting just
    // four.
    ExpectBytes("-8 05000000 " + key, AuctionBuyRequest{.Npc = 5, .Key = lot});
    ExpectBytes("01 -3 05000000 -4 " + key, LotBought{.IsDone = true, .Error = 5, .Key = lot});
    ExpectBytes("-8 05000000 " + key, AuctionStopRequest{.Npc = 5, .Key = lot});
    ExpectBytes("01 -3 05000000 -4 " + key, LotStopped{.IsDone = true, .Error = 5, .Key = lot});
    ExpectBytes("-4 05000000 " + key, RetrieveLotRequest{.Npc = 5, .Key = lot});
    ExpectBytes("01", LotRetrieved{true});
    ExpectBytes("-4 05000000 " + key, CollectMoneyRequest{.Npc = 5, .Key = lot});
    ExpectBytes("01", MoneyCollected{true});
    // The last text, F, has no fixed length and ends with a zero byte; the name B before it fills
    // 64 bytes. Added and changed lots share this layout, a removed one is told by its key alone.
    const std::string own = key + " 04 -7 42:64 -68 05000000 06000000 46 00";
    ExpectBytes(own, OwnLotAdded{lot, AuctionLotStatus::Sold, u"B", 5, 6, "F"});
    ExpectBytes(own, OwnLotChanged{lot, AuctionLotStatus::Sold, u"B", 5, 6, "F"});
    ExpectBytes(key, OwnLotRemoved{lot});
    // The levels 99 and 100 are 63 and 64, the lower one first. The column Seller is 05, followed
    // by the direction.
    ExpectBytes("01 02 63 64 07 -3 03000000 05 02 -2 04000000", AuctionSearchRequest{.Kind = 1,
                                                                                     .SubKind = 2,
                                                                                     .LowestLevel = 99,
                                                                                     .HighestLevel = 100,
                                                                                     .Grade = 7,
                                                                                     .Thing = 3,
                                                                                     .Order = AuctionColumn::Seller,
                                                                                     .Direction = 2,
                                                                                     .Npc = 4});
    // 10000 is 0x2710, written with the low byte first as 10270000.
    ExpectBytes("10270000 01000000", AuctionPageRequest{.Page = 10'000, .Npc = 1});
    ExpectBytes("01000000", AuctionTotal{1});

    AuctionPage page{.First = 1, .Lots = {}};
    std::string keys, prices, times, sellers;
    for (uint32_t i = 0; i < AuctionPage::Size; ++i)
    {
        // Lot 0 gets 0x10, 0x20 and the name A, lot 1 gets 0x11, 0x21 and B, and so on: a lot in
        // the wrong place shows in three columns.
        page.Lots[i] = {lot, 0x10 + i, 0x20 + i, std::u16string(1, char16_t(u'A' + i)), {}};
        // Collected by column, since the page holds the keys of its lots first, then the prices,
        // the times and the sellers. The digit of i is pasted into the hexadecimal text: for i = 3
        // the price is 13000000 and the name 44:64. This works for up to nine lots; with a tenth,
        // i + 1 would have two digits.
        keys += " " + key;
        prices += " 1" + std::to_string(i) + "000000";
        times += " 2" + std::to_string(i) + "000000";
        sellers += " 4" + std::to_string(i + 1) + ":64";
    }
    page.Lots[0].Thing = MakeItem();
    // The bytes end with the item of the first lot: the lots after it have no thing and add
    // nothing, unlike on a page of goods, where an empty one leaves 00.
    ExpectBytes("-4 01000000" + keys + prices + times + sellers + " " + Item, page);
}
