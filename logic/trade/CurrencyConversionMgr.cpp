/*
 * Exchanges crystals for money at a rate that SetUp reads from a table. Convert checks a wish and
 * sends it, and OnAnswer tells the player and the listeners how it ended. Both share a count of
 * unanswered wishes and the time of the last one, which decide whether a new wish may go out and
 * whether an answer is still expected.
 */
#include "logic/trade/CurrencyConversionMgr.h"

#include "core/config/ClientConfig.h"
#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/thing/CurrencyManager.h"
#include "platform/Clock.h"

void CurrencyConversionMgr::SetUp()
{
    Receive(&CurrencyConversionMgr::OnAnswer);
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Currency/CurrencyChangeRate.xml");
    Rate = ReadRate(file);
}

uint32_t CurrencyConversionMgr::ReadRate(const XMLBase& table)
{
    // Stays 0 when the table has no such row, and Convert then sends nothing.
    uint32_t rate = 0;
    for (const XMLRow row : table.GetRows("TokeyToBagMoney"))
    {
        row.Read("ChangeRate", rate);
    }
    return rate;
}

bool CurrencyConversionMgr::IsWaiting() const
{
    // A lost answer leaves Unanswered above 0 for good, so the time limit is what lets the player
    // try again.
    return Unanswered != 0 && Clock::Milliseconds() - Asked < LongestAnswer;
}

void CurrencyConversionMgr::Convert(uint32_t crystals)
{
    if (Rate == 0 || IsWaiting())
    {
        return;
    }
    const CurrencyManager& balances = CurrencyManager::Instance();
    // The first condition that fails gives the text.
    const char* error = crystals == 0                                           ? "CC_Error_1"
                        : !balances.CanPay(crystals, Currency::Crystal)         ? "CC_Error_2"
                        : !balances.CanAdd(Currency::Money, GetYield(crystals)) ? "CC_Error_3"
                                                                                : nullptr;
    if (error)
    {
        TellPlayer(error);
        return;
    }
    SendRecord(ConversionRequest{crystals});
    // This is a count because, after the time limit, a second wish can be out while the first
    // answer is still to come.
    ++Unanswered;
    Asked = Clock::Milliseconds();
}

// One that comes late still tells what became of the crystals; a second one tells nothing new.
void CurrencyConversionMgr::OnAnswer(const ConversionAnswer& answer)
{
    if (Unanswered == 0)
    {
        return;
    }
    --Unanswered;
    if (answer.IsDone)
    {
        // The amount comes from the answer, not from the last wish, which may be another one: at a
        // rate of 100, 50 crystals give 5000.
        const uint64_t yield = GetYield(answer.Crystals);
        const Coins coins = SplitMoney(yield);
        TellPlayer("CC_TokeyToBagMoneySucceed", {{u"{%Token}", Format(u"%u", answer.Crystals)},
                                                 {u"{%Money}", DescribeMoney(yield, true)},
                                                 {u"{%Gold}", Format(u"%u", coins.Gold)},
                                                 {u"{%Silver}", Format(u"%u", coins.Silver)},
                                                 {u"{%Copper}", Format(u"%u", coins.Copper)}});
    }
    else
    {
        TellPlayer("CC_TokeyToBagMoneyFailed");
    }
    Listeners.Notify([&](ICurrencyConversionEvent& listener) { listener.OnConverted(answer.IsDone); });
}
