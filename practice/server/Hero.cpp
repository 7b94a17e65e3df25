/*
 * Builds the player's hero from a role record and judges by level and bit masks whether a thing
 * suits him.
 */
#include "practice/server/Hero.h"

#include "logic/thing/ThingAttributes.h"
#include "practice/land/MeadowPlaces.h"

// Weapons and shoulder plates are things.
PracticeHero::PracticeHero(const RoleRecord& role)
    : Look(role.Look), Body(role.Parts), Place(MeadowPlaces::Arrival), Strength(GetBareStrength(role.Level)),
      Exp(25u * role.Level)
{
    Body[AvatarPart::RightHold] = Body[AvatarPart::Shoulder] = {};
}

PracticeStrength PracticeHero::GetBareStrength(uint8_t level)
{
    // At level 10 that is 190 HP and 100 MP, and both begin full.
    return PracticeStrength(level, 90u + 10u * level, 100);
}

bool PracticeHero::IsMeant(const ThingAttribute& thing) const
{
    return Strength.Level >= thing.PlayLv && (Look.Job & thing.CharacterClass) && (Look.Race & thing.Race) &&
           (Look.Sex & thing.Sex);
}
