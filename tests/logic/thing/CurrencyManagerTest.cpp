/*
 * Tells a currency manager balances as the server would and checks what it then lets the player
 * pay or receive, with a small table deciding where bound money counts.
 */
#include "core/config/ClientConfig.h"
#include "logic/thing/CurrencyManager.h"
#include "tests/GameFolder.h"
#include "tests/records/TellGame.h"

#include <gtest/gtest.h>

namespace
{
class CurrencyManagerTest : public testing::Test, protected ICurrencyEvent
{
protected:
    static void Tell(Currency currency, uint32_t balance) { TellGame(BalanceNotice{currency, balance}); }
    void OnBalanceChanged(Currency currency) override { Changed.push_back(currency); }

    GameFolder Folder;
    CurrencyManager& Balances = CurrencyManager::BeginAnew();
    std::vector<Currency> Changed;
};
}

TEST_F(CurrencyManagerTest, BoundMoneyPaysWhereItsTableSays)
{
    Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Currency/CanUseBindMoney.xml",
                 "<T><A Mode='5' CanUse='1'/><A Mode='5' CanUse='0'/><A Mode='10' CanUse='0'/></T>");
    Balances.SetUp();
    Balances.AddListener(this);
    Tell(Currency::Money, 3'999'999'999);
    Tell(Currency::BindMoney, 4'000'000'000);
    // The listener is not called for this one: Changed ends with the two kinds of money alone.
    Tell(Currency(4), 1);
    EXPECT_EQ(Changed, (std::vector{Currency::Money, Currency::BindMoney}));

    // 3'999'999'999 and 4'000'000'000 make 7'999'999'999, so both kinds count here; the sum needs
    // more than 32 bits.
    EXPECT_TRUE(Balances.CanPay(7'999'999'999, PaymentMode::Mending));
    EXPECT_FALSE(Balances.CanPay(8'000'000'000, PaymentMode::Mending));
    for (PaymentMode mode : {PaymentMode::Strengthening, PaymentMode::Inlay})
    {
        EXPECT_TRUE(Balances.CanPay(3'999'999'999, mode));
        EXPECT_FALSE(Balances.CanPay(4'000'000'000, mode));
    }
    // A balance may reach 4'000'000'000 and no more: 3'999'999'999 takes one, bound money none.
    EXPECT_TRUE(Balances.CanAdd(Currency::Money, 1));
    EXPECT_FALSE(Balances.CanAdd(Currency::Money, 2));
    EXPECT_FALSE(Balances.CanAdd(Currency::BindMoney, 1));
    EXPECT_FALSE(Balances.CanAdd(Currency::Crystal, UINT64_MAX));
}
