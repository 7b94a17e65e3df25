/*
 * Plays a sound by letting the player's hero start the skill of that number, unless he is alive
 * and in a chant.
 */
#include "practice/server/Sounds.h"

#include "practice/server/Field.h"
#include "records/SkillRecords.h"

void PlaySound(PracticeField& field, PracticeSound sound)
{
    const PracticeHero& player = field.GetPlayer();
    if (player.Chant == 0 || player.Strength.IsDead()) // else it would end his chant
    {
        field.TellOnMap(
            SkillStart{.Caster = field.GetPlayerId(), .Skill = uint16_t(sound), .Level = 1, .TakesEffect = true});
    }
}
