#include "host/HostWindow.h"

#include "host/Picture.h"
#include "Lib_Base/Inc/Ini.h"

#include <algorithm>
#include <cinttypes>

namespace
{
// A stored picture has a quarter of the size, and small changes are none: the world shines through some windows, and
// letters differ from one version of FreeType to the next.
constexpr int PictureScale = 4, Tolerance = 40;

// For what the player awaits, in frames, and how often he looks.
constexpr uint32_t Patience = 3000, LookInterval = 25;

// What was there instead.
constexpr char SeenPart[] = "part.png", SeenScreen[] = "screen.png";

// Nothing for a window that is as large as the desktop allows.
std::optional<Window::Point> GetSize(const sbase::CIni& settings)
{
    const Window::Point size{settings.GetInt("SYSTEM", "SCREENWIDTH"), settings.GetInt("SYSTEM", "SCREENHEIGHT")};
    return size.X > 0 && size.Y > 0 ? std::optional(size) : std::nullopt;
}
}

HostWindow::HostWindow(const Options& options, Watchdog& dog)
    : HostWindow(options, dog, sbase::CIni("config.ini", false))
{
}

HostWindow::HostWindow(const Options& options, Watchdog& dog, const sbase::CIni& settings)
    : HostWindow(options, dog, options.Size ? options.Size : GetSize(settings),
                 !options.Offscreen && !options.Size && settings.GetInt("SYSTEM", "WINDOW") == 0)
{
}

HostWindow::HostWindow(const Options& options, Watchdog& dog, std::optional<Point> size, bool isFullScreen)
    : SdlWindow("Game Client", size.value_or(Point{1024, 768}),
                isFullScreen ? Extent::FullScreen : (size ? Extent::Sized : Extent::Desktop)),
      Wanted(options), Dog(dog),
      Played(!options.Offscreen || std::ranges::any_of(options.Input, [](auto& step) { return !step.Events.empty(); }))
{
}

bool HostWindow::AwaitFrame()
{
    // A game that nobody sees lives, too.
    Dog.OnFrame();
    const bool isChosen = Wanted.Offscreen && !Wanted.Input.empty(); // which frames are drawn
    if (isChosen && !GetStep())
    {
        EndFrame();
        return false;
    }
    if (isChosen && Waited % LookInterval != 0)
    {
        ++Waited;
        return false;
    }
    return SdlWindow::AwaitFrame();
}

void HostWindow::Present()
{
    const bool isOver = Play();
    SdlWindow::Present();
    Dog.OnFrame();
    if (isOver)
    {
        EndFrame();
    }
}

// What still has to happen in this frame; null for nothing.
const InputStep* HostWindow::GetStep() const
{
    const bool isDue = !Missed && Next < Wanted.Input.size() && Wanted.Input[Next].Frame == Frames + 1;
    return isDue ? &Wanted.Input[Next] : nullptr;
}

// False as long as the player waits for something.
bool HostWindow::Play()
{
    for (const InputStep* step = GetStep(); step; step = GetStep())
    {
        if (step->Awaited && !IsShown(*step))
        {
            ++Waited;
            return Waited > Patience && GiveUp(*step);
        }
        if (!step->Awaited && !step->Picture.empty())
        {
            Unsaved = !WritePicture(step->Picture, ReadScreen(*step)) || Unsaved;
        }
        step->OnPage ? HandlePageInput(step->Events) : HandleInput(step->Events);
        Waited = 0;
        ++Next;
    }
    return true;
}

Picture HostWindow::ReadScreen(const InputStep& step)
{
    if (!step.OnPage)
    {
        return ReadFrame(ClientSize());
    }
    PagePicture page = ReadPage();
    return {page.Size.X, page.Size.Y, std::move(page.Pixels)};
}

bool HostWindow::IsShown(const InputStep& step)
{
    return LookAlike(Cut(ReadScreen(step), *step.Awaited, PictureScale), ReadPicture(step.Picture), Tolerance);
}

bool HostWindow::GiveUp(const InputStep& step)
{
    const Picture screen = ReadScreen(step);
    WritePicture(SeenScreen, screen);
    WritePicture(SeenPart, Cut(screen, *step.Awaited, PictureScale));
    Missed = true;
    Leave();
    return true;
}

void HostWindow::EndFrame()
{
    if (++Frames == Wanted.Frames)
    {
        Leave();
    }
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

bool HostWindow::HasShownAll() const
{
    if (Missed)
    {
        const std::string folder = std::filesystem::current_path();
        fprintf(stderr,
                "%s\nwas awaited in vain. Look at %s/%s; if that is right, copy %s/%s over the stored picture.\n",
                Wanted.Input[Next].Line.c_str(), folder.c_str(), SeenScreen, folder.c_str(), SeenPart);
        return false;
    }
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
