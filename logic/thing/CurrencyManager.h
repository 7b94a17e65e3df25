#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/MoneyRecords.h"

#include <algorithm>
#include <map>
#include <string>

// Services with a price.
enum class PaymentMode : uint32_t
{
    Appraisal = 1,
    Mending = 5,
    Strengthening = 10,
    Inlay = 20,
    Removal = 21, // of a gem
    Holes = 22,
    MapAppraisal = 30,
    SoulInlay = 40,
    SoulRemoval = 41,
    SoulHole = 42, // its next level
    Lessons = 50   // in skills
};

class ICurrencyEvent : public virtual ListenerBase
{
public:
    virtual void OnBalanceChanged(Currency currency) = 0;

protected:
    ~ICurrencyEvent() = default;
};

// What the player can pay. Amounts are of the smallest coin.
class CurrencyManager final : public GameManager, public RecordReceiver, public Singleton<CurrencyManager>
{
public:
    void SetUp() override;

    void AddListener(ICurrencyEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(ICurrencyEvent* listener) { Listeners.Remove(listener); }

    uint32_t Get(Currency currency) const;
    // By how much it may grow.
    uint32_t GetRoom(Currency currency) const { return MostMoney - std::min(Get(currency), MostMoney); }
    bool CanAdd(Currency currency, uint64_t amount) const { return amount <= GetRoom(currency); }

    // For what costs bound money, other money counts as well.
    uint64_t GetFunds(Currency currency) const
    {
        return uint64_t(Get(currency)) + (currency == Currency::BindMoney ? Get(Currency::Money) : 0);
    }
    bool CanPay(uint64_t price, Currency currency) const { return price <= GetFunds(currency); }
    // With money, and with bound money where it counts.
    bool CanPay(uint64_t price, PaymentMode mode) const;
    bool CanUseBindMoney(PaymentMode mode) const;

    static constexpr uint32_t MostMoney = 4'000'000'000;

private:
    void OnBalance(const BalanceNotice& notice);

    std::map<Currency, uint32_t> Balances;
    std::map<PaymentMode, bool> BindMoneyModes;
    Register<ICurrencyEvent> Listeners;
};

// How an amount is written.
struct Coins
{
    uint64_t Gold; // of many things together, more than anybody can have
    uint32_t Silver, Copper;
};
constexpr Coins SplitMoney(uint64_t amount)
{
    return {amount / 10'000, uint32_t(amount / 100 % 100), uint32_t(amount % 100)};
}

// In words, for questions and notices: "3 gold 0 silver 5 copper". A round one ends with its last coin: "3 gold".
std::u16string DescribeMoney(uint64_t amount, bool isRound = false);
