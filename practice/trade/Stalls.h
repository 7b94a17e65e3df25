#pragma once

#include "core/message/NetMessage.h"

class PracticeField;

// The player's stall, whose things somebody wants after a while, and Mei's, where he can buy.
class PracticeStalls
{
public:
    explicit PracticeStalls(PracticeField& field) : Field(field) {}

    void OnPlayerCame(); // to his map

    // What the game asks.
    static constexpr uint16_t Requests[] = {23100, 23102, 23104, 23106, 23108, 23110, 23112, 23115};
    void OnRequest(const NetMessage& request);

private:
    PracticeField& Field;
};
