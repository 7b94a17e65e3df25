/*
 * Plays the game against a practice server and checks what the hero does by himself: fighting,
 * picking things up, casting skills and using things by rules. The fixture puts a grown hero among
 * wolves and counts his casts. A test then sets options or rules, starts the fight with Begin, and
 * lets game time pass by PlayFor or until a condition holds. What comes of it is read from the
 * bag, the target, the hero's properties and the messages he was told.
 */
#include "logic/automation/AutoFightLogic.h"
#include "logic/automation/AutoPickLogic.h"
#include "logic/automation/BattleHelpManager.h"
#include "logic/quest/QstManager.h"
#include "logic/skill/SkillMgr.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/map/MapManager.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "session/ChangeLineLogic.h"
#include "tests/EmptyOpenGl.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"

#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t Potion = 8001, Fang = 8011, Bun = 8003, Incense = 8240, Ticket = 8241;
constexpr uint8_t Remedies = 4;  // as things on the ground
constexpr glm::vec2 Den(-32, 3); // of the young wolves

// Joins a screen that is stepped by hand with a game at work, and listens to the skills that are
// cast.
class AutomationTest : public SteppingScreen, public WorkGame, protected ISkillEvent
{
protected:
    AutomationTest()
    {
        Carry({});
        GoTo(Den);
        GrowUp();
        PlayFor(200);
        // Drops what was told while he got here, so that a test sees only its own messages.
        TakeTold();
        // Comes last, so that the counts start at zero with the test.
        SkillMgr::Instance().AddListener(this);
    }
    void OnSkillCast(GameObject& caster, uint16_t skill, std::span<const uint32_t>) override
    {
        // The comparison gives 1 for the hero and 0 for anybody else, so the blows of the wolves
        // are not counted.
        Blows += &caster == &GetHero();
        Casts[skill] += &caster == &GetHero();
    }

    static AutoFightLogic& GetFight() { return AutoFightLogic::Instance(); }
    static BattleHelpManager& GetHelp() { return BattleHelpManager::Instance(); }
    static bool IsFighting() { return GetFight().IsRunning(); }
    void Begin()
    {
        // A change of map ends a fight, so one started before the hero has arrived might not last.
        PlayUntil([] { return !MapManager::Instance().IsChangingMap(); });
        GetFight().Start();
        PlayUntil(IsFighting);
    }
    // With true, things that are locked count too, so a potion on its way to being used is not
    // missed too early.
    static uint32_t Count(uint32_t thing) { return BagManage::Instance().CountThings(thing, true); }
    // Percent is the share of the full amount below which the thing is used, and Interval the
    // pause between two uses.
    static void SetRule(BattleHelpSlot slot, uint32_t thing, uint32_t percent)
    {
        GetHelp().SetShortcut(slot, thing);
        GetHelp().SetUnit(slot, {.IsEnabled = true, .Interval = 3000, .Percent = percent});
    }
    // Server and game each keep the hero's health. Both are changed, so that they agree when he is
    // healed or hurt next.
    void SetHP(uint32_t hp)
    {
        World->Get<PracticeFighters>().Find(GetHero().GetId())->Strength.HP = hp;
        GetHero().Change(ObjectProperty::HP, hp);
    }

    uint32_t Blows = 0;
    std::map<uint16_t, uint32_t> Casts; // by skill
    const EmptyOpenGl Empty;            // nobody looks at the hours that pass
};
}

TEST_F(AutomationTest, ForAnHourHeFightsDrinksAndPicksUp)
{
    constexpr int32_t minute = 60'000;
    constexpr uint32_t potions = 5, leastBlows = 30; // a minute
    Carry({Make(Potion, potions)});
    SetRule(BattleHelpSlot::HP, Potion, 90);
    AutoPickLogic::Instance().SetPickEnabled(true);
    // What lies on the ground of this kind is left there, so that it does not add to the five
    // potions and their number can come down to zero.
    AutoPickLogic::Instance().SetKindExcluded(Remedies, true);
    Begin();
    for (int32_t i = 0; i < 60; ++i)
    {
        // Counted anew each minute, so that a busy start cannot hide a later minute in which he
        // stands idle.
        Blows = 0;
        PlayFor(minute);
        ASSERT_TRUE(IsFighting()) << "in minute " << i;
        EXPECT_GT(Blows, leastBlows) << "in minute " << i;
        // Checked after each minute, since small steps from foe to foe would add up over an hour.
        EXPECT_LE(glm::distance(GetHero().GetGroundPosition(), Den), AutoFightOptions::FarthestRadius);
    }
    EXPECT_EQ(Count(Potion), 0u);
    EXPECT_GT(Count(Fang), 100u);
    // The bag has filled up on the way, and the checks above show that he fought on to the last
    // minute all the same.
    EXPECT_EQ(ThingContainers::Instance().Get(ContainerType::NormalBag).GetFreeSlotCount(), 0);
}

TEST_F(AutomationTest, WhatHasNoRoomIsLeftAndTheRestIsPickedUp)
{
    constexpr uint32_t sword = 20002, token = 101, refused = 9001, taken = 9002;
    const auto slots = size_t(ThingContainers::Instance().Get(ContainerType::NormalBag).GetSlotCount());
    std::vector<ThingRecord> full(slots, Make(sword));
    // One fang leaves room on its stack, so a further fang still goes into the full bag while
    // another sword does not.
    full[0] = Make(Fang);
    // In the first case the bag itself has no room for the sword. In the other two it is empty,
    // and he learns of the lack of room only from the server's answer.
    const struct
    {
        const char* Why;
        std::vector<ThingRecord> Things;
        uint32_t Thing; // that the server refuses
        PickResult Result;
    } cases[] = {
        {"his bag is full", full, sword, PickResult::BagFull},
        {"his quest bag is full", {}, token, PickResult::QuestBagFull},
        {"it needs more than is left", {}, sword, PickResult::BagFull},
    };
    GoTo(MeadowPlaces::Arrival); // without wolves
    Server.SetKnownIds({});      // nor has the server left what lies there
    AutoPickLogic::Instance().SetPickEnabled(true);
    Begin();
    const auto remove = [this](uint32_t drop) { Server.Send(ObjectLeft{drop}); };
    for (const auto& [why, things, thing, result] : cases)
    {
        SCOPED_TRACE(why);
        Carry(things);
        // The handler outlives this pass of the loop, so the hero's id and the result are copied
        // into it. What is declared before the loop may be held by reference.
        Server.On<PickRequest>(
            [&, hero = GetHero().GetId(), result = result](const PickRequest& request)
            {
                // Only the fang leaves the ground. The other thing stays there after its answer,
                // so he has to turn away from it by himself.
                const bool isTaken = request.Drop == taken;
                Server.Send(PickAnswer{.Picker = hero,
                                       .Receiver = hero,
                                       .Result = isTaken ? PickResult::Done : result,
                                       .Thing = Make(Fang)});
                isTaken ? remove(taken) : void();
            });
        DropNotice notice{.CanPick = true, .Things = {}};
        const glm::vec2 place = GetHero().GetGroundPosition();
        // The refused thing lies nearer, at 1 against 2. If he kept trying the nearest one, he
        // would not get to the fang.
        for (const auto& [id, kind, distance] : {std::tuple(refused, thing, 1.0f), {taken, Fang, 2.0f}})
        {
            notice.Things.push_back({.Id = id, .Thing = kind, .Position = {place.x, 0, place.y + distance}});
        }
        Server.Send(notice);
        const auto isThere = [](uint32_t drop) { return GameObjectManager::Instance().FindObject(drop) != nullptr; };
        // The fang has to be seen first, as before the notice arrives it is missing too and the
        // next wait would end at once.
        PlayUntil([&] { return isThere(taken); });
        PlayUntil([&] { return !isThere(taken); });
        EXPECT_TRUE(isThere(refused));
        remove(refused);
        // The next case uses the same two ids, so the old thing has to be gone before it starts.
        PlayUntil([&] { return !isThere(refused); });
    }
}

TEST_F(AutomationTest, EachSkillHasItsPause)
{
    const SkillMgr& skills = SkillMgr::Instance();
    AutoFightOptions options;
    size_t count = 0;
    for (const uint16_t skill : skills.GetClassSkills())
    {
        // Takes skills he has learnt, up to the number of places in the options. The plain attack
        // is left out because it is counted by itself below.
        if (skills.GetSkillLevel(skill) != 0 && !skills.IsClassAttackSkill(skill) && count < options.Skills.size())
        {
            options.Skills[count] = skill;
            options.Intervals[count++] = 15'000;
        }
    }
    // With a single skill, nothing would show that each one keeps a pause of its own.
    ASSERT_GE(count, 2u);
    options.UsesSkills = true;
    GetFight().SetOptions(options);
    Begin();
    // With a pause of 15 seconds, casts can fall at 0, 15, 30 and 45 seconds, which makes four. A
    // fifth would be due after 60. Two are enough, as a skill may have to wait for its turn or for
    // a foe.
    PlayFor(58'000);
    for (size_t i = 0; i < count; ++i)
    {
        EXPECT_GE(Casts[options.Skills[i]], 2u) << options.Skills[i];
        EXPECT_LE(Casts[options.Skills[i]], 4u) << options.Skills[i];
    }
    // Between the skills he goes on with the plain attack instead of waiting for the next pause to
    // end.
    EXPECT_GE(Casts[skills.GetAttackSkillId()], 10u);
}

TEST_F(AutomationTest, WhatElseHeDoesEndsIt)
{
    // The stall below sells what lies in the first slot of the bag, so there has to be something
    // in it.
    Carry({Make(Bun)});
    // Each one is called while he fights, and the fight has to end without a call to Stop.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"another map", [this] { World->MovePlayer(1, MeadowPlaces::Arrival); }},
        {"the way of a quest", [] { QstManager::Instance().GoToQuestPlace(1, QuestSpot::Giver); }},
        {"another line", [] { ChangeLineLogic::Instance().RequestChangeLine(2); }},
        {"a stall",
         []
         {
             OwnStall& stall = StallManager::Instance().GetOwn();
             stall.Hold(true);
             stall.Put(Bag(0), 0, {1, 5});
             stall.Open(u"Buns");
         }},
        {"a lost connection", [this] { Server.HangUp(); }},
        {"death", [this] { World->Get<PracticeFighters>().Hurt(GetHero().GetId(), UINT32_MAX); }},
    };
    for (const auto& [name, end] : ends)
    {
        SCOPED_TRACE(name);
        // The pass before may have left him dead, without a connection or on another map, so each
        // one begins at the same place and grown up again.
        GoTo(MeadowPlaces::Arrival);
        GrowUp();
        Begin();
        end();
        PlayUntil([] { return !IsFighting(); });
        GetMessageBox().Close();
        ReturnToWorld();
        // Asked again after the return, as the fight must not take itself up once he is back in
        // the world.
        EXPECT_FALSE(IsFighting());
    }
}

// It stands where no way leads, or runs as fast as he does.
TEST_F(AutomationTest, WhatHeDoesNotGetAtIsLeftForAWhile)
{
    // Counted up before each use, so the two foes are 9101 and 9102 and the second is not taken
    // for the first.
    uint32_t stray = 9100;
    const std::vector<glm::vec2> ways[] = {{{-58, Den.y}}, {{-20, 0}, {20, -5}, {25, 20}, {-10, 25}}};
    for (const std::vector<glm::vec2>& way : ways)
    {
        SCOPED_TRACE(++stray);
        std::vector<std::unique_ptr<PracticeFigure>> figures;
        figures.push_back(std::make_unique<PracticeMonster>(stray, PracticeMonster::Kind{1, 2, 60}, way[0]));
        // A single point is only where the foe stands. It gets a way to run along when there are
        // at least two.
        figures[0]->Way = way.size() > 1 ? way : std::vector<glm::vec2>();
        World->Get<PracticeNeighbours>().Add(std::move(figures));
        PlayUntil([&] { return GameObjectManager::Instance().FindObject(stray); });
        // Chosen by hand, so that the fight begins with this foe and not with a wolf that is
        // nearer.
        TargetGameObjectManager::Instance().SelectTarget(GameObjectManager::Instance().FindObject(stray));
        Begin();
        // A target that is gone counts as given up, as does a different one.
        const auto hasGivenUp = [&]
        {
            const GameObject* target = TargetGameObjectManager::Instance().GetTargetObject();
            return !target || target->GetId() != stray;
        };
        PlayUntil(hasGivenUp); // he goes there first
        // Read after he has given up. If it changes later, he has turned to other foes instead of
        // standing idle.
        const uint32_t exp = GetHero().GetExp();
        PlayFor(40'000);
        EXPECT_NE(GetHero().GetExp(), exp);
        // Begin waits until he is fighting. Without the stop, the old fight would satisfy it at
        // once in the next pass.
        GetFight().Stop();
    }
}

// Each foe would lead him to the next one, farther and farther away.
TEST_F(AutomationTest, HeStaysWhereHeHasBegun)
{
    constexpr uint32_t near = 9200, far = 9201;
    const glm::vec2 start = MeadowPlaces::Arrival;
    // A foe that has left the game counts as dead, as does one that is still there without health.
    const auto isAlive = [](uint32_t stray)
    {
        const GameObject* object = GameObjectManager::Instance().FindObject(stray);
        return object && object->GetHP() != 0;
    };
    GoTo(start);
    std::vector<std::unique_ptr<PracticeFigure>> figures;
    // Seen from the start, only the nearer one is within the radius of 6. Once he stands by it at
    // 5.5, the other is just 2 away, and a radius measured from himself would take it in.
    for (const auto& [stray, distance] : {std::pair(near, 5.5f), {far, 7.5f}})
    {
        figures.push_back(
            std::make_unique<PracticeMonster>(stray, PracticeMonster::Kind{1, 2, 60}, start + glm::vec2(distance, 0)));
    }
    World->Get<PracticeNeighbours>().Add(std::move(figures));
    PlayUntil([&] { return isAlive(near) && isAlive(far); });
    AutoFightOptions options;
    options.Radius = 6;
    GetFight().SetOptions(options);
    Begin();
    PlayUntil([&] { return !isAlive(near); });
    // Wants him back at the start, within a distance of 1, before the wait that gives him time to
    // go for the farther foe.
    PlayUntil([&] { return glm::distance(GetHero().GetGroundPosition(), start) <= 1; });
    PlayFor(5000);
    EXPECT_TRUE(isAlive(far));
}

TEST_F(AutomationTest, HeStartsWhenHeMayAndHasEnergy)
{
    // Too low a level to fight by himself. Start has to answer with a message, and GrowUp then
    // lifts him again.
    GetHero().SetRole({.Name = GetHero().GetName(), .Level = 10, .Look = GetHero().GetLook()});
    GetFight().Start();
    ExpectTold("AF_LevelDown");
    GrowUp();

    AutoFightOptions options = GetFight().GetOptions();
    options.UsesEnergyItem = true;
    // At a threshold of 100, the loss of a single point is enough to use the item.
    options.EnergyThreshold = 100;
    GetFight().SetOptions(options);
    // Potions are in the game, but they give no energy, so the choice is turned down with a
    // message.
    GetFight().SetItem(Potion);
    ExpectTold("AF_MustBeEnergyItem");
    GetFight().SetItem(Incense);
    Carry({Make(Incense)});
    Begin();
    // Seeing 99 first proves that the gauge has fallen. The 100 with no incense left then comes
    // from the item and is not the value he started with.
    PlayUntil([] { return GetHero().Get(ObjectProperty::Gauge) == 99; });
    PlayUntil([] { return GetHero().Get(ObjectProperty::Gauge) == 100 && Count(Incense) == 0; });
}

TEST_F(AutomationTest, EachRuleUsesItsThingBelowItsShare)
{
    Carry({Make(Potion, 5), Make(Ticket)});
    // A ticket does not heal, so it is turned down for a slot that is there for health.
    SetRule(BattleHelpSlot::HP, Ticket, 50);
    ExpectTold("BattleHelp_MustHeal");
    const uint32_t half = GetHero().GetMaxHP() / 2;
    // Sets his health, gives the rule half a second to act and counts what is left. The long wait
    // then goes well beyond the rule's interval of 3000, and full health keeps the rule quiet
    // until the next call.
    const auto expectLeft = [this](uint32_t hp, uint32_t potions)
    {
        SetHP(hp);
        PlayFor(500);
        EXPECT_EQ(Count(Potion), potions) << "with " << hp;
        PlayFor(20'000); // until the next one
        SetHP(GetHero().GetMaxHP());
    };
    SetRule(BattleHelpSlot::HP, Potion, 50);
    // The share itself is not below the share: of 1000, he drinks at 499 but not at 500.
    expectLeft(half, 5);
    expectLeft(half - 1, 4);
    GetHelp().ClearShortcut(BattleHelpSlot::HP);
    SetRule(BattleHelpSlot::MoreHP, Potion, 50);
    // The same rule in this slot does nothing until the service is active, so the four potions
    // stay.
    expectLeft(half - 1, 4);
    GetHelp().RequestService();
    PlayUntil([] { return GetHelp().IsServiceActive(); });
    // The service has cost the only ticket. A second request therefore ends in a message.
    EXPECT_EQ(Count(Ticket), 0u);
    expectLeft(half - 1, 3);
    GetHelp().RequestService();
    ExpectTold("BattleHelp_NoTicket");

    // Kept from before the return, to compare with what the game has afterwards.
    const BattleHelpUnit rule = GetHelp().GetUnit(BattleHelpSlot::MoreHP);
    AutoFightOptions options = GetFight().GetOptions();
    options.Radius = 12;
    options.ReturnsToAnchor = false;
    options.Intervals[2] = 700;
    GetFight().SetOptions(options);
    // Leaves time for the changed options to reach the server before he leaves the world.
    PlayFor(100);
    ReturnToWorld();
    PlayUntil([] { return HasArrived() && GetHelp().IsServiceActive(); });
    EXPECT_EQ(GetHelp().GetUnit(BattleHelpSlot::MoreHP), rule);
    EXPECT_EQ(GetFight().GetOptions(), options);
}
