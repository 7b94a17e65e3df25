/*
 * Plays skill series, made of groups of actions, effects, hits and damage, and checks that the
 * groups follow each other, that each play comes to an end, and that numbers and sounds reach the
 * player. Load writes a table with the single series 7 and starts the manager anew, Use plays that
 * series, and StepOn moves clock, objects, series, effects and graphics on by one step. Numbers
 * are caught by the float text listener together with their time. A play counts as ended when
 * GetPlayingCount is back at 0, which EndsSoon waits for.
 */
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/effect/FightInfoConfig.h"
#include "logic/world/effect/FloatText.h"
#include "logic/world/effect/SkillManifestConfig.h"
#include "practice/formats/WavFile.h"
#include "Show/sound/BGMPlayer.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/Show/effect/CardEffect.h"

namespace
{
// Lin fights the player, twelve steps of a missile away.
class SkillManifestConfigTest : public ObjectsTest, protected IFloatTextEvent
{
protected:
    static constexpr uint32_t StepTime = 20;

    SkillManifestConfigTest()
    {
        std::vector<PracticeAnimation::Frame> frames(10);
        frames[2].Sound = 1;
        WriteCardEffect("Skill.eff", frames);
        // Without Sign the value is written bare, so the 5 that Use deals by default is seen as
        // "5".
        WriteTable("FightInfo.xml", "<Attacker ObjectType='511'><Skill SkillType='1'><Target ObjectType='511'>"
                                    "<Hit HitType='1' DamageType='0' Positive='0' ValueText='1'/>"
                                    "</Target></Skill></Attacker>");
        FightInfoConfig::BeginAnew().SetUp();
        EffectManager::BeginAnew().SetUp();
        FloatTextList::Instance().Add(this);
        BringPlayer(Lin);
        Player& hero = Objects.GetMainPlayer();
        hero.OnRemove(); // nothing is left of another test
        // 0.64 is the way of a missile in one step, so twelve steps of 20 ms bring it from Lin to
        // him in 240 ms.
        hero.SetPosition({0.64f * 12, 0, 0});
        hero.ShowModel();
    }
    // The series go first, since they play through the other two managers. The main player is
    // cleaned up by hand because he outlasts the test.
    ~SkillManifestConfigTest() override
    {
        SkillManifestConfig::Destroy();
        FightInfoConfig::Destroy();
        EffectManager::Destroy();
        Objects.GetMainPlayer().OnRemove();
    }

    void WriteTable(const std::string& name, const std::string& rows)
    {
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Skill/" + name, "<Table>" + rows + "</Table>");
    }

    // With the groups of the only series.
    SkillManifestConfig& Load(const std::string& groups)
    {
        WriteTable("SkillManifest.xml", "<Crit File='Skill.eff' TrackType='4' SoundMale='3'/><ManifestSeries ID='7'>" +
                                            groups + "</ManifestSeries>");
        SkillManifestConfig::Destroy();
        SkillManifestConfig::BeginAnew().SetUp();
        return SkillManifestConfig::Instance();
    }

    // The span points at the argument, which lives until the call is over, also when it is the
    // default.
    static void Use(const SkillHit& hit = {.Target = Self, .What = SkillHit::Kind::Normal, .Value = 5})
    {
        SkillManifestConfig::Instance().Play(7, {.Caster = Lin, .Target = Self, .Aim = {}}, std::span(&hit, 1));
    }

    // The clock goes first, so that all who are stepped after it see the same new time.
    void StepOn()
    {
        Clock::Advance(StepTime);
        Objects.Step();
        SkillManifestConfig::Instance().Step();
        EffectManager::Instance().SlowTick();
        GraphicsManager::Instance().Render(StepTime);
    }

    // Whether all that plays comes to its end.
    bool EndsSoon()
    {
        for (uint32_t time = 0; time < 5000 && SkillManifestConfig::Instance().GetPlayingCount() != 0; time += StepTime)
        {
            StepOn();
        }
        return SkillManifestConfig::Instance().GetPlayingCount() == 0;
    }

    void OnFloatText(const GameObject& object, std::u16string_view text, FloatTextLane, uint32_t) override
    {
        EXPECT_EQ(object.GetId(), Self);
        EXPECT_EQ(text, u"5");
        Numbers.push_back(Clock::Milliseconds());
    }

    std::vector<uint64_t> Numbers; // when each was seen
};
}

TEST_F(SkillManifestConfigTest, OneGroupFollowsTheOther)
{
    // The effect with GroupEnd closes the first group when it ends, and that moment starts the hit
    // and the number of the second.
    Load("<Group><Action Stand='6' Walk='18'/><Effect File='Skill.eff' TrackType='2' DelayMS='100' "
         "GroupEnd='1'/></Group>"
         "<Group><Hit/><Damage/><Effect File='Skill.eff' TrackType='4' Time='-1'/></Group>");
    const uint64_t start = Clock::Milliseconds();
    const GameObject& hero = Objects.GetMainPlayer();
    Use();
    EXPECT_EQ(Objects.FindObject(Lin)->GetAction(), ObjectAction::Attack);
    // The limit of 1000 ms ends the loop if no number comes; the size is then asserted before the
    // first one is read.
    while (Numbers.empty() && Clock::Milliseconds() < start + 1000)
    {
        EXPECT_NE(hero.GetAction(), ObjectAction::Passive);
        StepOn();
    }
    EXPECT_EQ(hero.GetAction(), ObjectAction::Passive); // in the same moment
    ASSERT_EQ(Numbers.size(), 1u);
    // 100 ms of delay and 12 * 20 of flight make 340, give or take two steps.
    EXPECT_NEAR(float(Numbers[0] - start), 100 + 12 * StepTime, 2 * StepTime);
    EXPECT_EQ(SkillManifestConfig::Instance().GetPlayingCount(), 1u); // for the last effect
    EXPECT_TRUE(EndsSoon());
    EXPECT_EQ(Numbers.size(), 1u);
}

TEST_F(SkillManifestConfigTest, NobodyWhoLeavesHoldsItUp)
{
    Load("<Group><Action Stand='6' Walk='18' GroupEnd='1'/><Effect File='Skill.eff' TrackType='1' Time='1'/></Group>"
         "<Group><Effect File='Skill.eff' TrackType='2' GroupEnd='1'/></Group>"
         "<Group><Effect File='Skill.eff' TrackType='4' Time='1' DelayMS='40'/><Hit DelayMS='60'/><Damage/></Group>");
    // Somebody leaves at every third step of the first 100, so the departure falls into different
    // groups and also between them.
    for (uint32_t steps = 0; steps < 100; steps += 3)
    {
        for (const bool isTarget : {false, true})
        {
            // Both are brought again each time, as the round before has left a newcomer under one
            // of the two ids.
            BringPlayer(Lin);
            BringPlayer(Wolf);
            // The blow is deadly, so a fall may still be due when the target leaves.
            Use({.Target = Wolf, .What = SkillHit::Kind::Normal, .Value = 5, .Dies = true});
            for (uint32_t i = 0; i < steps; ++i)
            {
                StepOn();
            }
            TakeAway(isTarget ? Wolf : Lin);
            BringPlayer(isTarget ? Wolf : Lin, 601); // somebody else with that id
            EXPECT_TRUE(EndsSoon()) << steps;
            // The newcomer bears the same id but must get neither the action nor the fall meant
            // for the one before him.
            EXPECT_FALSE(Objects.FindObject(isTarget ? Wolf : Lin)->GetCurrentDeportment()) << steps;
        }
    }
}

TEST_F(SkillManifestConfigTest, WhoDiesByABlowFallsWithIt)
{
    Load("<Group><Hit DelayMS='100'/></Group>");
    for (const auto& [dies, action] : {std::pair(false, ObjectAction::Passive), {true, ObjectAction::Dead}})
    {
        BringPlayer(Wolf);
        Use({.Target = Wolf, .What = SkillHit::Kind::Normal, .Value = 5, .Dies = dies});
        // The blow is 100 ms away: until then neither a flinch nor the death may show.
        EXPECT_EQ(Objects.FindObject(Wolf)->GetAction(), ObjectAction::Idle);
        EXPECT_TRUE(EndsSoon());
        EXPECT_EQ(Objects.FindObject(Wolf)->GetAction(), action);
        TakeAway(Wolf);
    }
}

TEST_F(SkillManifestConfigTest, GoesOnWithoutWhatIsMissing)
{
    // Each of these steps should close the first group but has a number, a file or a name that
    // leads nowhere. The group must end all the same, or the damage of the second would never be
    // seen.
    const char* steps[] = {
        "<Action Stand='99' Walk='99' GroupEnd='1'/>",
        "<Action GroupEnd='1'/>",
        "<Effect File='Missing.eff' TrackType='2' GroupEnd='1'/>",
        "<Effect File='Skill.eff' TrackType='77' GroupEnd='1'/>",
        "<Effect GroupEnd='1' UseCrit='1'/>",
        "<Unknown GroupEnd='1'/>",
    };
    for (const char* step : steps)
    {
        Numbers.clear();
        Load("<Group Random='0'>" + std::string(step) + "</Group><Group><Damage/></Group>");
        Use();
        EXPECT_TRUE(EndsSoon()) << step;
        // Exactly one: the damage is neither lost nor dealt twice.
        EXPECT_EQ(Numbers.size(), 1u) << step;
    }
    Load("<Group/><Group><Damage/></Group>");
    Use(); // nothing ends its first group
    // Counted right after Use, without a step: a play that waits for a group that cannot come
    // would remain here.
    EXPECT_EQ(SkillManifestConfig::Instance().GetPlayingCount(), 0u);
}

TEST_F(SkillManifestConfigTest, AFloodOfSkillsPasses)
{
    constexpr size_t count = 20'000;
    Load("<Group><Effect File='Skill.eff' TrackType='1' Time='0'/><Damage DelayMS='1000'/></Group>");
    for (size_t i = 0; i < count; ++i)
    {
        Use();
    }
    // No time has passed since the first use, so the plays are kept below 2000 by something other
    // than their running out.
    EXPECT_LT(SkillManifestConfig::Instance().GetPlayingCount(), count / 10);
    // 60 steps are 1200 ms, enough for the damage delayed by 1000.
    for (int i = 0; i < 60; ++i)
    {
        StepOn();
    }
    // Limiting the plays must not cost a number: each of the 20000 uses still shows its own.
    EXPECT_EQ(Numbers.size(), count);
    TakeAway(Lin);
    EXPECT_TRUE(EndsSoon());
}

TEST_F(SkillManifestConfigTest, PlaysDifferentlyFromTimeToTime)
{
    Load("<Group Random='3'><Action Stand='6,8' Walk='6,8'/></Group>");
    // The server time modulo Random picks the place in the list: 300 gives 0 and the action 6, 301
    // gives 1 and the action 8. 302 gives 2, beyond the two entries, and takes the last.
    const ObjectAction actions[] = {ObjectAction::Attack, ObjectAction::Attack2, ObjectAction::Attack2};
    for (int64_t time = 0; time < 6; ++time)
    {
        TimeTools::SetServerTime(300 + time);
        Use();
        EXPECT_EQ(Objects.FindObject(Lin)->GetAction(), actions[time % 3]) << time;
        EXPECT_TRUE(EndsSoon());
    }
}

TEST_F(SkillManifestConfigTest, OnlyThePlayersOwnSkillsAreHeardAndCriticalHitsHaveASoundOfTheirOwn)
{
    Folder.Write("config.ini", "[SYSTEM]\nSOUND=1\n");
    Folder.Write("Mod/Sound/SoundFiles.ini", "[FileNum]\nNum=4\n[SoundFiles]\n002=2.wav\n003=3.wav\n");
    for (int16_t level : {2, 3})
    {
        Folder.Write(Format("Mod/Sound/%d.wav", level),
                     MakeWavFile(std::vector<int16_t>(4000, int16_t(level * 1000)), 32'000, 1));
    }
    // The settings and the sound list are read from the files just written, so both calls have to
    // follow them.
    ClientConfig::Instance().Reload();
    BGMPlayer::BeginAnew().LoadSoundList();
    Load("<Group><Effect File='Skill.eff' TrackType='4' Time='-1' UseCrit='1' SoundMale='2'/></Group>");
    // Level 0 is silence, for the skill of somebody else. The critical hit takes sound 3 from the
    // Crit row in place of sound 2 of the effect.
    const struct
    {
        uint32_t Caster;
        SkillHit::Kind Hit;
        float Level;
    } cases[] = {
        {Lin, SkillHit::Kind::Normal, 0}, {Self, SkillHit::Kind::Normal, 2}, {Self, SkillHit::Kind::Critical, 3}};
    for (const auto& [caster, kind, level] : cases)
    {
        const SkillHit hit = {.Target = Lin, .What = kind, .Value = 5};
        SkillManifestConfig::Instance().Play(7, {.Caster = caster, .Target = Lin, .Aim = {}}, std::span(&hit, 1));
        EXPECT_TRUE(EndsSoon());
        std::array<float, 2 * 3000> heard; // the one before ends meanwhile
        BGMPlayer::Instance().GetAudio()->Render(heard);
        constexpr float volume = 0.75f;
        // Undoes the volume and the scaling of 16-bit samples: 2000 / 32768 * 0.75 is heard, and
        // dividing by 0.75 and multiplying by 32.768 gives 2.
        EXPECT_NEAR(heard.back() / volume * 32.768f, level, 0.01f) << caster << int(kind);
    }
    // The fixture does not know of this player, so the test that began it has to destroy it.
    BGMPlayer::Destroy();
}
