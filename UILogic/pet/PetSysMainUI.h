#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/pet/PetEventHub.h"
#include "UILogic/pet/PetHatchUI.h"
#include "UILogic/pet/PetList.h"
#include "UILogic/pet/PetPage.h"
#include "UILogic/window/NameBox.h"

// The player's pets, and what he does with them. A second page of the window has his mounts (MountMainUI).
class PetSysMainUI final : public GameManager, public PetPage, public IPetEvent, public Singleton<PetSysMainUI>
{
public:
    void SetUp() override;
    void Step() override;

    // Asks for a new name.
    void ShowRenamePanel(uint32_t pet);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override;
    void OnHidden() override;
    void Refresh() override;
    void OnPetsChanged() override { RefreshLater(); }
    void OnHatchingWanted(const ThingPlace& egg) override { Hatching.OpenFor(egg); }

    void Act(int32_t button, const PetData& pet);
    void AddPoint(size_t attribute, int32_t point);

    PetList Pets;
    uint32_t Chosen = 0;              // the pet that the points are for
    std::array<uint16_t, 5> Points{}; // that he has given but not confirmed
    PetHatchUI Hatching;
    NameBox Renaming;
};
