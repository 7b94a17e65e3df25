#include "practice/server/Cave.h"

#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Guides.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t Seconds = 90, LeavingTime = 20;
constexpr uint32_t Wolves = 3;
}

PracticeCave::PracticeCave(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeCave::OnBeginWanted);
}

void PracticeCave::Enter(PracticeActivity reason)
{
    Reason = reason;
    constexpr uint32_t pause = 2500;
    Field.Later(pause,
                [this]
                {
                    if (Field.GetPlayer().Map != ShorePlaces::Map) // he may have taken the boat
                    {
                        Field.MovePlayer(Field.GetPlayer().Map, MeadowPlaces::BeforeCave);
                        Begin();
                    }
                });
}

bool PracticeCave::IsInside() const
{
    return Visit != 0 && Role == Field.GetRole() && EndTime > Field.GetServer().GetTime();
}

void PracticeCave::Begin()
{
    Visit = ++Visits;
    Role = Field.GetRole();
    Killed = 0;
    EndTime = Field.GetServer().GetTime() + 1000 * Seconds;
    TellTime(RepetitionSync::State::Runs, Seconds);
    TellProgress();
    Field.Later(1000 * Seconds,
                [this, visit = Visit]
                {
                    if (Visit == visit && Role == Field.GetRole())
                    {
                        End(false);
                    }
                });
}

void PracticeCave::OnPlayerCame()
{
    if (IsInside())
    {
        TellTime(RepetitionSync::State::Runs, uint32_t(EndTime - Field.GetServer().GetTime()) / 1000);
        TellProgress();
    }
}

void PracticeCave::OnKilled(const PracticeMonster& prey)
{
    if (!IsInside() || !prey.Like.IsWolf())
    {
        return;
    }
    ++Killed;
    TellProgress();
    if (Killed == Wolves)
    {
        Field.Get<PracticeGuides>().OnTakenPart(Reason);
        End(true);
    }
}

void PracticeCave::TellTime(RepetitionSync::State state, uint32_t seconds)
{
    Field.Tell(RepetitionSync{state, seconds});
}

void PracticeCave::TellProgress()
{
    Field.Tell(RepetitionProgress{Killed, Wolves});
}

// Everybody has some time to leave.
void PracticeCave::End(bool isComplete)
{
    Visit = 0;
    Field.Tell(RepetitionResult{isComplete});
    Field.Tell(RepetitionClosing{LeavingTime});
    Field.Later(1000 * LeavingTime,
                [this, visits = Visits]
                {
                    if (Visits == visits && Role == Field.GetRole())
                    {
                        TellTime(RepetitionSync::State::Over, 0);
                        LeadOut();
                    }
                });
}

// Back to the keeper, unless he has gone by himself.
void PracticeCave::LeadOut()
{
    constexpr float reach = 25;
    const PracticeHero& player = Field.GetPlayer();
    if (!player.Strength.IsDead() && player.Map != ShorePlaces::Map &&
        glm::distance(player.Place, MeadowPlaces::Cave) < reach)
    {
        Field.MovePlayer(player.Map, MeadowPlaces::BeforeKeeper);
    }
}
