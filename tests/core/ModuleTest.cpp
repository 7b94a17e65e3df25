/*
 * Runs the whole game through the interface that a host uses: Initialize with a window, messages
 * by OnWindowMessage, then Release. One test takes the module from the built library; the others
 * create it directly. The game works on a thread of its own, so the tests wait for it by atomic
 * flags or by serving the window until it lets go. The clock is set by hand or moves with the
 * frames where times matter.
 */
#include "core/message/MessageSubject.h"
#include "game/Q4GameServiceModule.h"
#include "game/ThreadManager.h"
#include "platform/Clock.h"
#include "platform/window/SdlWindow.h"
#include "platform/WindowMessages.h"
#include "tests/GameFolder.h"

#include <dlfcn.h>
#include <gtest/gtest.h>

namespace
{
class ModuleTest : public testing::Test
{
protected:
    // Brings the window's messages to the module until the game lets the window go.
    void PlayHost(IGameServiceModule& module)
    {
        bool ended = false;
        Host.SetReceiver(
            [&](uint32_t message, uintptr_t wParam, intptr_t lParam)
            {
                // The flag is set before the module has the message, but the loop looks at it only
                // afterwards, so the module still gets its WM_DESTROY.
                ended |= message == WM_DESTROY;
                module.OnWindowMessage(message, wParam, lParam);
            });
        while (!ended)
        {
            Host.HandleMessages(10);
        }
    }

    // Made before the window and removed after it, as members are destroyed in reverse order.
    GameFolder Folder;
    SdlWindow Host{"Test", {320, 240}, SdlWindow::Extent::Sized};
};
}

TEST_F(ModuleTest, TheLibraryRunsAGameAndExportsNothingElse)
{
    // nm prints one symbol per line: the first read must give CreateModule and the second must
    // find nothing. A further export fails the test and is named in its output.
    FILE* names = popen("nm --dynamic --defined-only --format=just-symbols '" BINARY_FOLDER "/libgame.so'", "r");
    char name[100] = {};
    EXPECT_TRUE(fgets(name, sizeof name, names));
    EXPECT_STREQ(name, "CreateModule\n");
    EXPECT_FALSE(fgets(name, sizeof name, names)) << name;
    EXPECT_EQ(pclose(names), 0);

    // RTLD_NOW resolves the library's functions at once, so one that is missing fails here and not
    // in the middle of the game.
    void* library = dlopen(BINARY_FOLDER "/libgame.so", RTLD_NOW | RTLD_LOCAL);
    ASSERT_TRUE(library) << dlerror();
    auto create = reinterpret_cast<decltype(&CreateModule)>(dlsym(library, "CreateModule"));
    IGameServiceModule* module = create();
    EXPECT_TRUE(module->SetParameter(u"resourceurl", u"http://localhost/"));
    EXPECT_FALSE(module->SetParameter(u"resourceurl", u"http://other/"));

    testing::internal::CaptureStdout();
    EXPECT_TRUE(module->Initialize(Host));
    // The request to close is there before the host plays, so the expected output goes from the
    // logo state straight to the exit state.
    module->OnWindowMessage(WM_CLOSE, 0, 0);
    PlayHost(*module);
    EXPECT_TRUE(module->Release());
    std::string output = testing::internal::GetCapturedStdout(); // begins with what the machine is
    EXPECT_TRUE(output.ends_with("公用控制初始化完毕。。。\n\n"
                                 "create and initialize script module ...\n"
                                 "create and initialize UI module ...\n"
                                 "cursor: Normal.cur\n"
                                 "Enter Logo State....\n"
                                 "Load UI UI/XML/LogoWin.xml\n"
                                 "Exit Logo State....\n"
                                 "Enter Exit State......\n"
                                 "Enter User Data Stream Control...\n"
                                 "Exit Exit State......\n"))
        << output;
}

// A game that hangs in a message holds up neither the host nor later turns that it takes after all.
TEST_F(ModuleTest, AHangingGameIsLeftAlone)
{
    // Keeps the game's thread inside WM_KEYDOWN until GoOn is set. Each round moves the clock by
    // 100 ms, since nobody else moves it and a wait measured by it would otherwise not end. The
    // flags are atomic because the test's thread uses them as well.
    struct Hanging : MessageObserver
    {
        bool OnWindowMessage(uint32_t message, uintptr_t, intptr_t) override
        {
            if (message == WM_KEYDOWN)
            {
                IsHanging = true;
                while (!GoOn)
                {
                    Clock::Advance(100);
                    std::this_thread::yield();
                }
            }
            return false;
        }
        std::atomic<bool> IsHanging = false, GoOn = false;
    };
    Hanging observer;
    MessageSubject::Instance().AddWindowReceiver(&observer);
    Clock::SetByHand(1, 0);
    auto* module = new Q4GameServiceModule;
    EXPECT_TRUE(module->Initialize(Host));
    // Both calls must return while the game hangs in the first message: GoOn is set only further
    // below, so a call that waited for the game would block the test for good.
    module->OnWindowMessage(WM_KEYDOWN, 0, 0);
    module->OnWindowMessage(WM_SIZE, 0, PackWords(640, 480));
    while (!observer.IsHanging)
    {
        std::this_thread::yield();
    }
    // Release reports that the game did not end. The module is not touched after this.
    EXPECT_FALSE(module->Release());

    observer.GoOn = true;
    // The observer is a local of this test, so the test may not return while a thread can still be
    // inside it. The window is served meanwhile.
    while (ThreadManager::Instance().CountRunning() > 0)
    {
        Host.HandleMessages(1);
    }
    ThreadManager::Destroy();
}

TEST(Module, AClockThatMovesWithTheFramesMakesEachRunTheSame)
{
    struct SteppingWindow : SdlWindow
    {
        SteppingWindow() : SdlWindow("Test", {320, 240}, Extent::Sized) {}
        uint32_t FrameMilliseconds() const override { return 20; }
        void Present() override
        {
            // Three frames are noted, and the fourth only sets Done. The vector no longer changes
            // by then, so the test can read it although more frames may follow.
            if (Times.size() < 3)
            {
                Times.push_back(Clock::Milliseconds());
            }
            else
            {
                Done = true;
            }
        }
        std::vector<uint64_t> Times;
        std::atomic<bool> Done = false;
    };
    GameFolder folder;
    for (int run = 0; run < 2; ++run)
    {
        SteppingWindow window;
        auto* module = new Q4GameServiceModule;
        EXPECT_TRUE(module->Initialize(window));
        while (!window.Done)
        {
            window.HandleMessages(1);
        }
        EXPECT_TRUE(module->Release());
        // The clock starts at 1 and gains 20 ms per frame: 1, 21, 41. The second run must begin at
        // 1 again and not go on from the first.
        EXPECT_EQ(window.Times, std::vector<uint64_t>({1, 21, 41}));
    }
}

TEST(Module, TheProcessFailsWithoutOpenGL)
{
    struct PlainWindow : SdlWindow
    {
        PlainWindow() : SdlWindow("Test", {320, 240}, Extent::Sized) {}
        bool MakeContextCurrent() override { return false; }
    };
    GameFolder folder;
    auto play = []
    {
        PlainWindow window;
        (new Q4GameServiceModule)->Initialize(window);
        while (true)
        {
            window.HandleMessages(10);
        }
    };
    // The death test plays in a child process. The loop in play has no end, so only an exit with
    // code 1 from within the game, with OpenGL named on stderr, lets it pass.
    EXPECT_EXIT(play(), testing::ExitedWithCode(1), "OpenGL");
}
