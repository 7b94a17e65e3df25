#pragma once

#include "logic/pet/PetEventHub.h"

// The functions of scripts for pets (table "PET"), and the one that they hear from ("onPetCalledEvent").
class PetSysScript final : public IPetEvent
{
public:
    void SetUp();

private:
    void OnPetCalled(uint32_t pet) override;
};
