#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/ObjectRef.h"
#include "logic/world/object/ReviveConfig.h"
#include "records/ReadPlace.h"
#include "records/WorldRecords.h"

// Somebody has died.
struct DeathNotice
{
    static constexpr uint16_t Identifier = 20602;
    explicit DeathNotice(ByteReader& reader);
    uint32_t Id, Killer;
    bool HasKiller;
    uint32_t CountHere, CountHereStronger; // of the player's revivals
};

// One of these counts is another one now.
struct RevivalCount
{
    static constexpr uint16_t Identifier = 16007;
    explicit RevivalCount(ByteReader& reader);
    ReviveMode Mode;
    uint32_t Count;
};

// The player gets up where he lies.
struct OwnRevival
{
    static constexpr uint16_t Identifier = 20607;
    explicit OwnRevival(ByteReader&) {}
};

// Somebody gets up; the player does so at that place.
struct Revival
{
    static constexpr uint16_t Identifier = 20608;
    explicit Revival(ByteReader& reader);
    uint32_t Id;
    glm::vec2 Place;
};

// Somebody has won energy from a foe who falls.
struct EnergyGain
{
    static constexpr uint16_t Identifier = 22004;
    explicit EnergyGain(ByteReader& reader);
    uint32_t Foe, Winner;
    uint32_t Energy; // that the player has now
};

class IDeathEvent : public virtual ListenerBase
{
public:
    // It lies there, or begins to fall.
    virtual void OnObjectDead(const GameObject& object) = 0;

protected:
    ~IDeathEvent() = default;
};

// Who falls and who gets up again, as the server says.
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
