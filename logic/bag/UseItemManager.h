#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingContainers.h"
#include "records/ThingUseRecords.h"

// Whether the player can use an item. The numbers of most refusals are those of their texts ("ItemUseErrorMsg_1" …);
// the last two have none.
enum class ItemUse : uint8_t
{
    Sent = 0,
    NotUsable = 1,
    CoolsDown = 2,
    Dead = 3,
    LevelTooLow = 4,
    WrongClass = 5,
    WrongRace = 6,
    WrongSex = 7,
    NeedsFullHP = 8,
    NeedsFullMP = 9,
    HPIsFull = 10,
    MPIsFull = 11,
    SPIsFull = 12,
    Vetoed = 13, // whoever did it has said why
    Impossible = 14
};

// May forbid an item for a time: peaceful maps, an open stall, a status.
class IUseItemCheck : public virtual ListenerBase
{
public:
    virtual bool CanUseItem(const Item& item) = 0;

protected:
    ~IUseItemCheck() = default;
};

class IUseItemEvent : public virtual ListenerBase
{
public:
    virtual void OnItemUsed(uint32_t thing) = 0;

protected:
    ~IUseItemEvent() = default;
};

// How the player uses items: by asking the server, by a script of the content, or on something else that he chooses.
class UseItemManager final : public GameManager, public RecordReceiver, public Singleton<UseItemManager>
{
public:
    void SetUp() override;

    void AddListener(IUseItemEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IUseItemEvent* listener) { Listeners.Remove(listener); }
    void AddUseItemCheck(IUseItemCheck* check) { Checks.Add(check); }
    // Begins the use of a reel, for which the player chooses another thing. False when the reel is not free.
    using ReelUse = bool (*)(const ThingPlace& reel);
    void SetReelUse(ReelUse begin) { BeginReel = begin; }

    // By the rules alone, without those who may forbid it.
    ItemUse CheckCanUse(const ThingPlace& place) const;
    // The player reads why not.
    ItemUse UseItem(const ThingPlace& place);

    // How much is left until things of that id can be used again: from 1, which is all, to 0.
    static float GetCoolDownFraction(uint32_t thing);

private:
    ItemUse TryToUse(const ThingPlace& place);
    bool Start(const ThingPlace& place, const ItemBaseAttribute& item);
    void OnAnswer(const ItemUseAnswer& answer);
    void OnUsed(const ItemUsed& used);

    Register<IUseItemEvent> Listeners;
    Register<IUseItemCheck> Checks;
    ReelUse BeginReel = nullptr;
};
