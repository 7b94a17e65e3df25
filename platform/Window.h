#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

struct CursorShape;

// A function of a page and what it is called with; or what the page wants of the game, in the same form. Texts are in
// UTF-8, and values only: nobody runs them as a script.
struct PageCall
{
    using Value = std::variant<int32_t, std::string>;

    std::string Name;
    std::vector<Value> Values{};

    bool operator==(const PageCall&) const = default;
};

// The game's window as the module sees it. The host implements it and hands it over when the module starts, so the
// module holds no window state of its own. Every operation may be called from any thread, unless it says otherwise.
class Window
{
public:
    struct Point
    {
        int32_t X, Y;
    };

    // Send returns when the host's thread has handled the message; Post does not wait.
    virtual void Send(uint32_t message, uintptr_t wParam, intptr_t lParam) = 0;
    virtual void Post(uint32_t message, uintptr_t wParam, intptr_t lParam) = 0;
    // From now on nobody waits for the host's thread: neither who does now, nor later callers.
    virtual void CancelCalls() = 0;

    virtual Point ClientSize() const = 0;
    // The next frame brings the last one into the window: a server may cause thousands, which would jam the desktop.
    virtual void SetTitle(const std::u16string& title) = 0;
    // Returns once the player has closed the box or the window; at once when nobody could read it. The caller writes
    // the log line.
    virtual void ShowError(const std::u16string& title, const std::u16string& text) = 0;

    // Client coordinates.
    virtual Point CursorPosition() const = 0;
    virtual void MoveCursor(Point position) = 0;
    virtual void ShowCursor(bool shown) = 0;
    // Null is the cursor of the desktop, which the window has at first.
    virtual void SetCursor(std::shared_ptr<const CursorShape> shape) = 0;
    // The cursor of a captured mouse is hidden. Buttons and the wheel mean the place where it was, no message tells of
    // moves, and CursorPosition() may lie far outside the window. The capture ends when the window loses the focus.
    virtual void CaptureMouse(bool captured) = 0;

    // Text in UTF-8, as other programs see it. Reading may wait for another program, but not long.
    virtual std::string ReadClipboard() = 0;
    virtual void WriteClipboard(const std::string& text) = 0;
    // Where the player types now, in client coordinates, so that an input method shows its choices there; nothing when
    // keys are only keys. It is off at the start.
    struct Area
    {
        int32_t Left, Top, Right, Bottom;
    };
    virtual void SetTextInput(std::optional<Area> place) = 0;

    // Shows a web page in the player's browser; other addresses do nothing. In UTF-8, with all that is special encoded.
    virtual void OpenAddress(const std::string& address) = 0;

    // A page of the game folder, in a window of its own beside this one. Another takes the place of the first. Whatever
    // its script does, the game goes on: one that never ends is closed, and calls "switchUI" before.
    virtual void OpenPage(const std::string& file) = 0;
    virtual void ClosePage() = 0;
    virtual void CallPage(PageCall call) = 0;
    // The next of the page's calls; nothing when none waits. They follow from what the player does there.
    virtual std::optional<PageCall> TakePageCall() = 0;

    // The OpenGL 4.5 core context belongs to the thread that makes it current; Present shows what that thread has
    // drawn into framebuffer 0. The host counts frames and takes pictures there.
    virtual bool MakeContextCurrent() = 0;
    virtual void ReleaseContext() = 0;
    virtual void Present() = 0;
    // Asked before a frame is drawn. False while nobody sees the window, as when it is minimised: then the frame is not
    // drawn, and the call has waited as long as one takes.
    virtual bool AwaitFrame() = 0;

    // What is shown lacks something, as the log says. A host that only wants pictures tells its caller.
    virtual void NoteFlaw() {}

    // False when nobody is there to answer a question, as for a host that only wants pictures, or has to end.
    virtual bool HasPlayer() const { return true; }

    // How far the game's clock moves with each frame; 0 when it runs by itself.
    virtual uint32_t FrameMilliseconds() const = 0;

protected:
    ~Window() = default;
};

// The window that the host has handed over; null before the module starts, and in tests that need none.
namespace GameWindow
{
Window* Get();
void Set(Window* window);
// Without a window nothing happens.
void OpenAddress(const std::string& address);
void ShowError(const std::u16string& title, const std::u16string& text);

// Whether each run of the game has to be the same, as its clock moves with its frames.
bool IsRepeatable();
}
