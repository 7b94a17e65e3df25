#pragma once

#include "platform/Window.h"

#include <SDL.h>

// A window on SDL. Its constructor and destructor run on the host's thread.
class SdlWindow : public Window
{
public:
    SdlWindow(const char* title, int width, int height, bool fullScreen);
    virtual ~SdlWindow();
    SdlWindow(const SdlWindow&) = delete;
    SdlWindow& operator=(const SdlWindow&) = delete;

    // False when SDL could not make the window; a log line says why.
    bool IsOpen() const { return Handle != nullptr; }

    intptr_t Send(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void Post(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void CancelCalls() override;

    Point ClientSize() const override;
    void SetTitle(const std::u16string& title) override;
    void ShowError(const std::u16string& title, const std::u16string& text) override;

    Point CursorPosition() const override;
    void MoveCursor(Point position) override;
    void ShowCursor(bool shown) override;
    void CaptureMouse(bool captured) override;

    bool MakeContextCurrent() override;
    void ReleaseContext() override;
    void Present() override;
    uint32_t FrameMilliseconds() const override;

private:
    SDL_Window* Handle = nullptr;
    SDL_GLContext Context = nullptr;
};
