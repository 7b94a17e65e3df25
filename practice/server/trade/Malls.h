#pragma once

#include "practice/server/Area.h"
#include "records/GoodsRecords.h"

// Both malls, for money and for crystals, and crystals for money.
class PracticeMalls final : public PracticeArea
{
public:
    explicit PracticeMalls(PracticeField& field);

private:
    void OnVersionWanted(const MallVersionRequest& request) { TellVersion(request.Mall); }
    void TellGoods(const MallGoodsRequest& request);
    void Buy(const MallBuyRequest& request);
    void Convert(const ConversionRequest& request);

    void TellVersion(MallType mall);
};
