#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/pet/PetEventHub.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/pet/PetList.h"
#include "UILogic/window/MoneyTexts.h"

// Refines a pet at somebody who can do that: it becomes a soul, or nothing happens. Pearls make it more likely.
class PetArtficeUI final : public GameManager,
                           public LayoutWindow,
                           public ICellOwner,
                           public IBagUIEvent,
                           public IContainerEvent,
                           public IPetEvent,
                           public INPCTalkInjector,
                           public Singleton<PetArtficeUI>
{
public:
    void SetUp() override;

private:
    std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) override;
    void OnTalkEntrySelected(uint32_t npc, uint32_t entry) override;

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override;
    void Refresh() override;
    void OnPetsChanged() override { RefreshLater(); }
    void OnThingsChanged() override { RefreshLater(); } // the pearls may be gone

    CellView GetCell(int32_t id) const override;
    HandSource GetHandSource(int32_t) const override
    {
        return {.Kind = AidCount ? HandKind::PetArtfice : HandKind::None};
    }
    HandTarget GetHandTarget(int32_t) const override { return {HandKind::PetArtfice, 0}; }
    void OnCellClick(int32_t id, bool rightButton) override;
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;

    void OpenAt(uint32_t npc);
    void AddAid(const ThingPlace& place);
    void SetAidCount(uint32_t count);
    void ShowPet(const PetData* pet) const;

    static constexpr float Reach = 8; // of him who refines
    NpcVisit Visit{[this] { Hide(); }, Reach};
    PetList Pets;
    uint32_t Aid = 0, AidCount = 0; // the kind of pearl; 0 for none
    uint32_t Chosen = 0;            // the pet that they are for
    MoneyTexts Price;
    CellGroup Cells{*this};
};
