#pragma once

#include "logic/pet/PetEventHub.h"

// What scripts can do with pets (table "PET"), and hear of them ("onPetCalledEvent").
class PetSysScript final : public IPetEvent
{
public:
    void SetUp();

private:
    void OnPetCalled(uint32_t pet) override;
};
