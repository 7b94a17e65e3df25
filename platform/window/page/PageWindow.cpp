/*
 * Keeps a borderless SDL window beside the game's and shows in it the pictures that a separate
 * process paints of a page. What the player does, and each change of size, goes out as PageEvent
 * messages; Update() takes an answer back, stores its pixels and hands its calls to the caller.
 * Place is shared by all of this: it holds the size last told to the page, and Pixels are shown
 * only if their number fits it. Follow() works Place out anew when the game's window has changed,
 * and Show() copies the stored pixels to the window.
 */
#include "platform/window/page/PageWindow.h"

#include <algorithm>
#include <cstdio>
#include <string_view>
#include <utility>

namespace
{
constexpr int Width = 361;
constexpr char LetterFile[] = "Fonts/MainFont.ttf";

// With what the desktop draws around it.
SDL_Rect GetOuterPlace(SDL_Window* window)
{
    // SDL tells the place of the window without its frame, so the frame is added on all four
    // sides. A window of 800x600 at 100,100 with a title of 30 and borders of 1 gives {99, 70,
    // 802, 631}.
    SDL_Rect place;
    SDL_GetWindowPosition(window, &place.x, &place.y);
    SDL_GetWindowSize(window, &place.w, &place.h);
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    return {place.x - left, place.y - top, place.w + left + right, place.h + top + bottom};
}

std::vector<SDL_Rect> GetScreens()
{
    // A negative count, which is SDL's error, becomes an empty list; PlacePage() then leaves the
    // page at the game's right edge.
    std::vector<SDL_Rect> screens(size_t(std::max(SDL_GetNumVideoDisplays(), 0)));
    for (size_t i = 0; i < screens.size(); ++i)
    {
        SDL_GetDisplayUsableBounds(int(i), &screens[i]);
    }
    return screens;
}

// The game goes to the left, as far as the desktop has room for both.
void MakeRoom(SDL_Window* game)
{
    const SDL_Rect place = GetOuterPlace(game);
    // How far the page would lie over the game. On a screen of 1920, a game at 1000 and 800 wide
    // ends at 1800, the page starts at 1559, and 241 pixels are covered. The game then moves left
    // by 241, or by less if the screen's left edge is nearer. The test for more than 0 also keeps
    // the bounds of clamp() in order.
    const int covered = place.x + place.w - PlacePage(place, GetScreens()).x;
    SDL_Rect screen;
    if (covered > 0 && SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(game), &screen) == 0)
    {
        int x, y;
        SDL_GetWindowPosition(game, &x, &y);
        SDL_SetWindowPosition(game, x - std::clamp(place.x - screen.x, 0, covered), y);
    }
}

bool IsHidden(SDL_Window* window)
{
    return SDL_GetWindowFlags(window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED);
}

// What the player pastes is one line.
PageEvent Paste()
{
    std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return {PageEvent::Kind::Type, 0, 0, text ? text.get() : ""};
}

void PrintError(std::string error)
{
    // Without control characters the message stays on one line. The cast matters: as a signed
    // char, the bytes of letters beyond ASCII would be negative and be erased too.
    std::erase_if(error, [](char unit) { return uint8_t(unit) < ' '; });
    fprintf(stderr, "the page's script: %.200s\n", error.c_str());
}
}

SDL_Rect PlacePage(const SDL_Rect& game, std::span<const SDL_Rect> screens)
{
    SDL_Rect place{game.x + game.w, game.y, Width, game.h};
    // A column one pixel wide and as high as the page is enough to ask whether an edge can be
    // seen. Any screen counts, so the page may stand on the monitor next to the game's.
    const auto isSeen = [&](int x)
    {
        const SDL_Rect column{x, place.y, 1, place.h};
        return std::ranges::any_of(screens,
                                   [&](const SDL_Rect& screen) { return SDL_HasIntersection(&column, &screen); });
    };
    const auto own = std::ranges::find_if(screens, [&](const SDL_Rect& s) { return SDL_HasIntersection(&game, &s); });
    if (own != screens.end() && (!isSeen(place.x) || !isSeen(place.x + place.w - 1)))
    {
        // Both halves round the same way, so the page ends with the game's last row: a height of
        // 1001 gives a page of 500 rows that starts 501 below the game's top.
        const bool hasRoom = game.w + place.w <= own->w; // once the game has made it
        place = hasRoom ? SDL_Rect{std::min(place.x, own->x + own->w - place.w), place.y, place.w, place.h}
                        : SDL_Rect{game.x, game.y + game.h - game.h / 2, place.w, game.h / 2};
    }
    return place;
}

PageWindow::PageWindow(SDL_Window* game, std::string source, std::function<void()> wake)
    : Game(game), Page(std::move(wake))
{
    // SDL would draw a surface with OpenGL, on a thread that has better things to do. Wayland knows no other way.
    const char* driver = SDL_GetCurrentVideoDriver();
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, driver == std::string_view("wayland") ? "1" : "0");
    SDL_SetHint(SDL_HINT_WINDOW_NO_ACTIVATION_WHEN_SHOWN, "1"); // the player goes on with the game
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");        // a click from one to the other does what it says
    // The game moves first, since the page's place is worked out from where the game's window is
    // then.
    MakeRoom(Game);
    Place = PlacePage(GetOuterPlace(Game), GetScreens());
    // It is created hidden and stays so until Show() has a picture of the right size.
    Handle = SDL_CreateWindow(SDL_GetWindowTitle(Game), Place.x, Place.y, Place.w, Place.h,
                              SDL_WINDOW_BORDERLESS | SDL_WINDOW_SKIP_TASKBAR | SDL_WINDOW_HIDDEN);
    Id = Handle ? SDL_GetWindowID(Handle) : 0;
    SDL_SetWindowModalFor(Handle, Game); // all that it does on this system: the desktop keeps both together
    // Load has to be the first event: the viewer builds its page from it and reads the font's path
    // from the first value. Resize follows, as the canvas has no pixels before.
    Page.Tell({PageEvent::Kind::Load, 0, 0, std::move(source), {std::string(LetterFile)}});
    Page.Tell({PageEvent::Kind::Resize, Place.w, Place.h});
}

PageWindow::~PageWindow()
{
    // Hints hold for the whole of SDL and not for one window, so this one is taken back when the
    // page goes.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "0");
    if (Handle)
    {
        SDL_DestroyWindow(Handle);
    }
}

// The window's id in the event is not compared here; GetId() lets the caller tell which events
// belong to the page.
void PageWindow::HandleEvent(const SDL_Event& event)
{
    using Kind = PageEvent::Kind;
    switch (event.type)
    {
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_LEAVE)
        {
            Page.Tell({Kind::Leave});
        }
        // The stored pixels are enough to draw the window again, without asking the page.
        return event.window.event == SDL_WINDOWEVENT_EXPOSED ? Show() : void();
    case SDL_MOUSEMOTION: return Page.Tell({Kind::Move, event.motion.x, event.motion.y});
    case SDL_MOUSEBUTTONDOWN:
        return event.button.button == SDL_BUTTON_LEFT ? Page.Tell({Kind::Press, event.button.x, event.button.y})
                                                      : void();
    // The viewer multiplies this by 48 pixels, so one event scrolls by 4800 at most.
    case SDL_MOUSEWHEEL: return Page.Tell({Kind::Wheel, 0, std::clamp(event.wheel.y, -100, 100)});
    case SDL_TEXTINPUT: return Page.Tell({Kind::Type, 0, 0, event.text.text});
    case SDL_KEYDOWN:
        return Page.Tell(event.key.keysym.sym == SDLK_v && event.key.keysym.mod & KMOD_CTRL
                             ? Paste()
                             : PageEvent{Kind::Key, event.key.keysym.sym});
    }
}

void PageWindow::Call(PageCall call)
{
    Page.Tell({PageEvent::Kind::Call, 0, 0, std::move(call.Name), std::move(call.Values)});
}

void PageWindow::Follow()
{
    // Place stays as it was while the game is hidden; the next call with a visible game brings it
    // up to date.
    if (IsHidden(Game))
    {
        SDL_HideWindow(Handle);
        return;
    }
    const SDL_Rect before = std::exchange(Place, PlacePage(GetOuterPlace(Game), GetScreens()));
    SDL_SetWindowPosition(Handle, Place.x, Place.y);
    if (before.w != Place.w || before.h != Place.h)
    {
        SDL_SetWindowSize(Handle, Place.w, Place.h);
        Page.Tell({PageEvent::Kind::Resize, Place.w, Place.h});
    }
    // After a mere move this shows the window again with the old picture. After a change of height
    // it returns early, and the window waits for the picture that Resize asks for.
    Show();
}

std::vector<PageCall> PageWindow::Update()
{
    std::optional<PageAnswer> answer = Page.Take();
    if (!answer)
    {
        return {};
    }
    // Taken over even if empty, which means that no field has the focus any more.
    TextPlace = answer->TextPlace;
    // An error that repeats with each answer is printed once.
    if (!answer->Error.empty() && answer->Error != Error)
    {
        Error = answer->Error;
        PrintError(Error);
    }
    // Width is constant, so the number of pixels alone tells whether the height fits. An answer
    // without a new picture has none and leaves the old one; its calls are returned all the same.
    if (answer->Pixels.size() == size_t(Place.w) * size_t(Place.h)) // of an old size otherwise
    {
        Pixels = std::move(answer->Pixels);
        Show();
    }
    return std::move(answer->Calls);
}

void PageWindow::Show()
{
    if (IsHidden(Game) || Pixels.size() != size_t(Place.w) * size_t(Place.h))
    {
        return;
    }
    SDL_ShowWindow(Handle);
    if (SDL_Surface* surface = SDL_GetWindowSurface(Handle))
    {
        // The surface may differ in size from Place for a while, so only what both have is copied.
        const int width = std::min(surface->w, Place.w), height = std::min(surface->h, Place.h);
        SDL_ConvertPixels(width, height, SDL_PIXELFORMAT_ARGB8888, Pixels.data(), Place.w * 4, surface->format->format,
                          surface->pixels, surface->pitch);
        SDL_UpdateWindowSurface(Handle);
    }
}
