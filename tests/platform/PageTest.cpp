/*
 * Runs small HTML pages in a window and checks what they draw, what their scripts send to the game
 * and how they share the input with it. A test writes a page, opens it, feeds it calls or events,
 * and then looks at the calls it sent or at single pixels of its picture. Calls into the page are
 * followed by HandleMessages before their effect is checked. The last test needs no page: it
 * checks only where the page's window is placed.
 */
#include "platform/Files.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <algorithm>
#include <future>
#include <gtest/gtest.h>

namespace
{
SDL_Event Button(int x, int y)
{
    SDL_Event event{};
    event.button.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    return event;
}

SDL_Event Typed(const char* text)
{
    SDL_Event event{};
    event.text.type = SDL_TEXTINPUT;
    // SDL's array has 32 bytes including the closing zero, so the text may be 31 bytes long at
    // most.
    strcpy(event.text.text, text);
    return event;
}

SDL_Event Key(SDL_Keycode symbol)
{
    SDL_Event event{};
    event.key.type = SDL_KEYDOWN;
    event.key.keysym.sym = symbol;
    return event;
}

SDL_Event Wheel(int steps)
{
    SDL_Event event{};
    event.wheel.type = SDL_MOUSEWHEEL;
    event.wheel.y = steps;
    return event;
}

// Rows of 20 pixels; the first is a button, the second an input.
constexpr char Top[] = "<html><style>body{background:#000000} div,input{height:20px;width:361px}</style><body>"
                       "<div onclick='press()'></div><input id='in' onsubmit='press()'>";

class PageTest : public testing::Test
{
protected:
    PageTest() { Folder.AddFont("Fonts/MainFont.ttf"); }

    void Open(const std::string& rest)
    {
        Folder.Write("page.html", Top + rest);
        // Written in another case than the file's name, so each opened page also depends on the
        // lookup that ignores case.
        Window.OpenPage("Page.html");
        Window.HandleMessages(0);
    }

    std::vector<PageCall> TakeCalls()
    {
        Window.ReadPage();
        std::vector<PageCall> calls;
        // Asks until nothing is left, so that no call of one step turns up in the check of the
        // next.
        while (auto call = Window.TakePageCall())
        {
            calls.push_back(std::move(*call));
        }
        return calls;
    }

    // Of the pixel in the middle of that row.
    uint32_t GetColor(int row)
    {
        const SdlWindow::PagePicture page = Window.ReadPage();
        return page.Pixels.empty() ? 0 : page.Pixels.at(size_t((row * 20 + 10) * page.Size.X + page.Size.X / 2));
    }

    // Declared before the window, so that the folder is there first and goes away last.
    GameFolder Folder;
    GlWindow Window{640, 400};
};

constexpr uint32_t Red = 0xFFFF0000, Black = 0xFF000000;
}

TEST_F(PageTest, TalksWithTheGameInValues)
{
    Open("<script>var said = []; function hear(number, text) { said.push(number + 1, text); }"
         "function press() { external.SEND(said[0], said[1], document.getElementById('in').value); "
         "external.send(1, null); external.other && external.other(); }</script>");
    // Pasted into script source, this text would end the string and the script element and call
    // switchUI. It has to arrive as a plain value instead.
    const std::string text = "'); external.switchUI(); ('\\中😀\"</script>";
    Window.CallPage({"hear", {7, text}});
    Window.CallPage({"missing", {}});
    Window.HandleMessages(0);
    EXPECT_EQ(TakeCalls(), std::vector<PageCall>());

    Window.HandlePageInput({Button(50, 30)});
    // The field goes from "ac" to "a中bc", since the caret stands before the c, and backspace takes
    // the b. Return then submits, which runs press(). The number is 8 because hear() added one to
    // 7, and the call with null is not expected to arrive.
    Window.HandlePageInput({Typed("ac"), Key(SDLK_LEFT), Typed("中b"), Key(SDLK_BACKSPACE), Key(SDLK_RETURN)});
    EXPECT_EQ(TakeCalls(), std::vector<PageCall>({{"send", {8, text, "a中c"}}}));
}

TEST_F(PageTest, ShowsWhatItsScriptAdds)
{
    // The inner end tag reaches the page as <\/script>, because the plain form would end the outer
    // script right there.
    Open("<div id='all'></div><script>function press() {"
         "document.getElementById('all').insertAdjacentHTML('beforeend',"
         "'<div id=\"a\" style=\"background:#FF0000\"></div><script>external.send(1)<\\/script>'); }"
         "function clear() { document.getElementById('a').remove(); }</script>");
    EXPECT_EQ(GetColor(2), Black);
    Window.HandlePageInput({Button(5, 5)});
    EXPECT_EQ(GetColor(2), Red);
    EXPECT_EQ(TakeCalls(), std::vector<PageCall>()) << "what is added runs no script";
    Window.CallPage({"clear", {}});
    Window.HandleMessages(0);
    EXPECT_EQ(GetColor(2), Black);
}

TEST_F(PageTest, ShowsAFieldWithoutAnyStyle)
{
    Folder.Write("page.html", "<input id='in'>");
    Window.OpenPage("page.html");
    Window.HandleMessages(0);
    const auto count = [this](uint32_t color) { return std::ranges::count(Window.ReadPage().Pixels, color); };
    EXPECT_GT(count(0xFF808080), 300) << "its frame";
    EXPECT_EQ(count(Black), 0);
    Window.HandlePageInput({Button(50, 10), Typed("llll")});
    EXPECT_GT(count(Black), 10) << "letters and the caret";
}

TEST_F(PageTest, StaysAtItsEndUntilThePlayerScrolls)
{
    Open("<div style='height:1000px'></div><div style='background:#FF0000'></div><p id='all'></p>"
         "<script>function add() { document.getElementById('all').innerHTML = '<div></div>'; }</script>");
    EXPECT_EQ(GetColor(19), Red);
    Window.CallPage({"add", {}});
    Window.HandleMessages(0);
    EXPECT_EQ(GetColor(18), Red);
    Window.HandlePageInput({Wheel(100)});
    EXPECT_EQ(GetColor(18), Black);
}

TEST_F(PageTest, NoScriptHoldsUpTheGame)
{
    const std::string deep(200'000, '-');
    // The deep page doubles 8 characters 17 times, which makes 1 MiB of nested elements.
    const struct
    {
        const char* Name;
        std::string Page;
        // True where the page is to be given up, which the game sees as a switchUI call. Otherwise
        // only the script fails and nothing is sent, not even the first of the 9999 calls.
        bool Ends;
    } cases[] = {
        {"a loop", "<script>while (true) {}</script>", true},
        {"a loop in a call", "<script>function hear() { for (;;) {} }</script>", true},
        {"elements without end",
         "<div id='a'></div><script>for (;;) document.getElementById('a').insertAdjacentHTML('beforeend', 'a b');"
         "</script>",
         true},
        {"a deep page",
         "<div id='a'></div><script>var deep = '<p><div>'; for (var i = 0; i < 17; ++i) deep += deep;"
         "document.getElementById('a').innerHTML = deep;</script>",
         true},
        {"recursion", "<script>function hear() { hear(); }</script>", false},
        {"memory", "<script>function hear() { var all = 'a'; for (;;) all += all; }</script>", false},
        {"calls without end", "<script>function hear() { for (var i = 0; i < 9999; ++i) external.send(1); }</script>",
         false},
        {"a broken script", "<script>function hear( {</script>", false},
    };
    for (const auto& c : cases)
    {
        Open(c.Page);
        Window.CallPage({"hear", {}});
        Window.HandleMessages(0); // returns at once
        EXPECT_EQ(TakeCalls(), c.Ends ? std::vector<PageCall>({{"switchUI"}}) : std::vector<PageCall>()) << c.Name;
    }
    Open("<script>function press() { for (;;) {} }</script>");
    Window.HandlePageInput({Typed("a")});
    Window.ClosePage(); // without waiting for it
    // A page that cannot be found also answers with switchUI. Just one such call may arrive, so
    // the closed page must not add its own.
    Window.OpenPage("missing.html");
    Window.HandleMessages(0);
    EXPECT_EQ(TakeCalls(), std::vector<PageCall>({{"switchUI"}}));
}

TEST_F(PageTest, HasItsOwnInput)
{
    std::vector<uint32_t> received;
    Window.SetReceiver([&](uint32_t message, uintptr_t, intptr_t) { received.push_back(message); });
    Open("");
    Window.HandleMessages(0);
    // Drops what opening the window and the page caused, so that only messages from the input
    // below could show up.
    received.clear();
    EXPECT_FALSE(SDL_IsTextInputActive());
    Window.HandlePageInput({Button(5, 30), Key(SDLK_b), Wheel(1)});
    EXPECT_TRUE(SDL_IsTextInputActive());
    // The game needs no text now, but the page's input still has the focus, so text input has to
    // stay on.
    Window.SetTextInput(std::nullopt); // the game's
    Window.HandleMessages(0);
    EXPECT_TRUE(SDL_IsTextInputActive());
    EXPECT_EQ(received, std::vector<uint32_t>());

    // This click goes to the game's window, not to the page, and takes the focus from the page's
    // input.
    Window.HandleInput({Button(5, 5)});
    EXPECT_FALSE(SDL_IsTextInputActive());
    EXPECT_FALSE(received.empty());
}

TEST_F(PageTest, StandsBesideTheGameWhereTheDesktopHasRoom)
{
    const SDL_Rect one{0, 0, 1920, 1080}, right{1920, 0, 1280, 1024}, left{-1280, 0, 1280, 1024};
    const struct
    {
        SDL_Rect Game;
        std::vector<SDL_Rect> Screens;
        // The left edge of the page, which is 361 pixels wide. A game at 100 ends at 1124, where
        // the page fits. A game at 800 ends at 1824, and 1824 + 361 is beyond 1920, so the page
        // moves back to 1559 unless a second screen continues there. Without any known screen it
        // simply stands beside the game.
        int Expected;
    } cases[] = {
        {{100, 50, 1024, 768}, {one}, 1124},        {{800, 50, 1024, 768}, {one}, 1559},
        {{896, 50, 1024, 768}, {one, right}, 1920}, {{800, 50, 1024, 768}, {one, right}, 1824},
        {{-1100, 0, 1024, 768}, {one, left}, -76},  {{5000, 50, 1024, 768}, {}, 6024},
    };
    for (const auto& c : cases)
    {
        const SDL_Rect place = PlacePage(c.Game, c.Screens);
        EXPECT_EQ(place.x, c.Expected) << c.Game.x;
        EXPECT_EQ(place.h, c.Game.h);
    }
    // A game that fills the only screen leaves no room, so the page covers its lower half.
    const SDL_Rect over = PlacePage(one, {{one}});
    EXPECT_EQ(over.x, 0);
    EXPECT_EQ(over.y, 540);
    EXPECT_EQ(over.y + over.h, one.h);
}
