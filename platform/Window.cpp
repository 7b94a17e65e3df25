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

void GameWindow::Set(Window* window)
{
    Current = window;
}
