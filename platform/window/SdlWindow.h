#pragma once

#include "platform/Window.h"
#include "platform/window/CallQueue.h"
#include "platform/window/Keyboard.h"
#include "platform/window/page/PageWindow.h"
#include "platform/window/ShownCursor.h"

#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <SDL.h>
#include <vector>

// A window on SDL. It belongs to the thread that makes it, the host's.
class SdlWindow : public Window
{
public:
    enum class Extent
    {
        Sized,
        Desktop, // all that its panels leave free; the size is for a player who wants the window smaller
        FullScreen
    };
    SdlWindow(const char* title, Point size, Extent extent);
    virtual ~SdlWindow();
    SdlWindow(const SdlWindow&) = delete;
    SdlWindow& operator=(const SdlWindow&) = delete;

    // False when SDL could not make the window; a log line says why.
    bool IsOpen() const { return Handle != nullptr; }

    // Whether anybody can see it: SDL opens windows without a display too.
    static bool HasDisplay();

    // Gets all messages on the host's thread: input as well as what was sent or posted.
    void SetReceiver(MessageReceiver receiver) { Receiver = std::move(receiver); }

    // Sleeps until something happens or the time is up, and hands on what waits. The mouse moves between two presented
    // frames are one message. False when the process was told to end, as by Ctrl+C.
    bool HandleMessages(int milliseconds);

    // Events as if the player's mouse and keyboard had sent them. Returns when the receiver has got all of it.
    void HandleInput(const std::vector<SDL_Event>& events);
    // The same for the page; returns once it has done all.
    void HandlePageInput(const std::vector<SDL_Event>& events);

    // 0xAARRGGBB, the top row first; empty without a page.
    struct PagePicture
    {
        Point Size{};
        std::vector<uint32_t> Pixels;
    };
    // Once it has nothing more to do.
    PagePicture ReadPage();

    void Send(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void Post(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void CancelCalls() override { Calls.Cancel(); }

    Point ClientSize() const override { return Size; }
    void SetTitle(const std::u16string& title) override;
    void ShowError(const std::u16string& title, const std::u16string& text) override;

    Point CursorPosition() const override { return Cursor; }
    void MoveCursor(Point position) override;
    void ShowCursor(bool shown) override;
    void SetCursor(std::shared_ptr<const CursorShape> shape) override;
    void CaptureMouse(bool captured) override;

    std::string ReadClipboard() override;
    void WriteClipboard(const std::string& text) override;
    void SetTextInput(std::optional<Area> place) override;
    void OpenAddress(const std::string& address) override;

    void OpenPage(const std::string& file) override;
    void ClosePage() override;
    void CallPage(PageCall call) override;
    std::optional<PageCall> TakePageCall() override;

    bool MakeContextCurrent() override;
    void ReleaseContext() override;
    void Present() override;
    bool AwaitFrame() override;
    uint32_t FrameMilliseconds() const override { return 0; }

private:
    static void Wake();

    Point ReadSize() const;
    void FillDesktop();

    void HandleEvent(const SDL_Event& event);
    void HandleWindowEvent(const SDL_WindowEvent& event);
    void HandleMotion(const SDL_MouseMotionEvent& motion);
    void HandleButton(const SDL_MouseButtonEvent& button);
    void HandleWheel(const SDL_MouseWheelEvent& wheel);
    void Deliver(uint32_t message, uintptr_t wParam, intptr_t lParam);
    void DeliverMove();
    void SetCaptured(bool captured);
    void ShowTitle();
    void UpdatePage();
    void EndPage();
    void AddPageCall(PageCall call);
    void UpdateTextInput();

    SDL_Window* Handle = nullptr;
    SDL_GLContext Context = nullptr;
    MessageReceiver Receiver = [](uint32_t, uintptr_t, intptr_t) {};
    CallQueue Calls{Wake};

    std::mutex TitleLock;
    std::u16string Title;
    bool TitleWaits = false; // for the next frame

    std::atomic<Point> Size{};
    std::atomic<Point> Cursor{};
    std::atomic<bool> MoveWaits = false;
    std::atomic<bool> FrameShown = true;  // since the last move was handed on
    std::atomic<bool> LeaveAsked = false; // since the last frame
    std::atomic<bool> Seen = true;
    bool Captured = false;
    Point Hidden{}; // where the cursor was when the mouse was captured
    ShownCursor Shape;

    std::unique_ptr<PageWindow> Page;
    std::mutex PageCallLock;
    std::deque<PageCall> PageCalls; // for the game
    bool PageHasFocus = false;      // and not the game
    std::optional<Area> TextPlace;  // of the game
};
