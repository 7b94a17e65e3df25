#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/ObjectRef.h"
#include "logic/world/object/ReviveConfig.h"
#include "records/DeathRecords.h"
#include "records/WorldRecords.h"

class IDeathEvent : public virtual ListenerBase
{
public:
    // It lies there, or begins to fall.
    virtual void OnObjectDead(const GameObject& object) = 0;

protected:
    ~IDeathEvent() = default;
};

// Lets objects fall and get up again, as the server says.
class GameObjectDeadHandler final : public GameManager, public RecordReceiver, public Singleton<GameObjectDeadHandler>
{
public:
    void SetUp() override;
    void SlowTick() override;

    void AddListener(IDeathEvent* listener) { Listeners.Add(listener); }

    // It falls, unless it lies already.
    void MakeDead(GameObject& object);
    // In line with its HP, for one whose fall nobody has seen: it lies there, or stands.
    void ShowLife(GameObject& object);

    // And lies there: while he falls, it is still false.
    bool HasMainPlayerFallen() const;
    // Asks the server, which may refuse.
    void RequestRevive(ReviveMode mode);
    // How often he has done so.
    uint32_t GetCount(ReviveMode mode) const { return Counts[size_t(mode)]; }
    uint32_t GetPrice(ReviveMode mode) const { return Config.GetPrice(mode, GetCount(mode)); }
    bool CanPay(ReviveMode mode) const;

private:
    void OnDeath(const DeathNotice& notice);
    void OnCount(const RevivalCount& count) { Counts[size_t(count.Mode)] = count.Count; }
    void OnOwnRevival(const OwnRevival&);
    void OnRevival(const Revival& revival);
    void OnPlacement(const MapPlacement&);
    void OnEnergy(const EnergyGain& gain);

    void LayDown(GameObject& object, bool hasFallen);

    struct Doomed
    {
        ObjectRef Object;
        uint64_t End; // on the clock
    };
    std::vector<Doomed> AwaitingBlow;

    const ReviveConfig Config;
    std::array<uint32_t, ReviveModeCount> Counts{};
    Register<IDeathEvent> Listeners;
};
