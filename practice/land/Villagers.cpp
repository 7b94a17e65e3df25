/*
 * Keeps the villagers as one constant table, from which GetVillagers gives out all rows and
 * FindVillager the number that belongs to a name. A row joins where somebody stands, what he says
 * and which services he offers. Somebody at home in two places has two rows, each with its own Npc
 * and Name, joined by SameAs.
 */
#include "practice/land/Villagers.h"

#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "records/TalkRecords.h"

#include <algorithm>

namespace
{
// Both bits together; the two rows of the ferryman go without them.
constexpr uint32_t HasQuests = GivesQuests | TakesQuests;
// The fields must stand in the order of the struct, and what is left out takes its default: the
// Smith has Function 0, thus no menu. SameAs has to be spelled exactly like the Name of the other
// row: the Boatman has "Ferryman" there, so GetCalling gives the same word for 2005 and 2006.
constexpr Villager Villagers[] = {
    {.Npc = 2001,
     .Name = "Smith",
     .Map = MeadowPlaces::Map,
     .Place = MeadowPlaces::Smith,
     .Height = 2.5f,
     .OwnName = "Han",
     .Sign = "Smith",
     .Call = "Mind the sparks!",
     .Greeting = "Good steel wants a hot fire and a cool head. This one has burned for forty years, and I have not.",
     .Purpose = "Mends and forges",
     .Services = HasQuests | SellsThings | ForgesThings},
    {.Npc = 2002,
     .Name = "Keeper",
     .Map = MeadowPlaces::Map,
     .Place = MeadowPlaces::Keeper,
     .Height = 2.6f,
     .OwnName = "Lan",
     .Sign = "Storehouse",
     .Call = "Your things are safe with me.",
     .Greeting = "Everything in this house has its shelf and its number. What you leave here, you will find again.",
     .Purpose = "Looks after what you cannot carry",
     .Services = HasQuests | KeepsThings | FoundsGuilds | HasFunction | HoldsAuctions,
     .Function = 1},
    {.Npc = 2003,
     .Name = "Jeweller",
     .Map = MeadowPlaces::Map,
     .Place = MeadowPlaces::Jeweller,
     .Height = 2.6f,
     .OwnName = "Yu",
     .Sign = "Jeweller",
     .Call = "Come and see how they shine!",
     .Greeting = "Hold it against the sun. Do you see the little star in it? In the hilt of a sword it would look "
                 "splendid.",
     .Purpose = "Buys and sets gems",
     .Services = HasQuests | HasFunction | WorksOnGems | AppraisesThings | ReadsMaps,
     .Function = 2},
    {.Npc = 2004,
     .Name = "Trainer",
     .Map = MeadowPlaces::Map,
     .Place = MeadowPlaces::Trainer,
     .Height = 2.6f,
     .OwnName = "Shan",
     .Sign = "Trainer",
     .Call = "Feet apart, back straight!",
     .Greeting = "The straw men do not hit back. The wolves behind the wall do.",
     .Purpose = "Teaches to fight",
     .Services = HasQuests | HasFunction | TeachesPets | WorksOnSouls,
     .Function = 3},
    {.Npc = 2005,
     .Name = "Ferryman",
     .Map = ShorePlaces::Map,
     .Place = {3.6f, 5.5f},
     .Height = 2.6f,
     .OwnName = "Wen",
     .Sign = "Ferryman",
     .Call = "Back over the water?",
     .Greeting = "Forty years I have rowed across this lake, and it has never been the same one twice.",
     .Purpose = "Rows you back to the meadow",
     .Services = HasFunction,
     .Function = 4},
    {.Npc = 2006,
     .Name = "Boatman",
     .Map = MeadowPlaces::Map,
     .Place = MeadowPlaces::Ferryman,
     .Height = 2.6f,
     .OwnName = "Wen",
     .Sign = "Ferryman",
     .Call = "Over the water?",
     .Greeting = "Every evening somebody asks me what is over there. Every evening I say: get in, and look.",
     .Purpose = "Rows you to the shore across the lake",
     .Services = HasFunction,
     .Function = 5,
     .SameAs = "Ferryman"},
};
}

std::span<const Villager> GetVillagers()
{
    // The table lasts as long as the program, so callers may keep the span.
    return Villagers;
}

uint32_t FindVillager(const std::string& name)
{
    // Compares the letters with Name, not with OwnName or Sign: "Boatman" gives 2006, while "Wen"
    // gives 0.
    const auto found = std::ranges::find(Villagers, name, &Villager::Name);
    return found == std::end(Villagers) ? 0 : found->Npc;
}
