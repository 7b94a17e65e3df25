#pragma once

#include "core/message/NetMessage.h"

class PracticeField;

// Lots of others, and those of the player, which somebody buys after a while.
class PracticeAuction
{
public:
    explicit PracticeAuction(PracticeField& field) : Field(field) {}

    void OnPlayerCame(); // to his map

    // What the game asks.
    static constexpr uint16_t Requests[] = {22400, 22401, 22402, 22403, 22404, 22408, 22409};
    void OnRequest(const NetMessage& request);

private:
    PracticeField& Field;
};
