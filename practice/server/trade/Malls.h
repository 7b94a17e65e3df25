#pragma once

#include "core/message/NetMessage.h"

class PracticeField;

// Both malls, for money and for crystals, and crystals for money.
class PracticeMalls
{
public:
    explicit PracticeMalls(PracticeField& field) : Field(field) {}

    // What the game asks.
    static constexpr uint16_t Requests[] = {21590, 25300, 25301, 25303};
    void OnRequest(const NetMessage& request);

private:
    void TellVersion(uint8_t mall);
    void TellGoods(uint8_t mall);
    void Buy(ByteReader& request);
    void Convert(uint32_t crystals);

    PracticeField& Field;
};
