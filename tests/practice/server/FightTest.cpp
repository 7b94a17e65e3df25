/*
 * Fights on the practice server and judges them by the messages that come back: blows, chants,
 * poison, revival and levels. The fixture puts the player beside a young wolf. Play replaces what
 * is in Told, so a count covers the frames of the last call and no earlier ones. Requests go out
 * as a client sends them, while the field is used directly to hurt somebody at once or to set a
 * state. The server's time goes with the frames, so a number of frames is a duration.
 */
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Feuds.h"
#include "practice/server/Fighters.h"
#include "practice/server/Quests.h"
#include "practice/server/things/Things.h"
#include "records/SessionRecords.h"
#include "tests/practice/PracticeFieldTest.h"
#include "tests/records/RawRecord.h"

#include <algorithm>
#include <set>

namespace
{
// Ids follow the order of the places: 3001 is the first young wolf, 3002 the second, and the grey
// ones come after the last young one.
constexpr uint32_t YoungWolf = 3001;
constexpr uint16_t Blow = 1, FireMissile = 101;

// The player stands beside a young wolf.
class PracticeFightTest : public PracticeFieldTest
{
protected:
    PracticeFightTest()
    {
        PlayFrame();
        Field->Enter(1, {});
        Field->MovePlayer(1, Place);
        Arrive();
        Play(1);
        Player = Field->GetPlayerId();
    }

    // Keeps in `Told` what has come since the last call.
    void Play(int frames)
    {
        Told.clear();
        for (int i = 0; i < frames; ++i)
        {
            std::ranges::move(PlayFrame(), std::back_inserter(Told));
        }
    }
    // Of those about that object.
    size_t Count(uint16_t record, uint32_t object) const
    {
        // Takes the first four bytes as the object's id, so it suits records that begin with one.
        // Those of another kind are sorted out before they are read.
        return size_t(std::ranges::count_if(
            Told, [=](const NetMessage& message)
            { return message.GetIdentifier() == record && message.GetReader().Read<uint32_t>() == object; }));
    }

    const glm::vec2 Place = MeadowPlaces::YoungWolves[0] + glm::vec2(2, 0);
    uint32_t Player = 0;
    std::vector<NetMessage> Told;
};
}

TEST_F(PracticeFightTest, AYoungWolfHitsBackAndFallsAndAnotherComes)
{
    size_t blows = 0, bites = 0;
    // Asks about the last 50 frames, as each Play empties Told. Bites therefore have to be added
    // up on the way.
    while (Count(DeathNotice::Identifier, YoungWolf) == 0)
    {
        // Ends the test if the wolf outlives eight blows; together with the check below, it has to
        // fall to the fourth at the earliest.
        ASSERT_LE(++blows, 8u);
        UseSkill(Blow, YoungWolf);
        Play(50);
        EXPECT_EQ(Count(SkillCast::Identifier, Player), 1u);
        bites += Count(SkillCast::Identifier, YoungWolf);
    }
    EXPECT_GE(blows, 4u);
    EXPECT_GE(bites, 1u);
    EXPECT_EQ(std::ranges::count(Told, ExperienceGain::Identifier, &NetMessage::GetIdentifier), 1);
    UseSkill(Blow, YoungWolf);
    Play(1000);
    EXPECT_EQ(Count(SkillCast::Identifier, Player), 0u); // nobody hits the dead
    // The dead wolf was still lying there after its fall. Within these 1000 frames it leaves once
    // and one monster arrives.
    EXPECT_EQ(Count(ObjectLeft::Identifier, YoungWolf), 1u);
    EXPECT_EQ(std::ranges::count(Told, MonsterArrival::Identifier, &NetMessage::GetIdentifier), 1);
}

// One after the other, and only where he comes near them.
TEST_F(PracticeFightTest, GreyWolvesAttackFirstAndGoBack)
{
    constexpr uint32_t firstGrey = YoungWolf + std::size(MeadowPlaces::YoungWolves);
    const auto countBites = [this]
    {
        // A set, so a wolf that bites several times counts once. The player uses no skill in this
        // test and so is not among them.
        std::set<uint32_t> biters;
        for (const NetMessage& message : Told)
        {
            const auto* cast = message.As<SkillCast>();
            cast ? void(biters.insert(cast->Caster)) : void();
        }
        return biters.size();
    };
    Play(500);
    EXPECT_EQ(countBites(), 0u) << "young ones do not";
    Field->MovePlayer(1, MeadowPlaces::Wolves[1] + glm::vec2(0, -2));
    Arrive();
    Play(500);
    EXPECT_EQ(countBites(), 1u);
    // The one biter is the wolf he stands beside, the second grey one, and it keeps on biting.
    EXPECT_GE(Count(SkillCast::Identifier, firstGrey + 1), 3u);
    EXPECT_EQ(Count(DeathNotice::Identifier, Player), 0u) << "he can still flee";

    // Twenty units away from the same wolf nobody bites him any more.
    Field->MovePlayer(1, MeadowPlaces::Wolves[1] + glm::vec2(0, -20));
    Arrive();
    Play(500);
    EXPECT_EQ(countBites(), 0u);
}

TEST_F(PracticeFightTest, AChantTakesItsTimeAndEndsWithAWalk)
{
    UseSkill(FireMissile, YoungWolf);
    // The chant takes between 95 and 105 frames: nothing is cast in the first 95, and the missile
    // goes in the next ten.
    Play(95);
    EXPECT_EQ(Count(SkillStart::Identifier, Player), 2u); // and what he hears of it
    EXPECT_EQ(Count(SkillCast::Identifier, Player), 0u);
    Play(10);
    EXPECT_EQ(Count(SkillCast::Identifier, Player), 1u);

    UseSkill(FireMissile, YoungWolf);
    Play(20);
    ReportPlace(Place + glm::vec2(1, 0));
    // More frames than a whole chant needs, so a missile that was merely late would be seen. The
    // step of one unit must have ended it for good.
    Play(150);
    EXPECT_EQ(Count(ChantBreak::Identifier, Player), 1u);
    EXPECT_EQ(Count(SkillCast::Identifier, Player), 0u);
}

TEST_F(PracticeFightTest, ThePlayerFightsOthersAsHisModeSaysAndIsBlamed)
{
    constexpr uint32_t mei = 4002;
    Field->MovePlayer(1, MeadowPlaces::StandingPlayer + glm::vec2(1, 0));
    Arrive();
    // Peace spares even the guilty, Secure lets the player hit the guilty alone, and Global also
    // lets him hit the innocent.
    const struct
    {
        PKMode Mode;
        bool IsGuilty;
        size_t Blows;
    } cases[] = {
        {PKMode::Peace, true, 0}, {PKMode::Secure, false, 0}, {PKMode::Secure, true, 1}, {PKMode::Global, false, 1}};
    for (const auto& [mode, isGuilty, blows] : cases)
    {
        Send(PKModeRequest{mode});
        Field->Get<PracticeFeuds>().SetPK(mei, {.Flag = isGuilty});
        UseSkill(Blow, mei);
        Play(50);
        EXPECT_EQ(Count(SkillCast::Identifier, Player), blows) << int(mode) << isGuilty;
    }
    // The mode is still Global and Mei not guilty, so this kill is one to be blamed for. The loop
    // stops with Told holding the frames of her death, where the notice is counted.
    for (int i = 0; i < 100 && Count(DeathNotice::Identifier, mei) == 0; ++i)
    {
        UseSkill(Blow, mei);
        Play(50);
    }
    EXPECT_EQ(std::ranges::count(Told, KillNotice::Identifier, &NetMessage::GetIdentifier), 1);
}

TEST_F(PracticeFightTest, PoisonTakesHealthUntilItsTimeIsOver)
{
    constexpr uint16_t poison = 1;
    Field->Get<PracticeFighters>().GiveStatus(Player, poison, 5);
    // Long enough for the whole course: one beginning, two losses of health and one end.
    Play(260);
    EXPECT_EQ(Count(StatusAdded::Identifier, Player), 1u);
    EXPECT_EQ(Count(StatusNumber::Identifier, Player), 2u);
    EXPECT_EQ(Count(HPChange::Identifier, Player), 2u);
    EXPECT_EQ(Count(StatusRemoved::Identifier, Player), 1u);
}

TEST_F(PracticeFightTest, TheFallenPlayerGetsUpAsSoonAsHeHasPaidForIt)
{
    using enum ReviveMode;
    // The cases build on each other, as the money is not filled up between them. The safe place is
    // free. Getting up here costs 50 and then 150 of the bound money. Getting up stronger costs
    // 300, 1000 and three times 3000 of the other. With 2045 left, the last price cannot be paid,
    // and he stays down with his money untouched.
    struct
    {
        ReviveMode Mode;
        bool GetsUp;
        uint32_t Money, BindMoney; // afterwards
    } const cases[] = {
        {SafePlace, true, 12345, 5000},    {Here, true, 12345, 4950},         {Here, true, 12345, 4800},
        {HereStronger, true, 12045, 4800}, {HereStronger, true, 11045, 4800}, {HereStronger, true, 8045, 4800},
        {HereStronger, true, 5045, 4800},  {HereStronger, true, 2045, 4800},  {HereStronger, false, 2045, 4800},
    };
    for (const auto& c : cases)
    {
        Field->Get<PracticeFighters>().Hurt(Player, 1000);
        Play(1);
        Send(RevivalRequest{Player, c.Mode});
        Play(1);
        const auto health = std::ranges::find(Told, HealthChange::Identifier, &NetMessage::GetIdentifier);
        // Told holds just the frame after the request, so the blow itself is not in it. No
        // HealthChange there means that he has not got up.
        const bool hasHealth = health != Told.end() && health->As<HealthChange>()->HP > 0;
        EXPECT_EQ(hasHealth, c.GetsUp);
        EXPECT_EQ(Count(Revival::Identifier, Player), c.GetsUp ? 1u : 0u);
        // Ends with this round of the loop, so the server runs again for the next case.
        const auto pause = Server.Pause();
        // A copy, as operator[] adds a currency that is missing, with 0.
        std::map<Currency, uint32_t> money = Field->Get<PracticeThings>().GetBelongings().Money;
        EXPECT_EQ(money[Currency::Money], c.Money);
        EXPECT_EQ(money[Currency::BindMoney], c.BindMoney);
    }
}

TEST_F(PracticeFightTest, EnoughExperienceLiftsThePlayerToTheNextLevel)
{
    for (const uint32_t wolf : {YoungWolf, YoungWolf + 1})
    {
        // Checked before either wolf falls, so the first alone is not enough and the second brings
        // the level.
        EXPECT_EQ(Count(LevelUp::Identifier, Player), 0u);
        Field->Get<PracticeFighters>().Hurt(wolf, 1000);
        Play(1);
    }
    const auto rise = std::ranges::find(Told, LevelUp::Identifier, &NetMessage::GetIdentifier);
    ASSERT_NE(rise, Told.end());
    EXPECT_EQ(rise->As<LevelUp>()->Level, 2u);
    RoleRecord role;
    // The level must also reach the record of the role, not just the client.
    Field->Update(1, role);
    EXPECT_EQ(role.Level, 2);
}

TEST_F(PracticeFightTest, WhoHasToAskForHisNextLevelHearsOnceThatHeCan)
{
    const auto isToldAfter = [this](uint32_t gain)
    {
        {
            // Ends with the inner block, before Play waits for the server.
            const auto pause = Server.Pause();
            Field->GetPlayer().Strength.Level = 10;
            Field->Get<PracticeFighters>().GainExperience(gain);
        }
        Play(1);
        EXPECT_EQ(Count(LevelUp::Identifier, Player), 0u);
        return std::ranges::any_of(Told,
                                   [](const NetMessage& message)
                                   {
                                       const ScriptNote* note = message.As<ScriptNote>();
                                       return note && note->First == PracticeQuests::CanRise;
                                   });
    };
    // What is gained adds up: 900 is too little, 1100 is enough, and at 1300 the note is not
    // repeated.
    EXPECT_FALSE(isToldAfter(900));
    EXPECT_TRUE(isToldAfter(200));
    EXPECT_FALSE(isToldAfter(200));
}

TEST_F(PracticeFightTest, RequestsOfEveryLengthDoNoHarm)
{
    Server.AcceptAll();
    for (const uint16_t identifier : {20603, 20611, 20614, 21000, 21009, 21014, 21501, 21502, 21503, 21504, 21506,
                                      21510, 21512, 21516, 25002, 29500})
    {
        // From a bare header up to 32 bytes, so a request may stop in the middle of a field or go
        // on behind its last.
        for (size_t size = NetMessage::HeaderSize; size <= 32; ++size)
        {
            Client.Send(RawRecord(identifier).Finish(size));
        }
    }
    Play(2);
    // An ordinary blow shows that the server still answers after these requests.
    UseSkill(Blow, YoungWolf);
    Play(50);
    EXPECT_EQ(Count(SkillCast::Identifier, Player), 1u);
}
