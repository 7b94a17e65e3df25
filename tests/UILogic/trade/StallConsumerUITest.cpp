/*
 * Lets the player buy at Mei's stall and open his own by a click on its board. The fixture stands
 * him near her with an empty bag and 1000 copper, so that a purchase is plain in both. Two clicks
 * on her open the stall; he chooses a cell, then a number, and the server's answer changes bag,
 * money and offer.
 */
#include "practice/server/Neighbours.h"
#include "Show/GraphicsManager.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/trade/StallConsumerUI.h"
#include "UILogic/trade/StallProviderUI.h"

namespace
{
constexpr int32_t NameText = 455001, Buy = 455006, FirstCell = 455020, One = 455101, Together = 455104;
constexpr int32_t Question = 455200, Total = 455202, Count = 455205, Agree = 455206;
constexpr uint32_t Potion = 8001;

// The player stands at Mei's stall.
class StallConsumerUITest : public WorkGame
{
protected:
    StallConsumerUITest()
    {
        GoTo(MeadowPlaces::StandingPlayer - glm::vec2(2, 1));
        Carry({});
        SetMoney(1000);
        // The board's place is worked out through the camera, so its aspect must fit the picture,
        // or the click would miss.
        GraphicsManager::Instance().GetCamera().GetCamera().SetAspect(4.0f / 3); // of the picture
    }

    // In the picture, where the game draws it.
    void ClickBoardOf(const GameObject& keeper)
    {
        constexpr float lift = 40; // of its middle
        const glm::vec2 head = keeper.GetModel()->GetScreenPosition().value();
        // The board hangs above the head, and y grows downwards, so the lift is subtracted.
        ClickAt({head.x, head.y - lift});
    }
    static bool IsShown() { return StallConsumerUI::Instance().IsShown(); }
    std::u16string ReadMoney(int32_t gold) { return ReadAll({gold, gold + 1, gold + 2}); }
};
}

TEST_F(StallConsumerUITest, HeBuysThreeOfTen)
{
    const ProxyPlayer* mei = GameObjectManager::Instance().FindProxyPlayerByName(u"Mei");
    ASSERT_TRUE(mei);
    ClickOn(mei->GetId());
    ClickOn(mei->GetId());
    PlayUntil(IsShown);
    EXPECT_EQ(TakeTold(), u"") << "nothing about his sword";
    EXPECT_EQ(Read(NameText), u"Mei's gems");
    EXPECT_FALSE(Widget(Buy).IsEnable());
    PlayFor(60);
    Click(Widget(FirstCell));
    // One potion costs 45 copper, so ten cost 450. Three then cost 135 and leave him 865, and the
    // seven that stay are worth 315.
    EXPECT_EQ(ReadMoney(One) + u", " + ReadMoney(Together), u"0 0 45, 0 4 50");
    Click(Widget(Buy));
    EXPECT_EQ(Read(Count), u"10");
    Type(u"99");
    EXPECT_EQ(Read(Count), u"10");
    EXPECT_EQ(ReadMoney(Total), u"0 4 50");
    Type(u"\b\b");
    EXPECT_EQ(Read(Count), u"1") << "one at least";
    Type(u"3");
    EXPECT_EQ(ReadMoney(Total), u"0 1 35");
    Click(Widget(Agree));
    PlayUntil([] { return Describe(Bag(0)) == "8001x3"; });
    PlayUntil([] { return CurrencyManager::Instance().Get(Currency::Money) == 865; });
    PlayFor(60);
    EXPECT_EQ(ReadMoney(Together), u"0 3 15");

    Click(Widget(Buy));
    Click(Widget(FirstCell + 1));
    EXPECT_FALSE(Widget(Question).IsOnScreen()) << "he means another thing now";
    Click(Widget(Buy));
    // The question is open again here, and must close with the stall when she leaves.
    World->Get<PracticeNeighbours>().Hide(mei->GetId());
    PlayUntil([] { return !IsShown(); });
    EXPECT_FALSE(Widget(Question).IsOnScreen());
}

TEST_F(StallConsumerUITest, HisOwnBoardOpensHisStall)
{
    StallManager::Instance().GetOwn().Open(u"Pots");
    PlayUntil([] { return StallManager::Instance().GetOwn().IsOpen(); });
    PlayFor(60);
    ClickBoardOf(GetHero());
    EXPECT_TRUE(StallProviderUI::Instance().IsShown());
    EXPECT_FALSE(IsShown());
}
