/*
 * Runs the player's rounds in the wolves' cave: he walks in or is brought by Enter, has to kill a
 * number of wolves before the time is over, and is led out again. Begin starts a round for the
 * present role, OnKilled counts, and End replaces the remaining time with a short one for leaving,
 * after which OnClosed moves him out. Role tells whose round it is, and EndTime and Times belong
 * to the one clock that counts.
 */
#include "practice/server/Cave.h"

#include "practice/land/CavePlaces.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t LeavingTime = 20;
constexpr auto PackSize = uint32_t(std::size(CavePlaces::Wolves));
constexpr float Threshold = 1.5f; // from the middle of its mouth
}

PracticeCave::PracticeCave(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeCave::OnBeginWanted);
}

PracticeCave::Task PracticeCave::GetTask() const
{
    // With three places for wolves, the night watch asks for 6 in 180 seconds and everything else
    // for 3 in 90.
    return Activity == PracticeActivity::NightWatch ? Task{180, 2 * PackSize} : Task{90, PackSize};
}

void PracticeCave::Enter(PracticeActivity activity)
{
    constexpr uint32_t pause = 2500;
    Field.Later(pause,
                [this, activity, visit = Field.GetPlayerId()]
                {
                    const PracticeHero& player = Field.GetPlayer();
                    // In these 2.5 seconds he may have died or gone elsewhere; then the wish is
                    // void.
                    if (visit == Field.GetPlayerId() && player.Map == MeadowPlaces::Map && !player.Strength.IsDead())
                    {
                        Activity = activity;
                        Field.MovePlayer(CavePlaces::Map, CavePlaces::Arrival);
                    }
                });
}

bool PracticeCave::IsInside() const
{
    return Field.GetPlayer().Map == CavePlaces::Map;
}

bool PracticeCave::HasTime() const
{
    // The time for leaving counts as well, since SetTime moves EndTime for it.
    return Role == Field.GetRole() && EndTime > Field.GetServer().GetTime();
}

// Who went to sleep inside wakes up before it, unless there is time left.
void PracticeCave::OnPlayerEntered()
{
    if (IsInside() && !HasTime())
    {
        Field.GetPlayer().Map = MeadowPlaces::Map;
        Field.GetPlayer().Place = MeadowPlaces::BeforeCave;
    }
}

void PracticeCave::OnPlayerCame()
{
    if (IsInside() && HasTime())
    {
        TellTime();
        TellProgress();
    }
    else if (IsInside())
    {
        Begin();
    }
    else if (Role == Field.GetRole())
    {
        // Forgetting the role also makes the running clock void, and keeps the end from being told
        // again on the next map.
        Role = 0;
        Field.Tell(RepetitionSync{RepetitionSync::State::Over, 0});
    }
}

void PracticeCave::OnPlayerWalked()
{
    const PracticeHero& player = Field.GetPlayer();
    if (player.Strength.IsDead())
    {
        return; // his game did not know it yet
    }
    // He arrives 6 away from the way out, well beyond the threshold of 1.5, so his first steps do
    // not lead him out again.
    if (IsInside() && glm::distance(player.Place, CavePlaces::WayOut) < Threshold)
    {
        LeadOut(MeadowPlaces::BeforeCave);
    }
    else if (player.Map == MeadowPlaces::Map && glm::distance(player.Place, MeadowPlaces::CaveMouth) < Threshold)
    {
        Activity = PracticeActivity::Cave;
        Field.MovePlayer(CavePlaces::Map, CavePlaces::Arrival);
    }
}

void PracticeCave::OnBeginWanted(const RepetitionRequest&)
{
    if (IsInside())
    {
        Begin();
    }
}

void PracticeCave::Begin()
{
    Role = Field.GetRole();
    IsClosing = false;
    Killed = 0;
    SetTime(GetTask().Seconds, &PracticeCave::OnTimeOver);
    TellTime();
    TellProgress();
    auto& neighbours = Field.Get<PracticeNeighbours>();
    for (const auto& [id, figure] : neighbours.GetAll())
    {
        if (figure->Map == CavePlaces::Map && figure->IsPresent)
        {
            neighbours.Hide(id);
        }
    }
    SendWolves();
}

void PracticeCave::SendWolves()
{
    Field.Get<PracticeNeighbours>().Add(MakeCaveWolves(Packs++)); // those who lie there still have their names
}

void PracticeCave::SetTime(uint32_t seconds, void (PracticeCave::*onOver)())
{
    EndTime = Field.GetServer().GetTime() + 1000 * seconds;
    // A clock is not taken back; an older one finds that Times has moved on and does nothing. If
    // the wolves fall after 40 of 90 seconds, End starts the next clock, and the first runs out at
    // 90 without effect.
    Field.Later(1000 * seconds,
                [this, time = ++Times, role = Role, onOver]
                {
                    if (time == Times && role == Role && role == Field.GetRole() && IsInside())
                    {
                        (this->*onOver)();
                    }
                });
}

void PracticeCave::OnKilled(const PracticeMonster& prey)
{
    if (prey.Map != CavePlaces::Map || IsClosing)
    {
        return;
    }
    ++Killed;
    TellProgress();
    // Checked before another pack is sent: in the night watch 3 killed bring the second pack, and
    // 6 end the round instead of bringing a third.
    if (Killed == GetTask().Wolves)
    {
        Field.Get<PracticeGuides>().OnTakenPart(Activity);
        End(true);
    }
    else if (Killed % PackSize == 0)
    {
        SendWolves();
    }
}

void PracticeCave::TellTime()
{
    const auto seconds = uint32_t(EndTime - Field.GetServer().GetTime()) / 1000;
    if (IsClosing)
    {
        Field.Tell(RepetitionClosing{seconds});
    }
    else
    {
        Field.Tell(RepetitionSync{RepetitionSync::State::Runs, seconds});
    }
}

void PracticeCave::TellProgress()
{
    Field.Tell(RepetitionProgress{Killed, GetTask().Wolves});
}

// Everybody has some time to leave.
void PracticeCave::End(bool isComplete)
{
    IsClosing = true;
    // TellTime reads both IsClosing and EndTime, so they are set before it.
    SetTime(LeavingTime, &PracticeCave::OnClosed);
    Field.Tell(RepetitionResult{isComplete});
    TellTime();
}

void PracticeCave::OnClosed()
{
    LeadOut(MeadowPlaces::BeforeKeeper);
}

// Who lies there is carried, and gets up outside.
void PracticeCave::LeadOut(const glm::vec2& place)
{
    PracticeStrength& strength = Field.GetPlayer().Strength;
    // With a MaxHP of 200 a dead player gets up with 100; a living one keeps what he has.
    strength.HP = strength.IsDead() ? strength.MaxHP / 2 : strength.HP;
    Field.MovePlayer(MeadowPlaces::Map, place);
}
