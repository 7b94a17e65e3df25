/*
 * Keeps the player's balances in five currencies and answers whether a price can be paid. SetUp
 * has to run first: it sets the balances to 0 and reads which payment modes accept bound money.
 * After that only balance notices change the amounts, and listeners are told of each change taken
 * over. DescribeMoney stands apart and turns an amount into text.
 */
#include "logic/thing/CurrencyManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/XMLBase.h"

void CurrencyManager::SetUp()
{
    Receive(&CurrencyManager::OnBalance);
    // OnBalance only updates entries that exist, so a notice for a currency missing from this list
    // is dropped.
    Balances = {{Currency::Money, 0},
                {Currency::StoredMoney, 0},
                {Currency::BindMoney, 0},
                {Currency::Crystal, 0},
                {Currency::BindCrystal, 0}};

    BindMoneyModes.clear();
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Currency/CanUseBindMoney.xml");
    for (const XMLRow row : file.GetRows())
    {
        PaymentMode mode{};
        bool canUse = false;
        row.Read("Mode", mode);
        row.Read("CanUse", canUse);
        BindMoneyModes.try_emplace(mode, canUse);
    }
}

uint32_t CurrencyManager::Get(Currency currency) const
{
    const uint32_t* balance = FindMapValue(Balances, currency);
    return balance ? *balance : 0;
}

bool CurrencyManager::CanUseBindMoney(PaymentMode mode) const
{
    const bool* canUse = FindMapValue(BindMoneyModes, mode);
    return canUse && *canUse;
}

bool CurrencyManager::CanPay(uint64_t price, PaymentMode mode) const
{
    return CanPay(price, CanUseBindMoney(mode) ? Currency::BindMoney : Currency::Money);
}

void CurrencyManager::OnBalance(const BalanceNotice& notice)
{
    if (uint32_t* balance = FindMapValue(Balances, notice.Kind))
    {
        *balance = notice.Balance;
        // Told once the new amount is in place, so that a listener that calls Get sees it.
        Listeners.Notify([&](ICurrencyEvent& listener) { listener.OnBalanceChanged(notice.Kind); });
    }
}

std::u16string DescribeMoney(uint64_t amount, bool isRound)
{
    constexpr uint64_t silver = 100;
    const Coins coins = SplitMoney(amount);
    // With isRound, 30200 is shown as gold 3 and silver 2 without copper. 30005 still needs its
    // copper, and so keeps a silver of 0 in between. An amount of 0 is shown as 0 copper, not as
    // an empty text.
    const bool hasCopper = coins.Copper != 0 || !isRound || amount == 0;
    std::u16string text;
    const auto add = [&](bool isShown, uint64_t count, const char* key)
    { text += isShown ? Format(u"%u", count) + GetMessageText(key) : u""; };
    add(coins.Gold != 0, coins.Gold, "Gold");
    add(coins.Silver != 0 || (amount >= silver && hasCopper), coins.Silver, "Silver");
    add(hasCopper, coins.Copper, "Bronze");
    return text.substr(0, text.find_last_not_of(u' ') + 1); // that of the next coin
}
