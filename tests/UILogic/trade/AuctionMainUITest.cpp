/*
 * Plays the auction house against a practice server, from the talk with the keeper to the money
 * that a sale brings. The fixture goes to the keeper, opens the window and gives the player 10,000
 * copper, on which the later sums rest. The tests click widgets by number, let the game run until
 * the answer shows, and read the texts back. Some keep a request from being answered, to see what
 * the game does while it waits. Waits of fixed length keep searches from coming too often and two
 * clicks from counting as a double click.
 */
#include "logic/world/control/ObjectWalk.h"
#include "practice/server/Neighbours.h"
#include "practice/server/trade/Auction.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/trade/AuctionMainUI.h"

namespace
{
constexpr int32_t NameEdit = 130002, SearchButton = 130004, GradeText = 130005, GradeButton = 130006, PageText = 130009,
                  NextPage = 130008, BuyButton = 130014, PriceHeader = 130017, TabBar = 130021, FirstFoundRow = 130024,
                  KindTree = 130300, FirstGrade = 130501;
// Money fields come in threes, gold, silver and copper, at successive numbers: TaxGold + 2 is the
// copper of the tax.
constexpr int32_t OwnList = 130201, SellButton = 130207, OwnActionButton = 130208, SaleCell = 130212,
                  SaleCount = 130214, UnitGold = 130215, UnitCopper = 130217, TotalGold = 130218,
                  CollectButton = 130222, TaxGold = 130223, DurationButton = 130226, More = 130228, Fewer = 130229,
                  LongDuration = 130402;
constexpr uint32_t Potion = 8001, WoodenSword = 20001, Sword = 20002;

// The keeper of the storehouse shows the player what others sell, and sells his things.
class AuctionMainUITest : public WorkGame
{
protected:
    AuctionMainUITest()
    {
        GoToNpc(Keeper, MeadowPlaces::Keeper);
        Open();
        SetMoney(10'000);
    }

    void Open()
    {
        Choose(Keeper, AuctionManager::House, House);
        PlayUntil([] { return AuctionMainUI::Instance().IsShown(); });
    }
    void Search(std::u16string_view name)
    {
        PlayFor(1000); // or it is too often
        Click(Widget(NameEdit));
        Widget(NameEdit).SetText(name);
        PressKey(VK_RETURN);
        PlayFor(100);
        // An empty page text means that no answer is shown yet. The short play before this gives
        // the last search's text time to go, which would otherwise end the wait at once.
        PlayUntil([this] { return Read(PageText) != u""; });
    }
    // The names, prices and sellers of the page.
    std::u16string ReadPage()
    {
        std::u16string page;
        for (int32_t row = FirstFoundRow; row < FirstFoundRow + 7 && Widget(row).IsVisible(); ++row)
        {
            page += Widget(row).FindChild("ItemText")->GetText() + u" " +
                    Widget(row).FindChild("SellerText")->GetText() + u", ";
        }
        return page;
    }
    std::u16string ReadOwn()
    {
        PlayFor(100);
        std::u16string rows;
        const auto& list = *UI::As<UI::GUIListBox>(&Widget(OwnList));
        for (int32_t row = 0; row < list.GetListCount(); ++row)
        {
            // Cell 1 holds the name with its count, cell 4 the time left or the state, as in
            // "Sword stopped, ".
            for (const int32_t cell : {1, 4})
            {
                rows += list.GetListItem(row)->GetChild(cell)->GetText() + (cell == 1 ? u" " : u", ");
            }
        }
        return rows;
    }
    void TypeInto(int32_t edit, std::u16string_view text)
    {
        Click(Widget(edit));
        Type(text);
    }
    void ChooseOwnRow(int32_t row) { Click(*UI::As<UI::GUIListBox>(&Widget(OwnList))->GetListItem(row)); }

    AuctionManager& House = AuctionManager::Instance();
};
}

TEST_F(AuctionMainUITest, HeFindsALotAndBuysIt)
{
    Widget(FirstFoundRow).FindChild("LvText")->Close(); // as a layout may lack it
    const std::vector<UI::GUITreeNode*>& kinds = UI::As<UI::GUITree>(&Widget(KindTree))->GetTopNodes();
    Click(*kinds[1]);
    Click(*kinds[0]); // and the others close
    EXPECT_FALSE(kinds[1]->IsExpanded());
    Click(Widget(SearchButton));
    PlayUntil([this] { return Read(PageText) == u"1/2"; });
    EXPECT_TRUE(ReadPage().starts_with(u"Sword Lin, Wooden sword Mei, Jade sword Old Wei, ")) << WideToUtf8(ReadPage());
    // Eight lots at seven a page make two pages. A total that comes without its page empties the
    // page text, so the next click fetches page 1 again, and the one after it turns to page 2.
    Server.Send(AuctionTotal{8}); // without the first page
    PlayUntil([this] { return Read(PageText) == u""; });
    Click(Widget(NextPage));
    PlayUntil([this] { return Read(PageText) == u"1/2"; });
    PlayFor(500); // or it is a double click
    Click(Widget(NextPage));
    PlayUntil([this] { return Read(PageText) == u"2/2"; });
    EXPECT_EQ(ReadPage(), u"Wooden sword Lin, ");
    PlayFor(1000);
    Click(*kinds[0]->GetChildNodes()[1]);
    Click(Widget(SearchButton));
    PlayUntil([this] { return ReadPage() == u"Wooden bow Old Wei, "; });

    Click(Widget(GradeButton));
    Click(Widget(FirstGrade + 1));
    EXPECT_EQ(Read(GradeText), u"Grade 1");
    Click(Widget(GradeButton));
    // Back to the first entry, or the search by name would still ask for Grade 1.
    Click(Widget(FirstGrade));
    Search(u"Wooden sword");
    EXPECT_EQ(ReadPage(), u"Wooden sword Mei, Wooden sword Lin, ");
    PlayFor(1000);
    Click(Widget(PriceHeader));
    PlayUntil([this] { return ReadPage() == u"Wooden sword Lin, Wooden sword Mei, "; });

    const uint32_t swords = BagManage::Instance().CountThings(WoodenSword);
    Press(BuyButton, "NoSelectWarning");
    Click(Widget(FirstFoundRow));
    Press(BuyButton, "Auction_BuySuc");
    PlayUntil([this] { return ReadPage() == u"Wooden sword Mei, "; });
    EXPECT_EQ(BagManage::Instance().CountThings(WoodenSword), swords + 1);
    EXPECT_EQ(GetMoney(), 10'000u - 30);
    PlayFor(500);
    Press(BuyButton, "NoSelectWarning"); // it has gone with the lot
    EXPECT_EQ(BagManage::Instance().CountThings(WoodenSword), swords + 1);
}

// Whatever comes between his look and his click.
TEST_F(AuctionMainUITest, HisChoiceStaysWithTheLot)
{
    Search(u"Sword");
    EXPECT_EQ(ReadPage(), u"Sword Lin, Sword Mei, ");
    const std::span<const AuctionLot> found = House.GetStore().GetResults();
    // A copy, since tellPage replaces the results that the span looks into, and the cases need the
    // first keys and prices to the end.
    const std::vector<AuctionLot> lots(found.begin(), found.end());
    const auto tellPage = [&](std::initializer_list<size_t> order, uint32_t dearer)
    {
        AuctionPage page;
        for (size_t row = 0; const size_t lot : order)
        {
            page.Lots[row++] = {lots[lot].Key, lots[lot].Price + dearer, 0, u"", lots[lot].Offered->GetRecord()};
        }
        Server.Send(std::move(page));
        // Waits for the store, not for the window, which may still show the page before. The third
        // case needs just that gap.
        PlayUntil([&] { return House.GetStore().GetResults()[0].Price == lots[*order.begin()].Price + dearer; });
    };
    const struct
    {
        std::initializer_list<size_t> Order;
        uint32_t Dearer;
        bool IsShown; // before his click
        // The index in lots of the one he buys, or -1 where his click must send nothing. He
        // chooses lot 0 each time. When the two swap rows he still buys lot 0, found by its key.
        // At one copper more, or with the lot gone, the choice is dropped. If the dearer page is
        // not drawn yet, the click itself is refused, with another message.
        int32_t Bought;
    } cases[] = {{{1, 0}, 0, true, 0}, {{0, 1}, 1, true, -1}, {{0, 1}, 1, false, -1}, {{1}, 0, true, -1}};
    // The practice server does not answer this request, so the wait lasts until the test sends
    // LotBought itself.
    Keep(AuctionBuyRequest::Identifier);
    for (const auto& [order, dearer, isShown, bought] : cases)
    {
        SCOPED_TRACE(Format("%u lots, %u dearer, %u", order.size(), dearer, int(isShown)));
        tellPage({0, 1}, 0);
        PlayFor(600); // it is no double click
        Click(*Widget(FirstFoundRow).FindChild("ItemBtn"));
        tellPage(order, dearer);
        PlayFor(isShown ? 100 : 0);
        TakeTold();
        Click(Widget(BuyButton));
        EXPECT_EQ(House.IsWaiting(), bought != -1);
        EXPECT_EQ(TakeTold(),
                  bought != -1 ? u"" : GetMessageText(isShown ? "NoSelectWarning" : "Auction_BuyStateStop"));
        if (House.IsWaiting())
        {
            EXPECT_EQ(TakeKept().As<AuctionBuyRequest>()->Key, lots[size_t(bought)].Key);
            Server.Send(LotBought());
            PlayUntil([this] { return !House.IsWaiting(); });
        }
    }
}

TEST_F(AuctionMainUITest, HeSellsAndHasHisMoney)
{
    Carry({Make(Potion, 12), Make(Sword)});
    Fill({0});
    EXPECT_EQ(ReadAll({SaleCount, TaxGold, TaxGold + 1, TaxGold + 2}), u"12 0 0 5");
    // All 12 are offered at first, so More changes nothing, and Fewer twice leaves 10.
    for (const int32_t button : {More, Fewer, Fewer})
    {
        Click(Widget(button));
    }
    TypeInto(UnitCopper, u"30");
    Click(Widget(DurationButton));
    Click(Widget(LongDuration));
    // Ten at 30 copper are 300, which is 3 silver. The longer time raises the tax from 5 copper to
    // 10.
    EXPECT_EQ(ReadAll({SaleCount, TotalGold, TotalGold + 1, TotalGold + 2, TaxGold + 2}), u"10 0 3 0 10");
    Click(Widget(SellButton));
    // A second click while the first is under way: the bag keeps 2, and the tax of 10 is paid
    // once.
    Click(Widget(SellButton));
    PlayUntil([] { return Describe(Bag(0)) == "8001x2"; });
    PlayUntil([this] { return ReadOwn() == u"10 × Healing potion 24 h , "; });
    EXPECT_EQ(GetMoney(), 10'000u - 10);
    // Nothing is locked and both fields are blank, so just the space between them is left.
    EXPECT_EQ(ListLocked() + WideToUtf8(ReadAll({SaleCount, TotalGold + 1})), " ");

    World->Get<PracticeAuction>().BuyFromPlayer(House.GetStore().GetOwnLots()[0].Key);
    PlayUntil([this] { return ReadOwn() == u"10 × Healing potion sold, "; });
    ChooseOwnRow(0);
    Press(CollectButton, "Auction_FootSuc");
    PlayUntil([this] { return ReadOwn() == u""; });
    EXPECT_EQ(GetMoney(), 10'000u - 10 + 300);

    Fill({1});
    PlayFor(100);
    TypeInto(TotalGold, u"1");
    PlayFor(500);
    Click(Widget(SellButton));
    PlayUntil([this] { return ReadOwn() == u"Sword 24 h , "; });
    ChooseOwnRow(0);
    PlayFor(500);
    // The same button stops a sale and then, with its new text, fetches the thing back to the slot
    // it came from.
    Click(Widget(OwnActionButton));
    PlayUntil([this] { return ReadOwn() == u"Sword stopped, "; });
    EXPECT_EQ(Read(OwnActionButton), GetMessageText("Auction_Retrieval"));
    Press(OwnActionButton, "Auction_ReposSuc");
    PlayUntil([] { return Describe(Bag(1)) == "20002x1"; });
}

// Gold, silver and copper.
TEST_F(AuctionMainUITest, ThePriceIsWhatHeReads)
{
    Carry({Make(Potion, 20), Make(Sword)});
    const struct
    {
        int32_t Slot, Edit;
        // Twenty potions at 2 gold are 40 together. At 9999 the total stops at 9999 99 99, that is
        // 99,999,999 copper, and a twentieth of it, rounded down, is 499 99 99. For the one sword,
        // 250 silver stay as typed in their own field and are carried over in the total, 2 gold
        // 50. A typed total leaves the unit price blank and stops at 400000 gold, or 4,000,000,000
        // copper, which still fits in 32 bits unsigned.
        std::u16string Typed, Unit, Total;
    } cases[] = {
        {0, UnitGold, u"2", u"2  ", u"40 0 0"},
        {0, UnitGold, u"9999", u"499 99 99", u"9999 99 99"}, // more than a lot may cost
        {1, UnitGold + 1, u"250", u" 250 ", u"2 50 0"},
        {1, TotalGold, u"7", u"  ", u"7  "},
        {1, TotalGold, u"999999", u"  ", u"400000 0 0"},
    };
    for (const auto& [slot, edit, typed, unit, total] : cases)
    {
        SCOPED_TRACE(WideToUtf8(typed));
        House.Remove(AuctionManager::SaleSlot);
        PlayFor(100);
        Fill({slot});
        PlayFor(100);
        TypeInto(edit, typed);
        EXPECT_EQ(ReadAll({UnitGold, UnitGold + 1, UnitGold + 2}), unit);
        EXPECT_EQ(ReadAll({TotalGold, TotalGold + 1, TotalGold + 2}), total);
    }
}

// Whatever he is about: nothing stays held.
TEST_F(AuctionMainUITest, ItEndsWithTheVisit)
{
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"he walks off", [] { ObjectWalk::Instance().WalkTo(MeadowPlaces::Keeper - glm::vec2(2, 14)); }},
        {"she leaves", [this] { World->Get<PracticeNeighbours>().Hide(Keeper); }},
        {"he is elsewhere", [this] { World->MovePlayer(1, MeadowPlaces::Arrival); }},
        {"he closes it", [] { AuctionMainUI::Instance().Hide(); }},
    };
    // No answer comes to the sale, so the sword is still held when he leaves.
    Keep(AuctionSaleRequest::Identifier);
    for (const auto& [end, leave] : ends)
    {
        SCOPED_TRACE(end);
        Carry({Make(Sword)});
        Fill({0});
        PlayFor(100);
        TypeInto(TotalGold, u"1");
        Click(Widget(DurationButton));
        if (!House.IsWaiting())
        {
            Click(Widget(SellButton));
        }
        EXPECT_EQ(ListLocked(), " 1/0");
        leave();
        PlayUntil([] { return !AuctionMainUI::Instance().IsShown(); });
        EXPECT_EQ(ListLocked(), "");
        // The list of durations was opened before the sale and must not outlast the window.
        EXPECT_FALSE(Widget(LongDuration).IsOnScreen());
        // The late answer comes when the window is closed. It ends the wait, so that the next
        // round can sell again.
        Server.Send(LotOffered());
        PlayUntil([this] { return !House.IsWaiting(); });
        GoToNpc(Keeper, MeadowPlaces::Keeper);
        Open();
    }
}
