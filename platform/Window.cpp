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
    const Window* window = Get();
    return window && window->FrameMilliseconds() != 0;
}

void GameWindow::Set(Window* window)
{
    Current = window;
}
