#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "logic/thing/ThingContainers.h"

#include <array>

class INPCFunEvent : public virtual ListenerBase
{
public:
    virtual void OnFunSlotChanged() = 0; // other things lie in the menu
    virtual void OnFunClose() = 0;

protected:
    ~INPCFunEvent() = default;
};

// Menus of NPCs that the server leads through level by level. Scripts show them and send the choices; the player can
// put things of his bag into them. Until the server has answered, or for some seconds, another choice is left out: it
// would be done twice, and paid for twice.
class NPCManager final : public GameManager,
                         public RecordReceiver,
                         public INPCTalkInjector,
                         public INPCTalkEvent,
                         public Singleton<NPCManager>
{
public:
    static constexpr size_t SlotCount = MenuRequest::ThingCount;

    void SetUp() override;
    void Release() override { Reset(); }

    void AddListener(INPCFunEvent* listener) { Listeners.Add(listener); }

    uint32_t GetNPC() const { return Visit.GetNpc(); } // whose menu it is; 0 without one
    void SetSelection(uint32_t option) { Selection = option; }
    void Reset(); // it is over

    // Of the normal bag, which holds it as long as it lies here.
    void PlaceThing(const ThingPlace& place, size_t slot);
    void RemovePlacedThing(size_t slot);
    const Thing* GetPlacedThing(size_t slot) const;
    const Thing* GetShownItem(size_t slot) const;

private:
    std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) override;
    void OnTalkEntrySelected(uint32_t npc, uint32_t entry) override;
    void OnTalkClose() override { Reset(); }
    void OnMenu(const NPCMenu& menu);

    void BindScripts();
    void SendChoice();
    void StepBack();
    void AskFor(std::vector<uint32_t> path);
    void ResetSelection();

    uint32_t Function = 0;
    std::vector<uint32_t> Path, AskedFor; // all that he has chosen, the function first: here, and in the latest request
    CMSTimer Patience;                    // with the server
    std::vector<uint32_t> Options;
    std::optional<uint32_t> Selection; // option
    // By scripts: a choice is asked about first, and is not sent while the question is open.
    bool NeedsMessage = false, HasMessage = false;
    std::array<uint32_t, SlotCount> FlowThings{};
    std::array<ThingLock, SlotCount> Placed;
    std::array<uint32_t, SlotCount> Shown{}; // of ThingInfo
    NpcVisit Visit{[this] { Reset(); }};
    Register<INPCFunEvent> Listeners;
};
