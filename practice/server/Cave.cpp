#include "practice/server/Cave.h"

#include "practice/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Guides.h"
#include "practice/ShorePlaces.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t Seconds = 90, LeavingTime = 20;
constexpr uint32_t Wolves = 3;
constexpr uint8_t Over = 0, Runs = 2; // codes of its time
}

PracticeCave::PracticeCave(PracticeField& field) : PracticeArea(field)
{
    On(25606, &PracticeCave::OnBeginWanted);
}

void PracticeCave::Enter()
{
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
    TellTime(Runs, Seconds);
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
        TellTime(Runs, uint32_t(EndTime - Field.GetServer().GetTime()) / 1000);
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
        Field.Get<PracticeGuides>().OnCaveCleared();
        End(true);
    }
}

void PracticeCave::TellTime(uint8_t code, uint32_t seconds)
{
    PracticeRecord record(25604);
    record.At(11).Write(code);
    record.At(12).Write(seconds);
    Field.Tell(std::move(record));
}

void PracticeCave::TellProgress()
{
    PracticeRecord record(25610);
    record.At(12).Write(Killed);
    record.At(16).Write(Wolves);
    Field.Tell(std::move(record));
}

// Everybody has some time to leave.
void PracticeCave::End(bool isComplete)
{
    Visit = 0;
    PracticeRecord result(25602);
    result.At(6).Write(uint8_t(isComplete));
    Field.Tell(std::move(result));
    PracticeRecord leave(25601);
    leave.At(8).Write(LeavingTime);
    Field.Tell(std::move(leave));
    Field.Later(1000 * LeavingTime,
                [this, visits = Visits]
                {
                    if (Visits == visits && Role == Field.GetRole())
                    {
                        TellTime(Over, 0);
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
