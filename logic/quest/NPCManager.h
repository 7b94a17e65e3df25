#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/quest/NPCTalkManager.h"
#include "logic/quest/NpcVisit.h"
#include "logic/thing/ThingContainers.h"

#include <array>

// What the player can choose next. Scripts know what the numbers mean.
struct NPCMenu
{
    static constexpr uint16_t Identifier = 23203;
    explicit NPCMenu(ByteReader& reader);
    uint32_t Npc, Function;
    bool IsRefused; // the last choice
    bool IsNew;     // it begins here
    std::vector<uint32_t> Options, Texts;
};

class INPCFunEvent : public virtual ListenerBase
{
public:
    virtual void OnFunSlotChanged() = 0; // other things lie in the menu
    virtual void OnFunClose() = 0;

protected:
    ~INPCFunEvent() = default;
};

// Menus of NPCs that the server leads through level by level. Scripts show them and send the choices; the player can
// put things of his bag into them.
class NPCManager final : public GameManager,
                         public RecordReceiver,
                         public INPCTalkInjector,
                         public INPCTalkEvent,
                         public Singleton<NPCManager>
{
public:
    static constexpr size_t SlotCount = 4;

    void SetUp() override;
    void Release() override { Reset(); }

    void AddListener(INPCFunEvent* listener) { Listeners.Add(listener); }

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
    void OnTalk(const NPCTalk& talk) override { Offered = talk.Function; }
    void OnTalkClose() override { Reset(); }
    void OnMenu(const NPCMenu& menu);

    void BindScripts();
    void SendChoice();
    void StepBack();
    void ResetSelection();
    void TellScripts() const;

    uint32_t Offered = 0; // by whom the player speaks to
    uint32_t Function = 0;
    std::vector<uint32_t> Path; // all that he has chosen, the function first
    std::vector<uint32_t> Options, Texts;
    std::optional<uint32_t> Selection; // option
    // By scripts: a choice is asked about first, and is not sent while the question is open.
    bool NeedsMessage = false, HasMessage = false;
    std::array<uint32_t, SlotCount> FlowThings{};
    std::array<ThingLock, SlotCount> Placed;
    std::array<uint32_t, SlotCount> Shown{}; // of ThingInfo
    NpcVisit Visit{[this] { Reset(); }};
    Register<INPCFunEvent> Listeners;
};
