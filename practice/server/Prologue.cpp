#include "practice/server/Prologue.h"

#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/Quests.h"

PracticePrologue::PracticePrologue(PracticeField& field) : PracticeArea(field)
{
    On(&PracticePrologue::OnVictorySeen);
    field.GetMemory().KeepOfRoles("prologue", Heroes);
}

void PracticePrologue::Begin(uint32_t roleId, const RoleRecord& role)
{
    const auto pause = Field.GetServer().Pause();
    if (Heroes.try_emplace(roleId, true).second)
    {
        Field.GetHero(roleId, role).Map = Map;
    }
}

// Also when he has left the game before he flew.
void PracticePrologue::OnPlayerCame()
{
    if (Field.GetPlayer().Map == Map && !IsNew(Field.GetRole()))
    {
        Field.Get<PracticeQuests>().TellNote(PracticeQuests::CallTheDragon);
    }
}

void PracticePrologue::OnKilled(const PracticeMonster&)
{
    if (Field.GetPlayer().Map == Map && IsNew(Field.GetRole()))
    {
        Field.Tell(PrologueEnded());
    }
}

// A hero who has fallen meanwhile gets up there.
void PracticePrologue::OnVictorySeen(const PrologueEnded&)
{
    PracticeHero& player = Field.GetPlayer();
    if (player.Map == Map)
    {
        Heroes[Field.GetRole()] = false;
        player.Strength.HP = player.Strength.MaxHP;
        Field.MovePlayer(Map, MeadowPlaces::BeforeKeeper);
    }
}

// His game has set out by then, and brings him there when it has landed.
void PracticePrologue::Fly()
{
    constexpr uint32_t pause = 1000;
    Field.Later(pause,
                [this]
                {
                    if (Field.GetPlayer().Map == Map)
                    {
                        Field.MovePlayer(MeadowPlaces::Map, MeadowPlaces::Arrival);
                    }
                });
}
