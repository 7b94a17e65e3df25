#include "platform/window/SdlWindow.h"

#include <cstdio>

#ifdef __SANITIZE_ADDRESS__
#include <dlfcn.h>
#include <link.h>
#include <string>
#include <vector>

// Mesa's LLVM keeps a few bytes for good. The leak report can name and suppress it only while the library is loaded.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions()
{
    return "leak:libLLVM\n";
}

static void KeepLibrariesLoaded()
{
    std::vector<std::string> names;
    auto collect = [](dl_phdr_info* info, size_t, void* into)
    {
        static_cast<std::vector<std::string>*>(into)->push_back(info->dlpi_name);
        return 0;
    };
    dl_iterate_phdr(collect, &names);
    for (const std::string& name : names)
    {
        if (!name.empty())
        {
            dlopen(name.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
        }
    }
}
#else
static void KeepLibrariesLoaded() {}
#endif

SdlWindow::SdlWindow(const char* title, int width, int height, bool fullScreen)
{
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    {
        fprintf(stderr, "no window: %s\n", SDL_GetError());
        return;
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 5);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | (fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    Handle = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (!Handle)
    {
        fprintf(stderr, "no window: %s\n", SDL_GetError());
    }
}

SdlWindow::~SdlWindow()
{
    if (Handle)
    {
        SDL_DestroyWindow(Handle);
    }
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

intptr_t SdlWindow::Send(uint32_t, uintptr_t, intptr_t)
{
    return 0;
}

void SdlWindow::Post(uint32_t, uintptr_t, intptr_t) {}

void SdlWindow::CancelCalls() {}

Window::Point SdlWindow::ClientSize() const
{
    Point size{};
    SDL_GetWindowSize(Handle, &size.X, &size.Y);
    return size;
}

void SdlWindow::SetTitle(const std::u16string&) {}

void SdlWindow::ShowError(const std::u16string&, const std::u16string&) {}

Window::Point SdlWindow::CursorPosition() const
{
    return {};
}

void SdlWindow::MoveCursor(Point) {}

void SdlWindow::ShowCursor(bool) {}

void SdlWindow::CaptureMouse(bool) {}

bool SdlWindow::MakeContextCurrent()
{
    if (!Context)
    {
        Context = SDL_GL_CreateContext(Handle);
        KeepLibrariesLoaded();
    }
    return Context && SDL_GL_MakeCurrent(Handle, Context) == 0;
}

void SdlWindow::ReleaseContext()
{
    SDL_GL_MakeCurrent(Handle, nullptr);
    SDL_GL_DeleteContext(Context);
    Context = nullptr;
    SDL_TLSCleanup(); // SDL remembers the current context for each thread, and the logic thread is none of its own
}

void SdlWindow::Present()
{
    SDL_GL_SwapWindow(Handle);
}

uint32_t SdlWindow::FrameMilliseconds() const
{
    return 0;
}
