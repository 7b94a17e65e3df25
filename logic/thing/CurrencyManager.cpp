#include "logic/thing/CurrencyManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/XMLBase.h"

void CurrencyManager::SetUp()
{
    Receive(&CurrencyManager::OnBalance);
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
        Listeners.Notify([&](ICurrencyEvent& listener) { listener.OnBalanceChanged(notice.Kind); });
    }
}

std::u16string DescribeMoney(uint64_t amount)
{
    const Coins coins = SplitMoney(amount);
    std::u16string text;
    if (coins.Gold != 0)
    {
        text += Format(u"%u", coins.Gold) + GetMessageText("Gold");
    }
    if (amount >= 100)
    {
        text += Format(u"%u", coins.Silver) + GetMessageText("Silver");
    }
    return text + Format(u"%u", coins.Copper) + GetMessageText("Bronze");
}
