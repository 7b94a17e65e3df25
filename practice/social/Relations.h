#pragma once

#include "core/message/NetMessage.h"

class PracticeField;

// Whom the player knows: Mei is a friend, Bao a foe, and whom he asks becomes what he likes.
class PracticeRelations
{
public:
    explicit PracticeRelations(PracticeField& field) : Field(field) {}

    void OnPlayerCame() {}

    // What the game asks.
    static constexpr uint16_t Requests[] = {20905, 20906, 20910, 20911, 20912};
    void OnRequest(const NetMessage&) {}

private:
    [[maybe_unused]] PracticeField& Field;
};
