#include "practice/server/Prologue.h"

#include "practice/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Quests.h"

PracticePrologue::PracticePrologue(PracticeField& field) : PracticeArea(field)
{
    On(10011, &PracticePrologue::OnVictorySeen);
}

void PracticePrologue::Begin(uint32_t roleId, const RoleRecord& role)
{
    const auto pause = Field.GetServer().Pause();
    if (Heroes.try_emplace(roleId, true).second)
    {
        Field.GetHero(roleId, role).Map = Map;
    }
}

void PracticePrologue::OnKilled(const PracticeMonster&)
{
    if (Field.GetPlayer().Map == Map && IsNew(Field.GetRole()))
    {
        PracticeRecord record(10011);
        record.At(4);
        Field.Tell(std::move(record));
    }
}

// Whoever has fallen meanwhile gets up there.
void PracticePrologue::OnVictorySeen(const NetMessage&)
{
    PracticeHero& player = Field.GetPlayer();
    if (player.Map == Map)
    {
        Heroes[Field.GetRole()] = false;
        player.Strength.HP = player.Strength.MaxHP;
        Field.MovePlayer(Map, MeadowPlaces::BeforeKeeper);
        Field.Get<PracticeQuests>().TellNote(PracticeQuests::CallTheDragon);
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
