#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "records/TalkRecords.h"

#include <string>
#include <vector>

class GameObject;
class INPCTalkInjector;

// A line of a dialogue that the player can choose.
struct NPCTalkEntry
{
    uint32_t Id; // as whoever offers it knows it
    std::u16string Label;
    bool Front = false; // before the others
    INPCTalkInjector* Injector = nullptr;
};

// A part of the game that the player reaches by lines in the dialogues of NPCs.
class INPCTalkInjector : public virtual ListenerBase
{
public:
    // Its lines for this NPC.
    virtual std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) = 0;
    virtual void OnTalkEntrySelected(uint32_t npc, uint32_t entry) = 0;

protected:
    ~INPCTalkInjector() = default;
};

class INPCTalkEvent : public virtual ListenerBase
{
public:
    virtual void OnTalk(const NPCTalk&) {}
    virtual void OnTalkClose() {} // another talk is about to begin

protected:
    ~INPCTalkEvent() = default;
};

// Talks with NPCs. The player walks up to one whom he clicks a second time, and the server says what the NPC answers.
class NPCTalkManager final : public GameManager,
                             public RecordReceiver,
                             public TargetGameObjectEvent,
                             public Singleton<NPCTalkManager>
{
public:
    void SetUp() override;

    void AddListener(INPCTalkEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(INPCTalkEvent* listener) { Listeners.Remove(listener); }
    void AddInjector(INPCTalkInjector* injector) { Injectors.Add(injector); }

    // Nothing happens for anybody but an NPC, or when the player has something better to do than to walk there.
    void TalkTo(const GameObject& npc);
    // Leads there, and then to a talk with whoever has that name in the tables; empty for nobody.
    void LeadTo(const glm::vec2& place, int32_t map, const std::string& name);

    // Those at the front first, the latest of them on top. Who has registered last is asked first.
    std::vector<NPCTalkEntry> CollectTalkEntries(uint32_t npc, uint32_t services);
    // The menu of the one who has spoken last.
    int32_t GetFunction() const { return Function; }

private:
    // The first one on this map.
    void TalkTo(const std::string& name);
    void OnTalk(const NPCTalk& talk);
    void OnTargetClickedAgain() override;
    void SendTalkRequest(uint32_t npc);

    int32_t Function = 0;
    Register<INPCTalkEvent> Listeners;
    Register<INPCTalkInjector> Injectors;
};
