#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingContainers.h"

class IStorageEvent : public virtual ListenerBase
{
public:
    virtual void OnStorageOpened(bool isOpen) = 0;

protected:
    ~IStorageEvent() = default;
};

// What the player leaves with a keeper: his things, his money, and rewards that wait for him. It is open as long as he
// stays there. ThingContainers holds the things, and does all that happens within a storage.
class StorageManager final : public GameManager,
                             public RecordReceiver,
                             public INPCTalkInjector,
                             public Singleton<StorageManager>
{
public:
    void SetUp() override;
    void Release() override { Close(); }

    void AddListener(IStorageEvent* listener) { Listeners.Add(listener); }

    bool IsOpen() const { return bool(Visit); }
    uint32_t GetKeeper() const { return Visit.GetNpc(); } // 0 while it is closed
    void Close();

    // Between a storage and a bag; what lies there comes back for it. Without a slot, the first free one is meant. The
    // player reads why it cannot be.
    ThingResult RequestTransfer(const ThingPlace& from, ThingPlace to);

    // False when he does not have so much there, or would have too much here.
    bool DepositMoney(uint32_t amount) { return MoveMoney(Currency::Money, Currency::StoredMoney, amount); }
    bool DrawMoney(uint32_t amount) { return MoveMoney(Currency::StoredMoney, Currency::Money, amount); }

private:
    std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) override;
    void OnTalkEntrySelected(uint32_t npc, uint32_t entry) override;
    void OnTransferred(const ThingTransferred& answer);
    void OnVisitEnded();
    bool MoveMoney(Currency from, Currency to, uint32_t amount);

    NpcVisit Visit{[this] { OnVisitEnded(); }};
    Register<IStorageEvent> Listeners;
};
