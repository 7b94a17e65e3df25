/*
 * Plays the windows in which souls are set into an artifact, taken out and raised. The first test
 * tells the client of made-up holes and expects each wrong request to end in a message. The second
 * leads one soul through the practice server, from setting to removal, so each of its steps starts
 * from the bag, purse and holes that the step before has left. The last two look at the skill
 * window and at the companion of a player who leaves.
 */
#include "logic/artifact/ArtifactObjectManager.h"
#include "practice/server/People.h"
#include "Show/object/HVObject.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/artifact/ArtifactMainUI.h"
#include "UILogic/skill/SkillViewUI.h"

namespace
{
constexpr uint32_t FoxSoul = 8220, QuietSoul = 8221, Thread = 8222, Shears = 8223, StarStone = 8224, Potion = 8001;
constexpr uint16_t FoxSkill = 2101;
constexpr int32_t SetIt = 1000440, TakeIt = 1000540, RaiseIt = 1000640;

class ArtifactWorkWindowsTest : public WorkGame
{
protected:
    ArtifactWorkWindowsTest() { GoTo(MeadowPlaces::Trainer - glm::vec2(2, 3)); }

    // Null while he has no companion, which the tests use as the sign that the soul is out.
    static Artifact* FindSoul() { return ArtifactObjectManager::Instance().FindCompanion(GetHero().GetId()); }
    static uint8_t GetSkill() { return SkillMgr::Instance().GetSkillLevel(FoxSkill); }
    // Hides the inherited function of the same name, which therefore has to be named with its
    // class.
    void Choose(int32_t window) { ServiceGame::Choose(Trainer, uint32_t(window), Souls); }

    // As the server tells of them: the first ones are open.
    struct Holes
    {
        // 0 stands for an empty hole.
        uint32_t First = 0, Second = 0;
        uint16_t Level = 1;
    };
    // Goes straight to the client, so the server's own holes stay as they were. Holes after the
    // second are not opened here, which is why the cases below use hole 2 as a closed one.
    static void Show(const Holes& holes)
    {
        ArtifactNotice notice;
        notice.Holes[0] = {.IsOpen = true, .Level = holes.Level, .Soul = holes.First};
        notice.Holes[1] = {.IsOpen = true, .Level = holes.Level, .Soul = holes.Second};
        TellGame(notice);
    }

    ArtifactManager& Souls = ArtifactManager::Instance();
};
}

// Each case lacks one thing that the request needs.
TEST_F(ArtifactWorkWindowsTest, HeReadsWhyAndKeepsHisThings)
{
    using enum ArtifactManager::Slot;
    constexpr int32_t set = ArtifactManager::Inlaying, take = ArtifactManager::Removing,
                      raise = ArtifactManager::Raising;
    // Ample, so that a case with this sum is refused for something other than money.
    constexpr uint32_t enough = 10'000;
    // Where money is the reason, the sum is just too small: setting the fox soul costs 100, as the
    // next test shows with 1000 going down to 900, so 99 is refused here.
    const struct
    {
        int32_t Window;
        size_t Hole;
        Holes There;
        PutThings Things;
        uint32_t Money;
        const char* Told;
    } cases[] = {
        {set, 2, {}, {{Make(FoxSoul), Soul}}, enough, "AS_Cue1"},
        {set, 0, {FoxSoul}, {{Make(FoxSoul), Soul}}, enough, "AS_Cue100"},
        {set, 0, {}, {}, enough, "AS_Cue107"},
        {set, 0, {}, {{Make(QuietSoul), Soul}}, enough, "AS_Cue108"},
        {set, 1, {FoxSoul}, {{Make(FoxSoul), Soul}}, enough, "AS_Cue108"},
        {set, 1, {}, {{Make(QuietSoul), Soul}}, enough, "AS_Cue104"},
        {set, 0, {}, {{Make(FoxSoul), Soul}}, 99, "AS_Cue109"},
        {take, 2, {}, {}, enough, "AS_Cue1"},
        {take, 0, {}, {}, enough, "AS_Cue2"},
        {take, 0, {FoxSoul}, {{Make(Shears), RemovalAid}}, 49, "AS_Cue203"},
        {raise, 2, {}, {}, enough, "AS_Cue1"},
        {raise, 0, {0, 0, 50}, {}, enough, "AS_Cue3"},
        {raise, 0, {0, 0, 3}, {{Make(StarStone), Stone}}, enough, "AS_Cue300"}, // from level 12 on
        {raise, 0, {}, {{Make(StarStone), Stone}}, 199, "AS_Cue301"},
        {raise, 0, {}, {}, enough, "AS_Cue305"},
    };
    for (const auto& [window, hole, there, things, money, told] : cases)
    {
        SCOPED_TRACE(Format("%d of hole %u: ", window, uint32_t(hole)) + told);
        Show(there);
        Souls.Open(window, Trainer);
        CarryAndPut(Souls, things);
        SetMoney(money);
        // Asks the manager itself, without a button, so that holes and states can be tried which
        // the window might not offer.
        Souls.Request(window, hole);
        EXPECT_EQ(TakeTold(), GetMessageText(told));
        // A refused request must not wait for an answer, since nothing was sent that could bring
        // one.
        EXPECT_FALSE(Souls.IsWaiting());
        // Closing has to unlock what was put in. Otherwise things would stay locked in the bag and
        // spoil the next case.
        Souls.Close();
        EXPECT_EQ(ListLocked(), "");
    }
}

TEST_F(ArtifactWorkWindowsTest, ASoulComesHelpsAndLeaves)
{
    // The numbers given to Fill follow this order: 0 is the soul, 1 the thread, 2 the star stone
    // and 3 the potion.
    Carry({Make(FoxSoul), Make(Thread), Make(StarStone), Make(Potion)});
    SetMoney(1'000);
    Choose(ArtifactManager::Inlaying);
    Fill({0, 1});
    Press(SetIt, "AS_Cue105");
    PlayUntil([] { return FindSoul() && GetSkill() == 1; });
    PlayUntil([this] { return Souls.GetGains()[0] == 30; }); // half of its value
    EXPECT_EQ(GetMoney(), 900u);
    EXPECT_FALSE(FindThing(Bag(0)) || FindThing(Bag(1)));

    Choose(ArtifactManager::Raising);
    // A potion is no use for raising, so the refusal comes when it is put in, before a button is
    // pressed.
    Fill({3});
    EXPECT_EQ(TakeTold(), GetMessageText("AS_Cue304"));
    Fill({2});
    Press(RaiseIt, "AS_Cue302");
    PlayUntil([] { return GetSkill() == 2; });
    // Looks after the new level has arrived, so that a raise which set the soul down on the ground
    // would be noticed.
    PlayFor(100);
    EXPECT_GT(FindSoul()->GetModel()->GetDesc().HeightOffset, 0.5f) << "it stays in the air";
    Souls.Close();

    // It is seen to help him, and follows him to another place.
    PlayFor(2'000);
    SkillMgr::Instance().UseSkill(FoxSkill, {});
    // Waits for the blow first. Waiting for Idle alone could end before the soul has begun.
    PlayUntil([] { return FindSoul()->GetAction() == ObjectAction::Attack; });
    PlayUntil([] { return FindSoul()->GetAction() == ObjectAction::Idle; });
    GoTo(MeadowPlaces::Pier);
    // The soul may be missing for a while during the change of place, so it is looked for anew
    // each time and tested for null before its distance is taken.
    PlayUntil([] { return FindSoul() && GetGroundDistance(*FindSoul(), GetHero()) < 2; });
    GoTo(MeadowPlaces::Trainer - glm::vec2(2, 3));

    Choose(ArtifactManager::Removing);
    PlayFor(500);
    // Without shears the click leads to a question, and Escape must leave nothing pending. With
    // shears, the soul comes back to the bag and the shears are used up.
    Click(Widget(TakeIt));
    ASSERT_TRUE(IsAsked()) << "it would be lost";
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(IsAsked() || Souls.IsWaiting());
    Carry({Make(Shears)});
    Fill({0});
    Press(TakeIt, "AS_Cue202");
    PlayUntil([] { return !FindSoul() && GetSkill() == 0; });
    EXPECT_EQ(BagManage::Instance().CountThings(FoxSoul), 1u);
    EXPECT_EQ(BagManage::Instance().CountThings(Shears), 0u);
}

TEST_F(ArtifactWorkWindowsTest, TheSkillWindowHasARowForEachHole)
{
    constexpr int32_t firstName = 120051, firstLevel = 120061;
    SkillViewUI::Instance().ShowSouls();
    // The texts are joined by spaces, and an empty hole has no level: "Heart", nothing and "Root"
    // give two spaces in a row.
    EXPECT_EQ(ReadAll({firstName, firstLevel, firstName + 6}), u"Heart  Root");
    // The window stays open, so its rows must follow the notice by themselves.
    Show({.First = FoxSoul, .Level = 4});
    EXPECT_EQ(ReadAll({firstName, firstLevel, firstName + 1}), u"Fox's guard Level 4 Left hand");
    Show({});
    EXPECT_EQ(ReadAll({firstName, firstLevel}), u"Heart ");
}

TEST_F(ArtifactWorkWindowsTest, SoulsOfOthersLeaveWithThem)
{
    const auto find = [] { return ArtifactObjectManager::Instance().FindCompanion(MeadowPeople::Lin); };
    PlayUntil(find);
    // Kept as a number, because the object is gone by the time it is looked for.
    const uint32_t soul = find()->GetId();
    GameObjectManager::Instance().RemoveObject(MeadowPeople::Lin);
    // No frame is played in between, so the companion must go within the same call as its owner.
    EXPECT_FALSE(GameObjectManager::Instance().FindObject(soul));
    TellGame(CompanionNotice{MeadowPeople::Lin, FoxSoul, 1}); // for somebody who has left
    EXPECT_FALSE(find());
}
