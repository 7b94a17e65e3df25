#pragma once

#include "records/RoleRecord.h"

// Who plays, and where: what the way into the world brings to light, for all who need it later. Each login begins a new
// one. Logic thread only.
struct GameSession
{
    std::u16string Account; // as the player calls it

    // What proves to a game server who comes: 64 units of text and 25 bytes, as the login server gave them.
    std::array<std::byte, 128> GameAccount{};
    std::array<std::byte, 25> Ticket{};

    std::u16string Server;
    uint8_t Line = 0;
    RoleRecord Role;
};
inline GameSession CurrentSession;
