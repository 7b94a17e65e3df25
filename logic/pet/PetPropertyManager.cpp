/*
 * Applies the server's notices about numbers and names to the PetData that PetSysManager owns,
 * then lets PetEventHub tell the listeners. The two requests only send; what they ask for changes
 * here when the matching notice arrives. Data and world object are separate and share the pet's
 * id, so a level or a name may have to reach both.
 */
#include "logic/pet/PetPropertyManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/pet/PetEventHub.h"
#include "logic/pet/PetSysManager.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <cstdlib>

namespace
{
PetData* FindPet(uint32_t id)
{
    return PetSysManager::Instance().FindPet(id);
}

void SetLoyalty(PetData& pet, uint8_t loyalty)
{
    // The exchange stores the new value and yields the old one. From 60 to 55 the gain is -5,
    // which tells of a decrease by 5; an equal value tells nothing.
    const int32_t gain = loyalty - std::exchange(pet.Loyalty, loyalty);
    if (gain != 0)
    {
        TellPlayer(gain > 0 ? "PetSys_LoyaltyInc" : "PetSys_LoyaltyDec",
                   {{u"{%value}", Format(u"%d", std::abs(gain))}});
    }
}
}

void PetPropertyManager::SetUp()
{
    Receive(&PetPropertyManager::OnValue);
    Receive(&PetPropertyManager::OnLevelUp);
    Receive(&PetPropertyManager::OnRenamed);
    Receive(&PetPropertyManager::OnPointsAssigned);
    Receive(&PetPropertyManager::OnExtraAttribute);
    Receive(&PetPropertyManager::OnMaxima);
    GameObjectPropertyManager::Instance().AddListener(this);
}

void PetPropertyManager::RequestAssignPotential(uint32_t pet, const std::array<uint16_t, 5>& points)
{
    const PetData* data = FindPet(pet);
    if (data && data->State == PetState::Locked)
    {
        return TellPlayer("PetSys_UsePotentialLock");
    }
    // A pet that is not in the list is dropped without a message. The points are not deducted here
    // but set by OnPointsAssigned.
    if (data)
    {
        SendRecord(AssignPetPointsRequest{.Pet = pet, .Points = points});
    }
}

void PetPropertyManager::RequestRename(uint32_t pet, const std::u16string& name)
{
    SendRecord(RenamePetRequest{.Pet = pet, .Name = name});
}

void PetPropertyManager::OnValue(const PetValue& value)
{
    using enum PetValue::Kind;
    PetData* pet = FindPet(value.Pet);
    if (!pet)
    {
        return;
    }
    switch (value.What)
    {
    case HP: pet->HP = value.Value; break;
    case MP: pet->MP = value.Value; break;
    case Exp: pet->Exp = value.Value; break;
    // The value travels as 32 bits for each kind, while energy and loyalty are kept in one byte.
    case Energy: pet->Energy = uint8_t(value.Value); break;
    case Loyalty: SetLoyalty(*pet, uint8_t(value.Value)); break;
    case ExtraStatus: pet->ExtraStatus = value.Value; break;
    // An unknown kind changes nothing, so it leaves without notifying the listeners.
    default: return;
    }
    PetEventHub::Instance().NotifyChanged();
}

void PetPropertyManager::OnMaxima(const PetMaxima& maxima)
{
    if (PetData* pet = FindPet(maxima.Pet))
    {
        pet->MaxHP = maxima.MaxHP;
        pet->MaxMP = maxima.MaxMP;
        pet->CombatValues = maxima.CombatValues;
        PetEventHub::Instance().NotifyChanged();
    }
}

void PetPropertyManager::OnLevelUp(const PetLevelUp& levelUp)
{
    PetData* pet = FindPet(levelUp.Pet);
    if (!pet)
    {
        return;
    }
    pet->Level = levelUp.Level;
    pet->Exp = levelUp.Exp;
    pet->NextExp = levelUp.NextExp;
    pet->MaxHP = levelUp.MaxHP;
    pet->HP = levelUp.HP;
    pet->MaxMP = levelUp.MaxMP;
    pet->MP = levelUp.MP;
    pet->Attributes = levelUp.Attributes;
    pet->CombatValues = levelUp.CombatValues;
    pet->PotentialPoints = levelUp.PotentialPoints;
    // Level is already set at this point, so the text shows the new one.
    TellPlayer("PetSys_LevelUp", {{u"{%name}", pet->Name}, {u"{%value}", Format(u"%u", pet->Level)}});
    // Only a pet that is out has an object in the world. For the others the new numbers are all
    // there is to update.
    if (GameObject* object = GameObjectManager::Instance().Find<Pet>(levelUp.Pet))
    {
        EffectManager::Instance().CreateEffect({"t_chongwushengji_00.eff", EffectKind::Follow}, {levelUp.Pet});
        object->ShowModel(); // it may have grown
    }
    PetEventHub::Instance().NotifyChanged();
}

void PetPropertyManager::OnPointsAssigned(const PetPointsAssigned& assigned)
{
    if (PetData* pet = FindPet(assigned.Pet))
    {
        pet->Attributes = assigned.Attributes;
        pet->PotentialPoints = assigned.PotentialPoints;
        PetEventHub::Instance().NotifyChanged();
    }
}

void PetPropertyManager::OnExtraAttribute(const PetExtraAttribute& extra)
{
    PetData* pet = FindPet(extra.Pet);
    // The index comes from the server and is checked before it is used. With a bad one the status
    // is not taken either.
    if (pet && extra.Index < pet->ExtraAttributes.size())
    {
        pet->ExtraAttributes[extra.Index] = extra.Value;
        pet->ExtraStatus = extra.ExtraStatus;
        PetEventHub::Instance().NotifyChanged();
    }
}

void PetPropertyManager::OnRenamed(const PetRenamed& renamed)
{
    if (PetData* pet = FindPet(renamed.Pet))
    {
        pet->Name = renamed.Name;
    }
    // A pet of another player has no PetData here, only an object, while one of his own that is
    // not out has only the data. So each is looked up by itself.
    if (PetObject* object = GameObjectManager::Instance().Find<PetObject>(renamed.Pet))
    {
        object->SetName(renamed.Name);
    }
    PetEventHub::Instance().NotifyChanged();
}

// Also when a fight has changed it.
void PetPropertyManager::OnPropertyChanged(uint32_t object, ObjectProperty)
{
    // The event names the object whose property changed, which need not be a pet. Only those in
    // the player's list concern the listeners.
    if (FindPet(object))
    {
        PetEventHub::Instance().NotifyChanged();
    }
}
