#pragma once

#include "practice/server/Server.h"

// What the login server says to the player. It hands him over to the game server on its own port.
struct LoginAnswers
{
    enum class Login : uint8_t
    {
        WrongAccount,
        Accepted,
        AccountUnusable,
        WrongVersion,
        AddressRefused,
        AdapterRefused = 7
    };

    enum class Handover : uint8_t
    {
        Accepted,
        LineFull,
        AccountInGame, // the player may insist
        LoginRepeated
    };

    Login ToLogin = Login::Accepted;
    Handover ToChoice = Handover::Accepted;
};
// The group that the player chooses is noted in `lastGroup`, and offered to him next time.
void ServeLogin(PracticeServer& server, LoginAnswers answers, std::shared_ptr<uint8_t> lastGroup);

// Proves to the game server that the login server has sent the player. Without it the server hangs up.
constexpr char PracticeTicket[] = "practice ticket 00000001";
bool CheckTicket(PracticeServer& server, const NetMessage& request);
