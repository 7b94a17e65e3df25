/*
 * Checks how the window turns SDL events into numbered messages for the game, and how other
 * threads reach it through the same loop. The fixture records what the receiver gets, and After
 * pushes events, runs the loop once and hands out the record, so a check sees only what is new
 * since the last one. Calls from other threads are answered while this thread runs HandleMessages,
 * so tests that wait for such a call keep running it. Further tests cover titles, hidden windows
 * and error boxes.
 */
#include "platform/window/ErrorBox.h"
#include "platform/WindowMessages.h"
#include "tests/GlWindow.h"

#include <algorithm>
#include <cstring>
#include <epoxy/gl.h>
#include <future>
#include <gtest/gtest.h>

namespace
{
struct Message
{
    uint32_t Number;
    uintptr_t WParam = 0;
    intptr_t LParam = 0;

    // Lets whole lists be compared at once. GoogleTest finds PrintTo through the argument's type
    // and uses it to show lists that differ.
    bool operator==(const Message&) const = default;
    friend void PrintTo(const Message& message, std::ostream* out)
    {
        *out << message.Number << " (" << message.WParam << ", " << message.LParam << ")";
    }
};
using Messages = std::vector<Message>;

SDL_Event Key(uint32_t type, SDL_Keycode symbol, SDL_Scancode place, int modifiers = KMOD_NONE)
{
    SDL_Event event{};
    event.key.type = type;
    // The order is that of SDL_Keysym: place on the keyboard, symbol, modifiers and an unused
    // number.
    event.key.keysym = {place, symbol, uint16_t(modifiers), 0};
    return event;
}

SDL_Event Typed(const char* text)
{
    SDL_Event event{};
    event.text.type = SDL_TEXTINPUT;
    // At most 31 bytes fit in front of the closing zero.
    strcpy(event.text.text, text);
    return event;
}

// The relative part xBy, yBy moves the cursor only while the mouse is captured; otherwise x and y
// count.
SDL_Event Moved(int x, int y, int xBy = 0, int yBy = 0)
{
    SDL_Event event{};
    event.motion.type = SDL_MOUSEMOTION;
    event.motion.x = x;
    event.motion.y = y;
    event.motion.xrel = xBy;
    event.motion.yrel = yBy;
    return event;
}

SDL_Event Button(uint32_t type, int button, int clicks, int x, int y)
{
    SDL_Event event{};
    event.button.type = type;
    event.button.button = uint8_t(button);
    event.button.clicks = uint8_t(clicks);
    event.button.x = x;
    event.button.y = y;
    return event;
}

SDL_Event Wheel(int steps)
{
    SDL_Event event{};
    event.wheel.type = SDL_MOUSEWHEEL;
    event.wheel.y = steps;
    return event;
}

SDL_Event Changed(int what, int x = 0, int y = 0)
{
    SDL_Event event{};
    event.window.type = SDL_WINDOWEVENT;
    event.window.event = uint8_t(what);
    event.window.data1 = x;
    event.window.data2 = y;
    return event;
}

class WindowTest : public testing::Test
{
protected:
    WindowTest()
    {
        Window.HandleMessages(0); // what SDL says about a new window
        // Set after the first round of messages, so that the events of a new window are in no
        // test's record.
        Window.SetReceiver(
            [this](uint32_t message, uintptr_t wParam, intptr_t lParam) {
                Received.push_back({message, wParam, lParam});
            });
    }

    Messages After(std::initializer_list<SDL_Event> events)
    {
        for (SDL_Event event : events)
        {
            SDL_PushEvent(&event);
        }
        Window.HandleMessages(0);
        // Leaves the record empty for the next call.
        return std::exchange(Received, {});
    }

    GlWindow Window{64, 32};
    Messages Received;
};
}

TEST_F(WindowTest, ShowsWhatTheOwnerOfTheContextDraws)
{
    glClearColor(1, 0.5f, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    uint8_t pixel[4];
    // The far corner of a window of 64 by 32, so the whole area has to be drawable. Half of 255
    // may be rounded either way, hence the tolerance for green.
    glReadPixels(63, 31, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    EXPECT_EQ(pixel[0], 255);
    EXPECT_NEAR(pixel[1], 128, 1);
    EXPECT_EQ(pixel[2], 0);
}

TEST_F(WindowTest, TurnsEventsIntoMessages)
{
    constexpr uint32_t down = SDL_KEYDOWN;
    // Expected as LParam of each character message, while key messages have 0 there.
    constexpr intptr_t typed = 1 << 16;
    // The order counts: the wheel message carries the cursor's position, which the move before it
    // has set to 10, 11. A key goes by its symbol if that is a Latin letter; the Russian letter
    // and the French ampersand go by their place instead, giving Q and 1. The number pad depends
    // on the num lock modifier.
    const struct
    {
        const char* Name;
        SDL_Event Event;
        // One event may give several messages or none. A second click arrives as a press and a
        // double click, and an emoji as the two halves of its UTF-16 pair. Two steps of the wheel
        // towards the player are -2 * 120 = -240, in the upper half of WParam.
        Messages Expected;
    } cases[] = {
        {"letter", Key(down, SDLK_q, SDL_SCANCODE_Q), {{WM_KEYDOWN, 'Q'}}},
        {"letter released", Key(SDL_KEYUP, SDLK_q, SDL_SCANCODE_Q), {{WM_KEYUP, 'Q'}}},
        {"letter on a French keyboard", Key(down, SDLK_a, SDL_SCANCODE_Q), {{WM_KEYDOWN, 'A'}}},
        {"letter on a Russian keyboard", Key(down, 0x439, SDL_SCANCODE_Q), {{WM_KEYDOWN, 'Q'}}},
        {"digit on a French keyboard", Key(down, SDLK_AMPERSAND, SDL_SCANCODE_1), {{WM_KEYDOWN, '1'}}},
        {"zero", Key(down, SDLK_0, SDL_SCANCODE_0), {{WM_KEYDOWN, '0'}}},
        {"arrow", Key(down, SDLK_UP, SDL_SCANCODE_UP), {{WM_KEYDOWN, 38}}},
        {"number pad", Key(down, SDLK_KP_8, SDL_SCANCODE_KP_8, KMOD_NUM), {{WM_KEYDOWN, 0x68}}},
        {"number pad as arrows", Key(down, SDLK_KP_8, SDL_SCANCODE_KP_8), {{WM_KEYDOWN, 38}}},
        {"key without a code", Key(down, SDLK_MUTE, SDL_SCANCODE_MUTE), {}},
        {"enter", Key(down, SDLK_RETURN, SDL_SCANCODE_RETURN), {{WM_KEYDOWN, 13}, {WM_CHAR, 13, typed}}},
        {"copy", Key(down, SDLK_c, SDL_SCANCODE_C, KMOD_LCTRL), {{WM_KEYDOWN, 'C'}, {WM_CHAR, 3, typed}}},
        {"with alt", Key(down, SDLK_q, SDL_SCANCODE_Q, KMOD_LALT), {{WM_SYSKEYDOWN, 'Q'}}},
        {"alt released", Key(SDL_KEYUP, SDLK_LALT, SDL_SCANCODE_LALT), {{WM_SYSKEYUP, 18}}},
        {"text",
         Typed("a中😀"),
         {{WM_CHAR, 'a', typed},
          {WM_IME_CHAR, u'中', typed},
          {WM_IME_CHAR, 0xD83D, typed},
          {WM_IME_CHAR, 0xDE00, typed}}},
        {"click", Button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 1, 7, 9), {{WM_LBUTTONDOWN, 0, PackWords(7, 9)}}},
        {"second click",
         Button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 2, 7, 9),
         {{WM_RBUTTONDOWN, 0, PackWords(7, 9)}, {WM_RBUTTONDBLCLK, 0, PackWords(7, 9)}}},
        {"release outside",
         Button(SDL_MOUSEBUTTONUP, SDL_BUTTON_MIDDLE, 1, -3, 9),
         {{WM_MBUTTONUP, 0, PackWords(-3, 9)}}},
        {"button without a message", Button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_X2, 1, 7, 9), {}},
        {"move", Moved(10, 11), {{WM_MOUSEMOVE, 0, PackWords(10, 11)}}},
        {"wheel", Wheel(-2), {{WM_MOUSEWHEEL, uintptr_t(uint16_t(-240)) << 16, PackWords(10, 11)}}},
        {"window moved", Changed(SDL_WINDOWEVENT_MOVED, -5, 6), {{WM_MOVE, 0, PackWords(-5, 6)}}},
        {"window sized", Changed(SDL_WINDOWEVENT_SIZE_CHANGED, 800, 600), {{WM_SIZE, 0, PackWords(800, 600)}}},
        {"focus lost", Changed(SDL_WINDOWEVENT_FOCUS_LOST), {{WM_KILLFOCUS}}},
        {"close request", Changed(SDL_WINDOWEVENT_CLOSE), {{WM_CLOSE}}},
    };
    for (const auto& c : cases)
    {
        EXPECT_EQ(After({c.Event}), c.Expected) << c.Name;
    }
    // The size comes from the event of the "window sized" case, as the window was made only 64
    // wide.
    EXPECT_EQ(Window.ClientSize().X, 800);
}

TEST_F(WindowTest, HandsOnOneMoveAFrame)
{
    EXPECT_EQ(After({Moved(1, 1), Moved(2, 2)}), Messages({{WM_MOUSEMOVE, 0, PackWords(2, 2)}}));
    // The frame has had its move, so this one is held back, yet CursorPosition knows it at once.
    // The next click brings it out first, and the move to 4, 4 then waits for Present.
    EXPECT_EQ(After({Moved(3, 3)}), Messages());
    EXPECT_EQ(Window.CursorPosition().X, 3);

    // A click may not overtake the move before it.
    EXPECT_EQ(After({Button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 1, 3, 3), Moved(4, 4)}),
              Messages({{WM_MOUSEMOVE, 0, PackWords(3, 3)}, {WM_LBUTTONDOWN, 0, PackWords(3, 3)}}));

    Window.Present();
    EXPECT_EQ(After({}), Messages({{WM_MOUSEMOVE, 0, PackWords(4, 4)}}));
}

TEST_F(WindowTest, ACapturedMouseMovesWithoutBounds)
{
    After({Moved(60, 10)});
    Window.CaptureMouse(true);
    After({});
    // Begins a new frame, so that the missing message below is due to the capture and not to the
    // limit of one move a frame.
    Window.Present();
    EXPECT_EQ(After({Moved(63, 10, 500, -70)}), Messages()) << "nothing lies below a hidden cursor";
    // 60 + 500 and 10 - 70: the relative motion is added to the position at the capture, beyond
    // the window's edges, and the 63 of the event is ignored.
    EXPECT_EQ(Window.CursorPosition().X, 560);
    EXPECT_EQ(Window.CursorPosition().Y, -60);
    EXPECT_EQ(After({Button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 1, 63, 10), Wheel(1)}),
              Messages({{WM_LBUTTONDOWN, 0, PackWords(60, 10)}, {WM_MOUSEWHEEL, 120 << 16, PackWords(60, 10)}}))
        << "no click lands where the player sees no cursor";
    // Sets the position that later motion is added to, so one more step to the right gives 61.
    Window.MoveCursor({60, 10});
    EXPECT_EQ(After({}), Messages({{WM_MOUSEMOVE, 0, PackWords(60, 10)}}));
    After({Moved(63, 10, 1, 0)});
    EXPECT_EQ(Window.CursorPosition().X, 61);

    // Without the focus the capture has no effect, and the position of the event counts again.
    After({Changed(SDL_WINDOWEVENT_FOCUS_LOST)});
    After({Moved(5, 6, 1, 1)});
    EXPECT_EQ(Window.CursorPosition().X, 5);
}

TEST_F(WindowTest, KeysAreOnlyKeysUntilSomebodyTypes)
{
    EXPECT_FALSE(SDL_IsTextInputActive());
    Window.SetTextInput(Window::Area{10, 20, 12, 36});
    // The request takes effect in the next round of messages, so the state is checked only after
    // one.
    After({});
    EXPECT_TRUE(SDL_IsTextInputActive());
    Window.SetTextInput(std::nullopt);
    After({});
    EXPECT_FALSE(SDL_IsTextInputActive());
}

TEST_F(WindowTest, TheClipboardCanBeReachedFromOtherThreads)
{
    auto copy = std::async(std::launch::async,
                           [&]
                           {
                               Window.WriteClipboard("a中😀");
                               return Window.ReadClipboard();
                           });
    // Waiting in get() right here would block both threads, since the other one's clipboard calls
    // are answered by HandleMessages on this one.
    while (copy.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
    {
        Window.HandleMessages(10);
    }
    EXPECT_EQ(copy.get(), "a中😀");

    Window.CancelCalls();
    // Nobody runs the loop now, so after CancelCalls the read must return empty text at once or
    // this line would hang.
    EXPECT_EQ(std::async(std::launch::async, [&] { return Window.ReadClipboard(); }).get(), "");
}

TEST_F(WindowTest, OtherThreadsSendAndPost)
{
    auto sender = std::async(std::launch::async,
                             [&]
                             {
                                 Window.Post(WM_SETCURSOR, 0, 0);
                                 Window.Send(WM_CONNECTION_LOST, 1, 2);
                                 // Send returns only once the receiver has been called, and the
                                 // message posted before it keeps its place, so both are counted
                                 // here.
                                 return Received.size();
                             });
    while (Received.size() < 2)
    {
        Window.HandleMessages(1000);
    }
    EXPECT_EQ(sender.get(), 2u);
    EXPECT_EQ(Received, Messages({{WM_SETCURSOR}, {WM_CONNECTION_LOST, 1, 2}}));

    // Called on the window's own thread, where waiting for the loop would never end, so the
    // receiver is called directly.
    Window.Send(WM_CLOSE, 0, 0); // nobody else could answer
    EXPECT_EQ(Received.size(), 3u);
}

TEST_F(WindowTest, NobodyWaitsAfterCancelCalls)
{
    auto sender = std::async(std::launch::async, [&] { Window.Send(WM_CONNECTION_LOST, 0, 0); });
    // May come before or after the other thread has begun to send; it must return in both cases.
    Window.CancelCalls();
    sender.get();
    std::async(std::launch::async, [&] { Window.Send(WM_CONNECTION_LOST, 0, 0); }).get();

    Window.Post(WM_DESTROY, 0, 0);
    // Posting still works after the cancelling, and none of the cancelled messages turns up late.
    EXPECT_EQ(After({}), Messages({{WM_DESTROY}}));
}

TEST_F(WindowTest, WhoAsksWithoutEndDoesNotHoldItUp)
{
    int answered = 0;
    Window.SetReceiver(
        [&](uint32_t, uintptr_t, intptr_t)
        {
            ++answered;
            // Each answer posts the next message. A round may handle only what was waiting when it
            // began, or it would never return; so the count grows by one a round.
            Window.Post(WM_SETCURSOR, 0, 0);
        });
    Window.Post(WM_SETCURSOR, 0, 0);
    Window.HandleMessages(0);
    EXPECT_EQ(answered, 1);
    Window.HandleMessages(0);
    EXPECT_EQ(answered, 2);
}

TEST_F(WindowTest, ShowsTheLastTitle)
{
    // A title appears only after a frame and a round of messages, so both are run before SDL is
    // asked.
    auto shown = [this]
    {
        Window.AwaitFrame();
        After({});
        return std::string(SDL_GetWindowTitle(SDL_GL_GetCurrentWindow()));
    };
    Window.SetTitle(u"Line 1");
    Window.SetTitle(u"Line 2");
    EXPECT_EQ(shown(), "Line 2");
    // Going back to an earlier title is a change too.
    Window.SetTitle(u"Line 1");
    EXPECT_EQ(shown(), "Line 1");
}

TEST_F(WindowTest, NoFrameIsDrawnWhileNobodySeesIt)
{
    EXPECT_TRUE(Window.AwaitFrame());
    SDL_HideWindow(SDL_GL_GetCurrentWindow());
    // The window learns from the event that it was hidden, so a round of messages has to come
    // before AwaitFrame.
    After({});
    EXPECT_FALSE(Window.AwaitFrame());
    SDL_ShowWindow(SDL_GL_GetCurrentWindow());
    After({});
    EXPECT_TRUE(Window.AwaitFrame());
}

TEST_F(WindowTest, AnErrorNeedsNoDisplay)
{
    // Nobody runs the loop while get() waits, so ShowError has to return without help from this
    // thread.
    std::async(std::launch::async, [&] { Window.ShowError(u"Error", u"nobody is there to read this"); }).get();
}

TEST(ErrorBoxTest, HidesNoButtonBehindALongText)
{
    EXPECT_EQ(FitIntoBox(u"script.lua:1:\n\nunexpected symbol"), u"script.lua:1:\n\nunexpected symbol");
    // 100,000 characters would fill 1000 lines of 100. Only 30 lines are kept, with 29 breaks
    // between them, and the first break follows character 100.
    std::u16string fitting = FitIntoBox(std::u16string(100'000, u'x'));
    EXPECT_EQ(fitting.find(u'\n'), 100u);
    EXPECT_EQ(std::ranges::count(fitting, u'\n'), 29);
}
