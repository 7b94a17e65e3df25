#pragma once

#include "platform/window/page/PageProcess.h"

#include <SDL.h>
#include <span>

// The window of a page, without a frame, beside that of the game or over it. It belongs to the host's thread.
class PageWindow
{
public:
    // The page in this text; `wake` asks for an Update(), from any thread.
    PageWindow(SDL_Window* game, std::string source, std::function<void()> wake);
    ~PageWindow();
    PageWindow(const PageWindow&) = delete;
    PageWindow& operator=(const PageWindow&) = delete;

    uint32_t GetId() const { return Id; }
    void HandleEvent(const SDL_Event& event);
    void Call(PageCall call);

    // The game's window has changed its place, its size or whether it can be seen.
    void Follow();

    // Shows what the page has painted, and returns its calls.
    std::vector<PageCall> Update();
    bool HasEnded() { return !Handle || Page.HasEnded(); }
    bool IsIdle() { return Page.IsIdle(); }

    // Where the player writes, if he does.
    std::optional<Window::Area> GetTextPlace() const { return TextPlace; }
    // 0xAARRGGBB, the top row first.
    const std::vector<uint32_t>& GetPixels() const { return Pixels; }
    Window::Point GetSize() const { return {Place.w, Place.h}; }

private:
    void Show();

    SDL_Window* const Game;
    SDL_Window* Handle = nullptr;
    uint32_t Id = 0;
    SDL_Rect Place{};
    std::vector<uint32_t> Pixels;
    std::optional<Window::Area> TextPlace;
    std::string Error;
    PageProcess Page;
};

// Where the page stands: at the right edge of the game, or over that where the desktop ends before. Over a game that
// fills the desktop, it takes the lower left corner, where the game's own chat was.
SDL_Rect PlacePage(const SDL_Rect& game, std::span<const SDL_Rect> screens);
