#pragma once

#include <string>
#include <sys/types.h>
#include <vector>

// A program that belongs to the game. It lies beside the binary that holds this code.
std::string FindOwnProgram(const char* name);

// Runs it by itself: in a session of its own, with the first argument as its name. It inherits the environment and the
// file that becomes its standard input; -1 for none. Gives 0 when it cannot start.
pid_t StartProgram(const std::string& program, std::vector<std::string> arguments, int input = -1);

// Whether it begins with http:// or https://.
bool IsWebPage(const std::string& address);
// Shows a page in the player's web browser. False for any other address.
bool OpenWebPage(const std::string& address);
