#include "practice/server/Prologue.h"

#include "practice/MeadowPlaces.h"
#include "practice/server/Field.h"

void PracticePrologue::OnKilled()
{
    if (Field.GetPlayer().Map == Map && IsNew(Field.Role))
    {
        PracticeRecord record(10011);
        record.At(4);
        Field.Tell(std::move(record));
    }
}

// Whoever has fallen meanwhile gets up there.
void PracticePrologue::OnRequest(const NetMessage&)
{
    PracticeHero& player = Field.GetPlayer();
    if (player.Map == Map)
    {
        Heroes[Field.Role] = false;
        player.Strength.HP = player.Strength.MaxHP;
        Field.MovePlayer(Map, MeadowPlaces::BeforeKeeper);
        Field.Quests.TellNote(PracticeQuests::CallTheDragon);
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
