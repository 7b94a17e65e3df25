/*
 * Shows an error message in a second process of the same program and shortens texts for it. The
 * constructor starts the running executable with a mark and both texts as arguments; there
 * ShowIfAsked() knows the mark and shows the box. The first process follows the other by its id in
 * Process, where 0 stands for none.
 */
#include "platform/window/ErrorBox.h"

#include <csignal>
#include <cstdio>
#include <cstring>
#include <SDL.h>
#include <spawn.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

constexpr char Request[] = "--error-box";

ErrorBox::ErrorBox(const std::string& title, const std::string& text)
{
    std::string name = "error box", request = Request, itsTitle = title, itsText = text;
    char* arguments[] = {name.data(), request.data(), itsTitle.data(), itsText.data(), nullptr};
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // The box process kills its whole group when it is told to end; without this the game would be
    // in that group.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP); // a group of its own
    if (int error = posix_spawn(&Process, "/proc/self/exe", nullptr, &attributes, arguments, environ))
    {
        fprintf(stderr, "no message box: %s\n", strerror(error));
        Process = 0;
    }
    posix_spawnattr_destroy(&attributes);
}

ErrorBox::~ErrorBox()
{
    if (IsOpen())
    {
        kill(Process, SIGTERM);
        waitpid(Process, nullptr, 0);
    }
}

bool ErrorBox::IsOpen()
{
    // With WNOHANG the result is 0 while the process runs. Once it is collected, its id may go to
    // another process, so it is forgotten.
    if (Process != 0 && waitpid(Process, nullptr, WNOHANG) != 0)
    {
        Process = 0;
    }
    return Process != 0;
}

bool ErrorBox::ShowIfAsked(int argc, char** argv)
{
    if (argc != 4 || strcmp(argv[1], Request) != 0)
    {
        return false;
    }
    // SDL shows the box in yet another process, which has to end with this one, and this one with the game.
    signal(SIGTERM, [](int) { kill(0, SIGKILL); });
    // Linux sends this signal when the parent ends, so the handler stands before.
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    if (SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, argv[2], argv[3], nullptr) != 0)
    {
        fprintf(stderr, "no message box: %s\n", SDL_GetError());
    }
    return true;
}

std::u16string FitIntoBox(std::u16string_view text)
{
    constexpr size_t LongestLine = 100, MostLines = 30;
    std::u16string fitting;
    size_t length = 0, lines = 1;
    for (char16_t unit : text)
    {
        // 250 units without a break become lines of 100, 100 and 50. A break right after the 100th
        // unit gives one new line, not two.
        if (unit == u'\n' || length == LongestLine)
        {
            if (lines++ == MostLines)
            {
                break;
            }
            fitting += u'\n';
            length = 0;
        }
        if (unit != u'\n')
        {
            fitting += unit;
            ++length;
        }
    }
    return fitting;
}
