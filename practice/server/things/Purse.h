#pragma once

#include "logic/thing/CurrencyManager.h"
#include "practice/server/Area.h"

// The player's money, in all currencies. Every operation may be called from any thread. What cannot be done as a whole
// is not done, and the answer is false.
class PracticePurse final : public PracticeArea
{
public:
    using PracticeArea::PracticeArea;

    void OnPlayerCame() override;

    bool Pay(Currency currency, uint32_t amount);
    bool PayWithBound(uint32_t amount); // with bound money as far as it goes, and other money
    void Earn(Currency currency, uint32_t amount);
    bool CanEarn(Currency currency, uint64_t amount); // or it is more than anybody can carry
    // So many of that thing, for the price of each.
    bool Buy(uint32_t thing, uint16_t count, uint32_t price, Currency currency);

private:
    void TellMoney(Currency currency);
};
