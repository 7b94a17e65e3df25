#include "game/IGameServiceModule.h"
#include "host/HostWindow.h"
#include "host/Options.h"
#include "host/Watchdog.h"
#include "platform/Text.h"
#include "platform/window/ErrorBox.h"
#include "platform/WindowMessages.h"

#include <csignal>
#include <cstdio>
#include <cstring>
#include <dlfcn.h>
#include <fcntl.h>
#include <unistd.h>

namespace
{
// A program may be started without its standard streams. The next files would take their places, and a connection would
// send the log to the server.
void FillStandardStreams()
{
    int file;
    do
    {
        file = open("/dev/null", O_RDWR);
    } while (file >= 0 && file <= STDERR_FILENO);
    close(file);
}

// Null, with a line that says why, when there is none. The module stays loaded until the process ends.
IGameServiceModule* LoadGame(const std::filesystem::path& file)
{
    void* library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    auto create = library ? reinterpret_cast<decltype(&CreateModule)>(dlsym(library, "CreateModule")) : nullptr;
    IGameServiceModule* game = create ? create() : nullptr;
    if (!game)
    {
        fprintf(stderr, "no game: %s\n", create ? "the module made none" : dlerror());
    }
    return game;
}

bool IsUsable(const HostWindow& window, bool offscreen)
{
    if (window.IsOpen() && !offscreen && !HostWindow::HasDisplay())
    {
        fputs("no display; --offscreen plays without one\n", stderr);
        return false;
    }
    return window.IsOpen();
}

// Afterwards the values are no longer in memory.
void HandOver(Options& options, IGameServiceModule& game)
{
    for (auto& [key, value] : options.Parameters)
    {
        std::u16string text = Utf8ToWide(value);
        game.SetParameter(Utf8ToWide(key).c_str(), text.c_str());
        explicit_bzero(text.data(), text.size() * sizeof(char16_t));
        explicit_bzero(value.data(), value.size());
    }
}

MessageReceiver ForwardTo(IGameServiceModule& game, Watchdog& dog, bool& ended)
{
    return [&](uint32_t message, uintptr_t wParam, intptr_t lParam)
    {
        if (message == WM_DESTROY)
        {
            ended = true;
            return;
        }
        if (message == WM_CLOSE)
        {
            dog.OnCloseRequest();
        }
        game.OnWindowMessage(message, wParam, lParam);
    };
}

// Returns when the game has ended; the watchdog sees to it.
void HandleMessages(HostWindow& window, const bool& ended)
{
    while (!ended)
    {
        if (!window.HandleMessages(1000)) // the process was told to end
        {
            window.Leave();
        }
    }
}

bool Play(Options& options)
{
    Watchdog dog(options.GetPatience(), options.Offscreen);
    HostWindow window(options, dog);
    IGameServiceModule* game = IsUsable(window, options.Offscreen) ? LoadGame(options.Module) : nullptr;
    if (!game)
    {
        return false;
    }
    HandOver(options, *game);
    bool ended = false;
    window.SetReceiver(ForwardTo(*game, dog, ended));
    bool started = game->Initialize(window);
    if (started)
    {
        HandleMessages(window, ended);
    }
    dog.OnEndRequest();
    if (!game->Release())
    {
        Watchdog::GiveUp("a thread of it did not end");
    }
    return started && window.HasShownAll();
}
}

int main(int argc, char** argv)
{
    FillStandardStreams();
    if (ErrorBox::ShowIfAsked(argc, argv))
    {
        return 0;
    }
    auto options = ParseOptions(argc, argv);
    if (!options)
    {
        return 2;
    }
    std::error_code error;
    std::filesystem::current_path(options->Folder, error);
    if (error)
    {
        fprintf(stderr, "%s: %s\n", options->Folder.c_str(), error.message().c_str());
        return 2;
    }
    signal(SIGPIPE, SIG_IGN); // the game goes on when nobody reads its output any more
    // A closed terminal ends it in good order, too, unless it was started to outlive it.
    if (signal(SIGHUP, [](int) { raise(SIGTERM); }) == SIG_IGN)
    {
        signal(SIGHUP, SIG_IGN);
    }
    if (options->Offscreen)
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
    }
    return Play(*options) ? 0 : 1;
}
