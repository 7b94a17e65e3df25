/*
 * Carries out the player's request to use an item of his bag. A request is refused, turned into a
 * quest's offer, or fulfilled, and only in the last case is the item used up. Then the bag may
 * grow, quests, pets and helpers hear of the item, and health and mana rise up to their limits.
 */
#include "practice/server/things/Uses.h"

#include "practice/server/companions/Helpers.h"
#include "practice/server/companions/Pets.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Quests.h"
#include "practice/server/Sounds.h"
#include "practice/server/things/Things.h"
#include "records/ContainerRecords.h"

#include <algorithm>
#include <cstdlib>

PracticeUses::PracticeUses(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeUses::Use);
}

// The numbers are those of UseSpecialLimit.
enum UseLimit : uint32_t
{
    NeedsAllHP = 1,
    NeedsAllMP = 2,
    GivesHP = 4,
    GivesMP = 8
};

bool PracticeUses::CanUse(const PracticeHero& hero, const ItemBaseAttribute& item) const
{
    const PracticeStrength& strength = hero.Strength;
    const bool hasAllHP = strength.HP == strength.MaxHP, hasAllMP = strength.MP == strength.MaxMP;
    // With full HP and missing MP the forbidden bits are 4 and 2, together 6. An item that gives
    // HP is then refused, even if it gives MP as well, and so is one that needs full MP.
    const uint32_t forbidden = (hasAllHP ? GivesHP : NeedsAllHP) | (hasAllMP ? GivesMP : NeedsAllMP);
    return item.UseMode && !strength.IsDead() && hero.IsMeant(item) && !(item.UseSpecialLimit & forbidden);
}

// How long it cools down is left to the game, as with skills.
void PracticeUses::Use(const UseRequest& request)
{
    constexpr uint16_t byServer = 0; // of the ways in which items are used
    PracticeHero& player = Field.GetPlayer();
    PracticeThings& things = Field.Get<PracticeThings>();
    const ThingPlace place = request.Place;
    // An empty slot or a piece of equipment gives null here, which leaves the kind null too and
    // ends in the refusal below.
    const auto* item = std::get_if<ItemRecord>(player.Belongings.FindInBag(place));
    const ItemBaseAttribute* kind = item ? things.GetTable().FindItem(item->Id) : nullptr;
    const bool isSack = kind && kind->Type == ItemType::BagSack;
    if (!kind || kind->ItemUseType != byServer || !CanUse(player, *kind) ||
        (isSack && !things.HasClosedSlots(ContainerType::NormalBag, 1)))
    {
        Field.Tell(ItemUseAnswer{true, place});
        return;
    }
    if (const uint32_t quest = Field.Get<PracticeQuests>().FindQuestOf(item->Id))
    {
        Field.Tell(ItemUseAnswer{true, place}); // it is free again, and the offer holds it
        Field.Get<PracticeQuests>().OfferByThing(quest, place);
        return;
    }
    Field.Tell(ItemUsed{place, item->Id});

    // This has to be a copy, because the item points into the slot that Put is about to overwrite.
    // After that only the kind is used, which lies in the table.
    ItemRecord rest = *item;
    // A stack smaller than what one use takes is emptied and does not wrap around.
    rest.Count -= std::min<uint16_t>(rest.Count, kind->UseConsume);
    things.Put(place, rest.Count == 0 ? ThingRecord() : rest);
    if (isSack)
    {
        things.Enlarge(ContainerType::NormalBag, 1);
    }

    Field.Get<PracticeQuests>().ShowThing(kind->Id);
    Field.Get<PracticePets>().Eat(*kind);
    Field.Get<PracticeHelpers>().Eat(*kind);
    if (kind->UseSpecialLimit & (GivesHP | GivesMP))
    {
        PlaySound(Field, PracticeSound::Swallow);
    }
    // Text that does not begin with a number gives 0.
    const auto gain = uint32_t(std::atoi(kind->SpecialValue.c_str()));
    PracticeStrength& strength = player.Strength;
    strength.HP = std::min(strength.HP + (kind->UseSpecialLimit & GivesHP ? gain : 0), strength.MaxHP);
    strength.MP = std::min(strength.MP + (kind->UseSpecialLimit & GivesMP ? gain : 0), strength.MaxMP);
    // The new values are told even if neither has changed.
    Field.Get<PracticeFighters>().TellHealth(Field.GetPlayerId(), strength);
}
