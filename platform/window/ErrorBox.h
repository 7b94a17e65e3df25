#pragma once

#include <string>
#include <string_view>
#include <sys/types.h>

// A box in a process of its own: the window goes on while the player reads, and he can leave the game all the same.
// The program starts itself again for it; its main() calls ShowIfAsked() before anything else.
class ErrorBox
{
public:
    ErrorBox(const std::string& title, const std::string& text);
    ~ErrorBox();
    ErrorBox(const ErrorBox&) = delete;
    ErrorBox& operator=(const ErrorBox&) = delete;

    // False once the player has closed it, or when there is none.
    bool IsOpen();

    // True when this process was only a box.
    static bool ShowIfAsked(int argc, char** argv);

private:
    pid_t Process = 0;
};

// The text as far as a box holds it whose button is still on the screen; its log line has the rest.
std::u16string FitIntoBox(std::u16string_view text);
