/*
 * Follows a treasure map from its use in the bag to the end of the dig. A request locks the map's
 * slot until an answer comes, the wait runs out, the map is taken away or the connection is lost,
 * and the tests go through these ends to see that no lock remains. Most of them keep the request
 * back and answer by hand, so that the moment and the number of the answer are theirs to choose.
 * The bag, the window and the digging manager are shared, so each attempt lays out the bag anew.
 */
#include "core/message/LongestAnswer.h"
#include "logic/activity/LostTreasuryMng.h"
#include "practice/server/Fighters.h"
#include "practice/server/things/Things.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/activity/MiningTreasureUI.h"

namespace
{
constexpr uint32_t Potion = 8001, UnreadMap = 8102, Map = 8103, Shovel = 8104, Treasure = 8130;
constexpr int32_t Place = 363202, Dig = 363203;

class MiningTreasureUITest : public SteppingScreen, public WorkGame
{
protected:
    void UseMap(int32_t slot = 0)
    {
        BagManage::Instance().UseThing(Bag(slot));
        PlayFor(60);
        // A failed ASSERT leaves this helper but not the test that called it.
        ASSERT_TRUE(Window.IsShown());
    }
    // It is on its way to the server, who keeps silent.
    void Begin()
    {
        // The request has to be caught from the start, or the practice server would answer it and
        // release the map.
        Keep(DigRequest::Identifier);
        Carry({Make(Map), Make(Shovel)});
        UseMap();
        Click(Widget(Dig));
        EXPECT_EQ(TakeKept().As<DigRequest>()->Slot, 0u);
        // Container and slot: the map in slot 0 is held, the shovel in slot 1 is not.
        EXPECT_EQ(ListLocked(), " 1/0");
    }
    void AnswerDig(uint8_t result) { Server.Send(DigAnswer{result}); }

    MiningTreasureUI& Window = MiningTreasureUI::Instance();
    LostTreasuryMng& Digging = LostTreasuryMng::Instance();
};
}

TEST_F(MiningTreasureUITest, AReadMapLeadsToItsTreasure)
{
    Carry({Make(Map), Make(Shovel)});
    UseMap();
    EXPECT_EQ(Read(Place), u"|cff8fd0f5On the pond's far shore, where the reeds are thickest.");
    // The dig is sent wherever he stands, as Begin shows; it is the server that finds the place
    // wrong, and its answer releases the map.
    Press(Dig, "TreasureMap_Tip_WrongPos");
    EXPECT_EQ(ListLocked(), "");

    PlayFor(500);
    ClickAt(Widget(Place).GetRect().GetPosition() + UI::GUIPoint{5, 5});
    PlayFor(15'000);
    EXPECT_LT(glm::distance(GetHero().GetGroundPosition(), {-27, -24}), 1);
    Click(Widget(Dig));
    // The window closes by itself once its map is used up.
    PlayUntil([this] { return !Window.IsShown(); });
    EXPECT_EQ(TakeTold(), u"There is something! It is in your bag (B).");
    EXPECT_EQ(BagManage::Instance().CountThings(Map), 0u);
    EXPECT_EQ(BagManage::Instance().CountThings(Treasure), 1u);
    EXPECT_EQ(ListLocked(), "");
}

TEST_F(MiningTreasureUITest, WhoCannotDigReadsWhyAndNothingIsHeld)
{
    using enum LostTreasuryMng::Result;
    Keep(DigRequest::Identifier);
    Carry({Make(UnreadMap), Make(Potion), Make(Map)});
    // An unread map, another thing, an empty slot, a slot below 0, the right number in the wrong
    // container, and no place at all.
    for (const ThingPlace& place : {Bag(0), Bag(1), Bag(3), Bag(-1), Quest(2), ThingPlace()})
    {
        EXPECT_EQ(Digging.RequestDig(place), NoMap);
    }
    UseMap(2);
    Press(Dig, "MT_NoTool");
    // Potions fill the whole bag, so that with map and shovel at hand the missing room for the
    // find is the one reason left.
    std::vector<ThingRecord> things(size_t(ThingContainers::Instance().Get(ContainerType::NormalBag).GetSlotCount()),
                                    Make(Potion));
    things[2] = Make(Map);
    things[3] = Make(Shovel);
    Carry(things);
    UseMap(2);
    Press(Dig, "NBagFull");
    // A free slot takes that reason away, so the next refusal can come from the shovel alone.
    World->Get<PracticeThings>().Change(Bag(9), {});
    PlayUntil([] { return !FindThing(Bag(9)); });
    // A shovel that is locked for a trade counts as none.
    ThingContainers::Instance().SetThingState(Bag(3), ThingLockState::Trade);
    Press(Dig, "MT_NoTool");
    // This is the lock that the test itself set; the refused digs added none for the map in slot
    // 2.
    EXPECT_EQ(ListLocked(), " 1/3");
    EXPECT_FALSE(Kept);
}

TEST_F(MiningTreasureUITest, NothingStaysHeldHoweverADigEnds)
{
    constexpr char wrongPlace[] = "TreasureMap_Tip_WrongPos";
    const auto answer = [this](uint8_t result, const char* told)
    {
        AnswerDig(result);
        PlayFor(60);
        // Where no text is given, nothing at all may be told.
        EXPECT_EQ(TakeTold(), told ? GetMessageText(told) : u"");
    };
    // The numbers 2 and 6 share one text, 7 has none, and 255 is -1 when read as a signed byte. A
    // second or late answer still tells its text, but must find nothing to upset.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"he cannot", [&] { answer(0, "TreasureMap_Tip_UnkownErr"); }},
        {"nothing is there", [&] { answer(1, wrongPlace); }},
        {"the server has a reason", [&] { answer(2, "MT_Over"); }},
        {"the server has another reason", [&] { answer(6, "MT_Over"); }},
        {"there is no reason", [&] { answer(7, nullptr); }},
        {"the number is below 0", [&] { answer(255, nullptr); }},
        {"it is said twice",
         [&]
         {
             answer(1, wrongPlace);
             answer(1, wrongPlace);
         }},
        {"there is no answer", [this] { PlayFor(LongestAnswer + 100); }},
        {"the answer is late",
         [&]
         {
             PlayFor(LongestAnswer + 100);
             answer(1, wrongPlace);
         }},
        {"he is elsewhere at once",
         [&]
         {
             GoTo(MeadowPlaces::Arrival);
             answer(2, "MT_Over");
         }},
        {"he dies",
         [&]
         {
             // The hero stays dead after this, so it comes last. The wait makes sure that he has
             // died before the answer arrives.
             World->Get<PracticeFighters>().Hurt(GetHero().GetId(), UINT32_MAX);
             PlayUntil([] { return GetHero().GetHP() == 0; });
             answer(2, "MT_Over");
         }},
    };
    for (const auto& [name, end] : ends)
    {
        Begin();
        end();
        PlayFor(60);
        EXPECT_EQ(ListLocked(), "") << name;
        // None of these ends costs him the map.
        EXPECT_EQ(Describe(Bag(0)), "8103x1") << name;
        EXPECT_TRUE(Window.IsShown() && Widget(Dig).IsEnable()) << name;
        // Clears what this end has told, so that the next one is compared with its own text.
        TakeTold();
    }
}

TEST_F(MiningTreasureUITest, WhileHeDigsTheMapBelongsToTheServer)
{
    Begin();
    // A second map in a free slot shows that one dig at a time is the rule for all maps, not for
    // the held one alone.
    Lay(Bag(2), Map);
    ThingContainers& things = ThingContainers::Instance();
    EXPECT_EQ(things.RequestMove(Bag(0), Bag(5)), ThingResult::Locked);
    EXPECT_EQ(things.RequestDestroy(Bag(0)), ThingResult::Locked);
    EXPECT_EQ(Digging.RequestDig(Bag(0)), LostTreasuryMng::Result::Busy);
    EXPECT_EQ(Digging.RequestDig(Bag(2)), LostTreasuryMng::Result::Busy);
    EXPECT_EQ(ListLocked(), " 1/0");

    // Nobody waits for ever, and the same map is held again by the next attempt.
    PlayFor(LongestAnswer + 100);
    // Sent instead of Busy: the wait that ran out has freed both the manager and the map.
    EXPECT_EQ(Digging.RequestDig(Bag(0)), LostTreasuryMng::Result::Sent);
    EXPECT_EQ(ListLocked(), " 1/0");

    // The server takes it before it answers.
    World->Get<PracticeThings>().Change(Bag(0), {});
    PlayUntil([this] { return !Window.IsShown(); });
    AnswerDig(7);
    PlayFor(60);
    EXPECT_EQ(Describe(Bag(2)), "8103x1");
    EXPECT_EQ(ListLocked(), "");
}

TEST_F(MiningTreasureUITest, ALostConnectionLosesNoMap)
{
    Begin();
    Server.HangUp();
    PlayFor(100);
    GetMessageBox().Close();
    ReturnToWorld();
    PlayUntil(HasArrived);
    // The bag is told anew after the return, so the map has to arrive before it can be asked
    // about.
    PlayUntil([] { return Describe(Bag(0)) == "8103x1"; });
    EXPECT_FALSE(MiningTreasureUI::Instance().IsShown());
    // Sent shows that neither the lock nor the wait outlived the connection, which would give Busy
    // here.
    EXPECT_EQ(LostTreasuryMng::Instance().RequestDig(Bag(0)), LostTreasuryMng::Result::Sent);
    TakeKept();
}
