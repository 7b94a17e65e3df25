#pragma once

#include "practice/server/Area.h"

// Both malls, for money and for crystals, and crystals for money.
class PracticeMalls final : public PracticeArea
{
public:
    explicit PracticeMalls(PracticeField& field);

private:
    void OnVersionWanted(const NetMessage& request);
    void TellGoods(const NetMessage& request);
    void Buy(const NetMessage& request);
    void Convert(const NetMessage& request);

    void TellVersion(uint8_t mall);
};
