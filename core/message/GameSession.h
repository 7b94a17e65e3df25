#pragma once

#include "records/LoginRecords.h"

// The player's account, server and role, as the way into the world has found them. Each login begins a new session.
// Logic thread only.
struct GameSession
{
    std::u16string Account; // as the player calls it

    // The proof of the login, for the game server, as the login server gave it.
    std::u16string GameAccount;
    LoginTicket Ticket{};

    std::u16string Server;
    uint8_t Line = 0;
    RoleRecord Role;
};
inline GameSession CurrentSession;
