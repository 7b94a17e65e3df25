/*
 * Runs the game's window on SDL, turns its events into window messages for Receiver, and does what
 * other threads want of the window. HandleMessages() is one step of the loop: it takes in events,
 * runs what waits in Calls and delivers a mouse move that was held back. Present() sets FrameShown
 * after each picture, which lets the next such move through. A page has a window of its own;
 * HandleEvent() tells the two apart by window id, and the page's calls gather in PageCalls until
 * TakePageCall() fetches them.
 */
#include "platform/window/SdlWindow.h"

#include "platform/Files.h"
#include "platform/Program.h"
#include "platform/Text.h"
#include "platform/window/ErrorBox.h"
#include "platform/WindowMessages.h"

#include <algorithm>
#include <cstdio>
#include <string_view>
#include <thread>
#include <utility>

#ifdef __SANITIZE_ADDRESS__
#include <dlfcn.h>
#include <link.h>
#include <string>
#include <vector>

// Mesa's LLVM keeps a few bytes for good, and so does the desktop's bus, which SDL asks for, when none runs. The leak
// report can name and suppress them only while the libraries are loaded.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_suppressions()
{
    return "leak:libLLVM\nleak:libdbus\n";
}

// The leak check looks for thread-local variables of loaded libraries where this C library no longer has them, and may
// crash there.
extern "C" __attribute__((visibility("default"))) const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

// Marks every named library that is loaded now as never to be unloaded. The names are collected
// first, so that dlopen() is not called from within the iteration.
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
        // The main program is listed with an empty name.
        if (!name.empty())
        {
            // RTLD_NOLOAD finds the library only if it is there already, and RTLD_NODELETE keeps
            // it through later calls of dlclose().
            dlopen(name.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
        }
    }
}
#else
static void KeepLibrariesLoaded() {}
#endif

namespace
{
struct Button
{
    uint32_t Down, Up, DoubleClick;
};
constexpr Button Buttons[] = {
    {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK}, // SDL_BUTTON_LEFT is 1
    {WM_MBUTTONDOWN, WM_MBUTTONUP, WM_MBUTTONDBLCLK},
    {WM_RBUTTONDOWN, WM_RBUTTONUP, WM_RBUTTONDBLCLK},
};

// What one notch of the wheel counts in WM_MOUSEWHEEL.
constexpr int WheelStep = 120;

// The call that closing the page stands for: the chat comes back into the game.
constexpr char PageClosed[] = "switchUI";
constexpr size_t MostPageCalls = 100;
}

SdlWindow::SdlWindow(const char* title, Point size, Extent extent)
{
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"); // a quit event means the process, not the window
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1"); // it also shows what is not chosen yet
    // SDL uses these attributes when it makes the window and the context, so they are set before
    // both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 5);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0)
    {
        // SDL 2 may start with text input switched on; here it stays off until SetTextInput()
        // gives a place.
        SDL_StopTextInput();
        if (SDL_Rect screen; extent == Extent::FullScreen && SDL_GetDisplayBounds(0, &screen) == 0)
        {
            size = {screen.w, screen.h}; // nobody else makes the window larger where no window manager runs
        }
        // Indexed by the number of the extent, so the order must match that of Extent.
        constexpr uint32_t flags[] = {0, SDL_WINDOW_MAXIMIZED, SDL_WINDOW_FULLSCREEN_DESKTOP};
        Handle = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.X, size.Y,
                                  SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | flags[int(extent)]);
    }
    if (!Handle)
    {
        fprintf(stderr, "no window: %s\n", SDL_GetError());
        return;
    }
    if (extent == Extent::Desktop && HasDisplay())
    {
        FillDesktop();
    }
    Size = ReadSize();
}

SdlWindow::Point SdlWindow::ReadSize() const
{
    Point size;
    SDL_GetWindowSize(Handle, &size.X, &size.Y);
    return size;
}

// A window manager takes a moment; where none runs, nobody else does it.
void SdlWindow::FillDesktop()
{
    constexpr uint32_t step = 10, patience = 500;
    const Point first = ReadSize();
    // Any change of size counts as the work of a window manager.
    const auto isPlaced = [&] { return ReadSize().X != first.X || ReadSize().Y != first.Y; };
    for (uint32_t waited = 0; waited < patience && !isPlaced(); waited += step)
    {
        SDL_Delay(step);
        // SDL learns of a new size from events, so without this ReadSize() would keep giving the
        // old one. The wait is 50 steps of 10 milliseconds at most.
        SDL_PumpEvents();
    }
    if (SDL_Rect area; !isPlaced() && SDL_GetDisplayUsableBounds(0, &area) == 0)
    {
        SDL_SetWindowPosition(Handle, area.x, area.y);
        SDL_SetWindowSize(Handle, area.w, area.h);
    }
}

SdlWindow::~SdlWindow()
{
    // The page was given Handle, so it goes before that window does.
    Page.reset();
    Shape.Set({}); // its pictures end before SDL does
    if (Handle)
    {
        SDL_DestroyWindow(Handle);
    }
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool SdlWindow::HasDisplay()
{
    const char* driver = SDL_GetCurrentVideoDriver();
    // These two drivers of SDL show nothing on a screen.
    return driver && driver != std::string_view("offscreen") && driver != std::string_view("dummy");
}

bool SdlWindow::HandleMessages(int milliseconds)
{
    bool goOn = true;
    SDL_Event event;
    const int time = std::min(milliseconds, Shape.Update());
    // Only the first event is waited for; the rest of the queue is emptied without waiting. Events
    // behind SDL_QUIT are still handled.
    for (int waits = SDL_WaitEventTimeout(&event, time); waits; waits = SDL_PollEvent(&event))
    {
        HandleEvent(event);
        goOn = goOn && event.type != SDL_QUIT;
    }
    Calls.Run();
    // Many motions between two frames become one WM_MOUSEMOVE with the latest position, because
    // DeliverMove() clears FrameShown until the next Present().
    if (FrameShown)
    {
        DeliverMove();
    }
    return goOn;
}

void SdlWindow::HandleInput(const std::vector<SDL_Event>& events)
{
    Calls.Call(
        [this, events]
        {
            for (const SDL_Event& event : events)
            {
                if (SDL_GetEventState(event.type) == SDL_ENABLE) // no text while keys are only keys
                {
                    HandleEvent(event);
                }
            }
            // A move at the end would otherwise wait for the next frame or message.
            DeliverMove();
        });
}

void SdlWindow::Send(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    Calls.Call([=, this] { Deliver(message, wParam, lParam); });
}

void SdlWindow::Post(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    Calls.Post([=, this] { Deliver(message, wParam, lParam); });
}

void SdlWindow::SetTitle(const std::u16string& title)
{
    std::scoped_lock lock(TitleLock);
    // A change that has not been shown yet stays marked, even if the same title is set again.
    TitleWaits = TitleWaits || title != Title;
    Title = title;
}

void SdlWindow::ShowTitle()
{
    std::scoped_lock lock(TitleLock);
    // Of several titles set since the last call, only the last one reaches the window.
    if (std::exchange(TitleWaits, false))
    {
        Calls.Post([this, text = WideToUtf8(Title)] { SDL_SetWindowTitle(Handle, text.c_str()); });
    }
}

void SdlWindow::ShowError(const std::u16string& title, const std::u16string& text)
{
    if (!HasDisplay() || !HasPlayer())
    {
        return;
    }
    // The player needs a free mouse to reach the box.
    CaptureMouse(false);
    ErrorBox box(WideToUtf8(title), WideToUtf8(FitIntoBox(text)));
    // LeaveAsked changes only while the owner's thread goes on handling events, so this wait
    // belongs on another thread. Leaving the loop early closes the box through its destructor.
    while (box.IsOpen() && !LeaveAsked && !Calls.IsCancelled())
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

void SdlWindow::MoveCursor(Point position)
{
    // Takes effect at once for whoever reads Cursor, while the real pointer follows when the queue
    // runs.
    Cursor = position;
    MoveWaits = true; // what moves without the player's hand has moved, too
    Calls.Post(
        [this, position]
        {
            if (!Captured && SDL_GetMouseFocus() == Handle) // elsewhere it is not ours to move
            {
                SDL_WarpMouseInWindow(Handle, position.X, position.Y);
            }
        });
}

void SdlWindow::ShowCursor(bool shown)
{
    Calls.Post([shown] { SDL_ShowCursor(shown ? SDL_ENABLE : SDL_DISABLE); });
}

void SdlWindow::SetCursor(std::shared_ptr<const CursorShape> shape)
{
    Calls.Post([this, shape] { Shape.Set(shape ? *shape : CursorShape()); });
}

void SdlWindow::CaptureMouse(bool captured)
{
    Calls.Post([this, captured] { SetCaptured(captured); });
}

std::string SdlWindow::ReadClipboard()
{
    // Shared with the work, since a cancelled Call() may return while the work still holds it. The
    // text is read only when the work was done.
    auto text = std::make_shared<std::string>();
    auto read = [text]
    {
        std::unique_ptr<char, void (*)(void*)> copy(SDL_GetClipboardText(), SDL_free);
        *text = copy ? copy.get() : "";
    };
    return Calls.Call(read) ? *text : "";
}

void SdlWindow::WriteClipboard(const std::string& text)
{
    Calls.Post([text] { SDL_SetClipboardText(text.c_str()); });
}

void SdlWindow::SetTextInput(std::optional<Area> place)
{
    Calls.Post(
        [this, place]
        {
            TextPlace = place;
            UpdateTextInput();
        });
}

// SDL has one input method for all windows.
void SdlWindow::UpdateTextInput()
{
    // The page's own text field counts while the page has the focus, else the place that the game
    // has set.
    const std::optional<Area> place = PageHasFocus && Page ? Page->GetTextPlace() : TextPlace;
    if (!place)
    {
        SDL_StopTextInput();
        return;
    }
    SDL_Rect rect{place->Left, place->Top, place->Right - place->Left, place->Bottom - place->Top};
    SDL_SetTextInputRect(&rect);
    // UpdatePage() comes here again and again; input that is already on only gets its new place.
    if (!SDL_IsTextInputActive())
    {
        SDL_StartTextInput();
    }
}

// Where nobody sees this window, nobody would see a browser.
void SdlWindow::OpenAddress(const std::string& address)
{
    if (HasDisplay())
    {
        OpenWebPage(address);
    }
}

void SdlWindow::OpenPage(const std::string& file)
{
    Calls.Post(
        [this, file]
        {
            // There is one page at a time, so the old one ends even if the new file cannot be
            // read.
            EndPage();
            std::optional<std::string> source = Files::ReadText(file);
            if (!source)
            {
                fprintf(stderr, "no page %s\n", file.c_str());
                // A page that cannot be opened is reported like one that was closed, so the game
                // need not tell the two apart.
                return AddPageCall({PageClosed});
            }
            // Only posts, so the update runs on the owner's thread. The page may have gone by
            // then, which UpdatePage() checks.
            auto wake = [this] { Calls.Post([this] { UpdatePage(); }); };
            Page = std::make_unique<PageWindow>(Handle, std::move(*source), wake);
        });
}

void SdlWindow::ClosePage()
{
    Calls.Post(
        [this]
        {
            EndPage();
            std::scoped_lock lock(PageCallLock);
            PageCalls.clear(); // nobody awaits them any more
        });
}

void SdlWindow::CallPage(PageCall call)
{
    Calls.Post(
        [this, call = std::move(call)]
        {
            // A call without a page is dropped.
            if (Page)
            {
                Page->Call(call);
            }
        });
}

std::optional<PageCall> SdlWindow::TakePageCall()
{
    std::scoped_lock lock(PageCallLock);
    if (PageCalls.empty())
    {
        return {};
    }
    PageCall call = std::move(PageCalls.front());
    PageCalls.pop_front();
    return call;
}

void SdlWindow::AddPageCall(PageCall call)
{
    std::scoped_lock lock(PageCallLock);
    // A page whose calls nobody takes cannot fill the memory: beyond 100 they are dropped. Its
    // closing is let through even then, or the game would not hear of it.
    if (PageCalls.size() < MostPageCalls || call.Name == PageClosed)
    {
        PageCalls.push_back(std::move(call));
    }
}

void SdlWindow::EndPage()
{
    // Asked before the page goes, because its window may be the one with the focus.
    const bool isHere = SDL_GetKeyboardFocus() != nullptr; // and not in another program
    Page.reset();
    if (std::exchange(PageHasFocus, false))
    {
        if (isHere)
        {
            SDL_RaiseWindow(Handle); // the player goes on there
        }
        // PageHasFocus is false by now, so the text input returns to the game's own place.
        UpdateTextInput();
    }
}

void SdlWindow::UpdatePage()
{
    if (!Page)
    {
        return;
    }
    // Taken before the check for the end, so that the last calls of a page come before the report
    // of its closing.
    for (PageCall& call : Page->Update())
    {
        AddPageCall(std::move(call));
    }
    if (Page->HasEnded())
    {
        fputs("the page worked for too long or crashed, and is closed\n", stderr);
        EndPage();
        AddPageCall({PageClosed});
    }
    // The text field may have moved with the update. After EndPage() this is false, and the text
    // input has been set there.
    if (PageHasFocus)
    {
        UpdateTextInput();
    }
}

SdlWindow::PagePicture SdlWindow::ReadPage()
{
    // Asks again until the page is idle. Without a page, or with a cancelled queue, the picture is
    // empty.
    while (true)
    {
        auto picture = std::make_shared<std::optional<PagePicture>>();
        auto read = [this, picture]
        {
            UpdatePage();
            if (!Page || Page->IsIdle())
            {
                *picture = Page ? PagePicture{Page->GetSize(), Page->GetPixels()} : PagePicture();
            }
        };
        if (!Calls.Call(read) || *picture)
        {
            return picture->value_or(PagePicture());
        }
        // The pause is outside the queue, so the owner's thread can do other work between two
        // tries.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

void SdlWindow::HandlePageInput(const std::vector<SDL_Event>& events)
{
    // Input goes to a page that has finished its earlier work, and the second call at the end
    // waits until it has dealt with this input.
    ReadPage();
    Calls.Call(
        [this, events]
        {
            for (SDL_Event event : events)
            {
                // The id makes HandleEvent() pass the event to the page. It is looked up for each
                // event, since an earlier one may have changed the page.
                event.window.windowID = Page ? Page->GetId() : 0;
                if (Page && SDL_GetEventState(event.type) == SDL_ENABLE)
                {
                    HandleEvent(event);
                }
            }
        });
    ReadPage();
}

bool SdlWindow::MakeContextCurrent()
{
    // Made at the first call and kept until ReleaseContext().
    if (!Context)
    {
        Context = SDL_GL_CreateContext(Handle);
        // Making the context has loaded the graphics driver, so its libraries are among those
        // kept.
        KeepLibrariesLoaded();
    }
    if (!Context || SDL_GL_MakeCurrent(Handle, Context) != 0)
    {
        fprintf(stderr, "no OpenGL 4.5: %s\n", SDL_GetError());
        return false;
    }
    // Applies to the current context, so it comes after SDL_GL_MakeCurrent(). With 1 a swap waits
    // for the screen's refresh.
    SDL_GL_SetSwapInterval(1);
    return true;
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
    FrameShown = true;
    // A request to close counts until the next frame only; an error box shown later is not closed
    // by it.
    LeaveAsked = false;
    // HandleMessages() may be asleep and would deliver the move only when its wait is over.
    if (MoveWaits)
    {
        Wake();
    }
}

bool SdlWindow::AwaitFrame()
{
    ShowTitle();
    // While the window is hidden or minimized this gives false after a short pause, so that a loop
    // around it does not run at full speed.
    if (Seen)
    {
        return true;
    }
    LeaveAsked = false;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return false;
}

// An event without a window or a meaning, which HandleEvent() passes over. It only ends the wait
// in HandleMessages(), and SDL lets any thread push it.
void SdlWindow::Wake()
{
    SDL_Event event{};
    event.type = SDL_USEREVENT;
    SDL_PushEvent(&event);
}

void SdlWindow::HandleEvent(const SDL_Event& event)
{
    // Each event but those of the process begins with its window; 0 is an event of our own.
    const uint32_t window = event.window.windowID;
    const bool isPages = Page && window != 0 && window == Page->GetId();
    if (event.type == SDL_MOUSEBUTTONDOWN ||
        (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED))
    {
        // Acts only when the focus passes between the page and the game.
        if (isPages != std::exchange(PageHasFocus, isPages))
        {
            UpdateTextInput();
        }
    }
    if (isPages)
    {
        // The request to close only becomes a call here; the page's window stays until EndPage().
        return event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_CLOSE ? AddPageCall({PageClosed})
                                                                                            : Page->HandleEvent(event);
    }
    if (window != 0 && window != SDL_GetWindowID(Handle))
    {
        return; // of a page that has closed
    }
    auto deliver = [this](uint32_t message, uintptr_t wParam, intptr_t lParam) { Deliver(message, wParam, lParam); };
    switch (event.type)
    {
    case SDL_WINDOWEVENT: return HandleWindowEvent(event.window);
    case SDL_MOUSEMOTION: return HandleMotion(event.motion);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: return HandleButton(event.button);
    case SDL_MOUSEWHEEL: return HandleWheel(event.wheel);
    case SDL_KEYDOWN:
    case SDL_KEYUP: return TranslateKey(event.key, deliver);
    case SDL_TEXTINPUT: return TranslateText(event.text.text, deliver);
    }
}

void SdlWindow::HandleWindowEvent(const SDL_WindowEvent& event)
{
    const bool seen = !(SDL_GetWindowFlags(Handle) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
    // Compared before Seen takes the new value, so the page follows when the window is minimized
    // or comes back, as well as when it moves.
    if (Page && (seen != Seen || event.event == SDL_WINDOWEVENT_MOVED || event.event == SDL_WINDOWEVENT_SIZE_CHANGED))
    {
        Page->Follow();
    }
    Seen = seen;
    switch (event.event)
    {
    case SDL_WINDOWEVENT_MOVED: return Deliver(WM_MOVE, 0, PackWords(event.data1, event.data2));
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        Size = Point{event.data1, event.data2};
        return Deliver(WM_SIZE, 0, PackWords(event.data1, event.data2));
    // The mouse is free before the receiver hears of the lost focus.
    case SDL_WINDOWEVENT_FOCUS_LOST: SetCaptured(false); return Deliver(WM_KILLFOCUS, 0, 0);
    case SDL_WINDOWEVENT_CLOSE: LeaveAsked = true; return Deliver(WM_CLOSE, 0, 0);
    }
}

void SdlWindow::HandleMotion(const SDL_MouseMotionEvent& motion)
{
    // A failed exchange loads the new value into `at`, and the sum is made again. Captured at
    // (100, 50), a motion of (3, -2) gives (103, 48); if MoveCursor() sets (0, 0) in between, it
    // gives (3, -2).
    Point at = Cursor;
    // The game may put the cursor back at any moment.
    while (!Cursor.compare_exchange_weak(at, Captured ? Point{at.X + motion.xrel, at.Y + motion.yrel}
                                                      : Point{motion.x, motion.y}))
    {
    }
    // Captured motion changes Cursor but causes no WM_MOUSEMOVE.
    if (!Captured)
    {
        MoveWaits = true;
    }
}

void SdlWindow::HandleButton(const SDL_MouseButtonEvent& event)
{
    // SDL counts from 1, and further buttons such as 4 and 5 have no message in the table.
    if (event.button < 1 || event.button > std::size(Buttons))
    {
        return;
    }
    const Button& button = Buttons[event.button - 1];
    // While captured, Cursor runs on without bounds, so clicks are placed where the pointer was
    // when the capture began.
    Point at = Captured ? Hidden : Point{event.x, event.y};
    intptr_t position = PackWords(at.X, at.Y);
    if (event.type == SDL_MOUSEBUTTONUP)
    {
        return Deliver(button.Up, 0, position);
    }
    // The second click of two is a click too.
    Deliver(button.Down, 0, position);
    // SDL counts quick clicks on, so the second and the fourth each give a double click, after
    // their own button-down message.
    if (event.clicks % 2 == 0)
    {
        Deliver(button.DoubleClick, 0, position);
    }
}

void SdlWindow::HandleWheel(const SDL_MouseWheelEvent& wheel)
{
    if (wheel.y == 0)
    {
        return;
    }
    Point at = Captured ? Hidden : Cursor.load();
    // 32767 / 120 is 273, and 273 * 120 = 32760 still fits into the signed word.
    constexpr int most = INT16_MAX / WheelStep;
    int turned = std::clamp(wheel.y, -most, most) * WheelStep;
    // The turn stands in the high word: one notch back is -120, or 0xFF88 there. The cast to 16
    // bits keeps the sign from filling the bits above.
    Deliver(WM_MOUSEWHEEL, uintptr_t(uint16_t(turned)) << 16, PackWords(at.X, at.Y));
}

void SdlWindow::Deliver(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    // A move that waits goes first, so the receiver knows the position before a click or key
    // arrives.
    DeliverMove();
    Receiver(message, wParam, lParam);
}

void SdlWindow::DeliverMove()
{
    // The mark is cleared before Cursor is read. A move that comes in between sets it again and is
    // delivered later, not lost.
    if (MoveWaits.exchange(false))
    {
        FrameShown = false;
        Point at = Cursor;
        Receiver(WM_MOUSEMOVE, 0, PackWords(at.X, at.Y));
    }
}

void SdlWindow::SetCaptured(bool captured)
{
    // Asking twice changes nothing, so Hidden keeps the place from the start of the capture.
    if (captured != Captured)
    {
        Captured = captured;
        Hidden = Cursor;
        SDL_SetRelativeMouseMode(captured ? SDL_TRUE : SDL_FALSE);
    }
}
