#pragma once

#include "platform/Ref.h"
#include "records/PetRecord.h"

// One of the player's pets. His list and its object in the world share it.
struct PetData : Counted, ListedPet
{
    PetData() = default;
    explicit PetData(ListedPet pet) : ListedPet(std::move(pet)) {}

    uint8_t LockPlace = 0; // what holds a locked one
};
