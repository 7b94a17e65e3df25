/*
 * Keeps the player's balances: it takes, adds and tells money, and sells him things. Each change
 * ends in TellMoney, so his game follows every balance. Pay refuses what isn't covered, while Earn
 * cuts at the limit, so callers who mustn't lose anything ask CanEarn first.
 */
#include "practice/server/things/Purse.h"

#include "practice/server/Field.h"
#include "practice/server/Sounds.h"
#include "practice/server/things/Things.h"

void PracticePurse::OnPlayerCame()
{
    for (const auto& [currency, balance] : Field.GetPlayer().Belongings.Money)
    {
        TellMoney(currency);
    }
}

void PracticePurse::TellMoney(Currency currency)
{
    Field.Tell(BalanceNotice{currency, Field.GetPlayer().Belongings.Money[currency]});
}

bool PracticePurse::Pay(Currency currency, uint32_t amount)
{
    const auto pause = Field.GetServer().Pause();
    uint32_t& balance = Field.GetPlayer().Belongings.Money[currency];
    if (amount > balance)
    {
        return false;
    }
    balance -= amount;
    TellMoney(currency);
    return true;
}

bool PracticePurse::PayWithBound(uint32_t amount)
{
    const auto pause = Field.GetServer().Pause();
    const uint32_t bound = std::min(amount, Field.GetPlayer().Belongings.Money[Currency::BindMoney]);
    // Bound money goes first: 70 with 50 bound takes 20 from the other. That part is paid first
    // because only it can fail; the bound part never exceeds its balance.
    return Pay(Currency::Money, amount - bound) && Pay(Currency::BindMoney, bound);
}

bool PracticePurse::CanEarn(Currency currency, uint64_t amount)
{
    return amount <= CurrencyManager::MostMoney - Field.GetPlayer().Belongings.Money.at(currency);
}

void PracticePurse::Earn(Currency currency, uint32_t amount)
{
    const auto pause = Field.GetServer().Pause();
    uint32_t& balance = Field.GetPlayer().Belongings.Money[currency];
    // Only what still fits below the limit is added, which also rules out an overflow.
    balance += std::min(amount, CurrencyManager::MostMoney - balance);
    TellMoney(currency);
    if (amount != 0)
    {
        PlaySound(Field, PracticeSound::Coins);
    }
}

bool PracticePurse::Buy(uint32_t thing, uint16_t count, uint32_t price, Currency currency)
{
    const auto pause = Field.GetServer().Pause();
    PracticeThings& things = Field.Get<PracticeThings>();
    const bool isForBound = currency == Currency::BindMoney;
    const auto& money = Field.GetPlayer().Belongings.Money;
    // Sum and product are kept in 64 bits, as either could exceed 32.
    const uint64_t funds = money.at(currency) + (isForBound ? uint64_t(money.at(Currency::Money)) : 0);
    const uint64_t total = uint64_t(price) * count;
    // The things are given before the payment, so a failed Give costs nothing; the funds were
    // checked before.
    if (total > funds || !things.Give(things.GetTable().MakeStacks(thing, count)))
    {
        return false;
    }
    return isForBound ? PayWithBound(uint32_t(total)) : Pay(currency, uint32_t(total));
}
