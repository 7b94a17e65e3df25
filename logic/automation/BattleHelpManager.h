#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/automation/AutomaticUse.h"
#include "records/AutomationRecords.h"

#include <array>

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
