#pragma once

#include "records/RoleRecord.h"

// The player's account, server and role, as the way into the world has found them. Each login begins a new session.
// Logic thread only.
struct GameSession
{
    std::u16string Account; // as the player calls it

    // The proof of the login, for the game server: 64 units of text and 25 bytes, as the login server gave them.
    std::array<std::byte, 128> GameAccount{};
    std::array<std::byte, 25> Ticket{};

    std::u16string Server;
    uint8_t Line = 0;
    RoleRecord Role;
};
inline GameSession CurrentSession;
