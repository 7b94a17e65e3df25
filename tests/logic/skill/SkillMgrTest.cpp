/*
 * Checks the hero's skills against a server that records what it is asked: whether a skill may be
 * used and on whom, how long it cools down, how the plain attack repeats itself, and what can be
 * learned. The fixture writes small tables, sets up the managers and brings in two wolves. The
 * tests then play the server's part through the Tell methods, move the clock with PlayFor, which
 * the pause between two skills needs, and look at results, messages and the requests that TakeSent
 * hands out.
 */
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/skill/SkillMgr.h"
#include "logic/skill/SkillSpecialSkill.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/map/MapManager.h"
#include "platform/Text.h"
#include "tests/logic/AskedServer.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/TellGame.h"

#include <functional>
#include <numbers>

namespace
{
constexpr uint16_t Blow = 1, Bolt = 11, Cure = 12, Storm = 13, Anything = 14, Worn = 15, Nova = 16;

// A hero of level 5 in the middle of the map, a wolf who is near, and one who is not.
class SkillMgrTest : public ObjectsTest, protected IPlayerNotices
{
protected:
    static constexpr uint32_t FarWolf = 5, PeacefulMap = 7;
    static constexpr uint16_t Mist = 5;

    SkillMgrTest()
    {
        const std::string settings = ClientConfig::Instance().GetSysSettingsPath();
        // Bolt, 11, carries the most conditions: it needs level 5 to be used but 4 to be learned,
        // costs 5 MP and 5 SP, shares two cool-downs and wants Cure, 12, first. Skill 20 has two
        // ranges of levels with numbers of their own.
        Folder.Write(settings + "Skill/Skill.xml", R"(<Skills>
            <Skill ID="1" Target="2" Distance="3" CDTime="2" LowerLevel="1" UpperLevel="1"/>
            <Skill ID="11" Target="2" Distance="10" CDTime="2" PublicCDType="1" HomogeneousCDType="2" MP="5" SP="5"
                   UseLevel="5" LowerLevel="1" UpperLevel="3" UpgradeExp="100" ExpIncrease="50" MaxLevels="2"
                   PrefixRank="4" PrefixID="12" Class="1" Race="2" SexBind="1" UpgradeSilver="12345" UpgradeRes="8001"/>
            <Skill ID="12" Target="5" Distance="10" LowerLevel="1" UpperLevel="9" Style="1"/>
            <Skill ID="13" Target="32" Range="3" Distance="10" LowerLevel="1" UpperLevel="1"/>
            <Skill ID="14" Target="32" Distance="10" LowerLevel="1" UpperLevel="1"/>
            <Skill ID="15" Target="1" EquipFlag="1" LowerLevel="1" UpperLevel="1"/>
            <Skill ID="16" Target="1" Range="3" LowerLevel="1" UpperLevel="1"/>
            <Skill ID="17" Target="1" LowerLevel="1" UpperLevel="1" MaxLevels="1" PrefixRank="20" Class="1" Race="2" SexBind="1"/>
            <Skill ID="20" MP="10" MPIncrease="2" Power1="0.25" ManifestID="1,2,3,4,5,6,7,8,9,10,11">
                <A LowerLevel="0" UpperLevel="5" Power2="100,7" Increase2="5,1"/>
                <B LowerLevel="6" UpperLevel="10" MP="50" Increase1="0.04" Power3="3" Increase3="4"/>
            </Skill>
            <Class1><Attack ID="1"/><Skill ID="17"/></Class1><Class2><Attack ID="2"/></Class2></Skills>)");
        Folder.Write(settings + "Skill/SpecialSkill.xml", R"(<Skills>
            <Skill ID="5001" ClientScript="Leap" SharedCD="11"/><Skill ID="5002" CanBeDrag="0"/></Skills>)");
        Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "Text/SkillDescription.xml", R"(<Skills>
            <Skill ID="20" Name="Gale" Description="{%Power1} {%Power2} {%Power3}"><A Level="3" Description="Three"/>
            </Skill></Skills>)");
        // Of the two rows with the number 1 the first holds, so this shared cool-down lasts 4 s.
        Folder.Write(settings + "CDConfiguration.xml",
                     "<CD><CD ID='1' Time='4000'/><CD ID='1' Time='9'/><CD ID='2' Time='1000'/></CD>");
        Folder.Write(settings + "Status.xml", R"(<StatusConfig><Statuses>
            <Status ID="5"><OverlapEffect StatusKind="32"/></Status></Statuses></StatusConfig>)");
        Folder.Write(settings + "PKSysCfg.xml", "<PKSys><PK PK='0' MapID='7'/></PKSys>");
        std::string texts = "<Texts>";
        // A text carries its own code, so a test can tell from the message which result was told.
        // The doubled percent sign leaves {%level} for the game to fill in.
        for (int code = 0; code < 256; ++code)
        {
            texts +=
                Format("<Text name='Skill_%d' string='Skill_%d'/><Text name='Learn_%d' string='Learn_%d{%%level}'/>",
                       code, code, code, code);
        }
        Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "Text/Message.xml", texts + "</Texts>");
        MessageTextManager::Instance().LoadAll(ClientConfig::Instance().GetLocalizationPath());
        SetPlayerNotices(this);
        CoolDowns.SetUp();
        Hero.SetRole({.Name = u"Hero", .Level = 5, .Look = {.Sex = 1, .Race = 2, .Job = 1}});
        Skills.SetUp();
        Rules.SetUp();
        SetNumbers({.HP = 50, .MP = 50, .SP = 50});
        BringMonster(Wolf);
        BringMonster(FarWolf);
        // 2 is within the reach of Blow, which is 3; 20 is beyond the 10 of the others.
        GetObject(Wolf).SetPosition({0, 0, 2});
        GetObject(FarWolf).SetPosition({0, 0, 20});
        // Blow and Worn are left out of what the server tells, and yet a later test can use them.
        TellSkills({{Bolt, 1}, {Cure, 1}, {Storm, 1}, {Anything, 1}, {Nova, 1}});
    }
    ~SkillMgrTest()
    {
        // Notices would otherwise go on to a fixture that is gone.
        SetPlayerNotices(nullptr);
        SkillMgr::Destroy();
        CDConfiguration::Destroy();
    }

    struct Numbers
    {
        uint32_t HP, MP, SP;
    };
    // Fields that are left out are 0: SetNumbers({}) takes the hero's life, MP and SP. The upper
    // limits are 100 in any case.
    void SetNumbers(const Numbers& numbers)
    {
        using enum ObjectProperty;
        for (ObjectProperty most : {MaxHP, MaxMP, MaxSP})
        {
            Hero.Set(most, 100);
        }
        Hero.Set(HP, numbers.HP);
        Hero.Set(MP, numbers.MP);
        Hero.Set(SP, numbers.SP);
    }
    GameObject& GetObject(uint32_t id) { return *Objects.FindObject(id); }

    // A whole list takes away what it does not name; an update leaves the rest as it is.
    static void TellSkills(std::vector<KnownSkill> all, uint32_t player = Self) { TellGame(SkillList{player, all}); }
    static void TellSome(std::vector<KnownSkill> some, uint32_t player = Self) { TellGame(SkillUpdate{player, some}); }

    // Somebody begins to use a skill on the wolf.
    static void TellCast(uint16_t skill, uint32_t caster = Self)
    {
        TellGame(SkillStart{.Caster = caster, .Target = Wolf, .Skill = skill});
    }
    // It has met him.
    static void TellEffect(uint16_t skill, uint32_t caster = Self)
    {
        TellGame(SkillCast{.Caster = caster, .Targets = {Wolf}, .Skill = skill, .Level = 1});
    }

    // What the server was asked for since the last time: 21000 with its skill, and others.
    std::vector<std::vector<std::byte>> TakeSent() { return Server.TakeSent(); }
    size_t CountSent() { return TakeSent().size(); }

    // Steps of 20 ms.
    void PlayFor(uint32_t milliseconds)
    {
        for (uint32_t time = 0; time < milliseconds; time += 20)
        {
            // The clock goes first, so that the objects and then the skills see the new time in
            // the same step.
            Clock::Advance(20);
            Objects.Step();
            Skills.Step();
        }
    }

    void ShowMessage(const std::u16string& text, uint8_t, uint8_t, uint32_t) override { Told += WideToUtf8(text); }

    AskedServer Server;
    CDConfiguration& CoolDowns = CDConfiguration::BeginAnew();
    TargetGameObjectManager& Targets = TargetGameObjectManager::BeginAnew();
    PKSysLogic& Rules = PKSysLogic::BeginAnew();
    SkillMgr& Skills = SkillMgr::BeginAnew();
    Player& Hero = Objects.GetMainPlayer();
    std::string Told;
};
}

// Everything speaks against the skill at first, and one thing after the other is mended.
TEST_F(SkillMgrTest, OfAllThatSpeaksAgainstItThePlayerHearsTheFirst)
{
    using enum SkillUse;
    const BehaviorMutexKey follow, trade;
    BehaviorMutexList& ofSkill = Skills.GetSkillBlockList(Bolt);
    BehaviorMutexList& ofAll = BehaviorMutexRegistry::Instance().GetList(GuardedAction::UseSkill);
    // One list holds back this skill alone, the other the use of skills as such. Both give the
    // same result, so Blocked is expected twice.
    ofSkill.Add(follow);
    ofAll.Add(trade);
    MapManager::Instance().LeaveMap(PeacefulMap);
    TellSkills({});
    Hero.Set(ObjectProperty::Level, 4);
    SetNumbers({});
    GetObject(FarWolf).Set(ObjectProperty::HP, 0);
    Hero.GetStatusManager().AddStatus({Mist, 1, -1});
    BringPlayer(Lin);
    Targets.SelectTarget(&GetObject(Lin));
    // The two shared cool-downs of Bolt and its own, which is 10,000 plus its number 11. 100 s
    // outlast the 18 steps of 400 ms.
    for (uint32_t coolDown : {1, 2, 10'011})
    {
        CoolDowns.Start(coolDown, 100'000);
    }

    // A step mends only the reason that was just given, so the list fixes the order of the checks.
    // Level, MP and SP are raised to exactly 5, what the skill asks for: the limit itself is
    // enough. The second Dead is the target's.
    const struct
    {
        SkillUse Expected;
        std::function<void()> Mend;
    } steps[] = {
        {Blocked, [&] { ofSkill.Remove(follow); }},
        {Blocked, [&] { ofAll.Remove(trade); }},
        {Vetoed,
         [&]
         {
             MapManager::Instance().LeaveMap(PeacefulMap + 1);
             Hero.GetIntonate().Start(0, 200);
         }},
        {Unknown,
         [&] {
             TellSome({{Bolt, 4}});
         }},
        {Unknown,
         [&] {
             TellSome({{Bolt, 2}});
         }}, // there is no fourth level
        {LevelTooLow, [&] { Hero.Set(ObjectProperty::Level, 5); }},
        {WrongTarget, [&] { Targets.SelectTarget(&GetObject(FarWolf)); }},
        {Dead, [&] { Hero.Set(ObjectProperty::HP, 1); }},
        {Dead, [&] { GetObject(FarWolf).Set(ObjectProperty::HP, 1); }},
        {NotEnoughMP, [&] { Hero.Set(ObjectProperty::MP, 5); }},
        {NotEnoughSP, [&] { Hero.Set(ObjectProperty::SP, 5); }},
        {Chants, [&] { Hero.GetIntonate().Finish(); }},
        {CannotUseSkills, [&] { Hero.GetStatusManager().RemoveStatus(Mist); }},
        {CoolsDown, [&] { CoolDowns.Start(1, 0); }},
        {CoolsDown, [&] { CoolDowns.Start(2, 0); }},
        {CoolsDown, [&] { CoolDowns.Start(10'011, 0); }},
        {TooFar,
         [&] {
             // 6 and 8 make a distance of exactly 10, as far as the skill reaches.
             GetObject(FarWolf).SetPosition({6, 50, 8});
         }}, // heights do not count
        {Sent, [] {}},
    };
    for (const auto& [expected, mend] : steps)
    {
        Told.clear();
        EXPECT_EQ(Skills.UseSkill(Bolt, {}), expected) << &expected - &steps[0].Expected;
        EXPECT_EQ(Told, "");
        EXPECT_EQ(CountSent(), size_t(expected == Sent));
        // Without the pause the second use would come too soon after one that was sent. It asks
        // for a message, which the first must not give.
        PlayFor(200);
        Skills.UseSkill(Bolt, {.IsTold = true});
        EXPECT_EQ(Told, expected == Sent ? "" : Format("Skill_%u", uint8_t(expected)));
        PlayFor(200);
        // Drops the request of the second use, so that the next step counts from none.
        TakeSent();
        mend();
    }
}

TEST_F(SkillMgrTest, ACastTurnsItsCasterAndStartsCoolDowns)
{
    BringPlayer(Lin);
    GetObject(Wolf).SetPosition({2, 0, 0});
    for (uint32_t caster : {Lin, Self})
    {
        TellCast(Bolt, caster);
        EXPECT_FLOAT_EQ(GetObject(caster).GetDirection(), std::numbers::pi_v<float> / 2);
        // 1 for the hero and 0 for Lin, whose cast starts no cool-down here.
        EXPECT_EQ(Skills.GetSkillCDFraction(Bolt, 1), float(caster == Self));
        PlayFor(1000);
        TellEffect(Bolt, caster);
    }
    // The shared one of 4 s began with the cast and its own of 2 s with the effect a second later;
    // the larger fraction counts. Now that is 2 of 2 s against 3 of 4.
    EXPECT_EQ(Skills.GetSkillCDFraction(Bolt, 1), 1); // its own, of 2 s
    PlayFor(1000);
    EXPECT_EQ(Skills.GetSkillCDFraction(Bolt, 1), 0.5f);
    PlayFor(1000);
    EXPECT_EQ(Skills.GetSkillCDFraction(Bolt, 1), 0.25f); // the shared one, of 4 s
    PlayFor(1000);
    EXPECT_EQ(Skills.GetSkillCDFraction(Bolt, 1), 0);
}

TEST_F(SkillMgrTest, EachLevelHasItsNumbers)
{
    constexpr uint16_t gale = 20;
    // Level 0 is refused although the first range begins there, and 11 is past the last.
    EXPECT_FALSE(Skills.GetSkillConfig(gale, 0));
    EXPECT_FALSE(Skills.GetSkillConfig(gale, 11));
    // Numbers grow from the start of their range: at level 5 that is 10 + 2 * 5 = 20. Level 7 is
    // in the second range, which begins at 6 with 50 MP, so it is 50 + 2 * 1 = 52.
    EXPECT_EQ(Skills.GetSkillConfig(gale, 5)->MP, 20);
    EXPECT_EQ(Skills.GetSkillConfig(gale, 5)->Power2[1], 12);
    EXPECT_EQ(Skills.GetSkillConfig(gale, 7)->MP, 52);
    // Eleven are listed, but ten are kept.
    EXPECT_EQ(Skills.GetSkillConfig(gale, 7)->ManifestIds.back(), 10u);
    // 0.25 + 0.04 is shown as 29%, Power2 belongs to the first range only, and Power3 is 3 + 4 =
    // 7. At level 2 Power2 is 100 + 5 * 2 = 110.
    EXPECT_EQ(WideToUtf8(Skills.FormatSkillDescription(gale, 7)), "29% 0 7");
    EXPECT_EQ(WideToUtf8(Skills.FormatSkillDescription(gale, 2)), "25% 110 0");
    EXPECT_EQ(WideToUtf8(Skills.FormatSkillDescription(gale, 3)), "Three");
    EXPECT_EQ(WideToUtf8(Skills.FormatSkillDescription(99, 1)), "NULL");
}

// From level 10 on. A script performs them.
TEST_F(SkillMgrTest, SpecialSkillsComeWithALevel)
{
    GameObjectPropertyManager& numbers = GameObjectPropertyManager::Instance();
    SkillSpecialSkill::BeginAnew().SetUp();
    LuaSystem::Instance().DoString("function Leap(skill) SpecialSkill.doSpecialSkill(skill) end");
    Hero.Change(ObjectProperty::Level, 9);
    EXPECT_TRUE(Skills.GetSpecialSkillIds().empty());
    // Called straight from a script, the skill must be refused below level 10 too.
    LuaSystem::Instance().Call("SpecialSkill.doSpecialSkill", uint16_t(5001));
    EXPECT_EQ(CountSent(), 0u);
    Hero.Set(ObjectProperty::Level, 10);
    numbers.Notify(Self, ObjectProperty::HP); // he enters the world with that level
    EXPECT_EQ(Skills.GetSpecialSkillIds(), (std::set<uint16_t>{5000, 5001, 5002, 5003, 5004}));

    EXPECT_EQ(Skills.UseSkill(5001, {}), SkillUse::Sent);
    const auto sent = TakeSent();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0], WriteRecord(SpecialSkillRequest{5001}));
    EXPECT_EQ(Skills.UseSkill(5002, {}), SkillUse::Unknown);
    // 5001 shares the cool-down of skill 11, which this starts.
    TellEffect(Bolt);
    EXPECT_EQ(Skills.UseSkill(5001, {}), SkillUse::CoolsDown);
    EXPECT_EQ(CountSent(), 0u);
}

TEST_F(SkillMgrTest, NewSkillsOfHisCallingComeWithTheirLevel)
{
    SkillSpecialSkill::BeginAnew().SetUp();
    // Skill 17 asks for level 20, so nothing is sent at 19. At 21 it is still not learned, but the
    // last request is too recent.
    for (const auto& [level, requests] : {std::pair(19u, 0u), {20u, 1u}, {21u, 0u}}) // soon after the one before
    {
        Hero.Change(ObjectProperty::Level, level);
        EXPECT_EQ(CountSent(), requests) << level;
    }
    TellSome({{17, 1}});
    // Long enough that the pause after a request cannot be the reason for the silence; he has the
    // one level there is.
    PlayFor(10'000);
    Hero.Change(ObjectProperty::Level, 22);
    EXPECT_EQ(CountSent(), 0u);
}

// What a skill meets, and where, when nobody or somebody else is selected.
TEST_F(SkillMgrTest, EachSkillFindsItsTarget)
{
    using enum SkillUse;
    const uint32_t nobody = UINT32_MAX;
    Hero.SetPosition({1, 0, 1});
    BringNPC(Han);
    BringPlayer(Lin);
    GetObject(Lin).SetPosition({0, 0, 4});
    const glm::vec2 self{1, 1}, wolf{0, 2}, lin{0, 4}, place{3, 3};
    // A target in the aim goes before the selected one. Cure falls back on the hero when the wolf
    // or nobody is selected. Storm names nobody and only has a place: that of the selected target,
    // else the one in the aim, or with IsAtTarget his own.
    const struct
    {
        uint16_t Skill;
        uint32_t Selected; // 0 for nobody
        SkillAim Aim;
        SkillUse Expected;
        uint32_t Target = 0;
        glm::vec2 Place{};
    } cases[] = {
        {Blow, Wolf, {}, Sent, Wolf, wolf},
        {Blow, Lin, {.Target = &GetObject(Wolf)}, Sent, Wolf, wolf},
        {Blow, 0, {}, WrongTarget},
        {Blow, Han, {}, WrongTarget},
        {Blow, Lin, {}, WrongTarget}, // in peace
        {Cure, 0, {}, Sent, Self, self},
        {Cure, Wolf, {}, Sent, Self, self},
        {Cure, Lin, {}, Sent, Lin, lin},
        {Anything, 0, {}, NeedsTarget},
        {Anything, Lin, {}, Sent, Lin, lin},
        {Storm, 0, {.Place = place}, Sent, nobody, place},
        {Storm, 0, {.Place = place, .IsAtTarget = true}, Sent, nobody, self},
        {Storm, Wolf, {.Place = place}, Sent, nobody, wolf},
        {Storm, FarWolf, {}, TooFar},
        {Nova, FarWolf, {}, Sent, nobody, self},
        {Worn, Wolf, {}, Sent, Self, self},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(&c - cases);
        PlayFor(200);
        Targets.SelectTarget(Objects.FindObject(c.Selected));
        EXPECT_EQ(Skills.UseSkill(c.Skill, c.Aim), c.Expected);
        const auto sent = TakeSent();
        ASSERT_EQ(sent.size(), size_t(c.Expected == Sent));
        if (!sent.empty())
        {
            // The whole record is compared: Place is where he stands, Aim where the skill goes.
            EXPECT_EQ(
                sent[0],
                WriteRecord(UseSkillRequest{
                    .Player = Self, .Target = c.Target, .Skill = c.Skill, .Level = 1, .Place = self, .Aim = c.Place}));
        }
    }
}

TEST_F(SkillMgrTest, APlainAttackGoesOnByItself)
{
    GameObject& wolf = GetObject(Wolf);
    const auto countIn = [&](uint32_t milliseconds)
    {
        PlayFor(milliseconds);
        return CountSent();
    };
    Skills.UseSkill(Cure, {});
    // Sent is the answer although nothing goes out yet: the blow waits until 500 ms have passed
    // since Cure, and the second Cure is dropped.
    EXPECT_EQ(Skills.UseSkill(Blow, {.Target = &wolf}), SkillUse::Sent);
    EXPECT_EQ(Skills.UseSkill(Cure, {}), SkillUse::Sent);
    EXPECT_EQ(CountSent(), 1u); // so soon after another one, no skill is asked for
    EXPECT_EQ(countIn(480), 0u);
    EXPECT_EQ(countIn(20), 1u); // but the attack follows
    // Without word of its effect the blow is not repeated.
    EXPECT_EQ(countIn(5000), 0u);

    TellEffect(Blow);
    // CDTime is 2 s, counted from the effect: nothing after 1980 ms, the next blow at 2000.
    EXPECT_EQ(countIn(1980), 0u); // it cools down
    EXPECT_EQ(countIn(20), 1u);
    Skills.UseSkill(Cure, {});
    EXPECT_EQ(CountSent(), 1u); // for a blow that nobody has asked for, no key is lost
    TellEffect(Blow);
    Skills.UseSkill(Blow, {.Target = &GetObject(FarWolf)}); // he turns to another one, who is too far away
    EXPECT_EQ(countIn(5000), 0u);

    // The wolf out of reach, the wolf dead, the hero dead, the wolf gone. The last must stay last,
    // as a round begins by setting the wolf up again.
    const std::function<void()> ends[] = {
        [&] {
            wolf.SetPosition({0, 0, 9});
        },
        [&] { wolf.Set(ObjectProperty::HP, 0); },
        [&] { Hero.Set(ObjectProperty::HP, 0); },
        [&]
        {
            TakeAway(Wolf);
            Targets.SelectTarget(&GetObject(FarWolf));
            GetObject(FarWolf).SetPosition({0, 0, 1}); // nobody has said that he is to be fought
        },
    };
    for (const auto& end : ends)
    {
        wolf.SetPosition({0, 0, 2});
        wolf.Set(ObjectProperty::HP, 50);
        Hero.Set(ObjectProperty::HP, 50);
        Skills.UseSkill(Blow, {.Target = &wolf});
        TellEffect(Blow);
        // The blow just asked for and the one that follows by itself after 2 s.
        EXPECT_EQ(countIn(2000), 2u);
        TellEffect(Blow);
        end();
        EXPECT_EQ(countIn(5000), 0u) << &end - ends;
    }
}

TEST_F(SkillMgrTest, KnowsWhatThePlayerHasLearned)
{
    struct Ear final : ISkillEvent
    {
        void OnSkillLearned(uint16_t skill, uint8_t level) override { Heard += Format("%u:%u ", skill, level); }
        std::string Heard;
    } ear;
    struct Artifact final : ISkillSource
    {
        SkillUse CheckUse(uint16_t) const override { return SkillUse::CannotUseSkills; }
    } artifact;
    Skills.AddListener(&ear);
    const auto hear = [&] { return std::exchange(ear.Heard, ""); };

    // Storm has level 1 already, so only Bolt is heard of.
    TellSome({{Bolt, 2, 3}, {Storm, 1}});
    EXPECT_EQ(hear(), "11:2 ");
    EXPECT_FLOAT_EQ(Skills.GetSkillCDFraction(Bolt, 2), 1); // 3 s of 2
    EXPECT_TRUE(Skills.AddLearnedSkill(99, 4, artifact));
    // A second source cannot take over a skill. This one is gone after the line, so a reference
    // kept to it would dangle.
    EXPECT_FALSE(Skills.AddLearnedSkill(99, 5, *std::make_unique<Artifact>()));
    EXPECT_EQ(hear(), "99:4 ");
    TellSkills({{Bolt, 1}, {99, 7}}, Lin);
    EXPECT_EQ(hear(), "");
    // Level 7 for 99 is ignored, as that skill belongs to the artifact, and what the list lacks
    // falls to 0.
    TellSkills({{Bolt, 1}, {99, 7}});
    EXPECT_EQ(hear(), "11:1 12:0 13:0 14:0 16:0 ");
    EXPECT_EQ(Skills.GetSkillLevel(99), 4);
    // The server has not told of it: Class1 names it as its attack, and the hero has job 1.
    EXPECT_EQ(Skills.GetSkillLevel(Blow), 1);
    Skills.RemoveSkillsOfSource(artifact);
    EXPECT_EQ(hear(), "99:0 ");
}

TEST_F(SkillMgrTest, LearnsWhatHeIsFitFor)
{
    using enum SkillLevelUp;
    Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Thing/ItemBaseAttribute.xml",
                 "<A><A ID='8001' BagFlag='1'/></A>");
    ThingAttributeManager::BeginAnew().SetUp();
    CurrencyManager::BeginAnew().SetUp();
    ThingContainers::BeginAnew().SetUp();
    TellGame(ContainerCapacity{ContainerType::NormalBag, 1});

    TellSkills({});
    // The wrong sex for the SexBind of Bolt, and a level below its PrefixRank of 4.
    Hero.SetRole({.Name = u"Hero", .Level = 3, .Look = {.Sex = 2, .Race = 2, .Job = 1}});
    SetNumbers({});
    // One reason is mended at a time here too. The first NotAllowed is for a dead hero, the second
    // for his sex. The money is exactly the price; the 120 Exp leave 20 over.
    const struct
    {
        SkillLevelUp Expected;
        std::function<void()> Mend;
    } steps[] = {
        {NeedsOtherSkill,
         [&] {
             TellSome({{Cure, 2}});
         }},
        {NotAllowed, [&] { Hero.Set(ObjectProperty::HP, 1); }},
        {LevelTooLow, [&] { Hero.Set(ObjectProperty::Level, 4); }},
        {NotAllowed, [&] { Hero.SetRole({.Name = u"Hero", .Level = 4, .Look = {.Sex = 1, .Race = 2, .Job = 1}}); }},
        {NotEnoughMoney,
         [] {
             TellGame(BalanceNotice{Currency::Money, 12'345});
         }},
        {NotEnoughExp, [&] { Hero.Set(ObjectProperty::Exp, 120); }},
        {NeedsThing,
         []
         {
             ItemRecord potion;
             potion.Id = 8001;
             TellGame(ThingAdded{{ContainerType::NormalBag, 0}, potion});
         }},
        {Allowed, [] {}},
    };
    for (const auto& [expected, mend] : steps)
    {
        Told.clear();
        EXPECT_EQ(Skills.RequestLevelUp(Bolt, true), expected) << &expected - &steps[0].Expected;
        EXPECT_EQ(Told.starts_with(Format("Learn_%u", uint8_t(expected))), expected != Allowed);
        EXPECT_EQ(CountSent(), size_t(expected == Allowed));
        mend();
    }
    Skills.RequestLevelUp(Bolt, true);
    EXPECT_EQ(CountSent(), 0u) << "he would pay for two levels";
    EXPECT_EQ(Skills.CanLevelUp(Blow), PlainAttack);
    EXPECT_EQ(Skills.CanLevelUp(Storm), NotAllowed);
    TellSome({{Bolt, 2}});
    EXPECT_EQ(Skills.CanLevelUp(Bolt), NeedsOtherSkill) << "which he knows, but not as well";

    TellSome({{Bolt, 1}});              // which the answer does not raise again
    for (uint32_t left : {20, 0, 0, 0}) // the price is 100, and then 150
    {
        // The first answer takes 100 of 120 and leaves level 1, which the update has set. The
        // second takes the last 20, though the price is 150, and raises him to 2, the third to 3.
        // The fourth changes nothing, as 3 is the highest.
        TellGame(SkillLevelGained{Bolt});
        EXPECT_EQ(Hero.GetExp(), left);
    }
    EXPECT_EQ(Skills.GetSkillLevel(Bolt), 3);
    EXPECT_EQ(Skills.CanLevelUp(Bolt), NoMoreLevels);
    // Code 0 with the levels 1, 2 and 3; the fourth answer tells nothing.
    EXPECT_EQ(Told, "Learn_01Learn_02Learn_03");
    // The fixture's destructor does not end these two, so the test does.
    ThingContainers::Destroy();
    ThingAttributeManager::Destroy();
}
