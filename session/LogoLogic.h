#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <string>

// The connection to the login server and the login request.
class LogoLogic final : public GameManager, public Singleton<LogoLogic>
{
public:
    // Runs the scripts of the language folder and shows the scene behind the login windows.
    void SetUp() override;

    // Begins a new session. The password comes as its digest. A login server that cannot be reached is told like a
    // connection that was lost.
    void Login(const std::u16string& account, const std::string& passwordDigest, const std::string& origin);
    void CloseConnection();

    void RequestExit();
};

// The account that the login window offers next time, from a file of the player's own; empty without one.
std::string ReadLastAccount();
void WriteLastAccount(const std::string& account);
