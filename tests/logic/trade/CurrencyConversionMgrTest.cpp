/*
 * Checks the change of crystals into money from both sides. A wish that cannot be carried out must
 * be refused before anything is sent, and a wish that was sent must get one answer and no more.
 * The rate comes from a file that SetRate() writes and loads again, and the balances come as
 * records. The tests then compare the texts told and the requests sent.
 */
#include "logic/thing/CurrencyManager.h"
#include "logic/trade/CurrencyConversionMgr.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

namespace
{
class CurrencyConversionMgrTest : public ThingsTest
{
protected:
    CurrencyConversionMgrTest()
    {
        std::string texts;
        for (const char* key :
             {"CC_Error_1", "CC_Error_2", "CC_Error_3", "CC_TokeyToBagMoneySucceed", "CC_TokeyToBagMoneyFailed"})
        {
            // The prefix "CC_" is cut off, and the doubled percent signs become single ones, so
            // the first text is "Error_1 {%Token} {%Gold}".
            texts += Format("<A name='%s' string='%s {%%Token} {%%Gold}'/>", key, key + 3);
        }
        LoadTexts({}, texts);
        Balances.SetUp();
    }
    ~CurrencyConversionMgrTest() override { CurrencyConversionMgr::Destroy(); }

    // An empty row gives a file without any rate. SetUp() has to follow, since it is what loads
    // the file.
    void SetRate(const std::string& row)
    {
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Currency/CurrencyChangeRate.xml",
                     "<T>" + row + "</T>");
        Conversion.SetUp();
    }
    static void Answer(bool isDone, uint32_t crystals) { TellGame(ConversionAnswer{isDone, crystals}); }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    CurrencyConversionMgr& Conversion = Begin<CurrencyConversionMgr>();
};
}

// At 10'000 for each crystal, 400'001 make 4'000'010'000, which still fits in 32 bits, so only the
// limit for money stops it. One crystal on top of the limit less 9'999 is too much by one. Without
// a rate nothing is told or sent.
TEST_F(CurrencyConversionMgrTest, NobodyLosesCrystals)
{
    constexpr uint32_t most = CurrencyManager::MostMoney;
    const struct
    {
        const char* Rate;
        uint32_t Crystals, Held, Money;
        const char* Told;
    } cases[] = {
        {"<TokeyToBagMoney ChangeRate='10000'/>", 0, 5, 0, "Error_1"},
        {"<TokeyToBagMoney ChangeRate='10000'/>", 6, 5, 0, "Error_2"},
        {"<TokeyToBagMoney ChangeRate='10000'/>", 400'001, 400'001, 0, "Error_3"},
        {"<TokeyToBagMoney ChangeRate='10000'/>", 500'000, 500'000, 0, "Error_3"}, // 705032704 in 32 bits
        {"<TokeyToBagMoney ChangeRate='10000'/>", 1, 1, most - 9999, "Error_3"},
        {"<TokeyToBagMoney/>", 5, 5, 0, ""},
        {"", 5, 5, 0, ""},
    };
    for (const auto& [rate, crystals, held, money, told] : cases)
    {
        SetRate(rate);
        SetBalance(Currency::Crystal, held);
        SetBalance(Currency::Money, money);
        Conversion.Convert(crystals);
        // Seven characters are the length of "Error_1", which cuts off the placeholders behind it.
        EXPECT_EQ(TakeTold().substr(0, 7), told) << rate << crystals;
        EXPECT_TRUE(TakeWishes().empty()) << rate << crystals;
    }
    // A missing file means a rate of 0, the same as no conversion.
    std::filesystem::remove_all(ClientConfig::Instance().GetSysSettingsPath() + "Currency");
    Conversion.SetUp();
    EXPECT_EQ(Conversion.GetRate(), 0u);
}

TEST_F(CurrencyConversionMgrTest, EachWishHasOneAnswer)
{
    SetRate("<TokeyToBagMoney ChangeRate='10000'/>");
    SetBalance(Currency::Crystal, 100);
    Answer(true, 9); // to nothing
    Conversion.Convert(5);
    Conversion.Convert(5); // a double click
    EXPECT_EQ(Server.TakeSent(), (std::vector<std::vector<std::byte>>{WriteRecord(ConversionRequest{5})}));
    EXPECT_EQ(TakeTold(), "");
    Answer(true, 5);
    Answer(true, 5);
    // Five crystals make 50'000 money, yet the text has 5 in both places: it does not give the
    // plain sum of money.
    EXPECT_EQ(TakeTold(), "TokeyToBagMoneySucceed 5 5");

    Conversion.Convert(6);
    // After this time a wish without an answer no longer blocks the next one. The late answer
    // still gets its text, with its own number of crystals.
    Clock::Advance(10'000); // it does not come any more, or very late
    Conversion.Convert(7);
    EXPECT_EQ(TakeWishes().size(), 2u);
    Answer(true, 6);
    Answer(false, 7);
    // A failure leaves the placeholders as they are, since no numbers are put in.
    EXPECT_EQ(TakeTold(), "TokeyToBagMoneySucceed 6 6TokeyToBagMoneyFailed {%Token} {%Gold}");
}
