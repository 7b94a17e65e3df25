#pragma once

#include "practice/server/Server.h"

// What the login server says to the player. It hands him over to the game server on its own port.
struct LoginAnswers
{
    using Login = LoginAnswer::Result;
    using Handover = GameServerAnswer::Result;

    Login ToLogin = Login::Accepted;
    Handover ToChoice = Handover::Accepted;
};
// The group that the player chooses is noted in `lastGroup`, and offered to him next time.
void ServeLogin(PracticeServer& server, LoginAnswers answers, std::shared_ptr<uint8_t> lastGroup);

// Proves to the game server that the login server has sent the player. Without it the server hangs up.
constexpr LoginTicket PracticeTicket = std::to_array("practice ticket 00000001");
bool CheckTicket(PracticeServer& server, const LoginTicket& ticket);
