/*
 * Buys from a smith, sells to him, buys back and asks for mending, against a practice server. The
 * fixture goes to him, sets the bound money to 0 so that the sums are in Money alone, and opens
 * the shop, where each test begins. A click on goods opens a question of how many, while a right
 * click trades at once. The last test leaves in each of four ways while something is under way,
 * holds back the answer to a sale and counts the requests to mend.
 */
#include "core/message/MessageBox.h"
#include "logic/service/EquipmentMendManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/PickMode.h"
#include "platform/VirtualKeys.h"
#include "practice/server/Neighbours.h"
#include "practice/server/things/Things.h"
#include "practice/server/trade/Shop.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/trade/NPCTradeConfirmUI.h"
#include "UILogic/trade/NPCTradeUI.h"

namespace
{
constexpr int32_t FirstRow = 171010, PreviousPage = 171020, PageText = 171021, NextPage = 171022, TabBar = 171023,
                  FirstBuyBack = 171024, MendOne = 171040, MendAll = 171041, FirstGoodsCell = 171050;
constexpr int32_t Number = 171105, More = 171106, Fewer = 171107, TotalGold = 171108, Buy = 171115, Cancel = 171116;
constexpr uint32_t Potion = 8001, Bun = 8003, Sword = 20002, Helmet = 20010;
constexpr int32_t PotionRow = 0, BunRow = 2, SwordRow = 3;

// The smith shows the player what he sells.
class NPCTradeUITest : public ServiceGame
{
protected:
    NPCTradeUITest()
    {
        GoToNpc(Smith, MeadowPlaces::Smith);
        SetMoney(Currency::BindMoney, 0);
        Open();
    }

    void Open()
    {
        Choose(Smith, 1, NPCSellManager::Instance());
        PlayUntil([] { return NPCTradeUI::Instance().IsShown(); });
    }
    static uint32_t Count(uint32_t thing) { return BagManage::Instance().CountThings(thing, true); }
    static bool IsAsked() { return NPCTradeConfirmUI::Instance().IsShown(); }
    UI::GUIPoint PointAt(const ThingPlace& place) { return Middle(*ItemBagsUI::Instance().FindCell(place)); }
    std::u16string ReadMoney(int32_t gold) { return Read(gold) + u" " + Read(gold + 1) + u" " + Read(gold + 2); }
};
}

TEST_F(NPCTradeUITest, HeSaysHowManyHeBuys)
{
    const struct
    {
        int32_t Row;
        uint32_t Money;
        std::u16string_view Typed;
        // Number is cut to what the money pays and to 65535. At 50 copper a potion, 1000 buy 20 of
        // the 21 he types, and 49 buy none, which disables Buy. Buns at 10 come to 655,350 copper,
        // read as 65 53 50. Swords at 700 come to 45,874,500, or 4587 45 0.
        std::u16string Number, Together;
    } cases[] = {
        {PotionRow, 1000, u"", u"1", u"0 0 50"},
        {PotionRow, 1000, u"5", u"5", u"0 2 50"},
        {PotionRow, 1000, u"21", u"20", u"0 10 0"},
        {PotionRow, 1000, u"0", u"0", u"0 0 0"},
        {PotionRow, 49, u"5", u"0", u"0 0 0"},
        {BunRow, CurrencyManager::MostMoney, u"99999", u"65535", u"65 53 50"},
        {SwordRow, CurrencyManager::MostMoney, u"65535", u"65535", u"4587 45 0"},
    };
    for (const auto& [row, money, typed, number, together] : cases)
    {
        SCOPED_TRACE(Format("row %d with %u", row, money));
        SetMoney(Currency::Money, money);
        Click(Widget(FirstRow + row));
        // With nothing typed the number stays at the 1 it begins with.
        Type(typed);
        EXPECT_EQ(Read(Number), number);
        EXPECT_EQ(ReadMoney(TotalGold), together);
        EXPECT_EQ(Widget(Buy).IsEnable(), number != u"0");
        // Escape closes the question and not the shop, which the next case needs open.
        PressKey(VK_ESCAPE);
        EXPECT_FALSE(IsAsked());
        EXPECT_TRUE(NPCTradeUI::Instance().IsShown());
    }

    SetMoney(Currency::Money, 1000);
    const uint32_t potions = Count(Potion);
    Click(Widget(FirstGoodsCell + PotionRow));
    Click(Widget(More));
    Click(Widget(More));
    Click(Widget(Fewer));
    // The money changes while the question is open. Five cost 250, so 300 still pay for them and
    // 50 are left, the price of the one that the right click buys.
    SetMoney(Currency::Money, 300);
    Type(u"5"); // in place of the 2
    PressKey(VK_RETURN);
    PlayUntil([&] { return Count(Potion) == potions + 5; });
    EXPECT_EQ(CurrencyManager::Instance().Get(Currency::Money), 50u);
    RightClick(Middle(Widget(FirstRow + PotionRow)));
    PlayUntil([&] { return Count(Potion) == potions + 6; });
    TakeTold();
    RightClick(Middle(Widget(FirstGoodsCell + PotionRow)));
    EXPECT_EQ(TakeTold(), GetMessageText("eNPCSellError_11"));
}

TEST_F(NPCTradeUITest, EachPageHasTen)
{
    Click(*UI::As<UI::GUITabBar>(&Widget(TabBar))->GetTabButton(1));
    EXPECT_EQ(Read(PageText), u"1/2");
    EXPECT_TRUE(Widget(FirstRow + 9).IsOnScreen());
    EXPECT_FALSE(Widget(PreviousPage).IsEnable());
    const std::u16string first = Widget(FirstRow).FindChild("ItemName")->GetText();
    Click(Widget(NextPage));
    EXPECT_EQ(Read(PageText), u"2/2");
    EXPECT_NE(Widget(FirstRow).FindChild("ItemName")->GetText(), first);
    EXPECT_FALSE(Widget(FirstRow + 7).IsOnScreen() || Widget(NextPage).IsEnable());
    Click(Widget(PreviousPage));
    EXPECT_EQ(Widget(FirstRow).FindChild("ItemName")->GetText(), first);
}

TEST_F(NPCTradeUITest, WhatHeHasSoldComesBack)
{
    SetMoney(Currency::Money, 0);
    Lay(Bag(0), Sword);
    Lay(Bag(1), Helmet);
    Lay(Bag(2), Potion, 4);
    for (int32_t slot : {0, 1, 2})
    {
        RightClick(PointAt(Bag(slot)));
    }
    // A reference to the manager's own list, so the waits below see it change.
    const auto& sold = NPCSellManager::Instance().GetBuyBackList();
    PlayUntil([&] { return sold.size() == 3; });
    // The sword brings 350, the helmet 60 and four potions 100, which makes 510. He buys back at
    // the same prices, so the helmet and the potions leave him 350.
    PlayUntil([] { return CurrencyManager::Instance().Get(Currency::Money) == 350 + 60 + 100; });
    EXPECT_EQ(Describe(Bag(0)) + Describe(Bag(1)) + Describe(Bag(2)), "");
    RightClick(Middle(Widget(FirstBuyBack + 1)));
    PlayUntil([] { return Describe(Bag(0)) == "20010x1"; });
    PlayUntil([&] { return sold.size() == 2; });
    // The potions have moved up to this entry. They stay sold until the click after the pause.
    RightClick(Middle(Widget(FirstBuyBack + 1))); // a double click means one thing
    PlayFor(500);
    EXPECT_EQ(sold.size(), 2u);
    RightClick(Middle(Widget(FirstBuyBack + 1)));
    PlayUntil([&] { return sold.size() == 1; });
    EXPECT_EQ(CurrencyManager::Instance().Get(Currency::Money), 350u);
    EXPECT_EQ(sold[0]->GetId(), Sword);
}

// Whatever he is about: nothing happens after it, and nothing stays held.
TEST_F(NPCTradeUITest, ItEndsWithTheVisit)
{
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"he walks off", [] { ObjectWalk::Instance().WalkTo(MeadowPlaces::Smith + glm::vec2(2, -14)); }},
        {"the smith leaves", [this] { World->Get<PracticeNeighbours>().Hide(Smith); }},
        {"he is elsewhere", [this] { World->MovePlayer(1, MeadowPlaces::Arrival); }},
        {"he closes it", [] { NPCTradeUI::Instance().Hide(); }},
    };
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"a sale, how many he buys, a piece to choose",
         [this]
         {
             RightClick(PointAt(Bag(0)));
             Click(Widget(FirstRow));
             Click(Widget(MendOne));
             EXPECT_TRUE(FindThing(Bag(0))->IsLocked() && IsAsked() && PickMode::Instance().IsOn());
         }},
        {"all to be mended",
         [this]
         {
             Click(Widget(MendAll));
             EXPECT_TRUE(GetMessageBox().IsVisible());
         }},
    };
    const ThingPlace hand = {ContainerType::Worn, 0};
    EquipmentRecord sword = std::get<EquipmentRecord>(World->Get<PracticeThings>().GetTable().Make(Sword));
    // Worn down in part, so that there is something to mend.
    sword.CurrentDurable = 50;
    World->Get<PracticeThings>().Change(hand, sword);
    std::optional<NetMessage> sale;
    // The request is put aside unanswered, so the potions stay locked while he leaves.
    Server.On(ShopSellRequest::Identifier, [&](const NetMessage& request) { sale = request; });
    int mended = 0;
    for (uint16_t request : {22220, 22221})
    {
        Server.On(request, [&](const NetMessage&) { ++mended; });
    }
    for (const auto& [end, leave] : ends)
    {
        for (const auto& [deed, begin] : deeds)
        {
            SCOPED_TRACE(std::string(deed) + ", " + end);
            // Clears the slot first, so that each round begins with five fresh potions, whatever
            // became of the last.
            Lay(Bag(0), 0);
            Lay(Bag(0), Potion, 5);
            begin();
            leave();
            PlayUntil([] { return NPCSellManager::Instance().GetNpc() == 0; });
            EXPECT_FALSE(NPCTradeUI::Instance().IsShown() || IsAsked() || PickMode::Instance().IsOn());
            PressKey(VK_RETURN); // he wants it mended all the same
            // The answer comes after the visit has ended. The server is paused while the request
            // is taken, and exchange empties it, so it is answered once. The second deed sends
            // none.
            if (const auto pause = Server.Pause(); sale)
            {
                World->Answer(*std::exchange(sale, {}));
            }
            GoToNpc(Smith, MeadowPlaces::Smith);
            // Either the sale went through or the lock is gone. Without this wait the next round
            // could begin with the potions still held.
            PlayUntil([] { return !FindThing(Bag(0)) || !FindThing(Bag(0))->IsLocked(); });
            Open();
            // The handlers count on the server's side, so it is paused for the reading.
            const auto pause = Server.Pause();
            EXPECT_EQ(mended, 0);
        }
    }
}
