#pragma once

#include "core/message/NetMessage.h"

class PracticeField;

// Trades between the player and others. Lin takes part in any, and once proposes one herself.
class PracticeExchange
{
public:
    explicit PracticeExchange(PracticeField& field) : Field(field) {}

    void OnPlayerCame(); // to his map

    // What the game asks.
    static constexpr uint16_t Requests[] = {24100, 24101, 24102, 24103, 24104, 24107, 24109, 24110};
    void OnRequest(const NetMessage& request);

private:
    PracticeField& Field;
};
