/*
 * Holds the host's window in one atomic pointer, which any thread may read; the window is not
 * owned here.
 */
#include "platform/Window.h"

#include <atomic>

namespace
{
std::atomic<Window*> Current;
}

Window* GameWindow::Get()
{
    return Current;
}

bool GameWindow::IsRepeatable()
{
    // Read once, so that the test and the call mean the same window even if Set() comes between.
    const Window* window = Get();
    return window && window->FrameMilliseconds() != 0;
}

void GameWindow::Set(Window* window)
{
    Current = window;
}

void GameWindow::OpenAddress(const std::string& address)
{
    if (Window* window = Get())
    {
        window->OpenAddress(address);
    }
}

void GameWindow::ShowError(const std::u16string& title, const std::u16string& text)
{
    if (Window* window = Get())
    {
        window->ShowError(title, text);
    }
}
