/*
 * Tries the jeweller's services for unknown pieces and treasure maps, and the reel that appraises
 * a piece by a click. The tests fill the bag with Carry, act through the windows, and then compare
 * texts, money and the list of locked slots. A lock stands for a thing in use, so the tests check
 * that it comes with the choice and goes with the answer. In ListLocked's strings, 1 before the
 * slash is the normal bag and the number after it the slot.
 */
#include "logic/service/EquipmentAppraisalManager.h"
#include "logic/service/MapAppraisalManager.h"
#include "logic/world/control/PickMode.h"
#include "practice/server/Services.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/hud/PlayerAttributeUI.h"

namespace
{
constexpr uint32_t Potion = 8001, Reel = 8101, Map = 8102, Sword = 20002, JadeSword = 20003, Helmet = 20010;
constexpr const char* ReadIt = "AppraisalBtn";
constexpr int32_t Appraise = 221006, AppraisalCell = 221005, AppraisalPrice = 221002;

class ServiceWindowsTest : public WorkGame
{
protected:
    ServiceWindowsTest() { GoTo(MeadowPlaces::Jeweller - glm::vec2(2, 3)); }

    static std::u16string Name(const char* key, const char16_t* thing)
    {
        // Expected texts are filled in the same way as the real ones, with the piece's name in
        // place of the key.
        return FillText(key, {{u"{%Equipment}", thing}});
    }
    // The place has to hold a piece of equipment, as both pointers are followed unchecked.
    static bool IsKnown(const ThingPlace& place) { return FindThing(place)->AsEquipment()->IsAppraised(); }

    EquipmentAppraisalManager& Appraisal = EquipmentAppraisalManager::Instance();
};
}

TEST_F(ServiceWindowsTest, AnUnknownPieceGetsItsStars)
{
    auto strong = std::get<EquipmentRecord>(MakeUnknown(Sword));
    // Shows later as (+2) behind the name in the message.
    strong.Conso = 2;
    Carry({Make(Potion), Make(Sword), strong});
    SetMoney(99);
    TalkTo(Jeweller);
    ChooseEntry(uint32_t(EquipmentAppraisalManager::OneByNpc), Appraisal);
    // Nothing is in the window yet. The potion is then refused with the same text, and the sword
    // that is known already with another.
    Press(Appraise, "EAR_3");
    Fill({0});
    EXPECT_EQ(TakeTold(), GetMessageText("EAR_3"));
    Fill({1});
    EXPECT_EQ(TakeTold(), Name("EAR_4", u"Sword"));
    Fill({2});
    // The price of 100 is shown as 1 in the middle field; 99 is refused below and 100 is enough.
    EXPECT_EQ(ReadAll({AppraisalPrice, AppraisalPrice + 1, AppraisalPrice + 2}), u"0 1 0");
    Press(Appraise, "EAR_5");
    // The refusal leaves the piece in the window, so the next click needs no new Fill.
    EXPECT_TRUE(FindThing(Bag(2))->IsLocked());
    SetMoney(100);
    // Press would compare with the bare text of a key, but this one has a name filled in.
    Click(Widget(Appraise));
    PlayUntil([&] { return !Told.empty(); });
    EXPECT_EQ(TakeTold(), Name("EAR_1", u"Sword(+2)"));
    EXPECT_EQ(FindThing(Bag(2))->AsEquipment()->GetStarCount(), 4);
    EXPECT_EQ(ListLocked(), "");
}

TEST_F(ServiceWindowsTest, AllUnknownPiecesInTheBagAreAppraisedAtOnce)
{
    const auto ask = [this]
    {
        TalkTo(Jeweller);
        ChooseEntry(1, Appraisal);
    };
    Carry({Make(Sword), Make(Potion)});
    ask();
    EXPECT_EQ(TakeTold(), GetMessageText("EAR_10"));
    EXPECT_FALSE(IsAsked());

    Carry({MakeUnknown(Sword), Make(Potion), MakeUnknown(Helmet), MakeUnknown(JadeSword), MakeUnknown(Helmet)});
    // The second helmet is held by a trade, so it is neither priced nor appraised: 100 for the
    // sword, 20 for one helmet and 1500 for the jade sword make 1620.
    ThingContainers::Instance().SetThingState(Bag(4), ThingLockState::Trade);
    constexpr uint32_t price = 100 + 20 + 1500;
    SetMoney(price - 1);
    ask();
    EXPECT_EQ(Widget(445000).GetChild(3)->GetText(),
              FillText("AppraisalAllConfirm", {{u"{%MoneyText}", DescribeMoney(price)}}));
    PressKey(VK_RETURN);
    EXPECT_EQ(TakeTold(), GetMessageText("EAR_5"));
    // With 1619 the request is refused, and just the lock of the trade is left.
    EXPECT_EQ(ListLocked(), " 1/4");

    // 1640 would pay for both helmets, so money is not what stops him here. The helmet is freed
    // while the question for 1620 stands; the price is then 1640, and he is asked again instead of
    // paying more than he agreed to.
    SetMoney(price + 20);
    ask();
    ThingContainers::Instance().SetThingState(Bag(4), ThingLockState::Free);
    PressKey(VK_RETURN);
    EXPECT_TRUE(IsAsked()) << "it costs more by now";
    PressKey(VK_ESCAPE);
    ThingContainers::Instance().SetThingState(Bag(4), ThingLockState::Trade);

    SetMoney(price);
    ask();
    PressKey(VK_RETURN);
    // The three pieces are held from his consent until the answer, beside the one in the trade.
    EXPECT_EQ(ListLocked(), " 1/0 1/2 1/3 1/4");
    PlayUntil([] { return ListLocked() == " 1/4"; });
    // The pieces report in the order of their slots, and Told joins their texts.
    EXPECT_EQ(TakeTold(), Name("EAR_1", u"Sword") + Name("EAR_1", u"Helmet") + Name("EAR_1", u"Jade sword"));
    EXPECT_FALSE(IsKnown(Bag(4)));
    EXPECT_EQ(CurrencyManager::Instance().Get(Currency::Money), 0u);
}

TEST_F(ServiceWindowsTest, AReelTellsOfThePieceThatHeClicks)
{
    Carry({Make(Reel, 3), MakeUnknown(Sword), Make(Sword), Make(Potion)});
    World->Get<PracticeThings>().Change({ContainerType::Worn, 1}, MakeUnknown(Helmet));
    ItemBagsUI::Instance().Show();
    PlayerAttributeUI::Instance().Show();
    // A potion can begin the pick too; it is turned down with the click on a piece.
    EXPECT_TRUE(Appraisal.BeginReel(Bag(3)));
    ClickAt(PointAt(Bag(1)));
    EXPECT_EQ(TakeTold(), GetMessageText("EAR_7"));
    const UI::GUIPoint worn = PointAt(900006);
    const struct
    {
        UI::GUIPoint Place;
        std::u16string Told;
    } clicks[] = {
        {PointAt(Bag(3)), GetMessageText("EAR_11")},
        {PointAt(Bag(0)), GetMessageText("EAR_11")},
        {PointAt(Bag(2)), Name("EAR_12", u"Sword")},
        {PointAt(Bag(10)), u""},
        {Ground, u""},
        {PointAt(Bag(1)), Name("EAR_1", u"Sword")},
        {worn, Name("EAR_1", u"Helmet")},
    };
    for (const auto& [place, told] : clicks)
    {
        Fill({0});
        EXPECT_TRUE(PickMode::Instance().IsOn());
        EXPECT_EQ(ListLocked(), " 1/0");
        ClickAt(place);
        EXPECT_FALSE(PickMode::Instance().IsOn());
        // The pick ends with the click, but the reel may stay locked until the server has
        // answered.
        PlayUntil([] { return ListLocked().empty(); });
        EXPECT_EQ(TakeTold(), told);
    }
    EXPECT_TRUE(IsKnown(Bag(1)) && IsKnown({ContainerType::Worn, 1}));
    EXPECT_EQ(FindThing(Bag(0))->GetCount(), 1);
}

TEST_F(ServiceWindowsTest, ATreasureMapIsRead)
{
    MapAppraisalManager& maps = MapAppraisalManager::Instance();
    Carry({Make(Potion), Make(Map)});
    TalkTo(Jeweller);
    ChooseEntry(uint32_t(MapAppraisalManager::ReadMap), maps);
    // The window is still empty, which gives a different text from a wrong thing put into it.
    Press(ReadIt, "AM_NotMap");
    Fill({0});
    EXPECT_EQ(TakeTold(), GetMessageText("AM_InputMapError"));
    const uint32_t price = maps.GetCost();
    EXPECT_GT(price, 0u);
    SetMoney(price - 1);
    // One Fill serves both presses, as the map stays in place when the money does not suffice.
    Fill({1});
    Press(ReadIt, "AM_NoMoney");
    SetMoney(price);
    Press(ReadIt, "AM_AppraisalSucceed");
    // Reading turns 8102 into 8103, which the window no longer takes.
    EXPECT_EQ(Describe(Bag(1)), "8103x1");
    EXPECT_EQ(ListLocked(), "");
    Fill({1});
    EXPECT_EQ(TakeTold(), GetMessageText("AM_InputMapError")) << "it is read";

    Carry({Make(Map)});
    SetMoney(price);
    Fill({0});
    // From here on the request waits for the test, which answers it with a refusal. The map has to
    // be free again after that.
    Keep(ReadMapRequest::Identifier);
    PlayFor(500); // or it is a double click
    Click(Widget(ReadIt));
    World->Get<PracticeServices>().Answer(TakeKept(), false);
    ExpectTold("AM_AppraisalFailed");
    EXPECT_EQ(ListLocked(), "");
}
