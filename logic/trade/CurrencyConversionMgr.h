#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/GoodsRecords.h"

class XMLBase;

class ICurrencyConversionEvent : public virtual ListenerBase
{
public:
    // The server has given the money, or refused.
    virtual void OnConverted(bool isDone) = 0;

protected:
    ~ICurrencyConversionEvent() = default;
};

// Turns the player's crystals into money.
class CurrencyConversionMgr final : public GameManager, public RecordReceiver, public Singleton<CurrencyConversionMgr>
{
public:
    void SetUp() override;
    static uint32_t ReadRate(const XMLBase& table); // 0 without one

    void AddListener(ICurrencyConversionEvent* listener) { Listeners.Add(listener); }

    // Copper for each; 0 when nobody changes them.
    uint32_t GetRate() const { return Rate; }
    uint64_t GetYield(uint32_t crystals) const { return uint64_t(Rate) * crystals; }

    // The player reads why not.
    void Convert(uint32_t crystals);
    // Until the server has answered, it does not take another wish.
    bool IsWaiting() const;

private:
    void OnAnswer(const ConversionAnswer& answer);

    uint32_t Rate = 0;
    uint32_t Unanswered = 0; // wishes
    uint64_t Asked = 0;      // the last one, when
    Register<ICurrencyConversionEvent> Listeners;
};
