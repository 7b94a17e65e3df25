#include "practice/server/Cave.h"

#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/server/Field.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t LeavingTime = 20;
}

PracticeCave::PracticeCave(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeCave::OnBeginWanted);
}

PracticeCave::Task PracticeCave::GetTask() const
{
    return Activity == PracticeActivity::NightWatch ? Task{180, 6} : Task{90, 3};
}

void PracticeCave::Enter(PracticeActivity activity)
{
    Activity = activity;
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
    const uint32_t seconds = GetTask().Seconds;
    EndTime = Field.GetServer().GetTime() + 1000 * seconds;
    TellTime(RepetitionSync::State::Runs, seconds);
    TellProgress();
    Field.Later(1000 * seconds,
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
    if (Killed == GetTask().Wolves)
    {
        Field.Get<PracticeGuides>().OnTakenPart(Activity);
        End(true);
    }
}

void PracticeCave::TellTime(RepetitionSync::State state, uint32_t seconds)
{
    Field.Tell(RepetitionSync{state, seconds});
}

void PracticeCave::TellProgress()
{
    Field.Tell(RepetitionProgress{Killed, GetTask().Wolves});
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
