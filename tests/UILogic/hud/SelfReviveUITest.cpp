/*
 * Plays the hero's death and checks what the revival window offers him, what it sends and when it
 * stays quiet. The fixture listens at the practice server for each RevivalRequest and notes who
 * asked and how, and the tests compare that with the button clicked. Death, balances and prices
 * mostly arrive as notices handed straight to the client, so a test can set them at will. The last
 * test instead hurts him in the practice world, which must still know him as dead when he comes
 * back.
 */
#include "core/message/MessageBox.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/hud/SelfReviveUI.h"
#include "UILogic/tooltip/CoinText.h"
#include "UILogic/tooltip/SuspendMng.h"

#include <atomic>

namespace
{
constexpr int32_t SafePlace = 480012, Here = 480013, HereStronger = 480014;

class SelfReviveUITest : public InterfaceGame
{
protected:
    SelfReviveUITest()
    {
        EnterWorld();
        PlayUntil([] { return GetHero().CanAct(); });
        Server.On<RevivalRequest>(
            [this](const RevivalRequest& request)
            {
                ++Requests;
                Asker = request.Player;
                Mode = request.Mode;
            });
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static bool IsShown() { return SelfReviveUI::Instance().IsShown(); }

    // As often as that before, where he lay and stronger.
    void Die(uint32_t countHere = 0, uint32_t countStronger = 0)
    {
        TellGame(DeathNotice{.Object = GetHero().GetId(), .CountHere = countHere, .CountHereStronger = countStronger});
        // The window is expected only after the fall has played out, not with the notice itself.
        constexpr int32_t fall = 3000;
        PlayFor(fall);
        EXPECT_TRUE(IsShown());
    }
    static void GiveMoney(Currency currency, uint32_t amount) { TellGame(BalanceNotice{currency, amount}); }
    void GetUp()
    {
        TellGame(OwnRevival());
        PlayFor(100);
    }
    // Waits for at least that many requests, then demands exactly that many, so that one sent
    // twice fails.
    void ExpectRequest(uint32_t count, ReviveMode mode)
    {
        PlayUntil([&] { return Requests >= count; });
        EXPECT_EQ(Requests, count);
        EXPECT_EQ(Mode, mode);
        EXPECT_EQ(Asker, GetHero().GetId());
    }

    // Atomic, so that the server's handler may write them while the test polls.
    std::atomic<uint32_t> Requests = 0, Asker = 0;
    std::atomic<ReviveMode> Mode{};
};
}

TEST_F(SelfReviveUITest, ThePlayerChoosesUntilHeIsAlive)
{
    GetHero().Set(ObjectProperty::PKValue, 0);
    // Just enough for the dearest first revival: 3 silver are 300 copper, and the table below
    // shows that 299 fail.
    GiveMoney(Currency::Money, 300);
    uint32_t requests = 0;
    for (const auto& [button, mode] : {std::pair(SafePlace, ReviveMode::SafePlace), std::pair(Here, ReviveMode::Here),
                                       std::pair(HereStronger, ReviveMode::HereStronger)})
    {
        Die();
        // Escape must not close the window, or the click that follows would find no button.
        PressKey(VK_ESCAPE);
        PlayFor(100);
        Click(*Interface.FindElementByID(button));
        ExpectRequest(++requests, mode);
        EXPECT_FALSE(IsShown());
        PlayFor(7000); // the server has refused
        EXPECT_TRUE(IsShown());
        GetUp();
        EXPECT_FALSE(IsShown());
    }
    // The first two rows are one copper short: 299 of 300 and 999 of 1000. In the third, 400 and
    // 400 would cover 500 together, but neither does alone.
    const struct
    {
        int32_t Button;
        uint32_t CountHere, CountStronger, Money, Bound;
        uint32_t Silver; // that it costs
    } tooPoor[] = {{HereStronger, 0, 0, 299, 0, 3},
                   {HereStronger, 0, 1, 999, 0, 10},
                   {Here, 2, 0, 400, 400, 5}}; // which they do not pay together
    for (const auto& [button, countHere, countStronger, money, bound, silver] : tooPoor)
    {
        GiveMoney(Currency::Money, money);
        GiveMoney(Currency::BindMoney, bound);
        Die(countHere, countStronger);
        Mouse(WM_MOUSEMOVE, Middle(Widget(button)));
        ASSERT_TRUE(SuspendMng::Instance().IsVisible());
        // The hint is the interface's last child while it is visible, and its text is the second
        // child in it.
        const std::u16string& hint = Interface.GetChildren().back()->GetChild(1)->GetText();
        EXPECT_NE(hint.find(Format(u"%u silver, 0 copper", silver)), hint.npos) << WideToUtf8(hint);
        EXPECT_EQ(Interface.FindElement(button == Here ? "HerePrice" : "StrongerPrice")->GetText(),
                  GetMoneyText(100 * silver, false, LastCoin::ThatCounts));
        Click(Widget(button));
        PlayFor(100);
        EXPECT_TRUE(IsShown());
        EXPECT_EQ(Requests, requests);
        GetUp();
    }

    // The last row has left him 400 of each currency. Two earlier revivals raise the price here to
    // 500, so the click must send nothing.
    Die();
    TellGame(RevivalCount{ReviveMode::Here, 2});
    Click(Widget(Here));     // whose price has risen before his eyes
    // Less than 6 s remain, so the first four characters are the same whichever second is showing.
    // When the time runs out, the window itself asks for the safe place, and only once.
    Clock::Advance(294'000); // of 300 s, which have begun when he had fallen
    PlayFor(100);
    EXPECT_EQ(Interface.FindElementByID(480011)->GetText().substr(0, 4), u"00:0");
    EXPECT_EQ(Requests, requests);
    ExpectRequest(requests + 1, ReviveMode::SafePlace);
    GetUp();
    PlayFor(10'000);
    EXPECT_EQ(Requests, requests + 1);
}

TEST_F(SelfReviveUITest, WhoeverFallsWhileHeWritesEndsHisLine)
{
    const UI::IGUIElement& line = *Interface.FindElementByID(881062);
    PressKey(VK_RETURN);
    Machine.OnMessage(WM_CHAR, u'H', 0);
    Die();
    // The window that death opens must not take the keyboard from a line already begun; only a new
    // line is refused.
    Machine.OnMessage(WM_CHAR, u'i', 0);
    EXPECT_EQ(line.GetText(), u"Hi");
    PressKey(VK_RETURN);
    EXPECT_EQ(line.GetText(), u"");
    PressKey(VK_ESCAPE);
    PressKey(VK_RETURN);
    EXPECT_FALSE(Interface.IsTyping()) << "now he has to get up";
    EXPECT_TRUE(IsShown());
}

// Or he would lie there for good: nobody lifts him.
TEST_F(SelfReviveUITest, WhoComesBackFallenChoosesThen)
{
    for (const bool isLost : {true, false})
    {
        // More than any health he can have. Nothing lifts him between the two passes, so the
        // second begins with him already lying there.
        World->Get<PracticeFighters>().Hurt(GetHero().GetId(), UINT32_MAX);
        PlayUntil(IsShown);
        if (isLost)
        {
            Server.HangUp();
            PlayFor(100);
            GetMessageBox().Close();
            ReturnToWorld();
        }
        else
        {
            World->MovePlayer(1, MeadowPlaces::Arrival);
            PlayFor(3000);
        }
        PlayUntil(IsShown);
        EXPECT_EQ(GetHero().GetHP(), 0u);
    }
}
