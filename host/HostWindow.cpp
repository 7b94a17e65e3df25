#include "host/HostWindow.h"

#include "host/Picture.h"
#include "Lib_Base/Inc/Ini.h"

#include <algorithm>
#include <cinttypes>

namespace
{
int SizeFrom(const sbase::CIni& settings, const char* key, int otherwise)
{
    int size = settings.GetInt("SYSTEM", key);
    return size > 0 ? size : otherwise;
}
}

HostWindow::HostWindow(const Options& options, Watchdog& dog)
    : HostWindow(options, dog, sbase::CIni("config.ini", false))
{
}

HostWindow::HostWindow(const Options& options, Watchdog& dog, const sbase::CIni& settings)
    : SdlWindow("Game Client", SizeFrom(settings, "SCREENWIDTH", 1024), SizeFrom(settings, "SCREENHEIGHT", 768),
                !options.Offscreen && settings.GetInt("SYSTEM", "WINDOW") == 0),
      Wanted(options), Dog(dog),
      Played(!options.Offscreen || std::ranges::any_of(options.Input, [](auto& step) { return !step.Events.empty(); }))
{
}

void HostWindow::Present()
{
    ++Frames;
    for (const InputStep& step : Wanted.Input)
    {
        if (step.Frame == Frames)
        {
            Play(step);
        }
    }
    SdlWindow::Present();
    Dog.OnFrame();
    if (Frames == Wanted.Frames)
    {
        Leave();
    }
}

void HostWindow::Play(const InputStep& step)
{
    Point size = ClientSize();
    if (!step.Picture.empty() && !SavePicture(step.Picture, size.X, size.Y))
    {
        Unsaved = true;
    }
    HandleInput(step.Events);
}

void HostWindow::Leave()
{
    Played = false;
    Dog.OnEndRequest();
    SDL_Event close{};
    close.type = SDL_WINDOWEVENT;
    close.window.event = SDL_WINDOWEVENT_CLOSE;
    HandleInput({close});
}

bool HostWindow::AwaitFrame()
{
    Dog.OnFrame(); // a game that nobody sees lives, too
    return SdlWindow::AwaitFrame();
}

bool HostWindow::HasShownAll() const
{
    if (Frames < Wanted.Frames)
    {
        fprintf(stderr, "the game ended after %" PRIu64 " of %" PRIu64 " frames\n", Frames.load(), Wanted.Frames);
        return false;
    }
    if (Wanted.Frames != 0 && Flawed)
    {
        fputs("something is missing in the frames; the log names it\n", stderr);
        return false;
    }
    return !Unsaved;
}
