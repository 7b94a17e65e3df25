/*
 * Declares the handlers of the merchants' requests; the class has no fields of its own, as the
 * things sold lie in the player's belongings.
 */
#pragma once

#include "practice/server/Area.h"
#include "records/GoodsRecords.h"
#include "records/ThingRecord.h"

// Merchants of the meadow.
class PracticeShop final : public PracticeArea
{
public:
    explicit PracticeShop(PracticeField& field);

    void OnPlayerCame() override; // to his map

private:
    void TellGoods(const ShopGoodsRequest& request);
    void TellVersion(const ShopVersionRequest& request);
    void Buy(const ShopBuyRequest& request);
    void Sell(const ShopSellRequest& request);
    void BuyBack(const BuyBackRequest& request);
};
