#include "practice/MeadowPlaces.h"
#include "practice/server/Feuds.h"
#include "practice/server/Fighters.h"
#include "practice/server/things/Things.h"
#include "tests/practice/PracticeFieldTest.h"

#include <algorithm>

namespace
{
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
    while (Count(20602, YoungWolf) == 0)
    {
        ASSERT_LE(++blows, 8u);
        UseSkill(Blow, YoungWolf);
        Play(50);
        EXPECT_EQ(Count(21006, Player), 1u);
        bites += Count(21006, YoungWolf);
    }
    EXPECT_GE(blows, 4u);
    EXPECT_GE(bites, 1u);
    EXPECT_EQ(std::ranges::count(Told, 20606, &NetMessage::GetIdentifier), 1); // experience
    UseSkill(Blow, YoungWolf);
    Play(1000);
    EXPECT_EQ(Count(21006, Player), 0u); // nobody hits the dead
    EXPECT_EQ(Count(15003, YoungWolf), 1u);
    EXPECT_EQ(std::ranges::count(Told, 15002, &NetMessage::GetIdentifier), 1);
}

TEST_F(PracticeFightTest, AChantTakesItsTimeAndEndsWithAWalk)
{
    UseSkill(FireMissile, YoungWolf);
    Play(95);
    EXPECT_EQ(Count(21000, Player), 1u);
    EXPECT_EQ(Count(21006, Player), 0u);
    Play(10);
    EXPECT_EQ(Count(21006, Player), 1u);

    UseSkill(FireMissile, YoungWolf);
    Play(20);
    ReportPlace(Place + glm::vec2(1, 0));
    Play(150);
    EXPECT_EQ(Count(21009, Player), 1u);
    EXPECT_EQ(Count(21006, Player), 0u);
}

TEST_F(PracticeFightTest, ThePlayerFightsOthersAsHisModeSaysAndIsBlamed)
{
    constexpr uint32_t mei = 4002;
    Field->MovePlayer(1, MeadowPlaces::StandingPlayer + glm::vec2(1, 0));
    Arrive();
    const struct
    {
        PKMode Mode;
        bool IsGuilty;
        size_t Blows;
    } cases[] = {
        {PKMode::Peace, true, 0}, {PKMode::Secure, false, 0}, {PKMode::Secure, true, 1}, {PKMode::Global, false, 1}};
    for (const auto& [mode, isGuilty, blows] : cases)
    {
        PracticeRecord choice(27200);
        choice.At(4).Write(mode);
        Client.Send(choice.Finish(6));
        Field->Get<PracticeFeuds>().SetPK(mei, {.Flag = isGuilty});
        UseSkill(Blow, mei);
        Play(50);
        EXPECT_EQ(Count(21006, Player), blows) << int(mode) << isGuilty;
    }
    for (int i = 0; i < 100 && Count(20602, mei) == 0; ++i)
    {
        UseSkill(Blow, mei);
        Play(50);
    }
    EXPECT_EQ(std::ranges::count(Told, 27208, &NetMessage::GetIdentifier), 1);
}

TEST_F(PracticeFightTest, PoisonTakesHealthUntilItsTimeIsOver)
{
    constexpr uint16_t poison = 1;
    Field->Get<PracticeFighters>().GiveStatus(Player, poison, 5);
    Play(260);
    EXPECT_EQ(Count(25001, Player), 1u);
    EXPECT_EQ(Count(25004, Player), 2u);
    EXPECT_EQ(Count(16002, Player), 2u);
    EXPECT_EQ(Count(25002, Player), 1u);
}

TEST_F(PracticeFightTest, TheFallenPlayerGetsUpAsSoonAsHeHasPaidForIt)
{
    struct
    {
        uint32_t Mode;
        bool GetsUp;
        uint32_t Money, BindMoney; // afterwards
    } const cases[] = {
        {0, true, 12345, 5000}, // at a safe place
        {1, true, 12345, 4950}, // where he lies
        {1, true, 12345, 4800}, {2, true, 12045, 4800}, {2, true, 11045, 4800}, {2, true, 8045, 4800},
        {2, true, 5045, 4800},  {2, true, 2045, 4800},  {2, false, 2045, 4800},
    };
    for (const auto& c : cases)
    {
        Field->Get<PracticeFighters>().Hurt(Player, 1000);
        Play(1);
        PracticeRecord request(20603);
        request.At(4).Write(Player);
        request.At(8).Write(c.Mode);
        Client.Send(request.Finish());
        Play(1);
        const auto health = std::ranges::find(Told, 16000, &NetMessage::GetIdentifier);
        const bool hasHealth = health != Told.end() && health->GetReader(8).Read<uint32_t>() > 0;
        EXPECT_EQ(hasHealth, c.GetsUp);
        EXPECT_EQ(Count(20608, Player), c.GetsUp ? 1u : 0u);
        const auto pause = Server.Pause();
        std::map<Currency, uint32_t> money = Field->Get<PracticeThings>().GetBelongings().Money;
        EXPECT_EQ(money[Currency::Money], c.Money);
        EXPECT_EQ(money[Currency::BindMoney], c.BindMoney);
    }
}

TEST_F(PracticeFightTest, EnoughExperienceLiftsThePlayerToTheNextLevel)
{
    for (const uint32_t wolf : {YoungWolf, YoungWolf + 1})
    {
        EXPECT_EQ(Count(20605, Player), 0u);
        Field->Get<PracticeFighters>().Hurt(wolf, 1000);
        Play(1);
    }
    const auto rise = std::ranges::find(Told, 20605, &NetMessage::GetIdentifier);
    ASSERT_NE(rise, Told.end());
    EXPECT_EQ(rise->GetData().size(), 56u);
    EXPECT_EQ(rise->GetReader(8).Read<uint32_t>(), 2u);
    RoleRecord role;
    Field->Update(1, role);
    EXPECT_EQ(role.Level, 2);
}

TEST_F(PracticeFightTest, RequestsOfEveryLengthDoNoHarm)
{
    Server.AcceptAll();
    for (const uint16_t identifier : {20603, 20611, 20614, 21000, 21009, 21014, 21501, 21502, 21503, 21504, 21506,
                                      21510, 21512, 21516, 25002, 29500})
    {
        for (size_t size = NetMessage::HeaderSize; size <= 32; ++size)
        {
            Client.Send(PracticeRecord(identifier).Finish(size));
        }
    }
    Play(2);
    UseSkill(Blow, YoungWolf);
    Play(50);
    EXPECT_EQ(Count(21006, Player), 1u);
}
