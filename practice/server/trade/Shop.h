#pragma once

#include "core/message/NetMessage.h"
#include "logic/thing/ThingRecord.h"

class PracticeField;

// Merchants of the meadow.
class PracticeShop
{
public:
    explicit PracticeShop(PracticeField& field) : Field(field) {}

    void OnPlayerCame(); // to his map

    // What the game asks.
    static constexpr uint16_t Requests[] = {28500, 28502, 28504, 28506, 28508};
    void OnRequest(const NetMessage& request);

private:
    void TellGoods(uint32_t npc);
    void Buy(ByteReader& request);
    void Sell(ByteReader& request);
    void BuyBack(ByteReader& request);

    PracticeField& Field;
};
