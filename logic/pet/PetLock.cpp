/*
 * Ties a lock taken in PetSysManager to the life of an object that can be moved but not copied.
 */
#include "logic/pet/PetLock.h"

#include "logic/pet/PetSysManager.h"

PetLock::PetLock(uint32_t pet, uint8_t place)
{
    if (PetSysManager::Instance().LockPet(pet, place))
    {
        Pet = pet;
        Place = place;
    }
}

PetLock& PetLock::operator=(PetLock&& other) noexcept
{
    // The former lock goes to the other object, whose destructor then frees it.
    std::swap(Pet, other.Pet);
    std::swap(Place, other.Place);
    return *this;
}

PetLock::~PetLock()
{
    if (GetPet())
    {
        PetSysManager::Instance().UnlockPet(Pet);
    }
}

const PetData* PetLock::GetPet() const
{
    // The manager may be gone before the last lock is, so its existence is checked first.
    const PetData* pet = Pet != 0 && PetSysManager::Exists() ? PetSysManager::Instance().FindPet(Pet) : nullptr;
    return pet && pet->State == PetState::Locked && pet->LockPlace == Place ? pet : nullptr;
}
