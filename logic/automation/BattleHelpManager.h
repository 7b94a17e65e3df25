#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/automation/AutomaticUse.h"

#include <array>

// What a rule of the battle help watches. The numbers are those of the records.
enum class BattleHelpSlot : uint8_t
{
    HP,
    MP,
    MoreHP, // this one and the next only as long as the service for them lasts
    MoreMP,
    Time, // nothing: it uses its thing again and again
    Pet
};
constexpr size_t BattleHelpSlotCount = 6;

// Uses that thing when there is less than so much of what it watches.
struct BattleHelpUnit
{
    bool operator==(const BattleHelpUnit&) const = default;

    bool IsEnabled = false;
    uint32_t Interval = 0; // milliseconds
    uint32_t Percent = 0;
    uint32_t Item = 0; // 0 for none
};
using BattleHelpUnits = std::array<BattleHelpUnit, BattleHelpSlotCount>;

// The player's rules, as the server keeps them; and he sends them under the same number.
struct BattleHelpSettings
{
    static constexpr uint16_t Identifier = 29600;
    explicit BattleHelpSettings(ByteReader& reader);
    BattleHelpUnits Units;
};

// The service for two more rules begins, or ends.
struct BattleHelpService
{
    static constexpr uint16_t Identifier = 29602;
    explicit BattleHelpService(ByteReader& reader)
    {
        reader.Skip(4);
        IsOn = reader.Read<uint32_t>() != 0;
        Seconds = reader.Read<uint32_t>();
    }
    bool IsOn;
    uint32_t Seconds;
};

class IBattleHelpEvent : public virtual ListenerBase
{
public:
    // Its rules are other ones, or the service has begun or ended.
    virtual void OnBattleHelpChanged() = 0;

protected:
    ~IBattleHelpEvent() = default;
};

// Drinks, eats and feeds for the player, by up to six rules.
class BattleHelpManager final : public GameManager, public RecordReceiver, public Singleton<BattleHelpManager>
{
public:
    void SetUp() override;
    void SlowTick() override;

    void AddListener(IBattleHelpEvent* listener) { Listeners.Add(listener); }

    const BattleHelpUnit& GetUnit(BattleHelpSlot slot) const { return Units[size_t(slot)]; }
    // The server keeps it from now on. Its thing stays the same.
    void SetUnit(BattleHelpSlot slot, const BattleHelpUnit& unit);
    // The key of the text that says which things fit there.
    static const char* GetRuleText(BattleHelpSlot slot);
    // The player reads that when this one does not.
    void SetShortcut(BattleHelpSlot slot, uint32_t thing);
    void ClearShortcut(BattleHelpSlot slot);

    bool IsServiceActive() const { return Service.IsStarted(); }
    uint32_t GetServiceRemaining() const { return uint32_t(Service.GetRemaining()); } // seconds
    // With the first ticket for it in his bag.
    void RequestService();

private:
    void OnSettings(const BattleHelpSettings& settings);
    void OnService(const BattleHelpService& service);
    void Change(BattleHelpSlot slot, const BattleHelpUnit& unit);
    void StartInterval();
    void TellChanged();

    BattleHelpUnits Units;
    bool IsKnown = false; // else the server would get nothing in place of what it has
    CountDownTimer Service;
    std::array<AutomaticUse, BattleHelpSlotCount> Uses;
    CMSTimer Interval, Answer;
    Register<IBattleHelpEvent> Listeners;
};
