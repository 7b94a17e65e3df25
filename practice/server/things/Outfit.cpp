/*
 * Swaps pieces between bag and body and works out from the worn ones how a hero looks and how
 * strong he is. Wear checks both directions of the swap, answers, and then changes the slots.
 * Dress derives parts and strength from the worn slots, and OnChanged runs it before it tells the
 * player, since the messages read its results. Dress also runs for remembered heroes and for new
 * roles.
 */
#include "practice/server/things/Outfit.h"

#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/things/Things.h"
#include "records/ContainerRecords.h"

// By the type of the piece. Rings fit two slots.
static bool IsSlotFor(int32_t slot, uint16_t type)
{
    constexpr int32_t firstRing = 9;
    // Slots 0 to 9 take types 1 to 10, and later slots take the type of their own number. So type
    // 10 fits slots 9 and 10, and slot 12 takes type 12.
    return type == (slot <= firstRing ? slot + 1 : slot);
}

PracticeOutfit::PracticeOutfit(PracticeField& field) : PracticeArea(field), Things(field.Get<PracticeThings>())
{
    On(&PracticeOutfit::Wear);
}

void PracticeOutfit::OnRemembered(uint64_t)
{
    // All heroes are dressed, not just the one being played.
    for (auto& [role, hero] : Field.GetHeroes())
    {
        Dress(hero);
    }
}

void PracticeOutfit::OnPlayerCame()
{
    TellStrength();
}

void PracticeOutfit::OnChanged()
{
    PracticeHero& player = Field.GetPlayer();
    Dress(player);
    TellLook();
    TellStrength();
    Field.Get<PracticeFighters>().TellHealth(Field.GetPlayerId(), player.Strength); // it may have been more
}

bool PracticeOutfit::CanWear(const PracticeHero& hero, const ThingRecord& thing, int32_t slot) const
{
    // Anything but equipment gives null here and can't be worn.
    const auto* piece = std::get_if<EquipmentRecord>(&thing);
    const EquipBaseAttribute* kind = piece ? Things.GetTable().FindPiece(piece->Id) : nullptr;
    return kind && piece->AppraisalScores == 0 && IsSlotFor(slot, kind->EquipType) && hero.IsMeant(*kind);
}

// The slots in the bag and on his body change their contents; one of them may be empty.
void PracticeOutfit::Wear(const EquipRequest& request)
{
    const ThingPlace inBag = request.InBag, onBody = {ContainerType::Worn, request.WornSlot};
    PracticeHero& player = Field.GetPlayer();
    const ThingRecord *carried = player.Belongings.FindInBag(inBag), *worn = player.Belongings.Find(onBody);
    // Each side is checked only if it holds something: the carried piece must fit the body, the
    // worn one must belong in the bag it goes to. Two empty slots are refused.
    const bool isDone = carried && worn && !(IsEmpty(*carried) && IsEmpty(*worn)) &&
                        (IsEmpty(*carried) || CanWear(player, *carried, onBody.Slot)) &&
                        (IsEmpty(*worn) || Things.GetTable().Find(worn)->BagFlag == inBag.Container);
    Field.Tell(EquipAnswer{!isDone, inBag, request.WornSlot, request.Action});
    if (!isDone)
    {
        return;
    }
    // Both are copied first, as the pointers lead to the slots that are emptied below. Binding
    // changes only the copy that is then put on.
    ThingRecord putOn = *carried;
    const ThingRecord takenOff = *worn;
    Things.GetTable().Bind(putOn, ThingBinding::WhenWorn);
    Things.Put(inBag, {});
    Things.Put(onBody, {});
    Things.Put(inBag, takenOff);
    Things.Change(onBody, putOn);
}

void PracticeOutfit::Dress(PracticeHero& hero)
{
    AttributeBlock gains;
    // Looks and gains start from the bare body each time, so repeated calls don't add up and a
    // piece taken off leaves nothing behind.
    hero.Parts = hero.Body;
    for (const ThingRecord& thing : hero.Belongings.Slots[ContainerType::Worn])
    {
        const auto* piece = std::get_if<EquipmentRecord>(&thing);
        const EquipBaseAttribute* kind = piece ? Things.GetTable().FindPiece(piece->Id) : nullptr;
        // Each piece changes the parts left by the one before it, so the order of the slots
        // counts.
        hero.Parts = kind ? kind->Dress(hero.Parts) : hero.Parts;
        for (size_t i = 0; kind && i < kind->Strengths.size(); ++i)
        {
            const auto& [gain, values] = kind->Strengths[i];
            gains.Set(gain, gains.Get(gain) + values.at(piece->Conso));
        }
    }
    PracticeStrength& strength = hero.Strength;
    const PracticeStrength bare = PracticeHero::GetBareStrength(strength.Level);
    strength.MaxHP = bare.MaxHP + uint32_t(gains.Get(AttributeKind::MaxHp));
    strength.MaxMP = bare.MaxMP + uint32_t(gains.Get(AttributeKind::MaxMp));
    // A lower maximum cuts the health: 90 becomes 80 when the maximum falls to 80. A higher one
    // doesn't heal.
    strength.HP = std::min(strength.HP, strength.MaxHP);
    strength.MP = std::min(strength.MP, strength.MaxMP);
    strength.Gains = gains;
}

void PracticeOutfit::TellStrength()
{
    using enum AttributeKind;
    const PracticeStrength& strength = Field.GetPlayer().Strength;
    OwnAttributes own;
    // The receiver knows the values by position alone: three maxima, then the six gains in the
    // order listed. The iterator isn't checked, so there must be room for nine.
    auto next = own.Attributes.begin();
    for (uint32_t maximum : {strength.MaxHP, strength.MaxMP, PracticeStrength::MaxSP})
    {
        *next++ = maximum;
    }
    for (AttributeKind kind : {MinAttack, MaxAttack, Defence, MinMagicAk, MaxMagicAk, MagicDefence})
    {
        *next++ = uint32_t(strength.Gains.Get(kind));
    }
    Field.Tell(own);
}

void PracticeOutfit::TellLook()
{
    Field.Tell(AppearanceChange{Field.GetPlayerId(), Field.GetPlayer().Parts});
}
