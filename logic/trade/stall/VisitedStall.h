#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "logic/talk/NpcVisit.h"
#include "logic/trade/stall/IStallEvent.h"
#include "logic/trade/stall/StallData.h"

struct StallClosed;
struct StallPurchase;
struct StallShown;
struct VisitedStallEntry;
struct VisitedStallSales;

// The stall of another player, as long as the one who plays stands at it.
class VisitedStall final : public RecordReceiver, public ITimer
{
public:
    explicit VisitedStall(Register<IStallEvent>& listeners) : Listeners(listeners) {}
    void SetUp();

    // He walks up to it first.
    void Visit(uint32_t owner);
    void Leave();

    uint32_t GetOwner() const { return IsOpen ? With.GetNpc() : 0; }
    const StallData& GetData() const { return Data; }

    // So many of what he has seen. When that is for sale no longer, or is something else or costs something else, he
    // reads so and buys nothing.
    void Buy(const StallEntry& seen, uint32_t count);
    // For an answer. Until then, or for ten seconds, he buys nothing else.
    bool IsWaiting() const { return IsAsking; }

private:
    static constexpr float Reach = 8;

    void OnShown(const StallShown& shown);
    void OnEntry(const VisitedStallEntry& entry);
    void OnSales(const VisitedStallSales& sales);
    void OnPurchase(const StallPurchase& purchase);
    void OnClosed(const StallClosed& closed);
    void OnTimer(int32_t, uintptr_t) override { StopWaiting(); }

    void Begin(uint32_t owner);
    void StopWaiting();
    void TellChanged();

    NpcVisit With{[this] { Leave(); }, Reach};
    StallData Data;
    bool IsOpen = false; // he sees it; before, it is on its way
    bool IsAsking = false;
    Register<IStallEvent>& Listeners;
};
