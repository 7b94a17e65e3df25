/*
 * Plays through the cave: its wolves, the time given for them and the ways out. The fixture walks
 * the player in from the meadow, and Play keeps what the server tells of kills and of the end. The
 * tests move the player and kill directly through the field, and call Arrive after a change of map
 * as a client would. Hurting somebody happens while the server is paused.
 */
#include "practice/land/CavePlaces.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "records/RepetitionRecords.h"
#include "tests/practice/PracticeFieldTest.h"

#include <algorithm>

namespace
{
// Counted in frames, not in seconds: Time is 4500 of them and Leaving 1000.
constexpr int FramesPerSecond = 50, Time = 90 * FramesPerSecond, Leaving = 20 * FramesPerSecond;

// The player walks into the mouth of the cave.
class PracticeCaveTest : public PracticeFieldTest
{
protected:
    PracticeCaveTest()
    {
        PlayFrame();
        Enter();
        // The player is put two units from the mouth and reports a step to one unit from it, which
        // is near enough to be taken inside. The second Arrive then belongs to the cave.
        Field->MovePlayer(MeadowPlaces::Map, MeadowPlaces::CaveMouth - glm::vec2(0, 2));
        Arrive();
        ReportPlace(MeadowPlaces::CaveMouth - glm::vec2(0, 1));
        Play(1);
        Arrive();
        Play(1);
    }

    void Enter()
    {
        Field->Enter(1, {});
        PlayFrame();
    }
    void Play(int frames)
    {
        for (; frames > 0; --frames)
        {
            for (const NetMessage& message : PlayFrame())
            {
                if (const auto* progress = message.As<RepetitionProgress>())
                {
                    Killed = progress->Count;
                }
                if (const auto* result = message.As<RepetitionResult>())
                {
                    Result = result->IsComplete;
                }
            }
        }
    }
    void Kill(uint16_t map)
    {
        // Held until the method returns, so the figures do not change while they are searched and
        // one is hurt.
        const auto pause = Server.Pause();
        for (const auto& [id, figure] : Field->Get<PracticeNeighbours>().GetAll())
        {
            auto* wolf = dynamic_cast<PracticeMonster*>(figure.get());
            if (wolf && wolf->Map == map && wolf->IsPresent && !wolf->Strength.IsDead() && wolf->Like.IsWolf())
            {
                // Exactly the health it has left, so one call is enough; then the search ends.
                Field->Get<PracticeFighters>().Hurt(id, wolf->Strength.HP);
                return;
            }
        }
        FAIL() << "no wolf is left on map " << map;
    }
    void ExpectAt(uint16_t map, const glm::vec2& place)
    {
        const auto pause = Server.Pause();
        EXPECT_EQ(Field->GetPlayer().Map, map);
        EXPECT_EQ(Field->GetPlayer().Place, place);
        EXPECT_FALSE(Field->GetPlayer().Strength.IsDead());
    }

    uint32_t Killed = 0;
    // Empty until the server tells of an end, so "not yet" differs from success and failure.
    std::optional<bool> Result;
};
}

TEST_F(PracticeCaveTest, ItsOwnWolvesHaveToFallAndOthersComeNextTime)
{
    ExpectAt(CavePlaces::Map, CavePlaces::Arrival);
    // A wolf of the meadow falls while the player is in the cave, and must not count.
    Kill(MeadowPlaces::Map);
    Play(1);
    EXPECT_EQ(Killed, 0u);
    for (uint32_t killed = 1; killed <= 3; ++killed)
    {
        // Still empty before the third kill, so two are not enough.
        EXPECT_EQ(Result, std::nullopt);
        Kill(CavePlaces::Map);
        Play(1);
        EXPECT_EQ(Killed, killed);
    }
    EXPECT_EQ(Result, true);
    Play(Leaving);
    ExpectAt(MeadowPlaces::Map, MeadowPlaces::BeforeKeeper);

    Field->MovePlayer(CavePlaces::Map, CavePlaces::Arrival);
    Arrive();
    Play(1);
    // It stood at 3, so the server must have sent a new count. The kill below also needs a living
    // wolf, or it fails.
    EXPECT_EQ(Killed, 0u);
    Kill(CavePlaces::Map);
}

TEST_F(PracticeCaveTest, WhoeverLeavesItIsWhereHeCanGoOn)
{
    glm::vec2 place = CavePlaces::Arrival;
    // Ends when the map changes, or at the way out if it does not; then the check below fails.
    while (Field->GetPlayer().Map == CavePlaces::Map && place.x > CavePlaces::WayOut.x)
    {
        ReportPlace(place -= glm::vec2(2, 0));
        Play(1);
    }
    ExpectAt(MeadowPlaces::Map, MeadowPlaces::BeforeCave);
    Arrive();
    // 5500 frames, longer than the time and the leaving together.
    Play(Time + Leaving);
    EXPECT_EQ(Result, std::nullopt) << "nobody was inside any more";

    Field->MovePlayer(CavePlaces::Map, CavePlaces::Arrival);
    Arrive();
    Play(Time / 2);
    Enter(); // again, while there is time
    ExpectAt(CavePlaces::Map, CavePlaces::Arrival);
    Arrive();
    {
        const auto pause = Server.Pause();
        Field->Get<PracticeFighters>().Hurt(Field->GetPlayerId(), 10'000);
    }
    // Entering again did not start the time anew: 2250 frames before it and 2251 now are enough to
    // end it. The player has fallen meanwhile, but must be alive again once he is outside.
    Play(Time / 2 + 1);
    EXPECT_EQ(Result, false);
    Play(Leaving);
    ExpectAt(MeadowPlaces::Map, MeadowPlaces::BeforeKeeper);

    Field->MovePlayer(CavePlaces::Map, CavePlaces::Arrival);
    Arrive();
    Play(1);
    Field->Enter(2, {}); // meanwhile, he plays somebody else
    Play(Time);
    Enter();
    // The time ran out while he was away, so he is put before the cave and not before its keeper.
    ExpectAt(MeadowPlaces::Map, MeadowPlaces::BeforeCave);
}
