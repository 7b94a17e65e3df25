/*
 * Opens the malls from the map and the bag and buys there, against a practice server whose answers
 * a test can replace by its own. A mall's widgets are its base number plus an offset, so the same
 * offsets serve both malls. The tests choose a thing, try it on, see the choice dropped when its
 * price changes, and turn crystals into things and money. The last one needs a window of its own,
 * which notes the addresses that the game opens.
 */
#include "core/config/ClientConfig.h"
#include "core/message/GameSession.h"
#include "core/script/LuaSystem.h"
#include "logic/bag/BagManage.h"
#include "platform/VirtualKeys.h"
#include "practice/server/things/Things.h"
#include "Show/GraphicsManager.h"
#include "tests/GlWindow.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/trade/ChargeUI.h"
#include "UILogic/trade/CurrencyConversionUI.h"
#include "UILogic/trade/MallTryOnUI.h"
#include "UILogic/trade/MallWindows.h"
#include "UILogic/trade/NPCTradeConfirmUI.h"

namespace
{
constexpr int32_t MapButton = 900504, BagButton = 110536, Mall = 221100, CrystalMall = 221200;
constexpr int32_t Tabs = 2, FirstRow = 10, Page = 30, PageCount = 31, Next = 33, Last = 35, Recharge = 37, TryOn = 38,
                  OtherMall = 40, FirstCell = 50; // in each mall
constexpr int32_t Buy = 171115, BuyForCrystals = 172016, CrystalsTogether = 172006;
constexpr uint32_t Helmet = 20010, Jade = 9201;
constexpr int32_t HelmetCell = FirstCell, HatCell = FirstCell + 1;

class MallWindowsTest : public ServiceGame
{
protected:
    void Open(int32_t button = MapButton)
    {
        Click(Widget(button));
        PlayUntil([] { return CommonMallUI::Instance().IsShown(); });
    }
    void ChooseTab(int32_t tab) { Click(*UI::As<UI::GUITabBar>(&Widget(Mall + Tabs))->GetTabButton(tab)); }
    static uint32_t Count(uint32_t thing) { return BagManage::Instance().CountThings(thing, true); }
    static uint32_t Get(Currency currency) { return CurrencyManager::Instance().Get(currency); }
    static bool IsAsked() { return NPCTradeConfirmUI::Instance().IsShown(); }
};
}

TEST_F(MallWindowsTest, HeTriesOnAHelmetAndBuysIt)
{
    Open();
    EXPECT_EQ(Read(Mall + Page) + u"/" + Read(Mall + PageCount), u"1/2");
    Click(Widget(Mall + Last));
    EXPECT_EQ(Read(Mall + Page), u"2");
    EXPECT_TRUE(Widget(Mall + FirstRow).IsOnScreen());
    EXPECT_FALSE(Widget(Mall + FirstRow + 1).IsOnScreen() || Widget(Mall + Next).IsEnable());

    ChooseTab(1);
    TakeTold();
    RightClick(Middle(Widget(Mall + HatCell)));
    EXPECT_FALSE(IsAsked());
    Click(Widget(Mall + TryOn));
    // Another error than the 20 below, which comes when nothing is chosen: the right click did
    // choose the hat, though it asked nothing.
    EXPECT_EQ(TakeTold(), GetMessageText("MallError_22"));
    ChooseTab(0); // where nothing is chosen
    Click(Widget(Mall + TryOn));
    EXPECT_EQ(TakeTold(), GetMessageText("MallError_20"));

    ChooseTab(1);
    const uint32_t helmets = Count(Helmet), money = Get(Currency::Money);
    Click(Widget(Mall + HelmetCell));
    Click(Widget(Mall + TryOn));
    EXPECT_TRUE(MallTryOnUI::Instance().IsShown() && IsAsked());
    Click(Widget(Buy));
    PlayUntil([&] { return Count(Helmet) == helmets + 1; });
    PlayUntil([&] { return Get(Currency::Money) == money - 120; });
    PressKey(VK_ESCAPE);
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(CommonMallUI::Instance().IsShown() || MallTryOnUI::Instance().IsShown());
}

TEST_F(MallWindowsTest, HePaysThePriceThatHeHasSeen)
{
    Open();
    ChooseTab(1);
    Click(Widget(Mall + HelmetCell));
    bool isAsked = false;
    // This handler just notes the request and sends no goods, so the page with the new price comes
    // from the test, after the game has asked for it.
    Server.On(MallGoodsRequest::Identifier, [&](const NetMessage&) { isAsked = true; });
    TellGame(MallVersion{MallType::Common, 2});
    PlayUntil(
        [&]
        {
            // The server's handler sets the flag, so the server is paused while it is read.
            const auto pause = Server.Pause();
            return isAsked;
        });
    // The tab that ChooseTab counts as 1, from zero, is 2 here. The helmet now costs 121 and not
    // the 120 he was asked about, so his choice is dropped and Buy answers as if nothing were
    // chosen.
    MallGoods goods{.Mall = MallType::Common, .Tab = 2, .Version = 2, .IsLast = true, .Page = {}};
    goods.Page.Add(1, 121, World->Get<PracticeThings>().GetTable().Make(Helmet));
    TellGame(std::move(goods));
    TakeTold();
    Click(Widget(Buy));
    EXPECT_EQ(TakeTold(), GetMessageText("MallError_20"));
}

TEST_F(MallWindowsTest, CrystalsBuyThingsAndMoney)
{
    PressKey('B');
    Open(BagButton);
    Click(Widget(Mall + OtherMall));
    PlayUntil([] { return WelfareMallUI::Instance().IsShown(); });
    EXPECT_FALSE(CommonMallUI::Instance().IsShown());
    SetMoney(Currency::BindCrystal, 12);
    SetMoney(Currency::Crystal, 70);
    const uint32_t stones = Count(Jade);
    Click(Widget(CrystalMall + FirstCell));
    Type(u"3");
    // A jade costs 5, so 12 pay for two, 10 together, and 2 are left. The 70 of the other kind do
    // not count here.
    EXPECT_EQ(Read(CrystalsTogether), u"10") << "he cannot pay more than two";
    Click(Widget(BuyForCrystals));
    PlayUntil([&] { return Count(Jade) == stones + 2; });
    PlayUntil([] { return Get(Currency::BindCrystal) == 2; });

    const uint32_t money = Get(Currency::Money);
    Click(Widget(CrystalMall + Recharge));
    Click(Widget(1014003));
    EXPECT_EQ(Read(1015021) + u" " + Read(1015022), u"0 1");
    EXPECT_TRUE(Widget(1015001).IsEnable());
    Type(u"45");
    // Gold and silver for 45 crystals: each gives 100 copper, so 4500 are 45 silver. Of the 70
    // crystals 25 stay.
    EXPECT_EQ(Read(1015021) + u" " + Read(1015022), u"0 45");
    PressKey(VK_RETURN);
    PressKey(VK_RETURN);
    PlayUntil([&] { return Get(Currency::Money) == money + 4500; });
    PlayUntil([] { return !CurrencyConversionUI::Instance().IsShown(); });
    EXPECT_EQ(Get(Currency::Crystal), 25u);
}

namespace
{
struct PageWindow final : GlWindow
{
    PageWindow() : GlWindow(1024, 768) {}
    void OpenAddress(const std::string& address) override { Opened += address + ' '; }

    std::string Opened;
};

// What the widgets are drawn on, which ends after them.
struct Browser
{
    // As the first base, Browser is destroyed after ServiceGame. This body runs before Pages ends,
    // so the graphics go while their window still exists.
    ~Browser() { GraphicsManager::Destroy(); }

    PageWindow Pages;
};

class ChargeUITest : public Browser, public ServiceGame
{
};
}

TEST_F(ChargeUITest, ItLeadsToWebPagesOnly)
{
    // Signs that mean something in an address, a letter outside ASCII and a %s. They are escaped
    // by their UTF-8 bytes, ü as %C3%BC and % as %25, so the account stays one value.
    CurrentSession.Account = u"a&b=ü %s/";
    ChargeUI::Instance().Show();
    Click(Widget(1014001));
    Click(Widget(1014002));
    EXPECT_TRUE(LuaSystem::Instance().DoString("UIAPI.HyperLink('http://a.b')"));
    EXPECT_EQ(Pages.Opened,
              "https://example.org/crystals?account=a%26b%3D%C3%BC%20%25s%2F https://example.org/ http://a.b ");

    const std::string texts = ClientConfig::Instance().GetLocalizationPath();
    Folder.Write(texts + "Text/Message.xml", "<T><A name='Charge_ChargeAddress' string=''/>"
                                             "<A name='Charge_OfficialSite' string='file:///bin/ls'/></T>");
    // The texts must be loaded before SetUp, which takes the addresses from them again. A file
    // address is no web page, so its button is disabled.
    MessageTextManager::Instance().LoadAll(texts);
    ChargeUI::Instance().SetUp();
    EXPECT_FALSE(Widget(1014001).IsEnable() || Widget(1014002).IsEnable());
}
