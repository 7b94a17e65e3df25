#pragma once

#include "logic/world/object/PetData.h"

// Holds a pet of the player for a stall or a trade, and frees it at the end. False for one that has left him, and for
// one that was not free at first.
class PetLock
{
public:
    PetLock() = default;
    PetLock(uint32_t pet, uint8_t place); // one of PetSysManager
    PetLock(PetLock&& other) noexcept { *this = std::move(other); }
    PetLock& operator=(PetLock&& other) noexcept;
    ~PetLock();

    uint32_t GetId() const { return Pet; } // also of one that has left; 0 for none
    const PetData* GetPet() const;
    explicit operator bool() const { return GetPet(); }

private:
    uint32_t Pet = 0;
    uint8_t Place = 0;
};
