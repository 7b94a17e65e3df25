#pragma once

#include "logic/thing/ThingRecord.h"
#include "practice/server/Area.h"

// Merchants of the meadow.
class PracticeShop final : public PracticeArea
{
public:
    explicit PracticeShop(PracticeField& field);

    void OnPlayerCame() override; // to his map

private:
    void TellGoods(const NetMessage& request);
    void TellVersion(const NetMessage& request);
    void Buy(const NetMessage& request);
    void Sell(const NetMessage& request);
    void BuyBack(const NetMessage& request);
};
