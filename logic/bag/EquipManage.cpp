/*
 * Checks wishes to put equipment on or take it off, and sends those that pass to the server. Equip
 * looks at the place, the wearer, the slot and the piece worn there, then at the registered
 * checks, before it calls Ask; Unequip finds a place in the bag instead. Sent means only that a
 * request went out. A refusal comes later in OnAnswer, which frees both places that Ask had named.
 */
#include "logic/bag/EquipManage.h"

#include "core/message/TellPlayer.h"
#include "logic/world/object/GameObjectManager.h"

using enum EquipResult;

namespace
{
// A ring fits two slots. From the second one on, slots have the numbers of their types.
constexpr int32_t FirstRing = 9, SecondRing = 10, LastSlot = 12;
constexpr uint16_t RingType = 10;

bool IsSlotFor(int32_t wornSlot, const Equipment& piece)
{
    // Slots 0 to 9 take types 1 to 10, and slots 10 to 12 take the type of the same number. Slots
    // 9 and 10 therefore both give 10, the ring.
    const int32_t type = wornSlot <= FirstRing ? wornSlot + 1 : wornSlot;
    return type == piece.GetEquipType() && wornSlot >= 0 && wornSlot <= LastSlot;
}

ThingPlace GetWornPlace(int32_t wornSlot)
{
    return {ContainerType::Worn, wornSlot};
}

// For a second ring the free one of its slots. What has none of its own is held like a weapon.
int32_t FindSlotFor(const Equipment& piece)
{
    const uint16_t type = piece.GetEquipType();
    const ThingContainers& things = ThingContainers::Instance();
    // With both ring slots taken the first one is chosen, so its ring is exchanged.
    if (type == RingType && !things.IsFree(GetWornPlace(FirstRing)) && things.IsFree(GetWornPlace(SecondRing)))
    {
        return SecondRing;
    }
    // Type 3 goes to slot 2, type 10 to slot 9 and type 11 to slot 11. Types above 12 go to slot
    // 0, and so does type 0, for which the maximum prevents -1.
    return type > LastSlot ? 0 : type > RingType ? type : std::max(type - 1, 0);
}

EquipResult Ask(const ThingPlace& inBag, int32_t wornSlot, EquipAction action)
{
    const bool isSent = ThingContainers::Instance().Ask(EquipRequest{inBag, uint8_t(wornSlot), action},
                                                        ThingLockState::Equip, {inBag, GetWornPlace(wornSlot)});
    return isSent ? Sent : Impossible;
}
}

const Equipment* EquipManage::GetEquipment(int32_t wornSlot) const
{
    const Thing* thing = FindThing(GetWornPlace(wornSlot));
    return thing ? thing->AsEquipment() : nullptr;
}

EquipResult EquipManage::CheckWearer(const Equipment& piece) const
{
    const Player& player = GetMainPlayer();
    const EquipBaseAttribute& needs = piece.GetAttributes();
    if (!piece.IsAppraised())
    {
        return NotAppraised;
    }
    // Class, race and sex are bit masks, and one common bit is enough. A piece with the mask 5
    // suits a wearer with 1 or 4, but not one with 2.
    if (!(player.GetLook().Job & needs.CharacterClass))
    {
        return WrongClass;
    }
    if (!(player.GetLook().Race & needs.Race))
    {
        return WrongRace;
    }
    if (player.GetLevel() < needs.PlayLv)
    {
        return LevelTooLow;
    }
    // Here Sent means that nothing about the wearer forbids the piece; nothing has gone out yet.
    return player.GetLook().Sex & needs.Sex ? Sent : WrongSex;
}

EquipResult EquipManage::Equip(const ThingPlace& place, int32_t wornSlot)
{
    const Thing* thing = FindThing(place);
    if (!thing || thing->IsLocked() || !IsBag(place.Container))
    {
        return Impossible;
    }
    const Equipment* piece = thing->AsEquipment();
    if (!piece)
    {
        return NotEquipment;
    }
    if (const EquipResult result = CheckWearer(*piece); result != Sent)
    {
        return result;
    }
    if (wornSlot != AnySlot && !IsSlotFor(wornSlot, *piece))
    {
        return WrongSlot;
    }
    const int32_t slot = wornSlot == AnySlot ? FindSlotFor(*piece) : wornSlot;
    const Equipment* worn = GetEquipment(slot);
    // The worn piece comes into the place that the new one leaves, so both must belong in the same
    // bag.
    const bool fitsBag = !worn || worn->GetAttributes().BagFlag == piece->GetAttributes().BagFlag;
    // The call is true as soon as one check forbids it, hence the negation inside. These checks
    // are asked last, when all else permits the change.
    if (!fitsBag || (worn && worn->IsLocked()) ||
        Checks.NotifyUntil([&](IEquipEquipmentCheck& check) { return !check.CanEquip(slot, *piece); }))
    {
        return Impossible;
    }
    return Ask(place, slot, worn ? EquipAction::Exchange : EquipAction::PutOn);
}

EquipResult EquipManage::Unequip(int32_t wornSlot, int32_t bagSlot)
{
    const Equipment* piece = GetEquipment(wornSlot);
    if (!piece)
    {
        return NothingWorn;
    }
    if (piece->IsLocked())
    {
        return Impossible;
    }
    const ContainerType type = piece->GetAttributes().BagFlag;
    const ThingContainers& things = ThingContainers::Instance();
    const ThingPlace place = {type, bagSlot == AnySlot ? things.FindFreeSlot(type) : bagSlot};
    // A slot that was searched for and one that the caller chose pass the same test; only the
    // reason given differs.
    if (!things.IsFree(place))
    {
        return bagSlot == AnySlot ? BagFull : SlotTaken;
    }
    if (Checks.NotifyUntil([&](IEquipEquipmentCheck& check) { return !check.CanUnequip(wornSlot, *piece); }))
    {
        return Impossible;
    }
    return Ask(place, wornSlot, EquipAction::TakeOff);
}

void EquipManage::ShowEquipError(EquipResult result)
{
    // Results without a text here, such as Sent, WrongSlot and Impossible, show nothing, so
    // callers may pass on whatever they got.
    switch (result)
    {
    case WrongClass: return TellPlayer("EM_ClassError");
    case WrongRace: return TellPlayer("EM_RaceError");
    case LevelTooLow: return TellPlayer("EM_LevelError");
    case WrongSex: return TellPlayer("EM_SexError");
    case NotAppraised: return TellPlayer("EM_CanNotEquipOfAppraisal");
    case BagFull: return TellPlayer("NBagFull");
    default: return;
    }
}

// Nothing is to be done when it is granted: the pieces come and go by themselves.
void EquipManage::OnAnswer(const EquipAnswer& answer)
{
    if (answer.IsRefused)
    {
        // The lock state must be the one that Ask was given, and both places are freed since both
        // were part of the request.
        ThingContainers::Instance().Free(answer.InBag, ThingLockState::Equip);
        ThingContainers::Instance().Free(GetWornPlace(answer.WornSlot), ThingLockState::Equip);
    }
}
