#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/pet/PetPage.h"

// A pet that the player looks at: somebody's in a trade, a stall or a link.
class PetViewUI final : public GameManager, public PetPage, public Singleton<PetViewUI>
{
public:
    void SetUp() override;
    void Step() override;

    // As it is now.
    void Show(const PetRecord& pet);
};
