/*
 * Plays whole trades from the player's side: clicks, drags and keys go into the widgets, and the
 * checks read their texts, TradeManager, the bag, the purse and the messages told to him. Open()
 * is the way into a running trade; after it, nearly every action is followed by PlayUntil, which
 * steps the game until the result has arrived. Told gathers what the player is told, so a test
 * empties it with TakeTold before the action whose message it wants to see. The later tests turn
 * to invitations: who may ask him, and when he is not asked at all.
 */
#include "core/message/AskPlayer.h"
#include "gui/text/TextLayout.h"
#include "logic/pet/PetSysManager.h"
#include "logic/social/RelationManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/PickMode.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/status/PreattackModeManager.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/pet/PetViewUI.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/trade/TradeUI.h"

using enum TradeSide;

namespace
{
// The purse fields take three ids in a row, so OwnGold also covers 114123 and 114124 and
// LockButton follows directly; OwnCell is the first of a row of cells as well.
constexpr int32_t OwnCell = 114001, TradeButton = 114120, CancelButton = 114121, OwnGold = 114122, LockButton = 114125,
                  OtherGold = 114250, OtherName = 114261, LogArea = 114601, QuickTradeButton = 442005;
constexpr uint32_t Potion = 8001, Bun = 8003, Jade = 9201, Mei = 4002;

// The player stands beside Mei, who offers jade and five silver for anything.
class TradeUITest : public SteppingScreen, public WorkGame
{
protected:
    TradeUITest() { GoTo(MeadowPlaces::StandingPlayer - glm::vec2(3, 0)); }

    static const TradeManager& GetTrade() { return TradeManager::Instance(); }
    // Leaves a trade with Mei open and her money told. Her five silver serve as the sign that her
    // offer has come; a partner who offers no money would keep the last wait from ending. The
    // messages of opening are thrown away, so that Told holds only what follows.
    void Open()
    {
        PlayUntil([] { return GameObjectManager::Instance().FindProxyPlayer(Mei); });
        ClickOn(Mei);
        Click(Widget(QuickTradeButton));
        PlayUntil([] { return GetTrade().GetMoney(Other) != 0; });
        TakeTold();
    }
    std::u16string ReadCoins(int32_t gold) { return ReadAll({gold, gold + 1, gold + 2}); }
    std::u16string ReadLog()
    {
        PlayFor(60);
        std::u16string log;
        for (const UI::IGUIElement* line : Widget(LogArea).GetChildren())
        {
            const std::u16string text = UI::GetPlainText(line->GetText());
            // Cuts off the time in front of each line up to its first space, which stays: "12:30
            // You put in" gives " You put in;". A line without a space adds nothing.
            const size_t time = text.find(u' ');
            log += time == text.npos ? u"" : text.substr(time) + u";";
        }
        return log;
    }
};
}

TEST_F(TradeUITest, ATradeWithItsLog)
{
    Carry({Make(Potion, 12), Make(Bun, 3)});
    SetMoney(1000);
    Open();
    EXPECT_EQ(Read(OtherName), u"Mei (friend)");
    EXPECT_EQ(ReadCoins(OtherGold), u"0 5 0");
    RightClick(PointAt(Bag(1)));
    PlayUntil([] { return GetTrade().GetThing(Own, 0); });
    // The bun goes in and is taken back, so that the log has both steps to show while the cell
    // ends up free.
    RightClick(PointAt(OwnCell));
    PlayUntil([] { return GetTrade().CanLock(); });
    Drag(PointAt(Bag(0)), PointAt(OwnCell + 2));
    PlayUntil([] { return GetTrade().GetThing(Own, 2); });
    // Just the potions' slot 0 is locked. The bun has been taken back, so its slot must not be
    // listed any more.
    EXPECT_EQ(ListLocked(), " 1/0");
    EXPECT_FALSE(Widget(TradeButton).IsEnable());

    // He has typed more than he has: he sees it, and nothing is locked by that click.
    Click(Widget(OwnGold));
    // A thousand is shown as 10 silver, so a silver is 100 coins. With 100 silver to a gold,
    // 429497 gold are 4,294,970,000 coins, just beyond the 4,294,967,295 that 32 bits hold: a sum
    // that wrapped round would come out as 2,704.
    Type(u"429497");
    Press(LockButton, "TradeMoneyCorrected");
    EXPECT_EQ(ReadCoins(OwnGold), u"0 10 0");
    Click(Widget(LockButton)); // a double click
    EXPECT_TRUE(GetTrade().CanLock());
    // Until this time is over, a further click counts as the second half of a double click and
    // does not lock.
    PlayFor(DoubleClickTime);
    Click(Widget(LockButton));
    PlayUntil([this] { return Widget(TradeButton).IsEnable(); });
    EXPECT_FALSE(Widget(LockButton).IsEnable() || Widget(OwnGold).IsEnable());
    EXPECT_EQ(GetTrade().GetMoney(Own), 1000u);

    const std::u16string log = ReadLog();
    for (const char16_t* line : {u"Offered to you: {[Jade x1]", u"You put in {[Bun x3]", u"You took back {[Bun x3]",
                                 u"You put in {[Healing potion x12]"})
    {
        EXPECT_NE(log.find(line), log.npos) << WideToUtf8(log);
    }
    Click(Widget(TradeButton));
    // The potions have left slot 0, and the jade takes the place they freed.
    PlayUntil([] { return Describe(Bag(0)) == "9201x1"; });
    EXPECT_FALSE(TradeUI::Instance().IsShown());
    // 1000 of his own, less the 1000 he gave, plus her five silver of 100 each.
    EXPECT_EQ(CurrencyManager::Instance().Get(Currency::Money), 500u);
    EXPECT_EQ(ListLocked(), "");
    EXPECT_NE(Told.find(u"Mei"), Told.npos);
}

// Mei has a young wolf to give away, and his fox is with him at first.
TEST_F(TradeUITest, AFoxForAWolf)
{
    constexpr int32_t offeredToHim = 114263, pets = 114264, offer = 114265, viewedName = 417009;
    const auto getRow = [this](int32_t list) { return UI::As<UI::GUIListBox>(&Widget(list))->GetListItem(0); };
    const auto& list = PetSysManager::Instance().GetPetList();
    PlayUntil([&] { return !list.empty(); });
    Open();
    PlayUntil([] { return GetTrade().GetPet(Other, 0); });
    PlayFor(60);
    Click(*getRow(offeredToHim));
    EXPECT_EQ(Read(viewedName), u"Wolf cub");
    PetViewUI::Instance().Hide();
    // The fox still walks with him, so the offer is turned down with a message; it has to be
    // recalled and idle first.
    Press(offer, "Trade_PetBusy");
    PetSysManager::Instance().RequestRecall();
    PlayUntil([&] { return list[0]->State == PetState::Idle; });
    Click(Widget(offer));
    PlayUntil([] { return GetTrade().GetPet(Own, 0) && GetTrade().CanLock(); });
    EXPECT_NE(ReadLog().find(u"You put in {[Fox]"), std::u16string::npos);
    Click(Widget(LockButton));
    PlayUntil([this] { return Widget(TradeButton).IsEnable(); });
    Click(Widget(TradeButton));
    // The size is looked at first, so list[0] is not touched while the list is empty. One pet
    // named Wolf cub means that the fox has gone and the wolf has come.
    PlayUntil([&] { return list.size() == 1 && list[0]->Name == u"Wolf cub"; });
    EXPECT_FALSE(Widget(pets).IsOnScreen());
}

TEST_F(TradeUITest, WhoeverClosesItKeepsEverything)
{
    Carry({Make(Potion, 12)});
    const std::function<void()> roads[] = {[this] { Click(Widget(CancelButton)); },
                                           [this]
                                           {
                                               Click(Widget(OwnCell + 4)); // or the bag is the one that closes
                                               PressKey(VK_ESCAPE);
                                           },
                                           [] { TradeUI::Instance().Hide(); }};
    for (const auto& close : roads)
    {
        Open();
        RightClick(PointAt(Bag(0)));
        PlayUntil([] { return GetTrade().GetThing(Own, 0); });
        close();
        // Open emptied Told, so the first text to appear belongs to the closing, and the
        // comparison below fails if anything else was told with it.
        PlayUntil([this] { return !Told.empty(); });
        EXPECT_EQ(TakeTold(), GetMessageText("TradeCancle"));
        EXPECT_FALSE(TradeUI::Instance().IsShown());
        // One comparison for two things: no slot is locked, which gives an empty text, and all
        // twelve potions are still there.
        EXPECT_EQ(ListLocked() + Describe(Bag(0)), "8001x12");
        PlayFor(500);
    }
}

// A right click offers a thing while a trade is open and puts it on otherwise. When the other side
// ends the trade just before his click, that click must not change its meaning: the ring stays in
// the bag until DoubleClickTime has passed.
TEST_F(TradeUITest, WhatHeMeansToOfferIsNotPutOnWhenSheLeaves)
{
    constexpr uint32_t ring = 20040;
    Carry({Make(ring)});
    Open();
    Server.Send(TradeCancelled{true});
    PlayUntil([] { return !TradeUI::Instance().IsShown(); });
    RightClick(PointAt(Bag(0)));
    PlayFor(DoubleClickTime);
    EXPECT_EQ(Describe(Bag(0)), "20040x1");
    RightClick(PointAt(Bag(0)));
    PlayUntil([] { return Describe(Bag(0)).empty(); });
}

TEST_F(TradeUITest, SomebodyAsksHim)
{
    // Without this the replies would not be kept for takeAnswer to fetch.
    Keep(TradeReply::Identifier);
    const auto ask = [this] { Server.Send(TradeInvitation{.Asker = Mei}); };
    const auto takeAnswer = [this] { return TakeKept().As<TradeReply>()->Given; };
    PlayUntil([] { return GameObjectManager::Instance().FindProxyPlayer(Mei); });
    ask();
    PlayUntil(IsAsked);
    PressKey(VK_RETURN);
    EXPECT_EQ(takeAnswer(), TradeReply::Accepted);
    EXPECT_FALSE(IsAsked());

    // Expects a refusal that the player never notices. The state before is compared, since in the
    // first case another question is open and has to stay so.
    const auto expectRefusal = [&](const char* why)
    {
        const bool wasAsked = IsAsked();
        ask();
        EXPECT_EQ(takeAnswer(), TradeReply::Refused) << why;
        EXPECT_EQ(IsAsked(), wasAsked) << why;
    };
    AskPlayer(u"?", {});
    expectRefusal("he is asked something else already");
    PressKey(VK_ESCAPE);
    PreattackModeManager::Instance().Begin(GetHero().GetId());
    expectRefusal("he fights");
    PlayFor(7000);
    ask();
    PlayUntil(IsAsked);
    PressKey(VK_ESCAPE);
    EXPECT_EQ(takeAnswer(), TradeReply::Refused);
    expectRefusal("she has had her answer");
    // His own refusal keeps her from asking again for a while; after 61 seconds the question comes
    // up once more.
    PlayFor(61'000);
    ask();
    PlayUntil(IsAsked);
    PressKey(VK_RETURN);
    EXPECT_EQ(takeAnswer(), TradeReply::Accepted);
    // This asks for his consent itself, hence the Return; the block counts only when the list
    // holds her name.
    RelationManager::Instance().AskToBlacklist(u"Mei");
    PressKey(VK_RETURN);
    PlayUntil([] { return RelationManager::Instance().FindByName(RelationKind::Blocked, u"Mei"); });
    expectRefusal("he does not hear her");
}

// She comes by on her way round the pond, waits for his answer, and goes on.
TEST_F(TradeUITest, LinAsksHimOnce)
{
    GoTo(MeadowPlaces::PondWalk[0]);
    // Walks to and fro for at most 40 seconds and stops as soon as he is asked. The goal changes
    // between offsets (0, 1) and (1, 1), so he never stands at it for long.
    const auto walkAbout = [this]
    {
        for (int i = 0; i < 40 && !IsAsked(); ++i)
        {
            ObjectWalk::Instance().WalkTo(MeadowPlaces::PondWalk[0] + glm::vec2(i % 2, 1));
            PlayFor(1000);
        }
    };
    walkAbout();
    ASSERT_TRUE(IsAsked());
    const ProxyPlayer& lin = *GameObjectManager::Instance().FindProxyPlayerByName(u"Lin");
    // Gives her a second to come to a halt; from then on her place must not change until he
    // answers.
    PlayFor(1000);
    const glm::vec2 place = lin.GetGroundPosition();
    PlayFor(3000);
    EXPECT_EQ(lin.GetGroundPosition(), place);
    PressKey(VK_ESCAPE);
    PlayFor(3000);
    EXPECT_NE(lin.GetGroundPosition(), place);
    walkAbout();
    EXPECT_FALSE(IsAsked());
}

TEST_F(TradeUITest, TheButtonWantsAPlayer)
{
    GoToNpc(Smith, MeadowPlaces::Smith);
    ClickOn(Smith);
    TakeTold();
    Click(Widget(QuickTradeButton));
    // A target that is no player is an error, while having no target at all, as below, lets him
    // pick one with the trade cursor.
    EXPECT_EQ(TakeTold(), GetMessageText("ShortTrade_ObjectError"));
    TargetGameObjectManager::Instance().ClearTarget();
    Click(Widget(QuickTradeButton));
    EXPECT_TRUE(PickMode::Instance().IsOn());
    EXPECT_EQ(PickMode::Instance().GetCursor(), GameCursor::Trade);
}
